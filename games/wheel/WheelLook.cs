using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

internal static class WheelLook
{
    public const int MostPackages = 3;

    private static readonly SKColor violet = SKColor.Parse("#D9C8FF");

    public static Node Make()
    {
        LuckyWheelControl game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Vòng quay may mắn",
            Box = On(253, 90, 1200, 780),
            Picture = "wheel/window",
            Panels = [Guide(), GameLists.History(WheelGame.Info.Key, bets: false)],
            Parts =
            [
                Ui.Text("number", TextPlace.Left(34, 62).Inside, "", new(17, Weight.SemiBold, violet)).With(new WideOnly()).As(out game.number),
                WheelTurn.Make().As(out game.wheel),
                HubButton.Make(InDisc(372, 414, 86), game.Spin, out game.spin),
                Ui.Picture("gift", In(859, 164, 180, 180), "wheel/gift").As(out game.gift),
                Player(game),
                PotLabel.Make(In(766, 394, 366, 58), WheelGame.Info.Key, 35, out _),
                Ui.Text("turns", TextPlace.Mid(949, 497, 340).Inside, "", new(21, Weight.Bold, Palette.Cream)).As(out game.left),
                Ui.Text("label", TextPlace.Left(736, 556).Inside, "Mua thêm lượt", new(17, Weight.SemiBold, violet)),
                .. Enumerable.Range(0, MostPackages).Select(i => Package(i, game).As(out game.offers[i])),
                new Node("prizes", All).As(out game.prizes),
                JackpotMoment.Make().As(out game.jackpot),
            ],
        }).With(game.turns);
    }

    private static Node Player(LuckyWheelControl game) => Ui.Group("player", All,
        Ui.Face("avatar", InDisc(780, 136, 26)).As(out game.face),
        Ui.Text("name", TextPlace.Left(816, 131, 270).Inside, "", new(19, Weight.Bold, Palette.Cream)).With(new WideOnly()).As(out game.player),
        Ui.Coin(InDisc(827, 149, 11)),
        Ui.Text("balance", TextPlace.Left(844, 157, 240).Inside, "", new(21, Weight.ExtraBold, Palette.Gold2)).With(new BalanceText()).As(out game.balance),
        Ui.RoundButton("more gold", InDisc(1122, 136, 24), "plus", ButtonColour.Jade, game.OpenRechargePanel));

    private static Node Package(int number, LuckyWheelControl game) => Ui.Surface("package" + number, In(732 + 150 * number, 574, 134, 168),
        new Surface(SKColor.Parse("#0A0418").Fade(0.55f), 20) { Line = Palette.Leaf },
        Ui.Text("count", TextPlace.Mid(67, 35, 120).Inside, "", new(23, Weight.ExtraBold, SKColors.White)),
        new Node("price", In(4, 50, 126, 30), new Row { Gap = 6, Align = 0.5f },
            Ui.Coin(In(0, 0, 22, 22)),
            new Node("gold", In(0, 0, 0, 0), new Label("", new(21, Weight.ExtraBold, Palette.Gold2)) { Fit = true, Maximum = 94 })),
        Ui.Button("buy", In(14, 100, 106, 48), "Mua", ButtonColour.Blue, () => game.BuyPackage(number))).Hidden();

    private static GamePanel Guide() => GameLists.Guide(
        "# Cách chơi",
        "Số lượt quay còn lại của bạn hiện dưới hũ. Bấm QUAY và chờ kim chỉ vào phần thưởng của bạn.",
        "# Phần thưởng",
        "Bạn nhận thưởng ngay khi vòng quay dừng lại. Kim chỉ vào ô HŨ: bạn nhận trọn hũ.",
        "# Mua thêm lượt",
        "Hết lượt quay, bạn có thể mua thêm bằng Gold.");
}
