using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>The bet picker over the machine. Each bet is a shell that also shows its jackpot.</summary>
internal static class BirdBetPick
{
    public static Node MakeNode(TrialSlot game, out Action openPicker)
    {
        Popup popup = null!;
        Node trialButton = Ui.Button("trial", InParent(427, 616, 300, 66), "Chơi thử", ButtonColour.Blue, () => SelectAndClose(game.StartTrialMode), fontSize: 23);
        trialButton.Find("content")!.Y = 10;
        Node shells = new("tiles", InParent(0, 40, 1154, 566), new ShellBetPicker(game, bet => SelectAndClose(() => (game.Stake.Bet, game.Stake.IsTrial) = (bet, false))));
        openPicker = () => popup.Open();
        return Ui.Dialog("bets", Ui.Group("window", OnCanvas(276, 126, 1154, 780),
            shells,
            game.MakeLoadingIndicator(577, 323),
            Ui.Surface("plaque", InParent(387, -8, 380, 64), new TitlePlaque(), new Node("title", FillParent, new Label("Chọn mức cược", TextStyles.WindowTitle))), // just below the jackpot at the top of the screen
            trialButton.With(Ui.Text("free", Centre(150, 54).InParent, "Không mất Gold, không nhận Gold", TextStyles.Caption.WithFill(Palette.Cream)))), closesOnOutsidePress: true).AssignTo(out popup);

        void SelectAndClose(Action select)
        {
            if (game.Stake.Bets.Count > 0)
            {
                select();
                popup.Close();
            }
        }
    }
}
