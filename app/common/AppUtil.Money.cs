using System.Globalization;

namespace Korval.Common;

/// <summary>Amounts as texts: always "," between groups and "." before decimals, whatever the computer's language.</summary>
public sealed partial class AppUtil
{
    private static readonly CultureInfo invariantCulture = CultureInfo.InvariantCulture;

    /// <summary>"," after every three letters from the right, whatever the letters are: -500 becomes -,500.</summary>
    public static string FormatThousands(string digits)
    {
        if (digits.Length < 4)
        {
            return digits;
        }

        System.Text.StringBuilder text = new(digits);
        for (int at = digits.Length - 3; at > 0; at -= 3)
        {
            text.Insert(at, ',');
        }

        return text.ToString();
    }

    public static string FormatThousands(long amount) => FormatThousands(amount.ToString(invariantCulture));

    /// <summary>Reads back what <see cref="FormatThousands(string)"/> wrote; fails for anything that is no whole number.</summary>
    public static long ParseThousands(string text) => long.Parse(text.Replace(",", ""), NumberStyles.Integer, invariantCulture);

    /// <summary>12K, 3M, 1B; empty from a thousand billions on.</summary>
    public static string FormatShortMoney(float value, bool spaced = false) => value switch
    {
        < 1_000 => FormatWholeNumber(value),
        < 1_000_000 => FormatRounded(value / 1_000) + FormatSuffix("K", spaced),
        < 1_000_000_000 => FormatRounded(value / 1_000_000) + FormatSuffix("M", spaced),
        < 1_000_000_000_000 => FormatRounded(value / 1_000_000_000) + FormatSuffix("B", spaced),
        _ => "",
    };

    /// <summary>As <see cref="FormatShortMoney"/>, but empty from a billion on.</summary>
    public static string FormatShortMoneyKM(float value, bool spaced = false) => value < 1_000_000_000 ? FormatShortMoney(value, spaced) : "";

    /// <summary>As <see cref="FormatShortMoneyKM"/>, but millions keep their fraction: 1.5M.</summary>
    public static string FormatShortMoneyFineM(float value, bool spaced = false) => value is >= 1_000_000 and < 1_000_000_000
        ? (value / 1_000_000).ToString("G7", invariantCulture) + FormatSuffix("M", spaced)
        : FormatShortMoneyKM(value, spaced);

    /// <summary>What is paid or won: short only where nothing gets lost by it, as in 12K and 1.5M, but 1,500.</summary>
    public static string FormatExactMoney(long value, bool spaced = false) =>
        value % 1_000 == 0 && value < 1_000_000_000 ? FormatShortMoneyFineM(value, spaced) : FormatThousands(value);

    /// <summary>Thousands in groups, two digits at least: 01K, 2,500K.</summary>
    public static string FormatShortThousands(float value) => value switch
    {
        < 1_000 => FormatWholeNumber(value),
        < 1_000_000_000 => MathF.Round(value / 1_000, MidpointRounding.AwayFromZero).ToString("0,0", invariantCulture) + "K",
        _ => "",
    };

    /// <summary>In groups with two digits at least: 05; or plain below ten.</summary>
    public static string FormatGrouped(long value, bool plainBelowTen = true) =>
        plainBelowTen && value < 10 ? value.ToString(invariantCulture) : value.ToString("0,0", invariantCulture);

    private static string FormatWholeNumber(float value) => FormatThousands(((int)value).ToString(invariantCulture));

    private static string FormatRounded(float value) => MathF.Round(value, MidpointRounding.AwayFromZero).ToString("0", invariantCulture);

    private static string FormatSuffix(string letter, bool spaced) => spaced ? " " + letter : letter;
}
