using System.Globalization;

namespace Korval.Common;

/// <summary>Formats amounts of money, with "," between thousands and "." before decimals, regardless of the computer's language.</summary>
internal static class MoneyFormat
{
    /// <summary>Inserts a "," between groups of three characters, counted from the right.</summary>
    public static string GroupDigits(string digits)
    {
        System.Text.StringBuilder text = new(digits);
        for (int index = digits.Length - 3; index > 0; index -= 3)
        {
            text.Insert(index, ',');
        }

        return text.ToString();
    }

    /// <summary>Rounds an amount and shortens it to thousands (K), millions (M) or billions (B).</summary>
    /// <param name="maxValue">For this amount and all higher ones, the text is empty.</param>
    /// <param name="hasSpace">Whether a space separates the number and the letter.</param>
    public static string Shorten(float value, float maxValue, bool hasSpace, bool keepsDecimalsOfMillions = false)
    {
        if (value >= maxValue)
        {
            return "";
        }

        if (value < 1_000)
        {
            return GroupDigits(((int)value).ToString(CultureInfo.InvariantCulture));
        }

        (float unit, string letter) = value switch
        {
            < 1_000_000 => (1_000, "K"),
            < 1_000_000_000 => (1_000_000, "M"),
            _ => (1_000_000_000f, "B"),
        };
        string number = keepsDecimalsOfMillions && letter == "M"
            ? (value / unit).ToString("G7", CultureInfo.InvariantCulture)
            : MathF.Round(value / unit, MidpointRounding.AwayFromZero).ToString("0", CultureInfo.InvariantCulture);
        return number + (hasSpace ? " " : "") + letter;
    }
}
