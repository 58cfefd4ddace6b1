using SkiaSharp;

namespace Korval.Look;

public enum ButtonColour { Gold, Blue, Red, Jade, Grey }

internal static class ButtonColours
{
    public static Fill Face(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.GoldFace,
        ButtonColour.Blue => "#6F86E8 #3D50B8@42 #2F3F9C",
        ButtonColour.Red => "#FF7A5C #E23A2E@42 #C32428",
        ButtonColour.Jade => "#5FE3B4 #17A67F@42 #0F8C6C",
        _ => "#5A628C #464D75 #3E4468",
    };

    public static SKColor Lip(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.Gold4,
        ButtonColour.Blue => Palette.Navy,
        ButtonColour.Red => Palette.Red4,
        ButtonColour.Jade => Palette.Jade4,
        _ => SKColor.Parse("#262B4A"),
    };
}

/// <summary>A button's lip and face in every state. Its other children ("label", "icon") move with the face.</summary>
public sealed class ButtonLook : ControlLook
{
    private static readonly SKColor dark = SKColor.Parse("#1A0A20");
    private static readonly SKColor pale = SKColor.Parse("#A0A8CC");
    private Raster? lip, face, pressedLip;
    private (ButtonLip Lip, ButtonLip PressedLip, ButtonFace Face) drawings;
    private (ButtonColour, SKSize)? drawnFor;
    private ControlState state;
    private float down, downTo, lit, litTo;

    public ButtonLook() { }

    public ButtonLook(ButtonColour colour, bool round = false) => (Colour, Round) = (colour, round);

    public ButtonColour Colour { get; set; }

    public bool Round { get; set; }

    /// <summary>Moves with the face.</summary>
    private Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    private float Radius(SKRect box) => Round ? box.Height / 2 : Math.Min(18, 0.28f * box.Height);

    private float Depth(SKRect box) => Round ? 0.12f * box.Height / 2 : box.Height < 56 ? 4 : 6;

    protected override void OnState(ControlState now, bool atOnce)
    {
        state = now;
        if (Content is { } content)
        {
            content.Veil = now == ControlState.Waiting ? 1 : 0;
            GreyOut(content, now == ControlState.Disabled);
        }

        float to = now == ControlState.Pressed ? 1 : 0, light = now == ControlState.Hover ? 1 : 0;
        if (atOnce)
        {
            Node.StopTweens("light");
            lit = light;
        }
        else if (light != litTo)
        {
            Node.Animate("light", () => lit, light, Motion.ButtonLight, value => lit = value);
        }

        litTo = light;
        if (atOnce)
        {
            Node.StopTweens("press");
            SetDown(to);
        }
        else if (to != downTo)
        {
            Node.Animate("press", () => down, to, to > 0 ? Motion.ButtonDown : Motion.ButtonUp, SetDown)
                .With(to > 0 ? Ease.Linear : Ease.QuadOut);
        }

        downTo = to;
    }

    private static void GreyOut(Node content, bool grey)
    {
        foreach (Label label in content.All<Label>(hiddenToo: true))
        {
            label.Muted = grey ? pale : null;
        }

        foreach (Picture icon in content.All<Picture>(hiddenToo: true))
        {
            icon.Muted = grey && icon.Colour != null ? pale : null;
        }
    }

    private void SetDown(float value)
    {
        down = value;
        Content?.Lift = new(0, -value * (Depth(new(0, 0, Node.Width, Node.Height)) - 2));
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = Radius(box), depth = Depth(box);
        ButtonColour colour = state is ControlState.Disabled or ControlState.Waiting ? ButtonColour.Grey : Colour;
        if (drawnFor != (colour, box.Size))
        {
            drawnFor = (colour, box.Size);
            drawings = (new(colour, radius, depth, Shadow: true), new(colour, radius, depth, Shadow: false), new(colour, radius, Shine: !Round));
        }

        lip = painter.Pictures.Get(lip, drawings.Lip, box.Width, box.Height, painter.Scale);
        if (down < 0.5f)
        {
            painter.Draw(lip, box, alpha);
        }
        else
        {
            pressedLip = painter.Pictures.Get(pressedLip, drawings.PressedLip, box.Width, box.Height, painter.Scale);
            painter.Draw(pressedLip, box, alpha);
        }

        SKRect at = box.Moved(0, down * (depth - 2));
        face = painter.Pictures.Get(face, drawings.Face, box.Width, box.Height, painter.Scale);
        painter.Draw(face, at, alpha);

        Veil(dark, 0.2f * down);
        Veil(SKColors.White, 0.1f * lit);

        if (state == ControlState.Waiting)
        {
            Ring.DrawTurning(painter, at.MidX, at.MidY, Math.Min(18, box.Height * 0.28f), alpha, Node.Host.Now);
        }

        FocusRing.Draw(painter, Node.TryGet<Control>(), box, radius, alpha, depth);

        void Veil(SKColor veil, float strength)
        {
            if (strength > 0)
            {
                Paint paint = painter.Paint;
                paint.Color = veil.Fade(strength * alpha);
                painter.Canvas.DrawRoundRect(at, radius, radius, paint);
            }
        }
    }
}

/// <summary>The lip below a button, with the shadow that it throws.</summary>
internal sealed record ButtonLip(ButtonColour Colour, float Radius, float Depth, bool Shadow) : Drawing
{
    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, Depth, width, height + Depth);
        if (Shadow)
        {
            canvas.Shadow(box, Radius, 5, 5, 0.42f);
        }

        canvas.Round(box, Radius, Colour.Lip());
    }
}

internal sealed record ButtonFace(ButtonColour Colour, float Radius, bool Shine = true) : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Round(box, Radius, Colour.Face());
        if (Shine && Colour != ButtonColour.Grey)
        {
            SKRect shine = new(6, 5, width - 6, height * 0.44f);
            canvas.Round(shine, Math.Min(Radius - 5, shine.Height / 2), "#57FFFFFF #0FFFFFFF");
        }

        canvas.RoundLine(box.Inset(1.5f), Radius - 1.5f, "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF", 3, Colour == ButtonColour.Grey ? 0.7f : 1);
    }
}
