using System.Text;

namespace Korval.Engine;

/// <summary>
/// Some keyboards and servers send a letter and its marks one by one. The fonts, and lengths that count letters, want
/// them as one. (The runtime's own way needs a library that not every computer has.)
/// </summary>
internal static class Accents
{
    private const string Tones = "\u0300\u0301\u0303\u0309\u0323";

    // Each without a tone and with the five.
    private static readonly string[] vowels =
    [
        "aàáãảạ", "âầấẫẩậ", "ăằắẵẳặ", "eèéẽẻẹ", "êềếễểệ", "iìíĩỉị", "oòóõỏọ", "ôồốỗổộ", "ơờớỡởợ", "uùúũủụ", "ưừứữửự", "yỳýỹỷỵ",
    ];

    // A vowel, a mark, and what they are together.
    private static readonly string[] markedVowels = ["a\u0302â", "a\u0306ă", "e\u0302ê", "o\u0302ô", "o\u031Bơ", "u\u031Bư"];

    public static string Compose(string text)
    {
        if (text.AsSpan().IndexOfAnyInRange('\u0300', '\u0323') < 0)
        {
            return text;
        }

        StringBuilder letters = new(text.Length);
        foreach (char letter in text)
        {
            if (letter is >= '\u0300' and <= '\u0323' && letters.Length > 0 && Combine(letters[^1], letter) is { } whole)
            {
                letters[^1] = whole;
            }
            else
            {
                letters.Append(letter);
            }
        }

        return letters.ToString();
    }

    private static char? Combine(char letter, char mark)
    {
        char small = char.ToLowerInvariant(letter);
        string? row = Array.Find(vowels, row => row.Contains(small));
        if (row == null)
        {
            return null;
        }

        int tone = row.IndexOf(small), wanted = Tones.IndexOf(mark) + 1;
        if (wanted == 0)
        {
            char? shape = Array.Find(markedVowels, entry => entry[0] == row[0] && entry[1] == mark)?[2];
            row = Array.Find(vowels, other => other[0] == shape);
            wanted = tone;
        }
        else if (tone > 0)
        {
            return null; // it has one already
        }

        return row == null ? null : small == letter ? row[wanted] : char.ToUpperInvariant(row[wanted]);
    }
}
