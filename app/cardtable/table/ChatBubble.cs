using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// What a player says, over or beside his seat. A text that comes while it shows takes the place of the one before. A word
/// about the player stays to be read: the bubble makes room for it.
/// </summary>
public sealed class ChatBubble : Component
{
    private const float Near = 300, Side = 18, LineHeight = 26;
    private Routine? staying;
    private float room; // that the word takes

    public required SeatPlace Place { get; init; }
    public required Tag Word { get; init; }

    public void Say(string text)
    {
        Label label = Node.Get<Label>("text");
        (label.Text, label.Wrap, label.Maximum) = (text, false, 10_000);
        float width = Math.Min(label.PreferredWidth, Place.TalkWidth);
        (label.Maximum, label.Wrap, label.MaximumLines) = (width + 1, true, 3);
        Fit(width + 2 * Side, 20 + LineHeight * Math.Max(1, label.LineCount));
        if (staying is { Done: false })
        {
            return;
        }

        Node.Active = true;
        Node.Alpha = 0;
        Node.Scale = new(0.8f);
        Node.FadeTo(1, Motion.ToastIn);
        Node.ScaleTo(1, Motion.ToastIn).With(Ease.PopOut);
        staying = UntilDisabled.After(Motion.BubbleStays, () => Node.FadeAway(Motion.ToastOut));
    }

    protected override void OnUpdate(double seconds)
    {
        if (room != RoomOfWord)
        {
            Box before = Node.Box;
            Fit(Node.Width, Node.Height);
            Node.Lift += new Vector2(before.X - Node.Box.X, Node.Box.Y - before.Y); // it steps aside, and does not jump
            Node.LiftTo(default, Motion.ToastOut).With(Ease.CubicOut);
        }
    }

    // It beats.
    private float RoomOfWord => Word.IsShown ? 1.2f * Word.Node.Width : 0;

    // Towards the middle of the canvas, where there is room; its tail ends at the avatar.
    private void Fit(float width, float height)
    {
        const float Apart = 8, BelowSign = 64;
        room = RoomOfWord;
        float r = Place.Radius, beyondWord = room > 0 ? room / 2 + Apart : 22, fromMiddle = Place.X - Host.CanvasWidth / 2;
        (float beside, float tail) = Place.TalkRise is { } rise ? (r - rise - height, height - 4) : (r - height / 2, height / 2 + 4);
        (float x, float y, Vector2 tip) = Place.WordsBeside
            ? Place.X < Near
                ? (2 * r + 31, beside, new Vector2(-16, tail))
                : room > 0
                    ? (-31 - width, r + 0.6f * Place.TagHeight + Apart, new Vector2(width + 36, 8))
                    : (-31 - width, beside, new Vector2(width + 16, tail))
            : Math.Abs(fromMiddle) < Near
                ? Inwards(Math.Max(beyondWord, r + Apart), BelowSign - (Place.Y - r), new(-14, 30))
                : Inwards(beyondWord, r - (Place.TalkRise ?? r + 18) - height, new(12, height + 15));
        Node.Box = Box.In(x, y, width, height);
        Node.Get<Skin>().Drawing = new Bubble(tip.X, tip.Y);

        (float X, float Y, Vector2 Tip) Inwards(float aside, float top, Vector2 end) =>
            fromMiddle > 0 ? (r - aside - width, top, end with { X = width - end.X }) : (r + aside, top, end);
    }
}
