using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.War;

internal static class WarLook
{
    private const float Width = 760, Height = 470;

    private static readonly ReelPlan reels = new()
    {
        Reels = [.. Enumerable.Range(0, 3).Select(static reel => new Reel(In(46 + 228 * reel, 118, 212, 176), Size: 150))],
        Symbols = Banners.Names.Length,
        Face = static symbol => new ArtDrawing("war/" + Banners.Names[symbol]),
        Radius = 12,
        Rests = [0.6, 0.78, 0.96],
        Tempts = Banners.IsPromising,
        Gold = new GoldCell(),
        Grows = 1.12f,
        Others = 0.45f,
    };

    public static Node Make()
    {
        MiniGameOneLineSlot game = new();
        return GameWindow.Make(game, new()
        {
            Title = "War",
            Box = On(473, 245, Width, Height),
            Picture = "war/window",
            Panels =
            [
                Guide(),
                GameLists.History(WarGame.Info.Key),
                GameLists.BestWins("GUMMY.GLORY_BOARD", GloryLineData.ReadGreat),
            ],
            Parts =
            [
                PotLabel.Make(In(220, 42, 320, 48), WarGame.Info.Key, 29, out game.pot),
                ReelSet.Make(All, reels, out game.reels),
                ResultLine.Make(In(190, 322, 380, 42), out game.result),
                BetTabs.Make(In(34, 383, 230, 52), 4, game.ChangeBet, out game.bets),
                Ui.Button("automatic", In(280, 382, 186, 54), "Tự quay", ButtonColour.Blue, game.SetAutomatic, "auto").As(out game.automatic),
                Ui.Button("spin", In(482, 382, 244, 54), "QUAY", clicked: game.turns.Start).As(out game.spin),
                WinBanner.Make(Width, Height, out game.banner, middle: 206, reaches: 374),
            ],
        }).With(game.turns);
    }

    // ---- the guide: what three and what two of a kind bring

    private static readonly (string Three, string Two)[] prizes =
    [
        ("Nổ hũ", "× 10"), ("× 100", "× 4"), ("× 50", "× 3"), ("× 30", "× 2"), ("× 20", "× 1"), ("× 15", "× 1"), ("× 10", "× 1"), ("× 10", "–"),
    ];

    private static GamePanel Guide() => GameLists.Guide(
        GameLists.GuideLine("# Cách chơi"),
        GameLists.GuideLine("Chọn mức cược rồi bấm QUAY: ba cột dừng lại trên một dòng. Hai hoặc ba hình giống nhau là thắng, ở cột nào cũng được, riêng cặp nỏ thì không. Thưởng tính theo mức cược:"),
        new Node("prizes", In(0, 0, 690, 264), [.. prizes.Select(static (prize, symbol) => Prize(symbol, prize, 349 * (symbol / 4), 66 * (symbol % 4)))]),
        GameLists.GuideLine("\"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ."));

    private static Node Prize(int symbol, (string Three, string Two) prize, float x, float y) => Ui.Surface("prize", In(x, y, 341, 58), new Surface("#10FFFFFF", 12),
        Ui.Picture("symbol", In(12, 3, 52, 52), "war/" + Banners.Names[symbol]),
        Ui.Text("count", TextPlace.Left(72, 36).Inside, "Ba", Texts.Secondary),
        Ui.Text("three", TextPlace.Right(204, 37, 98).Inside, prize.Three, Texts.Money),
        Ui.Text("count", TextPlace.Left(222, 36).Inside, "Hai", Texts.Secondary),
        Ui.Text("two", TextPlace.Right(330, 37, 70).Inside, prize.Two, Texts.Money));
}
