/*
 * Defines the reels of the fruit slot and builds its guide panel; SlotZombie puts both into its
 * window. Reels and guide take the fruits and lines from FruitSymbols, so a fruit index means the
 * same picture in both. The prize texts are matched to the fruits by position alone, so their
 * order must follow FruitSymbols.Names.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Fruits;

internal static class FruitsLook
{
    /// <summary>
    /// The order of the reels sets the cell numbers: the three large reels come first and own cells
    /// 0 to 8, which FruitSymbols.Lines relies on, and the small ones own 9 to 14. StopDelaySeconds
    /// has one entry per reel in the same order.
    /// </summary>
    public static readonly ReelSettings Reels = new()
    {
        Reels =
        [
            .. Enumerable.Range(0, 3).Select(static reel =>
                new Reel(InParent(244 + 176 * reel, 136, 160, 396), SymbolWidth: 114, RowCount: 3)),
            new(InParent(84, 196, 110, 276), SymbolWidth: 80, RowCount: 3),
            new(InParent(806, 196, 110, 276), SymbolWidth: 80, RowCount: 3),
        ],
        SymbolKindCount = FruitSymbols.Names.Length,
        GetSymbolDrawing = static fruit => new ArtDrawing("fruits/" + FruitSymbols.Names[fruit]),
        StopDelaySeconds = [0.3, 0.55, 0.8, 1.05, 1.3],
        IsBigWinPossible = FruitSymbols.IsBigWinPossible,
        WinningCellBackground = new GoldCellBackground(),
        GetWinningSymbolDrawing = static fruit => new ArtDrawing($"fruits/{FruitSymbols.Names[fruit]}-win"),
        WinningSymbolScale = 1.16f,
    };

    // ---- guide

    private static readonly string[] prizes = ["Nổ hũ", "× 100", "× 50", "× 20", "× 10", "× 5", "× 3", "× 2"];

    /// <summary>
    /// Prizes fill two columns of four: fruit 5 gets column 5 / 4 = 1 and row 5 % 4 = 1, so x is
    /// 349 and y is 58.
    /// </summary>
    public static GamePanel MakeGuide() => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine(
            "Chọn mức cược rồi bấm QUAY. Ba quả giống nhau trên một trong năm dòng này là thắng. Thưởng tính theo mức cược:"),
        new Node("lines", InParent(0, 0, 690, 86),
            [.. FruitSymbols.Lines.Select(static (line, i) => MakeLineDiagram(line, 56 + 123 * i))]),
        new Node("prizes", InParent(0, 0, 690, 226),
            [.. prizes.Select(static (prize, fruit) => MakePrizeRow(fruit, prize, 349 * (fruit / 4), 58 * (fruit % 4)))]),
        GamePanels.MakeGuideLine(
            "Hai cột nhỏ chỉ để cổ vũ, không tính thưởng. "
            + "\"Siêu tốc\" quay thật nhanh; \"Tự quay\" dừng khi bạn tắt, đổi cược hoặc nổ hũ."));

    /// <summary>
    /// Cells run down each column first: cell 5 is in column 1, row 2, so it lies at x 32, y 57.
    /// </summary>
    private static Node MakeLineDiagram(int[] line, float x) => Ui.Surface("board", InParent(x, 0, 86, 86), new Surface("#13FFFFFF", 12),
        [.. Enumerable.Range(0, 9).Select(cell =>
        {
            Surface background = new(line.Contains(cell) ? Palette.GoldFace : "#22FFFFFF", 6);
            return Ui.Surface("cell", InParent(7 + 25 * (cell / 3), 7 + 25 * (cell % 3), 22, 22), background);
        })]);

    /// <summary>
    /// The picture is repeated three times because a prize needs three equal fruits.
    /// </summary>
    private static Node MakePrizeRow(int fruit, string prize, float x, float y)
    {
        string picture = "fruits/" + FruitSymbols.Names[fruit];
        return Ui.Surface("prize", InParent(x, y, 341, 50), new Surface("#10FFFFFF", 12),
            Ui.Group("fruits", InParent(12, 3, 160, 44),
                [.. Enumerable.Range(0, 3).Select(i => Ui.Picture("fruit", InParent(50 * i, 0, 44, 44), picture))]),
            Ui.Text("times", TextPosition.Right(323, 33).InParent, prize, TextStyles.Money));
    }
}
