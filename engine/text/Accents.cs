using System.Text;

namespace Korval.Engine;

/// <summary>
/// Combines letters with the accents that follow them. Some keyboards and servers send an accent as a separate character, but
/// fonts and length limits expect one character for both. (string.Normalize needs a library that some computers lack.)
/// </summary>
internal static class Accents
{
    private const string ToneMarks = "\u0300\u0301\u0303\u0309\u0323";

    // Each vowel without a tone, followed by the vowel with each of the five tones.
    private static readonly string[] vowelsWithTones =
    [
        "aàáãảạ", "âầấẫẩậ", "ăằắẵẳặ", "eèéẽẻẹ", "êềếễểệ", "iìíĩỉị", "oòóõỏọ", "ôồốỗổộ", "ơờớỡởợ", "uùúũủụ", "ưừứữửự", "yỳýỹỷỵ",
    ];

    // A vowel, a combining mark, and the character that they form.
    private static readonly string[] vowelCompositions = ["a\u0302â", "a\u0306ă", "e\u0302ê", "o\u0302ô", "o\u031Bơ", "u\u031Bư"];

    public static string Compose(string text)
    {
        if (text.AsSpan().IndexOfAnyInRange('\u0300', '\u0323') < 0)
        {
            return text;
        }

        StringBuilder composed = new(text.Length);
        foreach (char letter in text)
        {
            if (letter is >= '\u0300' and <= '\u0323' && composed.Length > 0 && Combine(composed[^1], letter) is { } combined)
            {
                composed[^1] = combined;
            }
            else
            {
                composed.Append(letter);
            }
        }

        return composed.ToString();
    }

    private static char? Combine(char letter, char mark)
    {
        char lowerLetter = char.ToLowerInvariant(letter);
        string? row = Array.Find(vowelsWithTones, row => row.Contains(lowerLetter));
        if (row == null)
        {
            return null;
        }

        int currentTone = row.IndexOf(lowerLetter);
        int newTone = ToneMarks.IndexOf(mark) + 1;
        if (newTone == 0)
        {
            char? markedVowel = Array.Find(vowelCompositions, entry => entry[0] == row[0] && entry[1] == mark)?[2];
            row = Array.Find(vowelsWithTones, other => other[0] == markedVowel);
            newTone = currentTone;
        }
        else if (currentTone > 0)
        {
            return null; // the letter already has a tone
        }

        if (row == null)
        {
            return null;
        }

        return lowerLetter == letter ? row[newTone] : char.ToUpperInvariant(row[newTone]);
    }
}
