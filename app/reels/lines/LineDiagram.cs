using SkiaSharp;

namespace Korval.Reels;

/// <summary>A small picture of the cells with a line through some of them: in the chooser and in guides.</summary>
/// <param name="Cells">Down the first reel, then down the second.</param>
/// <param name="Colour">Of the line.</param>
/// <param name="Thickness">Of the line.</param>
public sealed record LineDiagram(IReadOnlyList<int> Cells, SKColor Colour, float Thickness = 5) : Drawing
{
    private const int RowCount = 3;

    /// <summary>Its width, and from one to the next.</summary>
    public (float Size, float Step) Cell { get; init; } = (18, 21);

    /// <summary>How bright the cells are.</summary>
    public float Light { get; init; } = 0.26f;

    /// <summary>A line round the line.</summary>
    public (SKColor Colour, float Width) Edge { get; init; }

    public override float Margin => Edge.Width + 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        (float size, float step) = Cell;
        for (int i = 0; i < Cells.Count * RowCount; i++)
        {
            canvas.FillRoundRect(SKRect.Create(i / RowCount * step, i % RowCount * step, size, size), size / 5, SKColors.White.Fade(Light));
        }

        using SKPathBuilder way = new();
        for (int i = 0; i < Cells.Count; i++)
        {
            float x = Cells[i] / RowCount * step + size / 2, y = Cells[i] % RowCount * step + size / 2;
            if (i == 0)
            {
                way.MoveTo(x, y);
            }
            else
            {
                way.LineTo(x, y);
            }
        }

        using SKPath path = way.Detach();
        using SKPaint paint = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        if (Edge.Width > 0)
        {
            (paint.Color, paint.StrokeWidth) = (Edge.Colour, Thickness + 2 * Edge.Width);
            canvas.DrawPath(path, paint);
        }

        (paint.Color, paint.StrokeWidth) = (Colour, Thickness);
        canvas.DrawPath(path, paint);
    }
}
