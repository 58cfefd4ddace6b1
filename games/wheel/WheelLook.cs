/*
 * Lays out the lucky wheel window as a tree of nodes around a LuckyWheelControl. MakeNode places
 * the wheel, the hub button, the gift, the jackpot and the texts, and takes the player's details,
 * the spin packages and the guide from the helper methods. Controls that change later are handed
 * to the game through AssignTo, and button presses go to the game's methods. The game's turn
 * runner is attached to the finished window.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

internal static class WheelLook
{
    /// <summary>
    /// Three panels fit: they start at 732, 882 and 1032, and the last ends at 1166 in a window
    /// 1200 wide. A fourth would start at 1182 and cross the edge.
    /// </summary>
    public const int MaxSpinPackages = 3;

    private static readonly SKColor violet = SKColor.Parse("#D9C8FF");

    public static Node MakeNode()
    {
        // Created before the tree, because the nodes below store their controls in its fields and
        // use its methods as callbacks.
        LuckyWheelControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Vòng quay may mắn",
            Box = OnCanvas(253, 90, 1200, 780),
            Picture = "wheel/window",
            Panels = [Guide(), GamePanels.History(WheelGame.Info.ServerKey, hasBets: false)],
            Content =
            [
                Ui.Text("number", TextPosition.Left(34, 62).InParent, "", new(17, FontWeight.SemiBold, violet))
                    .With(new HiddenInSmallWindow())
                    .AssignTo(out game.spinNumberLabel),
                WheelView.MakeNode().AssignTo(out game.wheel),
                HubButton.MakeNode(AroundPointInParent(372, 414, 86), game.Spin, out game.spinButton),
                Ui.Picture("gift", InParent(859, 164, 180, 180), "wheel/gift").AssignTo(out game.gift),
                MakePlayerInfo(game),
                JackpotLabel.MakeNode(InParent(766, 394, 366, 58), WheelGame.Info.ServerKey, 35, out _),
                Ui.Text("turns", TextPosition.Centre(949, 497, 340).InParent, "", new(21, FontWeight.Bold, Palette.Cream))
                    .AssignTo(out game.remainingSpinsLabel),
                Ui.Text("label", TextPosition.Left(736, 556).InParent, "Mua thêm lượt", new(17, FontWeight.SemiBold, violet)),
                .. Enumerable.Range(0, MaxSpinPackages).Select(i => MakeSpinPackage(i, game).AssignTo(out game.spinPackageNodes[i])),
                new Node("prizes", FillParent).AssignTo(out game.prizeLayer),
                JackpotAnimation.MakeNode().AssignTo(out game.jackpotAnimation),
            ],
        }).With(game.turns);
    }

    /// <summary>
    /// The group fills its parent, so the positions inside it are relative to the same corner as
    /// those in MakeNode.
    /// </summary>
    private static Node MakePlayerInfo(LuckyWheelControl game) => Ui.Group("player", FillParent,
        Ui.Avatar("avatar", AroundPointInParent(780, 136, 26)).AssignTo(out game.avatar),
        Ui.Text("name", TextPosition.Left(816, 131, 270).InParent, "", new(19, FontWeight.Bold, Palette.Cream))
            .With(new HiddenInSmallWindow())
            .AssignTo(out game.playerNameLabel),
        Ui.Coin(AroundPointInParent(827, 149, 11)),
        Ui.Text("balance", TextPosition.Left(844, 157, 240).InParent, "", new(21, FontWeight.ExtraBold, Palette.Gold2))
            .With(new OwnBalanceText())
            .AssignTo(out game.balance),
        Ui.RoundButton("more gold", AroundPointInParent(1122, 136, 24), "plus", ButtonColour.Jade, game.OpenRechargePanel));

    /// <summary>
    /// The panel starts hidden, with empty texts. The price label may grow to 94, which with the
    /// coin of 22 and the gap of 6 makes 122 and stays within the row's 126.
    /// </summary>
    private static Node MakeSpinPackage(int number, LuckyWheelControl game) => Ui.Surface(
        "package" + number,
        InParent(732 + 150 * number, 574, 134, 168),
        new Surface(SKColor.Parse("#0A0418").Fade(0.55f), 20) { Line = Palette.GoldLeaf },
        Ui.Text("count", TextPosition.Centre(67, 35, 120).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White)),
        new Node("price", InParent(4, 50, 126, 30), new StackLayout { Gap = 6, Align = 0.5f },
            Ui.Coin(InParent(0, 0, 22, 22)),
            new Node("gold", InParent(0, 0, 0, 0),
                new Label("", new(21, FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true, MaxWidth = 94 })),
        Ui.Button("buy", InParent(14, 100, 106, 48), "Mua", ButtonColour.Blue, () => game.BuySpinPackage(number))).Hidden();

    /// <summary>
    /// The text says that the remaining spins are shown below the jackpot. This depends on the
    /// layout in MakeNode, where the jackpot ends at 452 and the count is centred at 497.
    /// </summary>
    private static GamePanel Guide() => GamePanels.Guide(
        "# Cách chơi",
        "Số lượt quay còn lại của bạn hiện dưới hũ. Bấm QUAY và chờ kim chỉ vào phần thưởng của bạn.",
        "# Phần thưởng",
        "Bạn nhận thưởng ngay khi vòng quay dừng lại. Kim chỉ vào ô HŨ: bạn nhận trọn hũ.",
        "# Mua thêm lượt",
        "Hết lượt quay, bạn có thể mua thêm bằng Gold.");
}
