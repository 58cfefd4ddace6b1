using System.Globalization;

namespace Korval.Common;

/// <summary>Formats amounts of money, with "," between thousands and "." before decimals, regardless of the computer's language.</summary>
public sealed partial class AppUtil
{
    private static readonly CultureInfo invariantCulture = CultureInfo.InvariantCulture;

    /// <summary>
    /// Inserts a "," between groups of three characters, counted from the right. A minus sign counts as a character: -500 becomes -,500.
    /// </summary>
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

    /// <summary>Rounds an amount and shortens it to 12K, 3M or 1B. Returns an empty text for 1,000 billion or more.</summary>
    public static string FormatShortMoney(float value, bool hasSpace = false) => value switch
    {
        < 1_000 => FormatWholeNumber(value),
        < 1_000_000 => FormatRounded(value / 1_000) + FormatSuffix("K", hasSpace),
        < 1_000_000_000 => FormatRounded(value / 1_000_000) + FormatSuffix("M", hasSpace),
        < 1_000_000_000_000 => FormatRounded(value / 1_000_000_000) + FormatSuffix("B", hasSpace),
        _ => "",
    };

    /// <summary>Like <see cref="FormatShortMoney"/>, but returns an empty text for a billion or more.</summary>
    public static string FormatShortMoneyKM(float value, bool hasSpace = false) =>
        value < 1_000_000_000 ? FormatShortMoney(value, hasSpace) : "";

    /// <summary>Like <see cref="FormatShortMoneyKM"/>, but millions keep their decimals: 1.5M.</summary>
    public static string FormatShortMoneyFineM(float value, bool hasSpace = false) => value is >= 1_000_000 and < 1_000_000_000
        ? (value / 1_000_000).ToString("G7", invariantCulture) + FormatSuffix("M", hasSpace)
        : FormatShortMoneyKM(value, hasSpace);

    /// <summary>Shortens an amount only if no digit gets lost: 12K and 1.5M, but 1,500. Used for payments and prizes.</summary>
    public static string FormatExactMoney(long value, bool hasSpace = false) =>
        value % 1_000 == 0 && value < 1_000_000_000 ? FormatShortMoneyFineM(value, hasSpace) : FormatThousands(value);

    /// <summary>
    /// Formats an amount of 1,000 or more in thousands, with at least two digits: 01K, 2,500K. Returns an empty text for a billion or more.
    /// </summary>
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

    private static string FormatSuffix(string letter, bool hasSpace) => hasSpace ? " " + letter : letter;
}
