/*
 * Builds the dialog in which the player chooses a bet or the trial mode. Both choices go through
 * SelectAndClose, which carries out the selection and then closes the popup, while the caller gets
 * the popup's Open and the tiles back in betChoice.
 */
using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>The bet picker over the machine. Each bet is a shell that also shows its jackpot.</summary>
internal static class BirdBetPick
{
    public static Node MakeNode(TrialSlot game, out BetChoice betChoice)
    {
        // The button's handler captures this variable, so it may be null until Ui.Dialog assigns
        // it below, before a press can happen.
        Popup popup = null!;
        Node trialButton = Ui.Button("trial", InParent(427, 616, 300, 66), "Chơi thử", ButtonColour.Blue,
            () => SelectAndClose(game.StartTrialMode), fontSize: 23);
        trialButton.Find("content")!.Y = 10;
        trialButton.Add(Ui.Text("free", Centre(150, 54).InParent, "Không mất Gold, không nhận Gold",
            TextStyles.Caption.WithFill(Palette.Cream)));
        ShellBetPicker shellPicker = new(game, bet => SelectAndClose(() => game.Stake.SelectBet(bet)));
        Node tiles = new("tiles", InParent(0, 40, 1154, 566), shellPicker);
        Node window = Ui.Group("window", OnCanvas(276, 126, 1154, 780),
            tiles,
            game.Offer.MakeLoadingIndicator(577, 323),
            Ui.Surface("plaque", InParent(387, -8, 380, 64), new TitlePlaque(), // just below the jackpot at the top of the screen
                new Node("title", FillParent, new Label("Chọn mức cược", TextStyles.WindowTitle))),
            trialButton);
        Node dialog = Ui.Dialog("bets", window, closesOnOutsidePress: true).AssignTo(out popup);
        betChoice = new(popup.Open, tiles);
        return dialog;

        void SelectAndClose(Action select)
        {
            // While the list of bets is empty, a press selects nothing and leaves the dialog open.
            if (game.Stake.Bets.Count > 0)
            {
                select();
                popup.Close();
            }
        }
    }
}
