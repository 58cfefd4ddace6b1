using SkiaSharp;

namespace Korval.Reels;

/// <summary>A small picture of the reels' cells with a line through them, for guides and for the selection of lines.</summary>
/// <param name="Cells">The cells of the line. Cells are counted from top to bottom, reel by reel.</param>
/// <param name="Colour">The colour of the line.</param>
/// <param name="Thickness">The thickness of the line.</param>
internal sealed record LineDiagram(IReadOnlyList<int> Cells, SKColor Colour, float Thickness = 5) : Drawing
{
    private const int RowCount = 3;

    /// <summary>The width of a cell, and the distance from one cell to the next.</summary>
    public (float Size, float Spacing) CellLayout { get; init; } = (18, 21);

    /// <summary>The opacity of the white cells.</summary>
    public float CellAlpha { get; init; } = 0.26f;

    /// <summary>The outline of the line.</summary>
    public (SKColor Colour, float Width) LineOutline { get; init; }

    public override float Margin => LineOutline.Width + 2;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        (float size, float spacing) = CellLayout;
        for (int i = 0; i < Cells.Count * RowCount; i++)
        {
            SKRect cell = SKRect.Create(i / RowCount * spacing, i % RowCount * spacing, size, size);
            canvas.FillRoundRect(cell, size / 5, SKColors.White.Fade(CellAlpha));
        }

        using SKPathBuilder pathBuilder = new();
        for (int i = 0; i < Cells.Count; i++)
        {
            float x = Cells[i] / RowCount * spacing + size / 2;
            float y = Cells[i] % RowCount * spacing + size / 2;
            if (i == 0)
            {
                pathBuilder.MoveTo(x, y);
            }
            else
            {
                pathBuilder.LineTo(x, y);
            }
        }

        using SKPath path = pathBuilder.Detach();
        using SKPaint paint = new()
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        if (LineOutline.Width > 0)
        {
            paint.Color = LineOutline.Colour;
            paint.StrokeWidth = Thickness + 2 * LineOutline.Width;
            canvas.DrawPath(path, paint);
        }

        paint.Color = Colour;
        paint.StrokeWidth = Thickness;
        canvas.DrawPath(path, paint);
    }
}
