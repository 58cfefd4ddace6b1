/*
 * Holds the fixed appearance of the game: the settings from which the window builds its reels, and
 * the guide panel with its table of prizes. Both rely on PokerHand, the reels to judge whether the
 * first cards are promising and the prize rows to find which cards to light, so a change there
 * affects both.
 */
using Korval.CardTable;
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.MiniPoker;

internal static class MiniPokerLook
{
    /// <summary>
    /// The reels start at x = 46, 193, 340, 487 and 634, with gaps of 7 between them.
    /// StopDelaySeconds has one entry for each reel, 0.18 seconds apart, so a change in the number
    /// of reels needs a change there too.
    /// </summary>
    public static readonly ReelSettings Reels = new()
    {
        Reels = [.. Enumerable.Range(0, 5).Select(static reel => new Reel(InParent(46 + 147 * reel, 122, 140, 236), SymbolWidth: 128))],
        SymbolKindCount = Cards.Count,
        GetSymbolDrawing = static card => CardDeck.Standard.GetFaceDrawing(card),
        SymbolHeightRatio = 1.4f,
        CornerRadius = 14,
        StopDelaySeconds = [1.1, 1.28, 1.46, 1.64, 1.82],
        IsBigWinPossible = PokerHand.IsBigWinPossible,
        GetWinningSymbolDrawing = static card => CardDeck.Standard.GetFaceDrawing(card, isLit: true),
        WinningSymbolScale = 1,
        NonWinningSymbolAlpha = 0.6f,
    };

    /// <summary>
    /// The prizes and sample hands are plain texts, not derived from any rule in the code, so they
    /// have to be kept in step with what is really paid.
    /// </summary>
    public static GamePanel MakeGuide() => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine("Chọn mức cược rồi bấm QUAY: năm cột dừng lại ở năm lá bài. Bài càng đẹp, thưởng càng lớn."),
        MakePrizeRow("Thùng phá sảnh từ 10 đến A", "Nổ hũ", Cards.Parse("10♥ J♥ Q♥ K♥ A♥")),
        MakePrizeRow("Thùng phá sảnh", "× 500", Cards.Parse("5♠ 6♠ 7♠ 8♠ 9♠")),
        MakePrizeRow("Tứ quý", "× 100", Cards.Parse("7♠ 7♣ 7♦ 7♥ Q♠")),
        MakePrizeRow("Cù lũ", "× 30", Cards.Parse("K♠ K♣ K♥ 5♦ 5♥")),
        MakePrizeRow("Thùng", "× 20", Cards.Parse("2♦ 5♦ 7♦ 9♦ K♦")),
        MakePrizeRow("Sảnh", "× 12", Cards.Parse("4♠ 5♣ 6♥ 7♦ 8♠")),
        MakePrizeRow("Sám cô", "× 6", Cards.Parse("J♠ J♦ J♥ 4♣ 9♥")),
        MakePrizeRow("Hai đôi", "× 4", Cards.Parse("9♠ 9♦ 4♥ 4♣ Q♥")),
        MakePrizeRow("Đôi J, Q, K hoặc A", "× 2", Cards.Parse("Q♠ Q♥ 4♠ 7♣ 9♦")),
        GamePanels.MakeGuideLine("Thưởng tính theo mức cược. "
            + "Bật \"Nhanh\" để các cột dừng ngay; \"Tự quay\" quay liên tục cho đến khi bạn tắt, đổi cược hoặc nổ hũ."));

    private static Node MakePrizeRow(string name, string prizeText, int[] cards)
    {
        // The lit cards are worked out from the sample itself. Two pairs such as 9 9 4 4 Q give
        // the indexes 0 to 3, so the queen is dimmed to 0.4; a flush has no equal ranks and stays
        // fully lit.
        int[] winningIndexes = PokerHand.FindWinningIndexes(cards);
        return Ui.Surface("worth", InParent(0, 0, 690, 62), new Surface("#10FFFFFF", 12),
            Ui.Group("cards", InParent(10, 5, 210, 52), [.. cards.Select((card, i) =>
                new Node("card", InParent(41 * i, 0, 37, 52), new DrawingView(CardDeck.Standard.GetFaceDrawing(card)))
                    .WithAlpha(winningIndexes.Contains(i) ? 1 : 0.4f))]),
            Ui.Text("name", TextPosition.Left(236, 39).InParent, name, TextStyles.Name),
            Ui.Text("times", TextPosition.Right(672, 39).InParent, prizeText, TextStyles.Money));
    }
}
