using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// Shows a player's chat message at their seat. A new message replaces the previous one. If the seat's status tag is visible,
/// the bubble moves aside so that it does not cover the tag.
/// </summary>
public sealed class ChatBubble : Component
{
    private const float NearDistance = 300, SidePadding = 18, LineHeight = 26;
    private Routine? hideRoutine;
    private float lastStatusTagWidth; // the width of the status tag for which the bubble was last placed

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
        Node.FadeTo(1, AnimationSeconds.ToastFadeIn);
        Node.ScaleTo(1, AnimationSeconds.ToastFadeIn).With(Ease.PopOut);
        hideRoutine = UntilDisabled.After(AnimationSeconds.SpeechBubbleVisible, () => Node.FadeOut(AnimationSeconds.ToastFadeOut));
    }

    protected override void OnUpdate(double seconds)
    {
        if (lastStatusTagWidth != StatusTagWidth)
        {
            Box previousBox = Node.Box;
            UpdateBox(Node.Width, Node.Height);
            Node.DrawOffset += new Vector2(previousBox.X - Node.Box.X, Node.Box.Y - previousBox.Y); // the bubble slides to its new position instead of jumping
            Node.AnimateDrawOffset(default, AnimationSeconds.ToastFadeOut).With(Ease.CubicOut);
        }
    }

    // The space that the status tag needs; 0 while it is hidden. The tag grows by a fifth when it pulses.
    private float StatusTagWidth => StatusTag.IsShown ? 1.2f * StatusTag.Node.Width : 0;

    // The bubble extends towards the centre of the canvas, where there is room. Its tail points at the avatar.
    private void UpdateBox(float width, float height)
    {
        const float TagGap = 8, TableSignBottom = 64;
        lastStatusTagWidth = StatusTagWidth;
        float avatarRadius = Layout.Radius, tagDistance = lastStatusTagWidth > 0 ? lastStatusTagWidth / 2 + TagGap : 22, distanceFromCentre = Layout.X - Host.CanvasWidth / 2;
        (float sideY, float tailY) = Layout.ChatBubbleOffsetY is { } rise ? (avatarRadius - rise - height, height - 4) : (avatarRadius - height / 2, height / 2 + 4);
        (float x, float y, Vector2 tip) = Layout.HasTagAtSide
            ? Layout.X < NearDistance
                ? (2 * avatarRadius + 31, sideY, new Vector2(-16, tailY))
                : lastStatusTagWidth > 0
                    ? (-31 - width, avatarRadius + 0.6f * Layout.TagHeight + TagGap, new Vector2(width + 36, 8))
                    : (-31 - width, sideY, new Vector2(width + 16, tailY))
            : Math.Abs(distanceFromCentre) < NearDistance
                ? PlaceTowardsCentre(Math.Max(tagDistance, avatarRadius + TagGap), TableSignBottom - (Layout.Y - avatarRadius), new(-14, 30))
                : PlaceTowardsCentre(tagDistance, avatarRadius - (Layout.ChatBubbleOffsetY ?? avatarRadius + 18) - height, new(12, height + 15));
        Node.Box = Box.InParent(x, y, width, height);
        Node.Get<DrawingView>().Drawing = new SpeechBubble(tip.X, tip.Y);

        (float X, float Y, Vector2 Tip) PlaceTowardsCentre(float distance, float top, Vector2 tailTip) =>
            distanceFromCentre > 0 ? (avatarRadius - distance - width, top, tailTip with { X = width - tailTip.X }) : (avatarRadius + distance, top, tailTip);
    }
}
