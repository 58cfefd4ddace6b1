using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Tags in texts of our own: colour, bold, italic, underlined, size and link. A text that a player typed goes through
/// <see cref="Escape"/> first.
/// </summary>
public static class Markup
{
    // Stands for '<' in a text that is shown as typed.
    private const char LiteralBracket = '\uE000';

    // Beyond it a closing tag ends the one that it finds: no text of ours goes so deep.
    private const int MaxDepth = 32;

    internal record struct Span(int Start, int Length, Format Format);

    internal record struct Format(SKColor? Colour, bool Bold, bool Italic, bool Underlined, float Size, string? Link);

    private static readonly Dictionary<string, SKColor> coloursByName = new(StringComparer.OrdinalIgnoreCase)
    {
        ["red"] = SKColor.Parse("#FF7A5C"),
        ["green"] = SKColor.Parse("#5FE3B4"),
        ["yellow"] = SKColor.Parse("#FFC63D"),
        ["orange"] = SKColor.Parse("#FF9A2E"),
        ["blue"] = SKColor.Parse("#7FA4FF"),
        ["white"] = SKColors.White,
        ["black"] = SKColor.Parse("#1C2140"),
        ["gold"] = SKColor.Parse("#FFC63D"),
        ["cyan"] = SKColor.Parse("#6FD8F0"),
        ["grey"] = SKColor.Parse("#B9C4F2"),
        ["gray"] = SKColor.Parse("#B9C4F2"),
    };

    /// <summary>The text as it stands, tags included.</summary>
    public static string Escape(string text) => text.Replace('<', LiteralBracket);

    /// <summary>The letters without their tags.</summary>
    public static string Strip(string text) => Parse(text, []);

    internal static string Parse(string text, List<Span> spans)
    {
        StringBuilder letters = new(text.Length);
        Stack<(string Tag, Format OuterFormat)> open = new();
        Format format = default;
        int start = 0;
        for (int i = 0; i < text.Length; i++)
        {
            char letter = text[i];
            int end = letter == '<' ? text.AsSpan(i + 1).IndexOfAny('<', '>') + i + 1 : i;
            if (end > i && text[end] == '>' && ParseTag(text[(i + 1)..end], format, open) is { } changed)
            {
                Close();
                format = changed;
                i = end;
                continue;
            }

            letters.Append(letter == LiteralBracket ? '<' : letter);
        }

        Close();
        return letters.ToString();

        void Close()
        {
            if (letters.Length > start)
            {
                spans.Add(new(start, letters.Length - start, format));
                start = letters.Length;
            }
        }
    }

    // None: not a tag of ours, so it is text.
    private static Format? ParseTag(string tag, Format format, Stack<(string Tag, Format OuterFormat)> open)
    {
        if (tag.StartsWith('/'))
        {
            string closed = tag[1..].ToLowerInvariant();
            if (!open.Any(entry => entry.Tag == closed))
            {
                return closed is "color" or "b" or "i" or "u" or "size" or "link" or "a" ? format : null;
            }

            Format before = format;
            while (open.TryPop(out (string Tag, Format OuterFormat) entry))
            {
                before = entry.OuterFormat;
                if (entry.Tag == closed)
                {
                    break;
                }
            }

            return before;
        }

        int equals = tag.IndexOf('=');
        string name = (equals < 0 ? tag : tag[..equals]).Trim().ToLowerInvariant();
        string value = equals < 0 ? "" : tag[(equals + 1)..].Trim().Trim('"', '\'');
        Format? next = name switch
        {
            "b" when equals < 0 => format with { Bold = true },
            "i" when equals < 0 => format with { Italic = true },
            "u" when equals < 0 => format with { Underlined = true },
            "color" when ParseColour(value) is { } colour => format with { Colour = colour },
            "size" when float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float size) && size is > 0 and < 200 => format with { Size = size },
            "link" when value.Length > 0 => format with { Link = value, Underlined = true },
            "a" when value.Length > 0 => format with { Link = value, Underlined = true },
            _ when name.StartsWith('#') && ParseColour(name) is { } colour => format with { Colour = colour },
            _ => null,
        };
        if (next != null && open.Count < MaxDepth)
        {
            open.Push((name.StartsWith('#') ? "color" : name, format));
        }

        return next;
    }

    private static SKColor? ParseColour(string value)
    {
        if (coloursByName.TryGetValue(value, out SKColor named))
        {
            return named;
        }

        if (!value.StartsWith('#') || !SKColor.TryParse(value.Length == 9 ? $"#{value[7..]}{value[1..7]}" : value, out SKColor colour))
        {
            return null;
        }

        return colour;
    }
}
