using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text in its fonts. A letter is measured when it is first asked for, so that a text that is cut after a line costs a
/// line.
/// </summary>
internal sealed class MeasuredText(Fonts fonts, string text, List<Markup.Span> spans, TextStyle style) : IDisposable
{
    /// <summary>Letters that follow each other in one font.</summary>
    /// <param name="HasOwnColours">The font has colours of its own.</param>
    internal readonly record struct FontRun(int Start, int End, SKFont Font, Markup.Format Format, bool HasOwnColours);

    private const int ChunkLength = 256;

    // The second half of a pair, and what only says how its neighbours look.
    private const ushort InvisibleGlyph = ushort.MaxValue;

    private readonly ushort[] glyphs = new ushort[text.Length];
    private readonly float[] widths = new float[text.Length];
    private readonly List<FontRun> fontRuns = [];
    private readonly Dictionary<(nint Typeface, float Size, bool Italic), SKFont> fontCache = [];
    private float scale = 1;
    private int measuredLength;
    private int span;

    public string Text => text;
    public float FontSize => style.Size * scale;

    public float GetCharWidth(int charIndex)
    {
        while (charIndex >= measuredLength)
        {
            MeasureNextChunk();
        }

        return widths[charIndex];
    }

    /// <summary>The width of the widest line; beyond <paramref name="widthLimit"/> it is not looked at further.</summary>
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

    /// <summary>Makes all letters smaller.</summary>
    public void Shrink(float to)
    {
        scale *= to;
        foreach (SKFont font in fontCache.Values)
        {
            font.Size *= to;
        }

        for (int i = 0; i < measuredLength; i++)
        {
            widths[i] *= to;
        }
    }

    /// <summary>The stretches that a part of the text goes through, cut to it.</summary>
    public IEnumerable<FontRun> GetFontRuns(int from, int to)
    {
        while (measuredLength < to)
        {
            MeasureNextChunk();
        }

        int low = 0, high = fontRuns.Count; // a long text has many, and each of its lines asks
        while (low < high)
        {
            int middle = (low + high) / 2;
            (low, high) = fontRuns[middle].End <= from ? (middle + 1, high) : (low, middle);
        }

        for (; low < fontRuns.Count && fontRuns[low].Start < to; low++)
        {
            FontRun stretch = fontRuns[low];
            yield return stretch with { Start = Math.Max(from, stretch.Start), End = Math.Min(to, stretch.End) };
        }
    }

    /// <summary>Where each letter of a part begins, and the end of the last one.</summary>
    public float[] GetCharOffsets(int from, int to)
    {
        float[] offsets = new float[to - from + 1];
        for (int i = from; i < to; i++)
        {
            offsets[i - from + 1] = offsets[i - from] + widths[i];
        }

        return offsets;
    }

    /// <summary>What is drawn for a part; none when nothing of it is seen.</summary>
    public SKTextBlob? Draw(FontRun part)
    {
        int length = part.End - part.Start, count = 0;
        Span<ushort> seen = length <= ChunkLength ? stackalloc ushort[length] : new ushort[length];
        foreach (ushort glyph in glyphs.AsSpan(part.Start, length))
        {
            if (glyph != InvisibleGlyph)
            {
                seen[count++] = glyph;
            }
        }

        return count == 0 ? null : SKTextBlob.Create(MemoryMarshal.AsBytes(seen[..count]), SKTextEncoding.GlyphId, part.Font);
    }

    /// <summary>Three dots that look like a letter of this text.</summary>
    public MeasuredText CreateEllipsis(int charIndex)
    {
        Markup.Format format = spans.FindLast(span => span.Start <= charIndex).Format;
        MeasuredText dots = new(fonts, "...", [new(0, 3, format)], style);
        dots.Shrink(scale);
        return dots;
    }

    private void MeasureNextChunk()
    {
        while (spans[span].Start + spans[span].Length <= measuredLength)
        {
            span++;
        }

        Markup.Format format = spans[span].Format;
        int end = Math.Min(spans[span].Start + spans[span].Length, measuredLength + ChunkLength);
        SKFont styleFont = GetFont(format);
        ReadOnlySpan<char> part = text.AsSpan(measuredLength, end - measuredLength);
        Span<ushort> found = glyphs.AsSpan(measuredLength, part.Length);
        if (part.IndexOfAnyInRange('\uD800', '\uDFFF') < 0)
        {
            styleFont.GetGlyphs(part, found);
            if (!found.Contains((ushort)0))
            {
                styleFont.GetGlyphWidths(found, widths.AsSpan(measuredLength, part.Length), [], null);
                AddFontRun(measuredLength, end, styleFont, format, hasOwnColours: false);
                measuredLength = end;
                return;
            }
        }

        while (measuredLength < end) // the last one may reach over the end with its second half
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
            hasOwnColours = face.TryGetTableTags(out uint[] tags) && Array.Exists(tags, static tag => tag is 0x43424454 or 0x434F4C52 or 0x73626978); // CBDT, COLR, sbix
        }
        else if (glyph == 0)
        {
            glyph = styleFont.GetGlyph('\u2022'); // no font has it: a dot says that something stands here
        }

        glyphs[measuredLength] = glyph;
        if (length == 2)
        {
            glyphs[measuredLength + 1] = InvisibleGlyph;
        }

        if (glyph != InvisibleGlyph)
        {
            font.GetGlyphWidths([glyph], widths.AsSpan(measuredLength, 1), [], null);
        }

        AddFontRun(measuredLength, measuredLength + length, font, format, hasOwnColours);
    }

    // Joiners, choices between two forms of a letter, shades of skin.
    private static bool IsInvisible(Rune letter) =>
        letter.Value is >= 0x1F3FB and <= 0x1F3FF or >= 0xFE00 and <= 0xFE0F || Rune.GetUnicodeCategory(letter) is UnicodeCategory.Format or UnicodeCategory.Control;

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
        FontWeight weight = format.Bold && style.Weight < FontWeight.ExtraBold ? style.BoldWeight ?? (style.Weight == FontWeight.Bold ? FontWeight.ExtraBold : FontWeight.Bold) : style.Weight;
        return GetFont(fonts[weight], format);
    }

    private SKFont GetFont(SKTypeface face, Markup.Format format)
    {
        float size = format.Size > 0 ? format.Size : style.Size;
        (nint, float, bool) key = (face.Handle, size, format.Italic);
        return fontCache.TryGetValue(key, out SKFont? font) ? font : fontCache[key] = Fonts.Make(face, size * scale, format.Italic);
    }

    public void Dispose()
    {
        foreach (SKFont font in fontCache.Values)
        {
            font.Dispose();
        }
    }
}
