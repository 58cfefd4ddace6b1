using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Passed to components when they draw. It provides a canvas in the component's own coordinates, and the stored pictures of
/// drawings.
/// </summary>
public sealed class Painter(PictureCache pictures)
{
    private static readonly SKSamplingOptions smoothSampling = new(SKFilterMode.Linear, SKMipmapMode.None);
    private static readonly SKSamplingOptions nearestSampling = SKSamplingOptions.Default;
    private static readonly SKSamplingOptions mipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    public Canvas Canvas { get; } = new();

    public PictureCache Pictures => pictures;

    /// <summary>A new paint, which fills shapes with white.</summary>
    public Paint NewPaint => new();

    /// <summary>Pixels of the window per unit of the node that is being drawn.</summary>
    public float Scale { get; internal set; } = 1;

    /// <summary>True if there is no graphics card, so that the processor draws.</summary>
    internal bool IsSoftwareRendering { get; set; }

    /// <summary>Draws a stored picture into a box. Its margin for shadows and glows lies outside the box.</summary>
    public void Draw(Raster raster, SKRect box, float alpha, SKColorFilter? filter = null)
    {
        if (raster.Image is not { } image)
        {
            return;
        }

        Paint paint = new() { Color = SKColors.White.WithAlpha((byte)(alpha * 255 + 0.5f)), ColorFilter = filter };
        float marginY = raster.Margin * box.Height / raster.Height;
        float marginX = raster.FixedSideWidth > 0 ? marginY : raster.Margin * box.Width / raster.Width;
        SKRect target = new(box.Left - marginX, box.Top - marginY, box.Right + marginX, box.Bottom + marginY);
        SKRectI opaqueArea = raster.Silhouette?.OpaqueArea ?? default;
        if (raster.FixedSideWidth > 0)
        {
            float fixedSideFraction = (raster.Margin + raster.FixedSideWidth) / (2 * raster.Margin + raster.Width);
            Canvas.DrawStretched(image, fixedSideFraction, target, paint, opaqueArea);
            return;
        }

        SKSamplingOptions sampling = raster.Drawing.HasOnlySoftEdges ? nearestSampling : smoothSampling;

        // A picture that is shown much smaller than its own size needs mipmaps, or it would flicker.
        bool isShrunk = image.Width > target.Width * Scale * 1.6f;
        if (isShrunk)
        {
            sampling = mipmapSampling;
        }

        if (!Canvas.IsRotated || raster.Silhouette is not { } silhouette)
        {
            Canvas.DrawImage(image, target, sampling, paint, opaqueArea);
            return;
        }

        int saved = Canvas.Save();
        Canvas.Translate(target.Left, target.Top);
        Canvas.Scale(target.Width / image.Width, target.Height / image.Height);
        Canvas.LimitVisibleArea(image.Width / 2f, image.Height / 2f, silhouette.Radius);
        if (IsSoftwareRendering && !isShrunk && silhouette.Outline is { } outline)
        {
            Canvas.ClipPath(outline, antialias: false);
        }

        Canvas.DrawImage(image, SKRect.Create(image.Width, image.Height), sampling, paint);
        Canvas.RestoreToCount(saved);
    }
}
