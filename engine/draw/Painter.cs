using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws the tree into a Skia canvas. Components get it with the canvas set to their own box.</summary>
public sealed class Painter(Host host)
{
    private static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear, SKMipmapMode.None);
    private static readonly SKSamplingOptions shrinking = new(SKFilterMode.Linear, SKMipmapMode.Linear);
    private readonly SKPaint paint = new();
    private Matrix3x2 view;

    public SKCanvas Canvas { get; private set; } = null!;

    /// <summary>Pixels of the window for a unit of the canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Pixels of the window for a unit of the node that is being drawn.</summary>
    public float Scale { get; private set; } = 1;

    public Pictures Pictures => host.Pictures;

    /// <summary>A paint to fill in and use at once, so that drawing allocates nothing.</summary>
    public SKPaint Paint
    {
        get
        {
            paint.Reset();
            paint.IsAntialias = true;
            paint.Color = SKColors.White;
            return paint;
        }
    }

    internal void DrawScene(SKCanvas canvas, float pixelsPerUnit, SKPoint corner)
    {
        Canvas = canvas;
        PixelsPerUnit = pixelsPerUnit;
        host.Pictures.BeginFrame(pixelsPerUnit);
        view = Matrix3x2.CreateScale(pixelsPerUnit) * Matrix3x2.CreateTranslation(corner.X, corner.Y);
        int saved = canvas.Save();
        Matrix3x2 identity = Matrix3x2.Identity;
        DrawNode(host.Root, in identity, 1);
        canvas.RestoreToCount(saved);
        Canvas = null!;
    }

    private void DrawNode(Node node, in Matrix3x2 toCanvas, float alpha)
    {
        alpha *= node.Alpha * (1 - node.Veil);
        if (alpha < 0.004f)
        {
            return;
        }

        IReadOnlyList<Component> components = node.Components;
        SKRect box = new(0, 0, node.Width, node.Height);
        bool placed = false;
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (component.Draws && component.IsOn)
            {
                if (!placed)
                {
                    Place(in toCanvas);
                    placed = true;
                }

                Draw(component, box, alpha);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        if (children.Count == 0)
        {
            return;
        }

        int saved = -1;
        if (node.Clip is { IsOn: true } clip)
        {
            saved = Canvas.Save();
            Place(in toCanvas);
            clip.Apply(Canvas, box);
        }

        for (int i = 0; i < children.Count; i++)
        {
            Node child = children[i];
            if (child.ActiveInTree)
            {
                Matrix3x2 there = child.ToParentAsSeen * toCanvas;
                DrawNode(child, in there, alpha);
            }
        }

        if (saved >= 0)
        {
            Canvas.RestoreToCount(saved);
        }
    }

    // What cannot be drawn is left out, and told once instead of in every frame.
    private void Draw(Component component, SKRect box, float alpha)
    {
        int saved = Canvas.SaveCount;
        try
        {
            component.Draw(this, box, alpha);
        }
        catch (Exception fault)
        {
            Canvas.RestoreToCount(saved);
            if (!component.FailsToDraw)
            {
                component.FailsToDraw = true;
                host.Report(component.Node, fault);
            }
        }
    }

    private void Place(in Matrix3x2 toCanvas)
    {
        Matrix3x2 m = toCanvas * view;
        Scale = MathF.Sqrt(Math.Max(m.M11 * m.M11 + m.M12 * m.M12, m.M21 * m.M21 + m.M22 * m.M22));
        SKMatrix matrix = new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
        Canvas.SetMatrix(in matrix);
    }

    /// <summary>Draws a stored picture over a box, with the margin that it was made with.</summary>
    public void Draw(Raster raster, SKRect box, float alpha, SKColorFilter? filter = null)
    {
        if (raster.Image is not { } image)
        {
            return;
        }

        float marginX = raster.Margin * box.Width / raster.Width, marginY = raster.Margin * box.Height / raster.Height;
        SKRect target = new(box.Left - marginX, box.Top - marginY, box.Right + marginX, box.Bottom + marginY);
        SKPaint paint = Paint;
        paint.Color = SKColors.White.WithAlpha((byte)(alpha * 255 + 0.5f));
        paint.ColorFilter = filter;
        // A picture that is shown much smaller than it was made needs its smaller versions.
        bool shrinks = image.Width > target.Width * Scale * 1.6f;
        Canvas.DrawImage(image, target, shrinks ? shrinking : smooth, paint);
    }
}
