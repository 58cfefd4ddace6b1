using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.Fruits;

internal static class FruitsLook
{
    private const float Width = 1000, Height = 740;

    private static readonly ReelPlan reels = new()
    {
        Reels =
        [
            .. Enumerable.Range(0, 3).Select(static reel => new Reel(In(244 + 176 * reel, 136, 160, 396), Size: 114, Rows: 3)),
            new(In(84, 196, 110, 276), Size: 80, Rows: 3),
            new(In(806, 196, 110, 276), Size: 80, Rows: 3),
        ],
        Symbols = Fruit.Names.Length,
        Face = static fruit => new ArtDrawing("fruits/" + Fruit.Names[fruit]),
        Rests = [0.3, 0.55, 0.8, 1.05, 1.3],
        Tempts = Fruit.IsPromising,
        Gold = new GoldCell(),
        Winner = static fruit => new ArtDrawing($"fruits/{Fruit.Names[fruit]}-win"),
        Grows = 1.16f,
    };

    public static Node Make(FruitPictures pictures)
    {
        SlotZombie game = new(pictures);
        return GameWindow.Make(game, new()
        {
            Title = "Đại chiến hoa quả",
            Box = On(353, 114, Width, Height),
            Picture = "fruits/window",
            Panels =
            [
                Guide(),
                GameLists.History(FruitsGame.Info.Key),
                GameLists.BestWins("KEOHOLO.GLORY_BOARD", static win => GloryLineData.Read(win + "|")), // it leaves out the last field
            ],
            Parts =
            [
                PotLabel.Make(In(310, 46, 380, 52), FruitsGame.Info.Key, 31, out game.pot),
                Bolts.Make(out game.bolts),
                ReelSet.Make(All, reels, out game.reels),
                ResultLine.Make(In(220, 570, 560, 50), out game.result, 24),
                BetTabs.Make(In(34, 646, 300, 52), 5, game.ChangeBet, out game.bets),
                Ui.Text("label", TextPlace.Mid(396, 653).Inside, "Siêu tốc", new(17, Weight.SemiBold, Palette.Rose)),
                Ui.Switch("super speed", In(354, 662, 84, 40)).As(out game.superSpeed),
                Ui.Button("automatic", In(458, 641, 200, 62), "Tự quay", ButtonColour.Blue, game.SetAutomatic, "auto").As(out game.automatic),
                Ui.Button("spin", In(674, 641, 292, 62), "QUAY", clicked: game.turns.Start).As(out game.spin),
                WinBanner.Make(Width, Height, out game.banner, middle: 334, reaches: 630),
            ],
        }).With(game.turns);
    }

    // ---- the guide

    private static readonly string[] prizes = ["Nổ hũ", "× 100", "× 50", "× 20", "× 10", "× 5", "× 3", "× 2"];

    private static GamePanel Guide() => GameLists.Guide(
        GameLists.GuideLine("# Cách chơi"),
        GameLists.GuideLine("Chọn mức cược rồi bấm QUAY. Ba quả giống nhau trên một trong năm dòng này là thắng. Thưởng tính theo mức cược:"),
        new Node("lines", In(0, 0, 690, 86), [.. Fruit.Lines.Select(static (line, i) => Board(line, 56 + 123 * i))]),
        new Node("prizes", In(0, 0, 690, 226), [.. prizes.Select(static (prize, fruit) => Prize(fruit, prize, 349 * (fruit / 4), 58 * (fruit % 4)))]),
        GameLists.GuideLine("Hai cột nhỏ chỉ để cổ vũ, không tính thưởng. \"Siêu tốc\" quay thật nhanh; \"Tự quay\" quay liên tục cho đến khi bạn tắt hoặc nổ hũ."));

    private static Node Board(int[] line, float x) => Ui.Surface("board", In(x, 0, 86, 86), new Surface("#13FFFFFF", 12),
        [.. Enumerable.Range(0, 9).Select(cell => Ui.Surface("cell", In(7 + 25 * (cell / 3), 7 + 25 * (cell % 3), 22, 22), new Surface(line.Contains(cell) ? Palette.GoldFace : "#22FFFFFF", 6)))]);

    private static Node Prize(int fruit, string prize, float x, float y) => Ui.Surface("prize", In(x, y, 341, 50), new Surface("#10FFFFFF", 12),
        Ui.Group("fruits", In(12, 3, 160, 44), [.. Enumerable.Range(0, 3).Select(i => Ui.Picture("fruit", In(50 * i, 0, 44, 44), "fruits/" + Fruit.Names[fruit]))]),
        Ui.Text("times", TextPlace.Right(323, 33).Inside, prize, Texts.Money));
}
