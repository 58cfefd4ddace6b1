using SkiaSharp;

namespace Korval.Look;

/// <summary>Shows where the keyboard is; a control's own look draws it last.</summary>
public static class FocusRing
{
    public static void Draw(Painter painter, Control? control, SKRect box, float radius, float alpha, float lip = 0)
    {
        if (control is { IsFocused: true } && control.Host.Input.FocusVisible)
        {
            Paint paint = painter.Paint;
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = 3;
            paint.Color = Palette.Gold2.Fade(alpha);
            SKRect around = box.Inset(-5.5f);
            around.Bottom += lip;
            painter.Canvas.DrawRoundRect(around, radius + 5.5f, radius + 5.5f, paint);
        }
    }
}
