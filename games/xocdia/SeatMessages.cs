/*
 * Keeps one hidden speech bubble per seat, placed beside the avatar by `MakeNode`, which has to
 * run for a seat before its bubble can appear. `Show` fills in the text and pops the bubble in,
 * and it stays until `Hide` or `HideAll` deactivates it. Seats without a bubble hold null and are
 * skipped.
 */
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Speech bubbles at the seats of the other players, which show their side bets with the player.</summary>
internal sealed class SeatMessages
{
    private static readonly TextStyle textStyle = new(18, FontWeight.Bold, Palette.Outline);
    private readonly Node?[] bubbles = new Node?[TableSeat.All.Length]; // indexed by seat; the player's own seat has none

    public Node MakeNode(TableSeat seat)
    {
        const float Width = 170, Height = 62, Gap = 26, Tail = 17, SeatRadius = 44, NamePlateHeight = 52;
        float left = seat.X - Width / 2;
        // The default place is below the seat: the box starts 44 + 52 + 26 = 122 under the seat's
        // Y, and its tail reaches 17 back up.
        float top = seat.Y + SeatRadius + NamePlateHeight + Gap;
        SpeechBubble bubble = new(Width / 2, -Tail);
        if (seat.Index == 2)
        {
            (left, top) = (seat.X + 110, top - 88); // the past results are shown below this seat
            bubble = new(-Tail, 16);
        }
        else if (seat.IsAboveOtherSeat)
        {
            // Here the box ends 26 above the avatar's radius, so the tail has to leave through the
            // bottom edge, at 62 + 17 = 79.
            top = seat.Y - SeatRadius - Gap - Height;
            bubble = new(Width / 2, Height + Tail);
        }

        return Ui.Surface("note" + seat.Index, OnCanvas(left, top, Width, Height), bubble,
            new Node("text", InParent(8, 0, Width - 16, Height), new Label("", textStyle) { Wrap = true }))
            .Hidden()
            .AssignTo(out bubbles[seat.Index]!);
    }

    public void Show(int seat, string text)
    {
        if (bubbles[seat] is { } bubble)
        {
            bubble.SetText(text);
            PopIn(bubble);
        }
    }

    public static void PopIn(Node bubble)
    {
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, AnimationSeconds.ToastFadeIn).With(Ease.PopOut);
    }

    public void Hide(int seat) => bubbles[seat]?.Active = false;

    public void HideAll() => Array.ForEach(bubbles, static bubble => bubble?.Active = false);
}
