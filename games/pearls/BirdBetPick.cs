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
        Node trialButton = Ui.Button("trial", InParent(427, 616, 300, 66), "Chơi thử", ButtonColour.Blue,
            () => SelectAndClose(game.StartTrialMode), fontSize: 23);
        trialButton.Find("content")!.Y = 10;
        trialButton.Add(Ui.Text("free", Centre(150, 54).InParent, "Không mất Gold, không nhận Gold",
            TextStyles.Caption.WithFill(Palette.Cream)));
        ShellBetPicker shellPicker = new(game, bet => SelectAndClose(() =>
        {
            game.Stake.Bet = bet;
            game.Stake.IsTrial = false;
        }));
        Node window = Ui.Group("window", OnCanvas(276, 126, 1154, 780),
            new Node("tiles", InParent(0, 40, 1154, 566), shellPicker),
            game.Offer.MakeLoadingIndicator(577, 323),
            Ui.Surface("plaque", InParent(387, -8, 380, 64), new TitlePlaque(), // just below the jackpot at the top of the screen
                new Node("title", FillParent, new Label("Chọn mức cược", TextStyles.WindowTitle))),
            trialButton);
        openPicker = () => popup.Open();
        return Ui.Dialog("bets", window, closesOnOutsidePress: true).AssignTo(out popup);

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
