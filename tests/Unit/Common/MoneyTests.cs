/*
 * Pins down the exact texts that AppUtil makes of amounts of money, shortened, exact or grouped
 * with commas, and the way back from text to number. The tests are tables of inputs and expected
 * texts and share no state.
 */
using Korval.Common;

namespace Korval.Tests.Common;

public sealed class MoneyTests
{
    /// <summary>
    /// The unit is chosen before rounding, so 999,999 becomes "1000K" and not "1M". The half in
    /// 2,500 rounds up to 3K. Amounts beyond a format's range give an empty text, and the negative
    /// one is written out in full.
    /// </summary>
    [Theory]
    [InlineData(0, "0", "0", "0", "0")]
    [InlineData(999, "999", "999", "999", "999")]
    [InlineData(1_000, "1K", "1K", "1K", "01K")]
    [InlineData(2_500, "3K", "3K", "3K", "03K")]
    [InlineData(999_999, "1000K", "1000K", "1000K", "1,000K")]
    [InlineData(1_500_000, "2M", "2M", "1.5M", "1,500K")]
    [InlineData(12_345_678, "12M", "12M", "12.34568M", "12,346K")]
    [InlineData(1_234_567_890, "1B", "", "", "")]
    [InlineData(1e12f, "", "", "", "")]
    [InlineData(-1_500, "-1,500", "-1,500", "-1,500", "-1,500")]
    public void Amounts_are_shortened_in_four_formats(float value, string billions, string millions, string millionsWithDecimals, string thousands) => Assert.Equal(
        (billions, millions, millionsWithDecimals, thousands),
        (AppUtil.FormatShortMoney(value), AppUtil.FormatShortMoneyKM(value), AppUtil.FormatShortMoneyFineM(value), AppUtil.FormatShortThousands(value)));

    /// <summary>
    /// A unit appears only where no digit is lost: 1,500,000 is "1.5M", but 1,234,567 is written
    /// out, and so is 1,500.
    /// </summary>
    [Theory]
    [InlineData(999, "999")]
    [InlineData(1_500, "1,500")]
    [InlineData(2_000, "2K")]
    [InlineData(1_500_000, "1.5M")]
    [InlineData(1_234_567, "1,234,567")]
    [InlineData(2_000_000_000, "2,000,000,000")]
    public void Exact_amounts_are_never_rounded(long value, string text) => Assert.Equal(text, AppUtil.FormatExactMoney(value));

    /// <summary>
    /// The sign counts as a character, so the four characters of "-500" are split before the last
    /// three.
    /// </summary>
    [Theory]
    [InlineData("123", "123")]
    [InlineData("1000", "1,000")]
    [InlineData("1234567", "1,234,567")]
    [InlineData("-500", "-,500")]
    public void Commas_separate_groups_of_three_characters_from_the_right(string digits, string grouped) => Assert.Equal(grouped, AppUtil.FormatThousands(digits));

    [Fact]
    public void Parsing_accepts_grouped_numbers_and_rejects_other_texts()
    {
        Assert.Equal(-1_500, AppUtil.ParseThousands("-1,500"));
        Assert.Throws<FormatException>(() => AppUtil.ParseThousands("12K"));
        // Without plainBelowTen a single digit is padded to two, as in "05".
        Assert.Equal(("05", "5", "1,234,567", "1 K"), (AppUtil.FormatGrouped(5, plainBelowTen: false), AppUtil.FormatGrouped(5), AppUtil.FormatGrouped(1_234_567), AppUtil.FormatShortMoney(1_000, hasSpace: true)));
    }
}
