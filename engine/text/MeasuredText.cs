using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text with the font and width of each character. Characters are measured when they are first needed, so a long text
/// of which only one line is shown costs little.
/// </summary>
internal sealed class MeasuredText(Fonts fonts, string text, List<Markup.FormattedSpan> spans, TextStyle style) : IDisposable
{
    /// <summary>Consecutive characters in the same font and format.</summary>
    /// <param name="HasOwnColours">Whether the font brings its own colours, as emoji fonts do.</param>
    internal readonly record struct FontRun(int Start, int End, SKFont Font, Markup.Format Format, bool HasOwnColours);

    private const int ChunkLength = 256;

    // Stands for the second half of a surrogate pair, and for characters that only change how their neighbours look.
    private const ushort InvisibleGlyph = ushort.MaxValue;

    private readonly ushort[] glyphs = new ushort[text.Length];
    private readonly float[] charWidths = new float[text.Length];
    private readonly List<FontRun> fontRuns = [];
    private readonly Dictionary<(nint Typeface, float Size, bool Italic), SKFont> fontCache = [];
    private float scale = 1;
    private int measuredLength;
    private int spanIndex;

    public string Text => text;
    public float FontSize => style.Size * scale;

    public float GetCharWidth(int charIndex)
    {
        while (charIndex >= measuredLength)
        {
            MeasureNextChunk();
        }

        return charWidths[charIndex];
    }

    /// <summary>Returns the width of the widest line. Stops measuring once the width exceeds <paramref name="widthLimit"/>.</summary>
    public float MeasureWidestLine(float widthLimit)
    {
        float widest = 0, width = 0;
        for (int i = 0; i < text.Length && widest <= widthLimit; i++)
        {
            width = text[i] == '\n' ? 0 : width + GetCharWidth(i);
            widest = Math.Max(widest, width);
        }

        return widest;
    }

    /// <summary>Multiplies the size of all characters by a factor below 1.</summary>
    public void Shrink(float factor)
    {
        scale *= factor;
        foreach (SKFont font in fontCache.Values)
        {
            font.Size *= factor;
        }

        for (int i = 0; i < measuredLength; i++)
        {
            charWidths[i] *= factor;
        }
    }

    /// <summary>Returns the font runs within a part of the text. Runs that reach beyond the part are cut.</summary>
    public IEnumerable<FontRun> GetFontRuns(int from, int to)
    {
        while (measuredLength < to)
        {
            MeasureNextChunk();
        }

        int low = 0, high = fontRuns.Count; // binary search: a long text has many runs, and this is called for each line
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (fontRuns[middle].End <= from)
            {
                low = middle + 1;
            }
            else
            {
                high = middle;
            }
        }

        for (; low < fontRuns.Count && fontRuns[low].Start < to; low++)
        {
            FontRun run = fontRuns[low];
            yield return run with { Start = Math.Max(from, run.Start), End = Math.Min(to, run.End) };
        }
    }

    /// <summary>Returns the x position at which each character of a part of the text begins, and finally where the last one ends.</summary>
    public float[] GetCharOffsets(int from, int to)
    {
        float[] offsets = new float[to - from + 1];
        for (int i = from; i < to; i++)
        {
            offsets[i - from + 1] = offsets[i - from] + charWidths[i];
        }

        return offsets;
    }

    /// <summary>Returns the glyphs of a run, ready to be drawn, or null if none is visible.</summary>
    public SKTextBlob? CreateTextBlob(FontRun run)
    {
        int length = run.End - run.Start, count = 0;
        Span<ushort> visibleGlyphs = length <= ChunkLength ? stackalloc ushort[length] : new ushort[length];
        foreach (ushort glyph in glyphs.AsSpan(run.Start, length))
        {
            if (glyph != InvisibleGlyph)
            {
                visibleGlyphs[count++] = glyph;
            }
        }

        return count == 0 ? null : SKTextBlob.Create(MemoryMarshal.AsBytes(visibleGlyphs[..count]), SKTextEncoding.GlyphId, run.Font);
    }

    /// <summary>Creates three dots in the format of the given character.</summary>
    public MeasuredText CreateEllipsis(int charIndex)
    {
        Markup.Format format = spans.FindLast(span => span.Start <= charIndex).Format;
        MeasuredText ellipsis = new(fonts, "...", [new(0, 3, format)], style);
        ellipsis.Shrink(scale);
        return ellipsis;
    }

    private void MeasureNextChunk()
    {
        while (spans[spanIndex].Start + spans[spanIndex].Length <= measuredLength)
        {
            spanIndex++;
        }

        Markup.Format format = spans[spanIndex].Format;
        int end = Math.Min(spans[spanIndex].Start + spans[spanIndex].Length, measuredLength + ChunkLength);
        SKFont styleFont = GetFont(format);
        ReadOnlySpan<char> chunk = text.AsSpan(measuredLength, end - measuredLength);
        Span<ushort> chunkGlyphs = glyphs.AsSpan(measuredLength, chunk.Length);
        if (chunk.IndexOfAnyInRange('\uD800', '\uDFFF') < 0)
        {
            styleFont.GetGlyphs(chunk, chunkGlyphs);
            if (!chunkGlyphs.Contains((ushort)0))
            {
                styleFont.GetGlyphWidths(chunkGlyphs, charWidths.AsSpan(measuredLength, chunk.Length), [], null);
                AddFontRun(measuredLength, end, styleFont, format, hasOwnColours: false);
                measuredLength = end;
                return;
            }
        }

        while (measuredLength < end) // the second half of a surrogate pair can lie beyond the chunk
        {
            Rune.DecodeFromUtf16(text.AsSpan(measuredLength), out Rune rune, out int length);
            MeasureRune(rune, length, styleFont, format);
            measuredLength += length;
        }
    }

    private void MeasureRune(Rune rune, int length, SKFont styleFont, Markup.Format format)
    {
        SKFont font = styleFont;
        ushort glyph = styleFont.GetGlyph(rune.Value);
        bool hasOwnColours = false;
        if (glyph == 0 && Rune.IsWhiteSpace(rune) && rune.Value is not ('\r' or '\n'))
        {
            glyph = styleFont.GetGlyph(' ');
        }
        else if (glyph == 0 && IsInvisible(rune))
        {
            glyph = InvisibleGlyph;
        }
        else if (glyph == 0 && fonts.FindSystemFont(rune.Value) is { } face)
        {
            font = GetFont(face, format);
            glyph = font.GetGlyph(rune.Value);

            // CBDT, COLR and sbix are the tables of colour fonts.
            hasOwnColours = face.TryGetTableTags(out uint[] tags)
                && Array.Exists(tags, static tag => tag is 0x43424454 or 0x434F4C52 or 0x73626978);
        }
        else if (glyph == 0)
        {
            glyph = styleFont.GetGlyph('\u2022'); // no font has this character, so a bullet stands for it
        }

        glyphs[measuredLength] = glyph;
        if (length == 2)
        {
            glyphs[measuredLength + 1] = InvisibleGlyph;
        }

        if (glyph != InvisibleGlyph)
        {
            font.GetGlyphWidths([glyph], charWidths.AsSpan(measuredLength, 1), [], null);
        }

        AddFontRun(measuredLength, measuredLength + length, font, format, hasOwnColours);
    }

    // Whether a character only changes how its neighbours look, such as a joiner, a variation selector or the skin tone of an emoji.
    private static bool IsInvisible(Rune letter) =>
        letter.Value is >= 0x1F3FB and <= 0x1F3FF or >= 0xFE00 and <= 0xFE0F
        || Rune.GetUnicodeCategory(letter) is UnicodeCategory.Format or UnicodeCategory.Control;

    private void AddFontRun(int start, int end, SKFont font, Markup.Format format, bool hasOwnColours)
    {
        if (fontRuns.Count > 0 && fontRuns[^1] is var last && last.Font == font && last.Format == format)
        {
            fontRuns[^1] = last with { End = end };
        }
        else
        {
            fontRuns.Add(new(start, end, font, format, hasOwnColours));
        }
    }

    private SKFont GetFont(Markup.Format format)
    {
        FontWeight weight = style.Weight;
        if (format.Bold && weight < FontWeight.ExtraBold)
        {
            weight = style.BoldWeight ?? (weight == FontWeight.Bold ? FontWeight.ExtraBold : FontWeight.Bold);
        }

        return GetFont(fonts[weight], format);
    }

    private SKFont GetFont(SKTypeface face, Markup.Format format)
    {
        float size = format.Size > 0 ? format.Size : style.Size;
        (nint, float, bool) key = (face.Handle, size, format.Italic);
        if (!fontCache.TryGetValue(key, out SKFont? font))
        {
            font = Fonts.CreateFont(face, size * scale, format.Italic);
            fontCache[key] = font;
        }

        return font;
    }

    public void Dispose()
    {
        foreach (SKFont font in fontCache.Values)
        {
            font.Dispose();
        }
    }
}
