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
        label.Text = text;
        label.Wrap = false;
        label.MaxWidth = 10_000;
        float width = Math.Min(label.PreferredWidth, Layout.MaxChatWidth);
        label.MaxWidth = width + 1;
        label.Wrap = true;
        label.MaxLines = 3;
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

            // The bubble slides to its new position instead of jumping.
            Node.DrawOffset += new Vector2(previousBox.X - Node.Box.X, Node.Box.Y - previousBox.Y);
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
        float avatarRadius = Layout.Radius;
        float tagDistance = lastStatusTagWidth > 0 ? lastStatusTagWidth / 2 + TagGap : 22;
        float distanceFromCentre = Layout.X - Host.CanvasWidth / 2;
        (float sideY, float tailY) = Layout.ChatBubbleOffsetY is { } fixedOffsetY
            ? (avatarRadius - fixedOffsetY - height, height - 4)
            : (avatarRadius - height / 2, height / 2 + 4);
        float x, y;
        Vector2 tip;
        if (!Layout.HasTagAtSide && Math.Abs(distanceFromCentre) < NearDistance)
        {
            float distance = Math.Max(tagDistance, avatarRadius + TagGap);
            (x, y, tip) = PlaceTowardsCentre(distance, TableSignBottom - (Layout.Y - avatarRadius), new(-14, 30));
        }
        else if (!Layout.HasTagAtSide)
        {
            float offsetY = Layout.ChatBubbleOffsetY ?? avatarRadius + 18;
            (x, y, tip) = PlaceTowardsCentre(tagDistance, avatarRadius - offsetY - height, new(12, height + 15));
        }
        else if (Layout.X < NearDistance)
        {
            x = 2 * avatarRadius + 31;
            y = sideY;
            tip = new(-16, tailY);
        }
        else if (lastStatusTagWidth > 0)
        {
            x = -31 - width;
            y = avatarRadius + 0.6f * Layout.TagHeight + TagGap;
            tip = new(width + 36, 8);
        }
        else
        {
            x = -31 - width;
            y = sideY;
            tip = new(width + 16, tailY);
        }

        Node.Box = Box.InParent(x, y, width, height);
        Node.Get<DrawingView>().Drawing = new SpeechBubble(tip.X, tip.Y);

        (float X, float Y, Vector2 Tip) PlaceTowardsCentre(float distance, float top, Vector2 tailTip) => distanceFromCentre > 0
            ? (avatarRadius - distance - width, top, tailTip with { X = width - tailTip.X })
            : (avatarRadius + distance, top, tailTip);
    }
}
