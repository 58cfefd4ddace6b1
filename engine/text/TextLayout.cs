using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text broken into lines and runs for one style and width. Made when the text changes, not when it is drawn.
/// </summary>
internal sealed class TextLayout : IDisposable
{
    /// <summary>From one line to the next, as a share of the size.</summary>
    public const float LineHeightFactor = 1.45f;

    // Smaller than this a text that is too wide does not get.
    private const float MinScale = 0.8f, MinAmountScale = 0.4f;

    // A paragraph of more lines is for reading and fills them.
    private const int MaxShortParagraphLines = 4;

    internal sealed class GlyphRun(MeasuredText measuredText, MeasuredText.FontRun fontRun, float x) : IDisposable
    {
        private SKTextBlob? blob;

        public int Start => fontRun.Start;
        public int Length => fontRun.End - fontRun.Start;
        public float X => x;
        public float Width => CharOffsets[^1];
        public Markup.Format Format => fontRun.Format;

        /// <summary>Its letters have colours of their own: they take no outline and no shadow.</summary>
        public bool HasOwnColours => fontRun.HasOwnColours;

        /// <summary>Where each letter begins, and the end of the last one.</summary>
        public float[] CharOffsets { get; } = measuredText.GetCharOffsets(fontRun.Start, fontRun.End);

        /// <summary>Made for the first picture; none when nothing of it is seen.</summary>
        public SKTextBlob? Blob => blob ??= measuredText.Draw(fontRun);

        public void Dispose() => blob?.Dispose();
    }

    internal sealed record Line(int Start, int Length, float Width, List<GlyphRun> Runs)
    {
        public float X { get; set; }
        public float Baseline { get; set; }
    }

    private readonly MeasuredText measuredText;
    private readonly float room;
    private readonly List<MeasuredText> ellipses = [];

    private TextLayout(MeasuredText measuredText, float room) => (this.measuredText, this.room) = (measuredText, room);

    public string Text => measuredText.Text;
    public List<Line> Lines { get; } = [];
    public float FontSize => measuredText.FontSize;
    public float Width { get; private set; }
    public float Height => Lines.Count * FontSize * LineHeightFactor;

    /// <param name="fonts">Has the letters.</param>
    /// <param name="text">With its tags, if they count.</param>
    /// <param name="usesMarkup">False shows them as they stand.</param>
    /// <param name="style">Of letters without tags.</param>
    /// <param name="maxWidth">The widest that a line may get; 0 is no limit.</param>
    /// <param name="wrap">What does not fit goes on in the next line.</param>
    /// <param name="maxLines">The text ends there with dots; 0 is no limit.</param>
    /// <param name="breakAtSentences">A few lines begin with a sentence where that costs none.</param>
    public static TextLayout Make(Fonts fonts, string text, bool usesMarkup, TextStyle style, float maxWidth, bool wrap, int maxLines = 0, bool breakAtSentences = false)
    {
        text = Accents.Compose(text);
        List<Markup.Span> spans = [];
        if (usesMarkup)
        {
            text = Markup.Parse(text, spans);
        }
        else
        {
            spans.Add(new(0, text.Length, default));
        }

        float room = maxWidth > 0 ? maxWidth : float.PositiveInfinity;
        MeasuredText measuredText = new(fonts, text, spans, style);
        if (!wrap && maxWidth > 0)
        {
            measuredText = FitToWidth(measuredText, room, () => new(fonts, text, spans, style with { Weight = FontWeight.Condensed }));
        }

        TextLayout layout = new(measuredText, room);
        layout.BreakLines(wrap, maxLines > 0 ? maxLines : int.MaxValue, breakAtSentences);
        return layout;
    }

    // Too wide: down to 80 %, then condensed and again as large as it fits. What is still too wide ends in dots, but for a
    // sum: the rest of it would pass for another one.
    private static MeasuredText FitToWidth(MeasuredText measuredText, float room, Func<MeasuredText> createCondensed)
    {
        float least = MinScale, most = 0.999f * room / least;
        float width = measuredText.MeasureWidestLine(most);
        if (width > most)
        {
            measuredText.Dispose();
            measuredText = createCondensed();
            bool isSum = measuredText.Text.All(static letter => char.IsAsciiDigit(letter) || letter is ',' or '-' or '+');
            least = isSum ? MinAmountScale : MinScale;
            width = measuredText.MeasureWidestLine(0.999f * room / least);
        }

        if (width > room)
        {
            measuredText.Shrink(Math.Max(least, 0.999f * room / width));
        }

        return measuredText;
    }

    // ---- lines

    private void BreakLines(bool wrap, int maxLines, bool breakAtSentences)
    {
        int start = 0, end = -1, few = 0;
        while (start <= Text.Length && Lines.Count < maxLines)
        {
            if (start > end) // a new paragraph
            {
                end = Text.IndexOf('\n', start);
                end = end < 0 ? Text.Length : end;
                few = wrap && breakAtSentences ? CountLines(start, end) : 0;
            }

            int stop = wrap ? FindLineEnd(start, end) : end;
            if (few is > 1 and <= MaxShortParagraphLines && FindSentenceEnd(start, stop) is > 0 and var sentence && CountLines(sentence, end) < few)
            {
                stop = sentence;
            }

            few--;
            if (Lines.Count == maxLines - 1 ? stop < Text.Length : !wrap && FindOverflow(start, end, room) < end)
            {
                AddTruncatedLine(start, end);
            }
            else
            {
                AddLine(start, stop, null);
            }

            start = SkipSpaces(stop, end);
            start = start == end ? end + 1 : start;
        }
    }

    // The first letter for which there is no room.
    private int FindOverflow(int from, int to, float room)
    {
        float width = 0;
        for (int i = from; i < to; i++)
        {
            width += measuredText.GetCharWidth(i);
            if (width > room && Text[i] != ' ')
            {
                return i;
            }
        }

        return to;
    }

    // At a space where there is one; a letter stays whole, with its marks.
    private int FindLineEnd(int from, int to)
    {
        int end = FindOverflow(from, to, room);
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

    // No further than to one more than a few.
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

    // The last place in a line where a sentence ends and another one begins; numbers and abbreviations have such dots, too.
    private int FindSentenceEnd(int from, int to)
    {
        for (int i = Math.Min(to, Text.Length - 2); i > from + 2; i--)
        {
            if (Text[i] == ' ' && Text[i - 1] is '.' or '!' or '?' && !char.IsUpper(Text[i - 2]) && !char.IsDigit(Text[i - 2]) && !char.IsLower(Text[i + 1]))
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
        to = FindOverflow(from, to, room - ellipsis.MeasureWidestLine(float.PositiveInfinity));
        while (to > from && Text[to - 1] == ' ')
        {
            to--;
        }

        AddLine(from, to, ellipsis);
    }

    // ---- places

    /// <summary>Where a letter begins: x in its line, and the line.</summary>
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

    /// <summary>The letter boundary nearest to a point.</summary>
    public int GetCharIndexAt(float x, float y)
    {
        int at = Math.Clamp((int)((y - (Lines[0].Baseline - FontSize)) / (FontSize * LineHeightFactor)), 0, Lines.Count - 1);
        Line line = Lines[at];
        foreach (GlyphRun run in line.Runs)
        {
            for (int i = 0; i < run.Length; i++)
            {
                if (x < line.X + run.X + (run.CharOffsets[i] + run.CharOffsets[i + 1]) / 2)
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
