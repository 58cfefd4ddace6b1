using SkiaSharp;

namespace Korval.Look;

/// <summary>Something else that can be pressed: a tile, a row, a name. It rises under the mouse and gives way when pressed.</summary>
public sealed class PressLook : ControlLook
{
    private float hoverProgress;

    /// <summary>How far it rises under the mouse.</summary>
    public float HoverRise { get; set; }
    public float PressedScale { get; set; } = 0.97f;

    /// <summary>It is so many times as large under the mouse.</summary>
    public float HoverScale { get; set; } = 1;

    /// <summary>Shines under the mouse: a picture behind it.</summary>
    public Node? Glow { get; init; }

    /// <summary>How much of it is seen while it cannot be used.</summary>
    public float DisabledAlpha { get; set; } = 0.5f;

    /// <summary>The white that a row under the mouse gets, from 0 to 1.</summary>
    public float Light { get; set; }
    public float Radius { get; set; } = 12;

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        bool off = state is ControlState.Disabled or ControlState.Waiting, pressed = state == ControlState.Pressed;
        float to = pressed || state == ControlState.Hover ? 1 : 0;
        Node.Transparency = off ? 1 - DisabledAlpha : 0;
        if (immediately)
        {
            Node.StopTweens("over");
            Node.StopTweens("zoom");
            SetHoverProgress(to);
            Node.Zoom = 1;
            return;
        }

        Node.Animate("over", () => hoverProgress, to, 0.12, SetHoverProgress);
        Node.ZoomTo(pressed ? PressedScale : to > 0 ? HoverScale : 1, pressed ? AnimationSeconds.ButtonDown : AnimationSeconds.ButtonUp);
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
            Paint paint = painter.Paint;
            paint.Color = SKColors.White.Fade(Light * hoverProgress * alpha);
            painter.Canvas.DrawRoundRect(box, Radius, Radius, paint);
        }

        float inside = FillsListWidth ? 7 : 0;
        FocusRing.Draw(painter, Node.TryGet<Control>(), box.Inset(inside), Radius - inside, alpha);
    }

    // Beside a row as wide as its list a ring would be cut off.
    private bool FillsListWidth => Node.TryGet<Control>() is { IsFocused: true } && Node.FindUpwards<ScrollView>() is { IsHorizontal: false } list && Node.Width > list.Node.Width - 10;
}

/// <summary>A text that can be pressed: underlined under the mouse and with the keyboard's focus.</summary>
internal sealed class TextButtonLook : ControlLook
{
    private ControlState state;

    protected override void OnStateChanged(ControlState now, bool immediately)
    {
        state = now;
        Node.Get<Label>().DisabledColour = now is ControlState.Disabled or ControlState.Waiting ? Palette.Placeholder : null;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Label label = Node.Get<Label>();
        if (state is ControlState.Hover or ControlState.Pressed || Node.Get<Control>() is { IsFocused: true } && Host.Input.FocusVisible)
        {
            Paint paint = painter.Paint;
            paint.Color = label.Style.Fill.FirstColour.Fade(alpha);
            painter.Canvas.DrawRect(0, box.MidY + 0.36f * label.Style.Size + 3, box.Width, 2, paint);
        }
    }
}
