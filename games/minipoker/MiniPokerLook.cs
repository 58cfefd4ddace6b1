using Korval.CardTable;
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MiniPoker;

internal static class MiniPokerLook
{
    private const float Width = 820, Height = 560;

    private static readonly ReelSettings reelSettings = new()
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

    public static Node MakeNode()
    {
        MiniPockerrControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Mini Poker",
            Box = OnCanvas(443, 200, Width, Height),
            Picture = "poker/window",
            Panels = [Guide(), GamePanels.History(MiniPokerGame.Info.ServerKey)],
            Content =
            [
                JackpotLabel.MakeNode(InParent(230, 44, 360, 50), MiniPokerGame.Info.ServerKey, 30, out game.jackpotLabel),
                ReelSet.MakeNode(FillParent, reelSettings, out game.reels),
                TurnResultLabel.MakeNode(InParent(170, 388, 480, 46), out game.result),
                BetTabs.MakeNode(InParent(34, 462, 230, 52), 4, game.ChangeBet, out game.betTabs),
                Ui.Text("label", TextPosition.Centre(322, 469).InParent, "Nhanh", new(17, FontWeight.SemiBold, SKColor.Parse("#C9EFE2"))),
                Ui.Switch("quick", InParent(280, 478, 84, 40)).AssignTo(out game.fastSpinToggle),
                Ui.Button("automatic", InParent(380, 457, 176, 62), "Tự quay", ButtonColour.Blue, game.ToggleAutoplay, "auto")
                    .AssignTo(out game.autoplayButton),
                Ui.Button("spin", InParent(572, 457, 214, 62), "QUAY", clicked: game.turns.Start).AssignTo(out game.spinButton),
                WinBanner.MakeNode(Width, Height, out game.banner, centreY: 240, coveredHeight: 446, game.result),
            ],
        }).With(game.turns);
    }

    // The numbers are the card codes of example hands: 0 is the ace of spades, 51 the king of hearts.
    private static GamePanel Guide() => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine("Chọn mức cược rồi bấm QUAY: năm cột dừng lại ở năm lá bài. Bài càng đẹp, thưởng càng lớn."),
        MakePrizeRow("Thùng phá sảnh từ 10 đến A", "Nổ hũ", 48, 49, 50, 51, 39),
        MakePrizeRow("Thùng phá sảnh", "× 500", 4, 5, 6, 7, 8),
        MakePrizeRow("Tứ quý", "× 100", 6, 19, 32, 45, 11),
        MakePrizeRow("Cù lũ", "× 30", 12, 25, 51, 30, 43),
        MakePrizeRow("Thùng", "× 20", 27, 30, 32, 34, 38),
        MakePrizeRow("Sảnh", "× 12", 3, 17, 44, 32, 7),
        MakePrizeRow("Sám cô", "× 6", 10, 36, 49, 16, 47),
        MakePrizeRow("Hai đôi", "× 4", 8, 34, 42, 16, 50),
        MakePrizeRow("Đôi J, Q, K hoặc A", "× 2", 11, 50, 3, 19, 34),
        GamePanels.MakeGuideLine("Thưởng tính theo mức cược. "
            + "Bật \"Nhanh\" để các cột dừng ngay; \"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ."));

    private static Node MakePrizeRow(string name, string prizeText, params int[] cards)
    {
        int[] winningIndexes = PokerHand.FindWinningIndexes(cards);
        return Ui.Surface("worth", InParent(0, 0, 690, 62), new Surface("#10FFFFFF", 12),
            Ui.Group("cards", InParent(10, 5, 210, 52), [.. cards.Select((card, i) =>
                new Node("card", InParent(41 * i, 0, 37, 52), new DrawingView(CardDeck.Standard.GetFaceDrawing(card)))
                    .WithAlpha(winningIndexes.Contains(i) ? 1 : 0.4f))]),
            Ui.Text("name", TextPosition.Left(236, 39).InParent, name, TextStyles.Name),
            Ui.Text("times", TextPosition.Right(672, 39).InParent, prizeText, TextStyles.Money));
    }
}
