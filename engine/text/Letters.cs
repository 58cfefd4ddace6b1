using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A text in its fonts. A letter is measured when it is first asked for, so that a text that is cut after a line costs a
/// line.
/// </summary>
internal sealed class Letters(Fonts fonts, string text, List<Markup.Span> spans, TextStyle style) : IDisposable
{
    /// <summary>Letters that follow each other in one font.</summary>
    /// <param name="IsPicture">The font has colours of its own.</param>
    internal readonly record struct Stretch(int Start, int End, SKFont Font, Markup.Format Format, bool IsPicture);

    private const int AtOnce = 256;

    // The second half of a pair, and what only says how its neighbours look.
    private const ushort Unseen = ushort.MaxValue;

    private readonly ushort[] glyphs = new ushort[text.Length];
    private readonly float[] widths = new float[text.Length];
    private readonly List<Stretch> stretches = [];
    private readonly Dictionary<(nint Face, float Size, bool Italic), SKFont> used = [];
    private float share = 1;
    private int measured;
    private int span;

    public string Text => text;
    public float Size => style.Size * share;

    public float WidthOf(int letter)
    {
        while (letter >= measured)
        {
            Measure();
        }

        return widths[letter];
    }

    /// <summary>The width of the widest line; beyond <paramref name="enough"/> it is not looked at further.</summary>
    public float Widest(float enough)
    {
        float widest = 0, width = 0;
        for (int i = 0; i < text.Length && widest <= enough; i++)
        {
            width = text[i] == '\n' ? 0 : width + WidthOf(i);
            widest = Math.Max(widest, width);
        }

        return widest;
    }

    /// <summary>Makes all letters smaller.</summary>
    public void Shrink(float to)
    {
        share *= to;
        foreach (SKFont font in used.Values)
        {
            font.Size *= to;
        }

        for (int i = 0; i < measured; i++)
        {
            widths[i] *= to;
        }
    }

    /// <summary>The stretches that a part of the text goes through, cut to it.</summary>
    public IEnumerable<Stretch> Between(int from, int to)
    {
        while (measured < to)
        {
            Measure();
        }

        int low = 0, high = stretches.Count; // a long text has many, and each of its lines asks
        while (low < high)
        {
            int middle = (low + high) / 2;
            (low, high) = stretches[middle].End <= from ? (middle + 1, high) : (low, middle);
        }

        for (; low < stretches.Count && stretches[low].Start < to; low++)
        {
            Stretch stretch = stretches[low];
            yield return stretch with { Start = Math.Max(from, stretch.Start), End = Math.Min(to, stretch.End) };
        }
    }

    /// <summary>Where each letter of a part begins, and the end of the last one.</summary>
    public float[] Offsets(int from, int to)
    {
        float[] offsets = new float[to - from + 1];
        for (int i = from; i < to; i++)
        {
            offsets[i - from + 1] = offsets[i - from] + widths[i];
        }

        return offsets;
    }

    /// <summary>What is drawn for a part; none when nothing of it is seen.</summary>
    public SKTextBlob? Draw(Stretch part)
    {
        int length = part.End - part.Start, count = 0;
        Span<ushort> seen = length <= AtOnce ? stackalloc ushort[length] : new ushort[length];
        foreach (ushort glyph in glyphs.AsSpan(part.Start, length))
        {
            if (glyph != Unseen)
            {
                seen[count++] = glyph;
            }
        }

        return count == 0 ? null : SKTextBlob.Create(MemoryMarshal.AsBytes(seen[..count]), SKTextEncoding.GlyphId, part.Font);
    }

    /// <summary>Three dots that look like a letter of this text.</summary>
    public Letters Dots(int letter)
    {
        Markup.Format format = spans.FindLast(span => span.Start <= letter).Format;
        Letters dots = new(fonts, "...", [new(0, 3, format)], style);
        dots.Shrink(share);
        return dots;
    }

    private void Measure()
    {
        while (spans[span].Start + spans[span].Length <= measured)
        {
            span++;
        }

        Markup.Format format = spans[span].Format;
        int end = Math.Min(spans[span].Start + spans[span].Length, measured + AtOnce);
        SKFont own = FontOf(format);
        ReadOnlySpan<char> part = text.AsSpan(measured, end - measured);
        Span<ushort> found = glyphs.AsSpan(measured, part.Length);
        if (part.IndexOfAnyInRange('\uD800', '\uDFFF') < 0)
        {
            own.GetGlyphs(part, found);
            if (!found.Contains((ushort)0))
            {
                own.GetGlyphWidths(found, widths.AsSpan(measured, part.Length), [], null);
                Add(measured, end, own, format, isPicture: false);
                measured = end;
                return;
            }
        }

        while (measured < end) // the last one may reach over the end with its second half
        {
            Rune.DecodeFromUtf16(text.AsSpan(measured), out Rune letter, out int length);
            MeasureOne(letter, length, own, format);
            measured += length;
        }
    }

    private void MeasureOne(Rune letter, int length, SKFont own, Markup.Format format)
    {
        SKFont font = own;
        ushort glyph = own.GetGlyph(letter.Value);
        bool isPicture = false;
        if (glyph == 0 && Rune.IsWhiteSpace(letter) && letter.Value is not ('\r' or '\n'))
        {
            glyph = own.GetGlyph(' ');
        }
        else if (glyph == 0 && IsUnseen(letter))
        {
            glyph = Unseen;
        }
        else if (glyph == 0 && fonts.Other(letter.Value) is { } face)
        {
            font = FontOf(face, format);
            glyph = font.GetGlyph(letter.Value);
            isPicture = face.TryGetTableTags(out uint[] tags) && Array.Exists(tags, static tag => tag is 0x43424454 or 0x434F4C52 or 0x73626978); // CBDT, COLR, sbix
        }
        else if (glyph == 0)
        {
            glyph = own.GetGlyph('\u2022'); // no font has it: a dot says that something stands here
        }

        glyphs[measured] = glyph;
        if (length == 2)
        {
            glyphs[measured + 1] = Unseen;
        }

        if (glyph != Unseen)
        {
            font.GetGlyphWidths([glyph], widths.AsSpan(measured, 1), [], null);
        }

        Add(measured, measured + length, font, format, isPicture);
    }

    // Joiners, choices between two forms of a letter, shades of skin.
    private static bool IsUnseen(Rune letter) =>
        letter.Value is >= 0x1F3FB and <= 0x1F3FF or >= 0xFE00 and <= 0xFE0F || Rune.GetUnicodeCategory(letter) is UnicodeCategory.Format or UnicodeCategory.Control;

    private void Add(int start, int end, SKFont font, Markup.Format format, bool isPicture)
    {
        if (stretches.Count > 0 && stretches[^1] is var last && last.Font == font && last.Format == format)
        {
            stretches[^1] = last with { End = end };
        }
        else
        {
            stretches.Add(new(start, end, font, format, isPicture));
        }
    }

    private SKFont FontOf(Markup.Format format)
    {
        Weight weight = format.Bold && style.Weight < Weight.ExtraBold ? style.Strong ?? (style.Weight == Weight.Bold ? Weight.ExtraBold : Weight.Bold) : style.Weight;
        return FontOf(fonts[weight], format);
    }

    private SKFont FontOf(SKTypeface face, Markup.Format format)
    {
        float size = format.Size > 0 ? format.Size : style.Size;
        (nint, float, bool) key = (face.Handle, size, format.Italic);
        return used.TryGetValue(key, out SKFont? font) ? font : used[key] = Fonts.Make(face, size * share, format.Italic);
    }

    public void Dispose()
    {
        foreach (SKFont font in used.Values)
        {
            font.Dispose();
        }
    }
}
