using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// Shows a player's chat message at their seat. A new message replaces the previous one. If the seat's status tag is visible,
/// the bubble moves aside so that it does not cover the tag.
/// </summary>
internal sealed class ChatBubble : Component
{
    private const float SidePadding = 18, TagGap = 8;
    private Routine? hideRoutine;
    private float lastStatusTagWidth; // the width of the status tag for which the bubble was last placed

    public required SeatLayout Layout { get; init; }
    public required TextTag StatusTag { get; init; }

    public void ShowMessage(string text)
    {
        const float LineHeight = 26, VerticalPadding = 10;
        Label label = Node.Get<Label>("text");
        label.Text = text;
        label.Wrap = false;
        label.MaxWidth = 10_000;
        float width = Math.Min(label.PreferredWidth, Layout.MaxChatWidth);
        label.MaxWidth = width + 1;
        label.Wrap = true;
        label.MaxLines = 3;
        UpdateBox(width + 2 * SidePadding, 2 * VerticalPadding + LineHeight * Math.Max(1, label.LineCount));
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

    // ---- position

    /// <param name="X">The left edge of the bubble, relative to the seat.</param>
    /// <param name="Y">The upper edge of the bubble, relative to the seat.</param>
    /// <param name="Tip">The tip of the tail, relative to the bubble. It points at the avatar.</param>
    private readonly record struct Position(float X, float Y, Vector2 Tip);

    private void UpdateBox(float width, float height)
    {
        lastStatusTagWidth = StatusTagWidth;
        Position position = FindPosition(width, height);
        Node.Box = Box.InParent(position.X, position.Y, width, height);
        Node.Get<DrawingView>().Drawing = new SpeechBubble(position.Tip.X, position.Tip.Y);
    }

    // The bubble extends towards the centre of the canvas, where there is room.
    private Position FindPosition(float width, float height)
    {
        const float NearDistance = 300;
        if (!Layout.HasTagAtSide)
        {
            bool isNearCentre = Math.Abs(Layout.X - Host.CanvasWidth / 2) < NearDistance;
            return isNearCentre ? PlaceBelowTableSign(width) : PlaceAboveAvatar(width, height);
        }

        if (Layout.X < NearDistance)
        {
            return PlaceBesideAvatar(height, 2 * Layout.Radius + SeatLayout.SideGap, tipX: -16);
        }

        return lastStatusTagWidth > 0
            ? new(-SeatLayout.SideGap - width, Layout.Radius + 0.6f * Layout.TagHeight + TagGap, new(width + 36, 8))
            : PlaceBesideAvatar(height, -SeatLayout.SideGap - width, tipX: width + 16);
    }

    private Position PlaceBelowTableSign(float width)
    {
        const float TableSignBottom = 64;
        float distance = Math.Max(DistanceFromTag, Layout.Radius + TagGap);
        return PlaceTowardsCentre(width, distance, TableSignBottom - (Layout.Y - Layout.Radius), new(-14, 30));
    }

    private Position PlaceAboveAvatar(float width, float height)
    {
        float offsetY = Layout.ChatBubbleOffsetY ?? Layout.Radius + 18;
        return PlaceTowardsCentre(width, DistanceFromTag, Layout.Radius - offsetY - height, new(12, height + 15));
    }

    private Position PlaceBesideAvatar(float height, float x, float tipX) => Layout.ChatBubbleOffsetY is { } fixedOffsetY
        ? new(x, Layout.Radius - fixedOffsetY - height, new(tipX, height - 4))
        : new(x, Layout.Radius - height / 2, new(tipX, height / 2 + 4));

    // The distance between the centre of the avatar and the bubble, which leaves room for the status tag.
    private float DistanceFromTag => lastStatusTagWidth > 0 ? lastStatusTagWidth / 2 + TagGap : 22;

    /// <param name="distance">The horizontal distance between the centre of the avatar and the bubble.</param>
    /// <param name="tip">The tip of the tail if the bubble lies to the right of the avatar. On the left everything is mirrored.</param>
    private Position PlaceTowardsCentre(float width, float distance, float y, Vector2 tip) => Layout.X > Host.CanvasWidth / 2
        ? new(Layout.Radius - distance - width, y, tip with { X = width - tip.X })
        : new(Layout.Radius + distance, y, tip);
}
