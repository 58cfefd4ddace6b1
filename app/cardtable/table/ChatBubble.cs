using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// What a player says, over or beside his seat. A text that comes while it shows takes the place of the one before. A word
/// about the player stays to be read: the bubble makes room for it.
/// </summary>
public sealed class ChatBubble : Component
{
    private const float NearDistance = 300, SidePadding = 18, LineHeight = 26;
    private Routine? hideRoutine;
    private float room; // that the word takes

    public required SeatLayout Layout { get; init; }
    public required TextTag StatusTag { get; init; }

    public void ShowMessage(string text)
    {
        Label label = Node.Get<Label>("text");
        (label.Text, label.Wrap, label.MaxWidth) = (text, false, 10_000);
        float width = Math.Min(label.PreferredWidth, Layout.MaxChatWidth);
        (label.MaxWidth, label.Wrap, label.MaxLines) = (width + 1, true, 3);
        UpdateBox(width + 2 * SidePadding, 20 + LineHeight * Math.Max(1, label.LineCount));
        if (hideRoutine is { Done: false })
        {
            return;
        }

        Node.Active = true;
        Node.Alpha = 0;
        Node.Scale = new(0.8f);
        Node.FadeTo(1, AnimationSeconds.ToastIn);
        Node.ScaleTo(1, AnimationSeconds.ToastIn).With(Ease.PopOut);
        hideRoutine = UntilDisabled.After(AnimationSeconds.BubbleStays, () => Node.FadeOut(AnimationSeconds.ToastOut));
    }

    protected override void OnUpdate(double seconds)
    {
        if (room != StatusTagWidth)
        {
            Box before = Node.Box;
            UpdateBox(Node.Width, Node.Height);
            Node.DrawOffset += new Vector2(before.X - Node.Box.X, Node.Box.Y - before.Y); // it steps aside, and does not jump
            Node.OffsetTo(default, AnimationSeconds.ToastOut).With(Ease.CubicOut);
        }
    }

    // It beats.
    private float StatusTagWidth => StatusTag.IsShown ? 1.2f * StatusTag.Node.Width : 0;

    // Towards the middle of the canvas, where there is room; its tail ends at the avatar.
    private void UpdateBox(float width, float height)
    {
        const float Apart = 8, BelowSign = 64;
        room = StatusTagWidth;
        float r = Layout.Radius, beyondWord = room > 0 ? room / 2 + Apart : 22, fromMiddle = Layout.X - Host.CanvasWidth / 2;
        (float beside, float tail) = Layout.ChatBubbleOffsetY is { } rise ? (r - rise - height, height - 4) : (r - height / 2, height / 2 + 4);
        (float x, float y, Vector2 tip) = Layout.HasTagAtSide
            ? Layout.X < NearDistance
                ? (2 * r + 31, beside, new Vector2(-16, tail))
                : room > 0
                    ? (-31 - width, r + 0.6f * Layout.TagHeight + Apart, new Vector2(width + 36, 8))
                    : (-31 - width, beside, new Vector2(width + 16, tail))
            : Math.Abs(fromMiddle) < NearDistance
                ? PlaceTowardsCentre(Math.Max(beyondWord, r + Apart), BelowSign - (Layout.Y - r), new(-14, 30))
                : PlaceTowardsCentre(beyondWord, r - (Layout.ChatBubbleOffsetY ?? r + 18) - height, new(12, height + 15));
        Node.Box = Box.InParent(x, y, width, height);
        Node.Get<DrawingView>().Drawing = new SpeechBubble(tip.X, tip.Y);

        (float X, float Y, Vector2 Tip) PlaceTowardsCentre(float distance, float top, Vector2 end) =>
            fromMiddle > 0 ? (r - distance - width, top, end with { X = width - end.X }) : (r + distance, top, end);
    }
}
