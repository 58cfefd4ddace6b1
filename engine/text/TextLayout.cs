using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text broken into lines and runs for one style and width. Made when the text changes, not when it is drawn.
/// </summary>
internal sealed class TextLayout : IDisposable
{
    /// <summary>From one line to the next, as a share of the size.</summary>
    public const float LineStep = 1.45f;

    // Smaller than this a text that is too wide does not get.
    private const float Smallest = 0.8f, SmallestSum = 0.4f;

    // A paragraph of more lines is for reading and fills them.
    private const int FewLines = 4;

    internal sealed class Run(Letters letters, Letters.Stretch part, float x) : IDisposable
    {
        private SKTextBlob? blob;

        public int Start => part.Start;
        public int Length => part.End - part.Start;
        public float X => x;
        public float Width => Offsets[^1];
        public Markup.Format Format => part.Format;

        /// <summary>Its letters have colours of their own: they take no outline and no shadow.</summary>
        public bool IsPicture => part.IsPicture;

        /// <summary>Where each letter begins, and the end of the last one.</summary>
        public float[] Offsets { get; } = letters.Offsets(part.Start, part.End);

        /// <summary>Made for the first picture; none when nothing of it is seen.</summary>
        public SKTextBlob? Blob => blob ??= letters.Draw(part);

        public void Dispose() => blob?.Dispose();
    }

    internal sealed record Line(int Start, int Length, float Width, List<Run> Runs)
    {
        public float X { get; set; }
        public float Baseline { get; set; }
    }

    private readonly Letters letters;
    private readonly float room;
    private readonly List<Letters> dots = [];

    private TextLayout(Letters letters, float room) => (this.letters, this.room) = (letters, room);

    public string Letters => letters.Text;
    public List<Line> Lines { get; } = [];
    public float Size => letters.Size;
    public float Width { get; private set; }
    public float Height => Lines.Count * Size * LineStep;

    /// <param name="fonts">Has the letters.</param>
    /// <param name="text">With its tags, if they count.</param>
    /// <param name="tags">False shows them as they stand.</param>
    /// <param name="style">Of letters without tags.</param>
    /// <param name="maximum">The widest that a line may get; 0 is no limit.</param>
    /// <param name="wrap">What does not fit goes on in the next line.</param>
    /// <param name="maximumLines">The text ends there with dots; 0 is no limit.</param>
    /// <param name="sentences">A few lines begin with a sentence where that costs none.</param>
    public static TextLayout Make(Fonts fonts, string text, bool tags, TextStyle style, float maximum, bool wrap, int maximumLines = 0, bool sentences = false)
    {
        text = Accents.Compose(text);
        List<Markup.Span> spans = [];
        if (tags)
        {
            text = Markup.Read(text, spans);
        }
        else
        {
            spans.Add(new(0, text.Length, default));
        }

        float room = maximum > 0 ? maximum : float.PositiveInfinity;
        Letters letters = new(fonts, text, spans, style);
        if (!wrap && maximum > 0)
        {
            letters = Fit(letters, room, () => new(fonts, text, spans, style with { Weight = Weight.Condensed }));
        }

        TextLayout layout = new(letters, room);
        layout.Break(wrap, maximumLines > 0 ? maximumLines : int.MaxValue, sentences);
        return layout;
    }

    // Too wide: down to 80 %, then condensed and again as large as it fits. What is still too wide ends in dots, but for a
    // sum: the rest of it would pass for another one.
    private static Letters Fit(Letters letters, float room, Func<Letters> condensed)
    {
        float least = Smallest, most = 0.999f * room / least;
        float width = letters.Widest(most);
        if (width > most)
        {
            letters.Dispose();
            letters = condensed();
            bool isSum = letters.Text.All(static letter => char.IsAsciiDigit(letter) || letter is ',' or '-' or '+');
            least = isSum ? SmallestSum : Smallest;
            width = letters.Widest(0.999f * room / least);
        }

        if (width > room)
        {
            letters.Shrink(Math.Max(least, 0.999f * room / width));
        }

        return letters;
    }

    // ---- lines

    private void Break(bool wrap, int most, bool sentences)
    {
        int start = 0, end = -1, few = 0;
        while (start <= Letters.Length && Lines.Count < most)
        {
            if (start > end) // a new paragraph
            {
                end = Letters.IndexOf('\n', start);
                end = end < 0 ? Letters.Length : end;
                few = wrap && sentences ? CountLines(start, end) : 0;
            }

            int stop = wrap ? LineEnd(start, end) : end;
            if (few is > 1 and <= FewLines && SentenceEnd(start, stop) is > 0 and var sentence && CountLines(sentence, end) < few)
            {
                stop = sentence;
            }

            few--;
            if (Lines.Count == most - 1 ? stop < Letters.Length : !wrap && Reach(start, end, room) < end)
            {
                AddCut(start, end);
            }
            else
            {
                Add(start, stop, null);
            }

            start = SkipSpaces(stop, end);
            start = start == end ? end + 1 : start;
        }
    }

    // The first letter for which there is no room.
    private int Reach(int from, int to, float room)
    {
        float width = 0;
        for (int i = from; i < to; i++)
        {
            width += letters.WidthOf(i);
            if (width > room && Letters[i] != ' ')
            {
                return i;
            }
        }

        return to;
    }

    // At a space where there is one; a letter stays whole, with its marks.
    private int LineEnd(int from, int to)
    {
        int end = Reach(from, to, room);
        if (end == to)
        {
            return to;
        }

        int space = end > from ? Letters.LastIndexOf(' ', end - 1, end - from) : -1;
        while (space > from && Letters[space - 1] == ' ')
        {
            space--;
        }

        if (space > from)
        {
            return space;
        }

        end = Math.Max(end, from + 1);
        while (end < to && letters.WidthOf(end) == 0)
        {
            end++;
        }

        return end;
    }

    private int SkipSpaces(int from, int end)
    {
        while (from < end && Letters[from] == ' ')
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
            from = SkipSpaces(LineEnd(SkipSpaces(from, end), end), end);
            lines++;
        }
        while (from < end && lines <= FewLines);
        return lines;
    }

    // The last place in a line where a sentence ends and another one begins; numbers and abbreviations have such dots, too.
    private int SentenceEnd(int from, int to)
    {
        for (int i = Math.Min(to, Letters.Length - 2); i > from + 2; i--)
        {
            if (Letters[i] == ' ' && Letters[i - 1] is '.' or '!' or '?' && !char.IsUpper(Letters[i - 2]) && !char.IsDigit(Letters[i - 2]) && !char.IsLower(Letters[i + 1]))
            {
                return i;
            }
        }

        return -1;
    }

    private void Add(int from, int to, Letters? ending)
    {
        List<Run> runs = [];
        float x = 0;
        foreach (Letters.Stretch part in letters.Between(from, to))
        {
            runs.Add(new(letters, part, x));
            x += runs[^1].Width;
        }

        if (ending != null)
        {
            dots.Add(ending);
            runs.Add(new(ending, ending.Between(0, ending.Text.Length).First(), x));
            x += runs[^1].Width;
        }

        Lines.Add(new(from, to - from, x, runs));
        Width = Math.Max(Width, x);
    }

    private void AddCut(int from, int to)
    {
        Letters ending = letters.Dots(from);
        to = Reach(from, to, room - ending.Widest(float.PositiveInfinity));
        while (to > from && Letters[to - 1] == ' ')
        {
            to--;
        }

        Add(from, to, ending);
    }

    // ---- places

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
                run.Dispose();
            }
        }

        letters.Dispose();
        foreach (Letters ending in dots)
        {
            ending.Dispose();
        }
    }
}
