using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.War;

internal static class WarLook
{
    private const float Width = 760, Height = 470;

    private static readonly ReelSettings reels = new()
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

    public static Node MakeNode()
    {
        MiniGameOneLineSlot game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "War",
            Box = OnCanvas(473, 245, Width, Height),
            Picture = "war/window",
            Panels =
            [
                MakeGuide(),
                GamePanels.History(WarGame.Info.ServerKey),
                GamePanels.BestWins("GUMMY.GLORY_BOARD", BestWin.ReadJackpotOrBigWin),
            ],
            Content =
            [
                JackpotLabel.MakeNode(InParent(220, 42, 320, 48), WarGame.Info.ServerKey, 29, out game.jackpotLabel),
                ReelSet.MakeNode(FillParent, reels, out game.reels),
                TurnResultLabel.MakeNode(InParent(190, 322, 380, 42), out game.result),
                BetTabs.MakeNode(InParent(34, 383, 230, 52), 4, game.ChangeBet, out game.betTabs),
                Ui.Button("automatic", InParent(280, 382, 186, 54), "Tự quay", ButtonColour.Blue, game.ToggleAutoplay, "auto")
                    .AssignTo(out game.autoplayButton),
                Ui.Button("spin", InParent(482, 382, 244, 54), "QUAY", clicked: game.turns.Start).AssignTo(out game.spinButton),
                WinBanner.MakeNode(Width, Height, out game.banner, centreY: 206, coveredHeight: 374, game.result),
            ],
        }).With(game.turns);
    }

    // ---- guide

    // The prizes for three and for two equal symbols, in the order of the symbols.
    private static readonly (string ThreeOfAKind, string Pair)[] prizes =
    [
        ("Nổ hũ", "× 10"), ("× 100", "× 4"), ("× 50", "× 3"), ("× 30", "× 2"),
        ("× 20", "× 1"), ("× 15", "× 1"), ("× 10", "× 1"), ("× 10", "–"),
    ];

    private static GamePanel MakeGuide() => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine(
            "Chọn mức cược rồi bấm QUAY: ba cột dừng lại trên một dòng. "
            + "Hai hoặc ba hình giống nhau là thắng, ở cột nào cũng được, riêng cặp nỏ thì không. Thưởng tính theo mức cược:"),
        new Node("prizes", InParent(0, 0, 690, 264),
            [.. prizes.Select(static (prize, symbol) => MakePrizeRow(symbol, prize, 349 * (symbol / 4), 66 * (symbol % 4)))]),
        GamePanels.MakeGuideLine("\"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ."));

    private static Node MakePrizeRow(int symbol, (string ThreeOfAKind, string Pair) prize, float x, float y) =>
        Ui.Surface("prize", InParent(x, y, 341, 58), new Surface("#10FFFFFF", 12),
            Ui.Picture("symbol", InParent(12, 3, 52, 52), "war/" + WarSymbols.Names[symbol]),
            Ui.Text("count", TextPosition.Left(72, 36).InParent, "Ba", TextStyles.Secondary),
            Ui.Text("three", TextPosition.Right(204, 37, 98).InParent, prize.ThreeOfAKind, TextStyles.Money),
            Ui.Text("count", TextPosition.Left(222, 36).InParent, "Hai", TextStyles.Secondary),
            Ui.Text("two", TextPosition.Right(330, 37, 70).InParent, prize.Pair, TextStyles.Money));
}
