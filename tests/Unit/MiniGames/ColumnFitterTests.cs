/*
 * Checks how ColumnFitter limits the widths of neighbouring texts, depending on their alignment,
 * their line and their own maximum width.
 */
using Korval.MiniGames;

namespace Korval.Tests.MiniGames;

public sealed class ColumnFitterTests
{
    /// <summary>The columns stand 112 units apart, and 12 units between two texts stay free.</summary>
    [Theory]
    [InlineData(Align.Left, Align.Right, 40, 60, 40, 60)] // both texts fit exactly
    [InlineData(Align.Left, Align.Right, 150, 50, 75, 25)]
    [InlineData(Align.Left, Align.Left, 200, 300, 100, 300)] // the right text grows away from the left one
    [InlineData(Align.Right, Align.Left, 200, 300, 200, 300)]
    [InlineData(Align.Centre, Align.Centre, 200, 200, 100, 100)]
    public void Texts_that_would_overlap_share_the_space(Align left, Align right, float leftWidth, float rightWidth, float expectedLeft, float expectedRight) =>
        Assert.Equal([expectedLeft, expectedRight], GetShownWidths(MakeColumn(0, left), MakeColumn(112, right), leftWidth, rightWidth));

    [Fact]
    public void Texts_on_different_lines_do_not_limit_each_other()
    {
        // The columns differ in the second LineLayout value, so 150 and 80 both fit, although one
        // line would offer only 112 - 12 = 100 units.
        Column<string> upperColumn = MakeColumn(0, Align.Left) with { LineLayout = (20, -10) };
        Column<string> lowerColumn = MakeColumn(112, Align.Right) with { LineLayout = (20, 10) };
        Assert.Equal([150, 80], GetShownWidths(upperColumn, lowerColumn, 150, 80));
        // A column's own MaxWidth still applies: 150 becomes 90.
        Assert.Equal([90, 80], GetShownWidths(upperColumn with { MaxWidth = 90 }, lowerColumn, 150, 80));
    }

    private static Column<string> MakeColumn(float x, Align align) => new("", x, align, static text => text);

    /// <summary>
    /// Takes the smaller of wanted and permitted width, so short texts keep their size. For 150 and
    /// 50, the 100 free units halve both, giving 75 and 25.
    /// </summary>
    private static float[] GetShownWidths(Column<string> left, Column<string> right, float leftWidth, float rightWidth) =>
        [.. ColumnFitter.GetMaxWidths([left, right], [leftWidth, rightWidth]).Zip([leftWidth, rightWidth], Math.Min)];
}
