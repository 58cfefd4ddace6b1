using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Passed to components when they draw. It provides a canvas in the component's own coordinates, and the stored pictures of
/// drawings.
/// </summary>
public sealed class Painter(PictureCache pictures, Canvas canvas)
{
    private static readonly SKSamplingOptions smoothSampling = new(SKFilterMode.Linear, SKMipmapMode.None);
    private static readonly SKSamplingOptions nearestSampling = SKSamplingOptions.Default;
    private static readonly SKSamplingOptions mipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    public Canvas Canvas => canvas;

    public PictureCache Pictures => pictures;

    /// <summary>A new paint, which fills shapes with white.</summary>
    public Paint NewPaint => new();

    /// <summary>The number of the window's pixels in one unit of the component's box.</summary>
    public float Scale => canvas.PixelsPerUnit;

    /// <summary>Draws a stored picture into a box. Its margin for shadows and glows lies outside the box.</summary>
    public void Draw(Raster raster, SKRect box, float alpha, SKColorFilter? filter = null)
    {
        if (raster.Image is not { } image)
        {
            return;
        }

        Paint paint = new() { Color = SKColors.White.WithAlpha((byte)(alpha * 255 + 0.5f)), ColorFilter = filter };
        RasterSize size = raster.Size;
        float marginY = raster.Margin * box.Height / size.Height;
        float marginX = size.FixedSideWidth == null ? raster.Margin * box.Width / size.Width : marginY;
        SKRect target = new(box.Left - marginX, box.Top - marginY, box.Right + marginX, box.Bottom + marginY);
        SKRectI opaqueArea = raster.Silhouette?.OpaqueArea ?? default;
        if (size.FixedSideWidth is { } sideWidth)
        {
            float fixedSideFraction = (raster.Margin + sideWidth) / (2 * raster.Margin + size.Width);
            canvas.DrawStretched(image, fixedSideFraction, target, paint, opaqueArea);
            return;
        }

        SKSamplingOptions sampling = raster.Drawing.HasOnlySoftEdges ? nearestSampling : smoothSampling;

        // A picture that is shown much smaller than its own size needs mipmaps, or it would flicker.
        bool isShrunk = image.Width > target.Width * Scale * 1.6f;
        if (isShrunk)
        {
            sampling = mipmapSampling;
        }

        if (!canvas.IsRotated || raster.Silhouette is not { } silhouette)
        {
            canvas.DrawImage(image, target, sampling, paint, opaqueArea);
            return;
        }

        int saved = canvas.Save();
        canvas.Translate(target.Left, target.Top);
        canvas.Scale(target.Width / image.Width, target.Height / image.Height);
        canvas.LimitVisibleArea(image.Width / 2f, image.Height / 2f, silhouette.Radius);
        if (canvas.IsSoftwareRendering && !isShrunk && silhouette.Outline is { } outline)
        {
            canvas.ClipPath(outline, antialias: false);
        }

        canvas.DrawImage(image, SKRect.Create(image.Width, image.Height), sampling, paint);
        canvas.RestoreToCount(saved);
    }
}
