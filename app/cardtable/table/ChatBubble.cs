using System.Numerics;

namespace Korval.CardTable;

/// <summary>What a player says, over or beside his seat. A text that comes while it shows takes the place of the one before.</summary>
public sealed class ChatBubble : Component
{
    private const float Widest = 300, Side = 18, LineHeight = 26;
    private Routine? staying;

    public required SeatPlace Place { get; init; }

    public void Say(string text)
    {
        Label label = Node.Get<Label>("text");
        (label.Text, label.Wrap, label.Maximum) = (text, false, 10_000);
        float width = Math.Min(label.PreferredWidth, Widest);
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

    // Towards the middle of the canvas, where there is room; its tail ends at the avatar.
    private void Fit(float width, float height)
    {
        float r = Place.Radius;
        bool fromRight = Place.X > Host.CanvasWidth / 2, atLeftEdge = Place.X < Widest;
        (float beside, float tail) = Place.TalkRise is { } rise ? (r - rise - height, height - 4) : (r - height / 2, height / 2 + 4);
        (float x, float y, Vector2 tip) = Place.WordsBeside
            ? atLeftEdge
                ? (2 * r + 31, beside, new Vector2(-16, tail))
                : (-31 - width, beside, new Vector2(width + 16, tail))
            : fromRight
                ? (r - 22 - width, -18 - height, new Vector2(width - 12, height + 15))
                : (r + 22, -18 - height, new Vector2(12, height + 15));
        Node.Box = Box.In(x, y, width, height);
        Node.Get<Skin>().Drawing = new Bubble(tip.X, tip.Y);
    }
}
