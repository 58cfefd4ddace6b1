using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>The stakes over the machine, each with its jackpot.</summary>
internal static class BirdBetPick
{
    public static Node Make(TrialSlot game, out Action open)
    {
        Popup popup = null!;
        Node trial = Ui.Button("trial", In(427, 616, 300, 66), "Chơi thử", ButtonColour.Blue, () => Choose(game.Try), size: 23);
        trial.Find("content")!.Y = 10;
        Node shells = new("tiles", In(0, 40, 1154, 566), new Shells(game, bet => Choose(() => (game.Stake.Bet, game.Stake.Trial) = (bet, false))));
        open = () => popup.Open();
        return Ui.Dialog("bets", Ui.Group("window", On(276, 126, 1154, 780),
            shells,
            game.StakesToCome(577, 323),
            Ui.Surface("plaque", In(387, -8, 380, 64), new Plaque(), new Node("title", All, new Label("Chọn mức cược", Texts.WindowTitle))), // below the jackpot
            trial.With(Ui.Text("free", Mid(150, 54).Inside, "Không mất Gold, không nhận Gold", Texts.Caption.In(Palette.Cream)))), pressBeside: true).As(out popup);

        void Choose(Action choice)
        {
            if (game.Stake.Bets.Count > 0)
            {
                choice();
                popup.Close();
            }
        }
    }
}
