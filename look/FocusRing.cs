using SkiaSharp;

namespace Korval.Look;

/// <summary>Shows where the keyboard is; a control's own look draws it last.</summary>
public static class FocusRing
{
    public static void Draw(Painter painter, Control? control, SKRect box, float radius, float alpha, float edgeHeight = 0, bool hasDarkOutline = false)
    {
        if (control is { IsFocused: true } && control.Host.Input.FocusVisible)
        {
            Paint paint = painter.Paint;
            paint.Style = SKPaintStyle.Stroke;
            SKRect around = box.Inset(-5.5f);
            around.Bottom += edgeHeight;
            if (hasDarkOutline)
            {
                paint.StrokeWidth = 9;
                paint.Color = Palette.Ink.Fade(alpha);
                painter.Canvas.DrawRoundRect(around, radius + 5.5f, radius + 5.5f, paint);
            }

            paint.StrokeWidth = 3;
            paint.Color = Palette.Gold2.Fade(alpha);
            painter.Canvas.DrawRoundRect(around, radius + 5.5f, radius + 5.5f, paint);
        }
    }
}
