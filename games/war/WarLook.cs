/*
 * Holds what the player sees of this slot: the settings of its three reels and the guide panel
 * with the prize table. Both turn a symbol number into a picture through WarSymbols.Names, so the
 * order of that array ties reels, pictures and prizes together. The prizes here are texts to read;
 * the amount won arrives with the spin result from the server.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.War;

internal static class WarLook
{
    /// <summary>
    /// The reels are 212 wide and start 228 apart, at x 46, 274 and 502, which leaves gaps of 16.
    /// StopDelaySeconds holds three entries, as many as there are reels.
    /// </summary>
    public static readonly ReelSettings Reels = new()
    {
        Reels = [.. Enumerable.Range(0, 3).Select(static reel => new Reel(InParent(46 + 228 * reel, 118, 212, 176), SymbolWidth: 150))],
        SymbolKindCount = WarSymbols.Names.Length,
        GetSymbolDrawing = static symbol => new ArtDrawing("war/" + WarSymbols.Names[symbol]),
        CornerRadius = 12,
        StopDelaySeconds = [0.6, 0.78, 0.96],
        IsBigWinPossible = WarSymbols.IsBigWinPossible,
        WinningCellBackground = new GoldCellBackground(),
        WinningSymbolScale = 1.12f,
        NonWinningSymbolAlpha = 0.45f,
    };

    // ---- guide

    // The prizes for three and for two equal symbols, in the order of the symbols.
    private static readonly (string ThreeOfAKind, string Pair)[] prizes =
    [
        ("Nổ hũ", "× 10"), ("× 100", "× 4"), ("× 50", "× 3"), ("× 30", "× 2"),
        ("× 20", "× 1"), ("× 15", "× 1"), ("× 10", "× 1"), ("× 10", "–"),
    ];

    /// <summary>
    /// The prize rows fill two columns of four: symbol 5 gets x = 349 * 1 and y = 66 * 1. The
    /// second column ends at 349 + 341 = 690, the width of the node.
    /// </summary>
    public static GamePanel MakeGuide() => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine(
            "Chọn mức cược rồi bấm QUAY: ba cột dừng lại trên một dòng. "
            + "Hai hoặc ba hình giống nhau là thắng, ở cột nào cũng được, riêng cặp nỏ thì không. Thưởng tính theo mức cược:"),
        new Node("prizes", InParent(0, 0, 690, 264),
            [.. prizes.Select(static (prize, symbol) => MakePrizeRow(symbol, prize, 349 * (symbol / 4), 66 * (symbol % 4)))]),
        GamePanels.MakeGuideLine("\"Tự quay\" quay liên tục cho đến khi bạn tắt, đổi cược hoặc nổ hũ."));

    /// <summary>
    /// The symbol must be a valid index of Names, so a prize added without a matching name would
    /// throw here.
    /// </summary>
    private static Node MakePrizeRow(int symbol, (string ThreeOfAKind, string Pair) prize, float x, float y) =>
        Ui.Surface("prize", InParent(x, y, 341, 58), new Surface("#10FFFFFF", 12),
            Ui.Picture("symbol", InParent(12, 3, 52, 52), "war/" + WarSymbols.Names[symbol]),
            Ui.Text("count", TextPosition.Left(72, 36).InParent, "Ba", TextStyles.Secondary),
            Ui.Text("three", TextPosition.Right(204, 37, 98).InParent, prize.ThreeOfAKind, TextStyles.Money),
            Ui.Text("count", TextPosition.Left(222, 36).InParent, "Hai", TextStyles.Secondary),
            Ui.Text("two", TextPosition.Right(330, 37, 70).InParent, prize.Pair, TextStyles.Money));
}
