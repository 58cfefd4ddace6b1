using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The text that a text field shows, arranged in lines. It scrolls so that the caret stays visible: a single line sideways, several lines
/// vertically.
/// </summary>
/// <param name="node">The node of the text field.</param>
/// <param name="leftPadding">The distance of the text from the left edge of the node.</param>
internal sealed class ScrollingText(Node node, TextStyle style, float leftPadding, bool isMultiline) : IDisposable
{
    private const float MultilineTopMargin = 14;
    private readonly float lineHeight = style.Size * TextLayout.LineHeightFactor;
    private TextLayout layout = TextLayout.Create(node.Host.Pictures.Fonts, "", usesMarkup: false, style, 0, isMultiline);
    private (string Text, float MaxWidth)? layoutKey;

    /// <summary>How far the text is scrolled to the left and upwards.</summary>
    public Vector2 Offset { get; private set; }

    private float Left => leftPadding - Offset.X;

    /// <summary>Shows another text.</summary>
    /// <param name="maxWidth">The maximum width of a line; 0 is unlimited. A single line that is longer shrinks.</param>
    public void SetText(string text, float maxWidth)
    {
        if (layoutKey == (text, maxWidth))
        {
            return;
        }

        layoutKey = (text, maxWidth);
        layout.Dispose();
        layout = TextLayout.Create(node.Host.Pictures.Fonts, text, usesMarkup: false, style, maxWidth, isMultiline);
        float top = isMultiline ? MultilineTopMargin : (node.Height - lineHeight) / 2;
        for (int i = 0; i < layout.Lines.Count; i++)
        {
            layout.Lines[i].Baseline = top + (i + 0.5f) * lineHeight + 0.36f * style.Size;
        }
    }

    /// <summary>Scrolls as little as possible to show the caret at a certain index.</summary>
    public void ScrollTo(int caret, float visibleWidth)
    {
        const float CaretWidth = 2;
        (float x, int line) = layout.GetPosition(caret);
        float visibleHeight = Math.Max(lineHeight, node.Height - 2 * MultilineTopMargin);
        Offset = isMultiline
            ? new(0, ScrollIntoView(Offset.Y, line * lineHeight, (line + 1) * lineHeight, visibleHeight, layout.Lines.Count * lineHeight))
            : new(ScrollIntoView(Offset.X, x, x + CaretWidth, visibleWidth, layout.Width + CaretWidth), 0);
    }

    private static float ScrollIntoView(float offset, float start, float end, float visibleLength, float totalLength) =>
        Math.Clamp(Math.Clamp(offset, end - visibleLength, start), 0, Math.Max(0, totalLength - visibleLength));

    /// <summary>Returns the boundary between two characters that is nearest to a point of the node.</summary>
    public int GetCharIndexAt(Vector2 point) => layout.GetCharIndexAt(point.X - Left, point.Y + Offset.Y);

    /// <summary>Returns the index above or below a character.</summary>
    public int GetCharIndexInNextLine(int charIndex, bool isAbove)
    {
        (float x, int line) = layout.GetPosition(charIndex);
        float baseline = layout.Lines[line].Baseline + (isAbove ? -lineHeight : lineHeight);
        return layout.GetCharIndexAt(x, baseline - style.Size / 2);
    }

    // ---- drawing

    public void DrawText(Painter painter, SKColor colour)
    {
        Paint paint = painter.NewPaint;
        paint.Color = colour;
        foreach (TextLayout.Line line in layout.Lines)
        {
            foreach (TextLayout.GlyphRun run in line.Runs.Where(static run => run.Blob != null))
            {
                painter.Canvas.DrawText(run.Blob!, Left + run.X, line.Baseline, paint);
            }
        }
    }

    /// <summary>Draws a bar behind or below some characters, in each of their lines.</summary>
    /// <param name="top">The distance of the upper edge from the baseline; negative values are above it.</param>
    public void DrawBar(Painter painter, int start, int length, float top, float height, SKColor colour)
    {
        Paint paint = painter.NewPaint;
        paint.Color = colour;
        foreach (TextLayout.Line line in layout.Lines)
        {
            int from = Math.Max(start, line.Start);
            int to = Math.Min(start + length, line.Start + line.Length);
            if (from < to)
            {
                float x = layout.GetPosition(from).X;
                painter.Canvas.DrawRect(Left + x, line.Baseline + top, layout.GetPosition(to).X - x, height, paint);
            }
        }
    }

    public void DrawCaret(Painter painter, int caret, SKColor colour)
    {
        (float x, int line) = layout.GetPosition(caret);
        float distanceFromText = x > 0 ? 2 : -3;
        Paint paint = painter.NewPaint;
        paint.Color = colour;
        float top = layout.Lines[line].Baseline - 0.95f * style.Size;
        painter.Canvas.DrawRect(Left + x + distanceFromText, top, 2.5f, 1.2f * style.Size, paint);
    }

    public void Dispose() => layout.Dispose();
}
