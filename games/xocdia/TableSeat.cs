using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// Where a player sits, and what this game shows there: a button to offer them a side bet, a message about it, the gate that they have
/// bought, and their result.
/// </summary>
/// <param name="index">The number of the seat. Seat 0 is the player's own; the others follow clockwise round the board.</param>
/// <param name="x">The distance of the avatar's centre from the left edge of the screen.</param>
/// <param name="y">The distance of the avatar's centre from the upper edge of the screen.</param>
internal sealed class TableSeat(int index, float x, float y)
{
    /// <summary>The seat of the dealer at the top centre. If the player is the dealer, they stay at seat 0.</summary>
    public const int Dealer = 3;

    private static readonly TextStyle messageStyle = new(18, FontWeight.Bold, Palette.Outline);
    private readonly bool isAtTop = index is 2 or 3 or 4, isAtRightEdge = index is 5 or 6;
    private readonly bool isAboveOtherSeat = index is 1 or 5; // there is no room below the name plate
    private Node buyerMark = null!;
    private Node? offerButton, messageBubble; // the player's own seat has none
    private TextTag boughtGateTag = null!;
    private Label resultLabel = null!;

    public static TableSeat[] CreateAll() =>
        [new(0, 105, 546), new(1, 105, 370), new(2, 438, 112), new(3, 853, 112), new(4, 1268, 112), new(5, 1601, 370), new(6, 1601, 546)];

    // ---- layout

    public SeatLayout Layout => SeatLayout.CreateSmall(x, y) with
    {
        HasTagAtSide = true,
        ChatBubbleOffsetY = index == 0 || isAtTop ? null : 22,
    };

    /// <param name="clicked">Called with the position of the button on the canvas.</param>
    public Node MakeOfferButton(Action<Vector2> clicked)
    {
        Box box = AroundPointOnCanvas(x + (isAtRightEdge ? -77 : 77), y, 21);
        offerButton = Ui.RoundButton("ask" + index, box, "swap", clicked: () => clicked(offerButton!.CanvasPosition));
        return offerButton.Hidden();
    }

    public Node[] MakeBuyerMark()
    {
        (float tagX, float tagY) = index switch
        {
            _ when isAtTop => (x - 146, y),
            _ when isAboveOtherSeat => (x, y - 68),
            _ => (x, y + 122),
        };
        return
        [
            Ui.Picture("buyer" + index, AroundPointOnCanvas(x + (isAtRightEdge ? 52 : -52), y, 25), "xocdia/gate-buyer")
                .Hidden()
                .AssignTo(out buyerMark),
            TextTag.MakeNode("bought" + index, tagX, tagY, 36, 18, 0).AssignTo(out boughtGateTag),
        ];
    }

    public Node MakeMessageBubble()
    {
        const float Width = 170, Height = 62, Gap = 26, Tail = 17, SeatRadius = 44;
        float topBelowSeat = y + SeatRadius + 52 + Gap;
        (float left, float top, SpeechBubble bubble) = index switch
        {
            2 => (x + 110, topBelowSeat - 88, new SpeechBubble(-Tail, 16)), // the past results are shown below this seat
            _ when isAboveOtherSeat => (x - Width / 2, y - SeatRadius - Gap - Height, new(Width / 2, Height + Tail)),
            _ => (x - Width / 2, topBelowSeat, new(Width / 2, -Tail)),
        };
        return Ui.Surface("note" + index, OnCanvas(left, top, Width, Height), bubble,
            new Node("text", InParent(8, 0, Width - 16, Height), new Label("", messageStyle) { Wrap = true }))
            .Hidden()
            .AssignTo(out messageBubble);
    }

    // The label lies across the avatar. It is not part of the shared seat, because the bowl and the flying chips would cover it there.
    public Node MakeResultLabel() =>
        Ui.Text("earned" + index, TextPosition.Centre(x, y + 10, 112), "", TextStyles.Money).Hidden().AssignTo(out resultLabel);

    // ---- content

    /// <summary>Whether the player can offer a side bet to the player at this seat.</summary>
    public bool AcceptsOffer { set => offerButton?.Active = value; }

    public void ShowMessage(string text)
    {
        if (messageBubble != null)
        {
            messageBubble.SetText(text);
            PopIn(messageBubble);
        }
    }

    public static void PopIn(Node bubble)
    {
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, AnimationSeconds.ToastFadeIn).With(Ease.PopOut);
    }

    public void HideMessage() => messageBubble?.Active = false;

    public void ShowBoughtGate(int gate)
    {
        buyerMark.Active = true;
        boughtGateTag.Show("MUA " + Gate.NameOf(gate), TagColour.Gold);
    }

    public void HideBuyerMark() => buyerMark.Active = false;

    public void HideBoughtGate()
    {
        HideBuyerMark();
        boughtGateTag.Hide();
    }

    public void ShowResult(long gold)
    {
        const double PulseSeconds = 0.5;
        resultLabel.Style = SeatLook.GetGoldChangeStyle(Layout, gold);
        resultLabel.Text = $"{gold:+#,0;-#,0}";
        resultLabel.Node.Active = true;
        resultLabel.Node.ZoomTo(1.2f, PulseSeconds).With(loops: -1, backAndForth: true);
    }

    public void HideResult()
    {
        resultLabel.Node.StopTweens("zoom");
        resultLabel.Node.Zoom = 1;
        resultLabel.Node.Active = false;
    }
}
