/*
 * Lays out the egg game's window with its guide and history panels, jackpot display, eggs, hammer,
 * balance, bet tabs and win banner. The layout and the texts repeat those of
 * EggBreakControl.MakeNode, which is the one EggGame registers, so a change to either has to be
 * made in both to keep them alike.
 */
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

internal static class EggLook
{
    /// <summary>
    /// Used for the window and the banner alike. The bottom row has to fit inside: the bet tabs end
    /// at x = 348 + 918 = 1266 and y = 586 + 56 = 642.
    /// </summary>
    private const float Width = 1300, Height = 680;

    public static Node MakeNode()
    {
        EggBreakControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Đập trứng",
            Box = OnCanvas(203, 140, Width, Height),
            Picture = "egg/window",
            Panels = [Guide(), GamePanels.History(EggGame.Info.ServerKey)],
            Content =
            [
                Ui.Picture("pot plate", InParent(370, 44, 560, 130), "egg/jackpot-plate"),
                JackpotLabel.MakeNode(InParent(400, 68, 500, 70), EggGame.Info.ServerKey, 42, out _, hideBackground: true),
                .. Enumerable.Range(0, EggBreakResult.EggCount)
                    .Select(egg => Egg.MakeNode(egg, () => game.Spin(egg)).AssignTo(out game.eggs[egg])),
                Hammer.MakeNode().AssignTo(out game.hammer),
                Ui.Balance("balance", InParent(34, 586, 290, 56)).ShowOwnBalance(),
                BetTabs.MakeNode(InParent(348, 586, 918, 56), 7, static _ => { }, out game.betTabs),
                WinBanner.MakeNode(Width, Height, out game.banner, centreY: 330),
            ],
        }).With(game.turns);
    }

    private static GamePanel Guide() => GamePanels.Guide(
        "# Cách chơi",
        "Chọn mức cược, rồi đập một trong năm quả trứng. Trứng vỡ ra, phần thưởng bên trong là của bạn.",
        "# Phần thưởng",
        "Phần thưởng trong trứng từ một phần mức cược đến gấp trăm lần. Bốn quả còn lại cũng mở ra để bạn xem mình đã bỏ lỡ điều gì.",
        "# Hũ",
        "Quả trứng có dấu HŨ mang về toàn bộ hũ. Cược càng cao, càng dễ gặp.");
}
