using SkiaSharp;

namespace Korval.Look;

/// <summary>
/// The look of clickable nodes that are not drawn as buttons, such as tiles, rows and names. The node rises under the mouse and
/// shrinks while it is pressed.
/// </summary>
public sealed class PressableLook : ControlLook
{
    private float hoverProgress;

    /// <summary>How far the node rises while the mouse is over it, in units.</summary>
    public float HoverRise { get; init; }
    public float PressedScale { get; init; } = 0.97f;

    /// <summary>The node's scale while the mouse is over it.</summary>
    public float HoverScale { get; init; } = 1;

    /// <summary>A picture behind the node. It is visible only while the mouse is over the node.</summary>
    public Node? Glow { get; init; }

    /// <summary>The node's opacity while its control is disabled.</summary>
    public float DisabledAlpha { get; init; } = 0.5f;

    /// <summary>The opacity of the white layer over the node while the mouse is over it, from 0 to 1.</summary>
    public float Light { get; init; }
    public float Radius { get; init; } = 12;

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        bool isDisabled = state is ControlState.Disabled or ControlState.Waiting;
        bool isPressed = state == ControlState.Pressed;
        float hoverTarget = isPressed || state == ControlState.Hover ? 1 : 0;
        Node.Transparency = isDisabled ? 1 - DisabledAlpha : 0;
        if (immediately)
        {
            Node.StopTweens("over");
            Node.StopTweens("zoom");
            SetHoverProgress(hoverTarget);
            Node.Zoom = 1;
            return;
        }

        Node.Animate("over", () => hoverProgress, hoverTarget, 0.12, SetHoverProgress);
        if (isPressed)
        {
            Node.ZoomTo(PressedScale, AnimationSeconds.ButtonDown);
        }
        else
        {
            Node.ZoomTo(hoverTarget > 0 ? HoverScale : 1, AnimationSeconds.ButtonUp);
        }
    }

    private void SetHoverProgress(float value)
    {
        hoverProgress = value;
        Node.DrawOffset = new(0, value * HoverRise);
        Glow?.Transparency = 1 - value;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (hoverProgress > 0 && Light > 0)
        {
            Paint paint = painter.NewPaint;
            paint.Color = SKColors.White.Fade(Light * hoverProgress * alpha);
            painter.Canvas.DrawRoundRect(box, Radius, Radius, paint);
        }

        bool isListRow = FillsListWidth;
        float ringInset = isListRow ? 7 : 0;
        FocusRing.Draw(painter, Node.TryGet<Control>(), box.Inset(ringInset), Radius - ringInset, alpha, hasDarkOutline: isListRow);
    }

    // If a row is as wide as its list, the focus ring is drawn inside the row, because the list would cut off a ring around the row.
    private bool FillsListWidth =>
        Node.TryGet<Control>() is { IsFocused: true }
        && Node.FindUpwards<ScrollView>() is { IsHorizontal: false } list
        && Node.Width > list.Node.Width - 10;
}

/// <summary>The look of a clickable text. The text is underlined while the mouse is over it or it has the keyboard focus.</summary>
internal sealed class TextButtonLook : ControlLook
{
    private ControlState state;

    protected override void OnStateChanged(ControlState newState, bool immediately)
    {
        state = newState;
        Node.Get<Label>().DisabledColour = newState is ControlState.Disabled or ControlState.Waiting ? Palette.Placeholder : null;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Label label = Node.Get<Label>();
        if (state is ControlState.Hover or ControlState.Pressed || Node.Get<Control>() is { IsFocused: true } && Host.Input.IsFocusVisible)
        {
            Paint paint = painter.NewPaint;
            paint.Color = label.Style.Fill.FirstColour.Fade(alpha);
            painter.Canvas.DrawRect(0, box.MidY + 0.36f * label.Style.Size + 3, box.Width, 2, paint);
        }
    }
}
