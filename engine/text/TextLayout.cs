using System.Text.RegularExpressions;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text divided into lines and font runs for one style and width. It is created when the text changes, not in every frame.
/// </summary>
internal sealed partial class TextLayout : IDisposable
{
    /// <summary>The distance between two baselines, as a multiple of the font size.</summary>
    public const float LineHeightFactor = 1.45f;

    // How far a text can shrink to fit into its width. Amounts can shrink further than other texts.
    private const float MinFontScale = 0.8f, MinFontScaleForAmounts = 0.4f;

    // In paragraphs of up to this number of lines, a line can end early, so that the next sentence begins on a new line.
    private const int MaxShortParagraphLines = 4;

    internal sealed class GlyphRun(MeasuredText measuredText, MeasuredText.FontRun fontRun, float x) : IDisposable
    {
        private SKTextBlob? blob;

        public int Start => fontRun.Start;
        public int Length => fontRun.End - fontRun.Start;
        public float X => x;
        public float Width => CharOffsets[^1];
        public Markup.Format Format => fontRun.Format;

        /// <summary>Whether the font brings its own colours, as emoji fonts do. Such characters get no outline and no shadow.</summary>
        public bool HasOwnColours => fontRun.HasOwnColours;

        /// <summary>The x position at which each character begins, relative to the run, and finally where the last one ends.</summary>
        public float[] CharOffsets { get; } = measuredText.GetCharOffsets(fontRun.Start, fontRun.End);

        /// <summary>The glyphs, ready to be drawn. Created on first use; null if no character is visible.</summary>
        public SKTextBlob? Blob => blob ??= measuredText.CreateTextBlob(fontRun);

        public void Dispose() => blob?.Dispose();
    }

    internal sealed record Line(int Start, int Length, float Width, List<GlyphRun> Runs)
    {
        public float X { get; set; }
        public float Baseline { get; set; }
    }

    private readonly MeasuredText measuredText;
    private readonly float maxLineWidth;
    private readonly List<MeasuredText> ellipses = [];

    private TextLayout(MeasuredText measuredText, float maxLineWidth) =>
        (this.measuredText, this.maxLineWidth) = (measuredText, maxLineWidth);

    private string Text => measuredText.Text;
    public List<Line> Lines { get; } = [];
    public float FontSize => measuredText.FontSize;
    public float Width { get; private set; }
    public float Height => Lines.Count * FontSize * LineHeightFactor;

    /// <param name="text">The text, which can contain markup tags.</param>
    /// <param name="usesMarkup">Whether tags change the look of the text. If false, they are shown as typed.</param>
    /// <param name="style">The style of text outside tags.</param>
    /// <param name="maxWidth">The maximum width of a line; 0 is unlimited.</param>
    /// <param name="wrap">Whether a long line continues in the next one. If false, it shrinks and, if still too long, ends in dots.</param>
    /// <param name="maxLines">The text ends in dots after this number of lines; 0 is unlimited.</param>
    /// <param name="breakAtSentences">
    /// Whether a line of a short paragraph can end early, at the end of a sentence, if this adds no line.
    /// </param>
    public static TextLayout Create(
        Fonts fonts, string text, bool usesMarkup, TextStyle style, float maxWidth, bool wrap,
        int maxLines = 0, bool breakAtSentences = false)
    {
        text = Accents.Compose(text);
        List<Markup.FormattedSpan> spans = [];
        if (usesMarkup)
        {
            text = Markup.Parse(text, spans);
        }
        else
        {
            spans.Add(new(0, text.Length, default));
        }

        float maxLineWidth = maxWidth > 0 ? maxWidth : float.PositiveInfinity;
        MeasuredText measuredText = new(fonts, text, spans, style);
        if (!wrap && maxWidth > 0)
        {
            measuredText = FitToWidth(measuredText, maxLineWidth, () =>
                new(fonts, text, spans, style with { Weight = FontWeight.Condensed }));
        }

        TextLayout layout = new(measuredText, maxLineWidth);
        layout.BreakLines(wrap, maxLines > 0 ? maxLines : int.MaxValue, breakAtSentences);
        return layout;
    }

    // A text that is too wide shrinks to 80 %. If it is still too wide, it changes to the condensed font, which can shrink to 80 %
    // too. After that, its end is replaced by dots. Amounts can shrink to 40 %, because players would misread a shortened amount.
    // That includes amounts after a short word, such as "Theo 25,000,000", and amounts with a unit, such as "25,000K".
    private static MeasuredText FitToWidth(MeasuredText measuredText, float maxLineWidth, Func<MeasuredText> createCondensed)
    {
        float minFontScale = MinFontScale;
        float maxUnscaledWidth = 0.999f * maxLineWidth / minFontScale;
        float width = measuredText.MeasureWidestLine(maxUnscaledWidth);
        if (width > maxUnscaledWidth)
        {
            measuredText.Dispose();
            measuredText = createCondensed();
            minFontScale = AmountRegex().IsMatch(measuredText.Text) ? MinFontScaleForAmounts : MinFontScale;
            width = measuredText.MeasureWidestLine(0.999f * maxLineWidth / minFontScale);
        }

        if (width > maxLineWidth)
        {
            measuredText.Shrink(Math.Max(minFontScale, 0.999f * maxLineWidth / width));
        }

        return measuredText;
    }

    [GeneratedRegex(@"^(\w{1,5} )?[0-9,.+-]+[KMB]?$")]
    private static partial Regex AmountRegex();

    // ---- lines

    private void BreakLines(bool wrap, int maxLines, bool breakAtSentences)
    {
        int lineStart = 0, paragraphEnd = -1, remainingLines = 0;
        while (lineStart <= Text.Length && Lines.Count < maxLines)
        {
            if (lineStart > paragraphEnd)
            {
                paragraphEnd = Text.IndexOf('\n', lineStart);
                paragraphEnd = paragraphEnd < 0 ? Text.Length : paragraphEnd;
                remainingLines = wrap && breakAtSentences ? CountLines(lineStart, paragraphEnd) : 0;
            }

            int lineEnd = wrap ? FindLineEnd(lineStart, paragraphEnd) : paragraphEnd;
            if (remainingLines is > 1 and <= MaxShortParagraphLines)
            {
                int sentenceEnd = FindSentenceEnd(lineStart, lineEnd);
                if (sentenceEnd > 0 && CountLines(sentenceEnd, paragraphEnd) < remainingLines)
                {
                    lineEnd = sentenceEnd;
                }
            }

            remainingLines--;
            bool isTruncated = Lines.Count == maxLines - 1
                ? lineEnd < Text.Length
                : !wrap && FindOverflowIndex(lineStart, paragraphEnd, maxLineWidth) < paragraphEnd;
            if (isTruncated)
            {
                AddTruncatedLine(lineStart, paragraphEnd);
            }
            else
            {
                AddLine(lineStart, lineEnd, null);
            }

            lineStart = SkipSpaces(lineEnd, paragraphEnd);
            lineStart = lineStart == paragraphEnd ? paragraphEnd + 1 : lineStart;
        }
    }

    // Returns the index of the first character that does not fit into the width, or the end of the range if all fit.
    private int FindOverflowIndex(int from, int to, float availableWidth)
    {
        float width = 0;
        for (int i = from; i < to; i++)
        {
            width += measuredText.GetCharWidth(i);
            if (width > availableWidth && Text[i] != ' ')
            {
                return i;
            }
        }

        return to;
    }

    // Returns where a line ends: at a space if possible, otherwise between two characters, but never before a separate accent.
    private int FindLineEnd(int from, int to)
    {
        int end = FindOverflowIndex(from, to, maxLineWidth);
        if (end == to)
        {
            return to;
        }

        int space = end > from ? Text.LastIndexOf(' ', end - 1, end - from) : -1;
        while (space > from && Text[space - 1] == ' ')
        {
            space--;
        }

        if (space > from)
        {
            return space;
        }

        end = Math.Max(end, from + 1);
        while (end < to && measuredText.GetCharWidth(end) == 0)
        {
            end++;
        }

        return end;
    }

    private int SkipSpaces(int from, int end)
    {
        while (from < end && Text[from] == ' ')
        {
            from++;
        }

        return from;
    }

    // Stops counting after MaxShortParagraphLines + 1, because the exact number of lines in a longer paragraph does not matter.
    private int CountLines(int from, int end)
    {
        int lines = 0;
        do
        {
            from = SkipSpaces(FindLineEnd(SkipSpaces(from, end), end), end);
            lines++;
        }
        while (from < end && lines <= MaxShortParagraphLines);
        return lines;
    }

    // Returns the last space in a line at which a sentence ends and the next one begins, or -1. Dots after digits and capitals
    // do not count, since they can belong to numbers and abbreviations.
    private int FindSentenceEnd(int from, int to)
    {
        for (int i = Math.Min(to, Text.Length - 2); i > from + 2; i--)
        {
            bool isSpaceAfterPunctuation = Text[i] == ' ' && Text[i - 1] is '.' or '!' or '?';
            bool isAfterNumberOrAbbreviation = char.IsUpper(Text[i - 2]) || char.IsDigit(Text[i - 2]);
            if (isSpaceAfterPunctuation && !isAfterNumberOrAbbreviation && !char.IsLower(Text[i + 1]))
            {
                return i;
            }
        }

        return -1;
    }

    private void AddLine(int from, int to, MeasuredText? ellipsis)
    {
        List<GlyphRun> runs = [];
        float x = 0;
        foreach (MeasuredText.FontRun part in measuredText.GetFontRuns(from, to))
        {
            runs.Add(new(measuredText, part, x));
            x += runs[^1].Width;
        }

        if (ellipsis != null)
        {
            ellipses.Add(ellipsis);
            runs.Add(new(ellipsis, ellipsis.GetFontRuns(0, ellipsis.Text.Length).First(), x));
            x += runs[^1].Width;
        }

        Lines.Add(new(from, to - from, x, runs));
        Width = Math.Max(Width, x);
    }

    private void AddTruncatedLine(int from, int to)
    {
        MeasuredText ellipsis = measuredText.CreateEllipsis(from);
        to = FindOverflowIndex(from, to, maxLineWidth - ellipsis.MeasureWidestLine(float.PositiveInfinity));
        while (to > from && Text[to - 1] == ' ')
        {
            to--;
        }

        AddLine(from, to, ellipsis);
    }

    // ---- positions

    /// <summary>Returns where a character begins: x within the text's box, and the index of its line.</summary>
    public (float X, int Line) GetPosition(int charIndex)
    {
        for (int i = Lines.Count - 1; i >= 0; i--)
        {
            Line line = Lines[i];
            if (charIndex >= line.Start || i == 0)
            {
                foreach (GlyphRun run in line.Runs)
                {
                    if (charIndex <= run.Start + run.Length)
                    {
                        return (line.X + run.X + run.CharOffsets[Math.Clamp(charIndex - run.Start, 0, run.Length)], i);
                    }
                }

                return (line.X + line.Width, i);
            }
        }

        return (0, 0);
    }

    /// <summary>Returns the boundary between two characters that is nearest to a point.</summary>
    public int GetCharIndexAt(float x, float y)
    {
        int lineIndex = Math.Clamp((int)((y - (Lines[0].Baseline - FontSize)) / (FontSize * LineHeightFactor)), 0, Lines.Count - 1);
        Line line = Lines[lineIndex];
        foreach (GlyphRun run in line.Runs)
        {
            for (int i = 0; i < run.Length; i++)
            {
                // A character without width, such as the second half of an emoji, belongs to the one before it.
                float charWidth = run.CharOffsets[i + 1] - run.CharOffsets[i];
                if (charWidth > 0 && x < line.X + run.X + run.CharOffsets[i] + charWidth / 2)
                {
                    return run.Start + i;
                }
            }
        }

        return line.Start + line.Length;
    }

    public string? GetLinkAt(float x, float y)
    {
        foreach (Line line in Lines)
        {
            if (y > line.Baseline - FontSize * 1.1f && y < line.Baseline + FontSize * 0.35f)
            {
                foreach (GlyphRun run in line.Runs)
                {
                    if (run.Format.Link != null && x >= line.X + run.X && x <= line.X + run.X + run.Width)
                    {
                        return run.Format.Link;
                    }
                }
            }
        }

        return null;
    }

    public void Dispose()
    {
        foreach (Line line in Lines)
        {
            foreach (GlyphRun run in line.Runs)
            {
                run.Dispose();
            }
        }

        measuredText.Dispose();
        foreach (MeasuredText ellipsis in ellipses)
        {
            ellipsis.Dispose();
        }
    }
}
