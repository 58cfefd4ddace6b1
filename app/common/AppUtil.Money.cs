using System.Globalization;

namespace Korval.Common;

/// <summary>Formats amounts, always with "," between groups and "." before decimals, whatever the language of the computer.</summary>
public sealed partial class AppUtil
{
    private static readonly CultureInfo invariantCulture = CultureInfo.InvariantCulture;

    /// <summary>Inserts a "," after every three characters, counted from the right. The characters are not checked: -500 becomes -,500.</summary>
    public static string FormatThousands(string digits)
    {
        if (digits.Length < 4)
        {
            return digits;
        }

        System.Text.StringBuilder text = new(digits);
        for (int index = digits.Length - 3; index > 0; index -= 3)
        {
            text.Insert(index, ',');
        }

        return text.ToString();
    }

    public static string FormatThousands(long amount) => FormatThousands(amount.ToString(invariantCulture));

    /// <summary>Parses the result of <see cref="FormatThousands(string)"/>. Throws if the text is not a whole number.</summary>
    public static long ParseThousands(string text) => long.Parse(text.Replace(",", ""), NumberStyles.Integer, invariantCulture);

    /// <summary>Formats an amount as 12K, 3M or 1B. Returns an empty text from a thousand billions on.</summary>
    public static string FormatShortMoney(float value, bool spaced = false) => value switch
    {
        < 1_000 => FormatWholeNumber(value),
        < 1_000_000 => FormatRounded(value / 1_000) + FormatSuffix("K", spaced),
        < 1_000_000_000 => FormatRounded(value / 1_000_000) + FormatSuffix("M", spaced),
        < 1_000_000_000_000 => FormatRounded(value / 1_000_000_000) + FormatSuffix("B", spaced),
        _ => "",
    };

    /// <summary>Like <see cref="FormatShortMoney"/>, but returns an empty text from a billion on.</summary>
    public static string FormatShortMoneyKM(float value, bool spaced = false) => value < 1_000_000_000 ? FormatShortMoney(value, spaced) : "";

    /// <summary>Like <see cref="FormatShortMoneyKM"/>, but millions keep their decimals: 1.5M.</summary>
    public static string FormatShortMoneyFineM(float value, bool spaced = false) => value is >= 1_000_000 and < 1_000_000_000
        ? (value / 1_000_000).ToString("G7", invariantCulture) + FormatSuffix("M", spaced)
        : FormatShortMoneyKM(value, spaced);

    /// <summary>Shortens an amount only if no digit gets lost: 12K and 1.5M, but 1,500. Used for payments and prizes.</summary>
    public static string FormatExactMoney(long value, bool spaced = false) =>
        value % 1_000 == 0 && value < 1_000_000_000 ? FormatShortMoneyFineM(value, spaced) : FormatThousands(value);

    /// <summary>Formats an amount in thousands, with at least two digits: 01K, 2,500K.</summary>
    public static string FormatShortThousands(float value) => value switch
    {
        < 1_000 => FormatWholeNumber(value),
        < 1_000_000_000 => MathF.Round(value / 1_000, MidpointRounding.AwayFromZero).ToString("0,0", invariantCulture) + "K",
        _ => "",
    };

    /// <summary>Formats a number with "," between groups.</summary>
    /// <param name="plainBelowTen">If false, numbers below ten get a leading zero: 05.</param>
    public static string FormatGrouped(long value, bool plainBelowTen = true) =>
        plainBelowTen && value < 10 ? value.ToString(invariantCulture) : value.ToString("0,0", invariantCulture);

    private static string FormatWholeNumber(float value) => FormatThousands(((int)value).ToString(invariantCulture));

    private static string FormatRounded(float value) => MathF.Round(value, MidpointRounding.AwayFromZero).ToString("0", invariantCulture);

    private static string FormatSuffix(string letter, bool spaced) => spaced ? " " + letter : letter;
}
