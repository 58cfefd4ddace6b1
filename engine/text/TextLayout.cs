using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text broken into lines and runs for one style and width. Made when the text changes, not when it is drawn.
/// </summary>
internal sealed class TextLayout : IDisposable
{
    /// <summary>From one line to the next, as a share of the size.</summary>
    public const float LineStep = 1.45f;

    internal sealed record Run(int Start, int Length, float X, float Width, SKTextBlob? Blob, SKFont Font, Markup.Format Format, float[] Offsets);

    internal sealed record Line(int Start, int Length, float Width, List<Run> Runs)
    {
        public float X { get; set; }
        public float Baseline { get; set; }
    }

    private readonly List<SKFont> fonts = [];

    private TextLayout(string letters, List<Line> lines, float size)
    {
        Letters = letters;
        Lines = lines;
        Size = size;
        foreach (Line line in lines)
        {
            Width = Math.Max(Width, line.Width);
        }
    }

    public string Letters { get; }
    public List<Line> Lines { get; }
    public float Size { get; }
    public float Width { get; }
    public float Height => Lines.Count * Size * LineStep;

    public static TextLayout Make(Fonts fonts, string text, bool tags, TextStyle style, float maximum, bool wrap, int maximumLines = 0)
    {
        List<Markup.Span> spans = [];
        text = Accents.Compose(text);
        string letters = tags ? Markup.Read(text, spans) : text;
        if (!tags || spans.Count == 0)
        {
            spans = [new(0, letters.Length, default)];
        }

        if (wrap)
        {
            return Break(fonts, letters, spans, style, maximum, maximumLines);
        }

        // Too wide: down to 80 %, then condensed, then cut with dots.
        TextLayout plain = Break(fonts, letters, spans, style, 0, 0);
        if (maximum <= 0 || plain.Width <= maximum)
        {
            return plain;
        }

        float share = Math.Max(0.8f, maximum / plain.Width * 0.995f);
        plain.Dispose();
        TextStyle smaller = style with { Size = style.Size * share };
        TextLayout shrunk = Break(fonts, letters, spans, smaller, 0, 0);
        if (shrunk.Width <= maximum)
        {
            return shrunk;
        }

        shrunk.Dispose();
        TextStyle narrow = smaller with { Weight = Weight.Condensed };
        TextLayout condensed = Break(fonts, letters, spans, narrow, 0, 0);
        for (int keep = letters.Length - 1; condensed.Width > maximum && keep > 0; keep--)
        {
            // Jump close to the place first: names are long only rarely, chat lines often.
            keep = Math.Min(keep, (int)(keep * Math.Max(0.3f, maximum / condensed.Width)) + 3);
            condensed.Dispose();
            string cut = letters[..keep].TrimEnd() + "...";
            condensed = Break(fonts, cut, Cut(spans, keep, cut.Length), narrow, 0, 0);
        }

        return condensed;
    }

    private static List<Markup.Span> Cut(List<Markup.Span> spans, int keep, int length)
    {
        List<Markup.Span> left = [.. spans.Where(span => span.Start == 0 || span.Start < keep)];
        left[^1] = left[^1] with { Length = length - left[^1].Start };
        return left;
    }

    private static TextLayout Break(Fonts fonts, string letters, List<Markup.Span> spans, TextStyle style, float maximum, int maximumLines)
    {
        List<Line> lines = [];
        Dictionary<(Weight, float, bool), SKFont> used = [];
        int start = 0;
        while (start <= letters.Length)
        {
            int end = letters.IndexOf('\n', start);
            end = end < 0 ? letters.Length : end;
            while (true)
            {
                int fit = maximum > 0 ? Fit(start, end) : end;
                lines.Add(MakeLine(start, fit));
                start = fit;
                if (start >= end)
                {
                    break;
                }

                if (letters[start] == ' ')
                {
                    start++; // the space at which the line broke
                }
            }

            start = end + 1;
        }

        TextLayout layout = new(letters, lines, style.Size);
        layout.fonts.AddRange(used.Values);
        if (maximumLines <= 0 || lines.Count <= maximumLines)
        {
            return layout;
        }

        layout.Dispose();
        Line last = lines[maximumLines - 1];
        int keep = Math.Max(last.Start, last.Start + last.Length - 3);
        string cut = letters[..keep].TrimEnd() + "...";
        return Break(fonts, cut, Cut(spans, keep, cut.Length), style, maximum, 0);

        SKFont FontOf(Markup.Format format)
        {
            Weight weight = format.Bold && style.Weight < Weight.ExtraBold ? style.Strong ?? (style.Weight == Weight.Bold ? Weight.ExtraBold : Weight.Bold) : style.Weight;
            float size = format.Size > 0 ? format.Size : style.Size;
            (Weight, float, bool) key = (weight, size, format.Italic);
            return used.TryGetValue(key, out SKFont? font) ? font : used[key] = fonts.Make(weight, size, format.Italic);
        }

        // How many letters of a paragraph fit into a line, broken at a space where there is one.
        int Fit(int from, int to)
        {
            float width = 0;
            int space = -1;
            foreach (Markup.Span span in spans)
            {
                int first = Math.Max(from, span.Start), last = Math.Min(to, span.Start + span.Length);
                if (first >= last)
                {
                    continue;
                }

                float[] widths = Widths(FontOf(span.Format), letters.AsSpan(first, last - first));
                for (int i = first; i < last; i++)
                {
                    if (letters[i] == ' ')
                    {
                        space = i;
                    }

                    width += widths[i - first];
                    if (width > maximum && letters[i] != ' ')
                    {
                        return space > from ? space : Math.Max(i, from + 1);
                    }
                }
            }

            return to;
        }

        Line MakeLine(int from, int to)
        {
            List<Run> runs = [];
            float x = 0;
            foreach (Markup.Span span in spans)
            {
                int first = Math.Max(from, span.Start), last = Math.Min(to, span.Start + span.Length);
                if (first >= last)
                {
                    continue;
                }

                ReadOnlySpan<char> part = letters.AsSpan(first, last - first);
                SKFont font = FontOf(span.Format);
                float[] widths = Widths(font, part);
                float[] offsets = new float[widths.Length + 1];
                for (int i = 0; i < widths.Length; i++)
                {
                    offsets[i + 1] = offsets[i] + widths[i];
                }

                runs.Add(new(first, last - first, x, offsets[^1], SKTextBlob.Create(part, font), font, span.Format, offsets));
                x += offsets[^1];
            }

            return new(from, to - from, x, runs);
        }
    }

    /// <summary>A width for each letter; the second half of a pair has none.</summary>
    private static float[] Widths(SKFont font, ReadOnlySpan<char> letters)
    {
        float[] glyphs = font.GetGlyphWidths(letters);
        if (glyphs.Length == letters.Length)
        {
            return glyphs;
        }

        float[] widths = new float[letters.Length];
        for (int i = 0, glyph = 0; i < letters.Length && glyph < glyphs.Length; i++)
        {
            widths[i] = char.IsLowSurrogate(letters[i]) ? 0 : glyphs[glyph++];
        }

        return widths;
    }

    /// <summary>Where a letter begins: x in its line, and the line.</summary>
    public (float X, int Line) PlaceOf(int letter)
    {
        for (int i = Lines.Count - 1; i >= 0; i--)
        {
            Line line = Lines[i];
            if (letter >= line.Start || i == 0)
            {
                foreach (Run run in line.Runs)
                {
                    if (letter <= run.Start + run.Length)
                    {
                        return (line.X + run.X + run.Offsets[Math.Clamp(letter - run.Start, 0, run.Length)], i);
                    }
                }

                return (line.X + line.Width, i);
            }
        }

        return (0, 0);
    }

    /// <summary>The letter boundary nearest to a point.</summary>
    public int LetterAt(float x, float y)
    {
        int at = Math.Clamp((int)((y - (Lines[0].Baseline - Size)) / (Size * LineStep)), 0, Lines.Count - 1);
        Line line = Lines[at];
        foreach (Run run in line.Runs)
        {
            for (int i = 0; i < run.Length; i++)
            {
                if (x < line.X + run.X + (run.Offsets[i] + run.Offsets[i + 1]) / 2)
                {
                    return run.Start + i;
                }
            }
        }

        return line.Start + line.Length;
    }

    public string? LinkAt(float x, float y)
    {
        foreach (Line line in Lines)
        {
            if (y > line.Baseline - Size * 1.1f && y < line.Baseline + Size * 0.35f)
            {
                foreach (Run run in line.Runs)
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
            foreach (Run run in line.Runs)
            {
                run.Blob?.Dispose();
            }
        }

        foreach (SKFont font in fonts)
        {
            font.Dispose();
        }
    }
}
