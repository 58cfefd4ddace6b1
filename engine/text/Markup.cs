/*
 * Turns text with angle-bracket tags into plain text and a list of spans that say which format
 * applies where. Parse scans the text once and hands what stands between '<' and '>' to ParseTag,
 * which returns the format that applies from there on, or null to leave the tag visible. The stack
 * of open tags, each with the format to return to, is created by Parse and changed by ParseTag, so
 * separate calls share no changing state. MeasuredText later chooses fonts from the spans.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Tags in the game's own texts: colour, bold, italic, underline, size and link. Pass texts that players have typed through
/// <see cref="Escape"/>, so that their tags have no effect.
/// </summary>
public static class Markup
{
    // Replaces '<' in escaped texts.
    private const char LiteralBracket = '\uE000';

    // The game's own texts never nest more tags than this. Deeper tags would change the format, but could not be closed separately.
    private const int MaxDepth = 32;

    /// <summary>
    /// Start and Length count characters of the plain text, not of the tagged source.
    /// </summary>
    internal record struct FormattedSpan(int Start, int Length, Format Format);

    /// <summary>
    /// The default value leaves the text's style as it is; MeasuredText reads Size 0 as the size of
    /// the style. It also merges neighbouring runs whose formats are equal, so a new field takes
    /// part in that comparison.
    /// </summary>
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

    /// <summary>Returns a text whose tags are shown as typed.</summary>
    public static string Escape(string text) => text.Replace('<', LiteralBracket);

    /// <summary>Returns the text without its tags.</summary>
    public static string RemoveTags(string text) => Parse(text, []);

    /// <summary>
    /// Adds spans in text order, without gaps or empty entries, because MeasuredText steps from one
    /// to the next. "a&lt;b&gt;c&lt;/b&gt;" returns "ac" with the spans (0, 1, default) and (1, 1,
    /// bold). An empty result adds no span.
    /// </summary>
    internal static string Parse(string text, List<FormattedSpan> spans)
    {
        StringBuilder plainText = new(text.Length);
        Stack<(string Tag, Format OuterFormat)> openTags = new();
        Format format = default;
        int spanStart = 0;
        for (int i = 0; i < text.Length; i++)
        {
            char character = text[i];
            // If no bracket follows, IndexOfAny gives -1, so end equals i and the '<' is kept as
            // text. It is also kept if another '<' comes first: in "1 < 2 <b>" only the second one
            // opens a tag.
            int end = character == '<' ? text.AsSpan(i + 1).IndexOfAny('<', '>') + i + 1 : i;
            if (end > i && text[end] == '>' && ParseTag(text[(i + 1)..end], format, openTags) is { } newFormat)
            {
                // Must run before the format changes, since the characters collected so far belong
                // to the old one.
                EndSpan();
                format = newFormat;
                i = end;
                continue;
            }

            plainText.Append(character == LiteralBracket ? '<' : character);
        }

        EndSpan();
        return plainText.ToString();

        void EndSpan()
        {
            if (plainText.Length > spanStart)
            {
                spans.Add(new(spanStart, plainText.Length - spanStart, format));
                spanStart = plainText.Length;
            }
        }
    }

    // Returns the format after the tag, or null if this is not a known tag and must be shown as text.
    private static Format? ParseTag(string tag, Format format, Stack<(string Tag, Format OuterFormat)> openTags)
    {
        if (tag.StartsWith('/'))
        {
            string closedTag = tag[1..].ToLowerInvariant();
            if (!openTags.Any(entry => entry.Tag == closedTag))
            {
                // A known closing tag with no open partner is dropped without effect, while an
                // unknown one such as "</x>" stays visible.
                return closedTag is "color" or "b" or "i" or "u" or "size" or "link" or "a" ? format : null;
            }

            Format outerFormat = format;
            // Tags opened inside the closed one end with it: in "<b><i>x</b>y" both entries are
            // popped, and y is neither bold nor italic.
            while (openTags.TryPop(out (string Tag, Format OuterFormat) entry))
            {
                outerFormat = entry.OuterFormat;
                if (entry.Tag == closedTag)
                {
                    break;
                }
            }

            return outerFormat;
        }

        int equals = tag.IndexOf('=');
        string name = (equals < 0 ? tag : tag[..equals]).Trim().ToLowerInvariant();
        string value = equals < 0 ? "" : tag[(equals + 1)..].Trim().Trim('"', '\'');
        Format? newFormat = name switch
        {
            "b" when equals < 0 => format with { Bold = true },
            "i" when equals < 0 => format with { Italic = true },
            "u" when equals < 0 => format with { Underlined = true },
            "color" when ParseColour(value) is { } colour => format with { Colour = colour },
            "size" when float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float size) && size is > 0 and < 200 =>
                format with { Size = size },
            "link" when value.Length > 0 => format with { Link = value, Underlined = true },
            "a" when value.Length > 0 => format with { Link = value, Underlined = true },
            _ when name.StartsWith('#') && ParseColour(name) is { } colour => format with { Colour = colour },
            _ => null,
        };
        if (newFormat != null && openTags.Count < MaxDepth)
        {
            // Keeps the format from before this tag, for the closing tag to restore. "<#FF0000>"
            // is stored as "color", so "</color>" closes it.
            openTags.Push((name.StartsWith('#') ? "color" : name, format));
        }

        return newFormat;
    }

    private static SKColor? ParseColour(string value)
    {
        if (coloursByName.TryGetValue(value, out SKColor namedColour))
        {
            return namedColour;
        }

        // Tags give alpha last but SKColor expects it first, so "#FF000080" becomes "#80FF0000".
        if (!value.StartsWith('#') || !SKColor.TryParse(value.Length == 9 ? $"#{value[7..]}{value[1..7]}" : value, out SKColor colour))
        {
            return null;
        }

        return colour;
    }
}
