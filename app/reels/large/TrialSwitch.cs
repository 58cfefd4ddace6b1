using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>Switches trial play on and off, at the upper left of the machine.</summary>
public sealed class TrialSwitch : Component
{
    private readonly TrialSlot game;
    private Toggle toggle = null!;

    private TrialSwitch(TrialSlot game) => this.game = game;

    public static Node Make(TrialSlot game)
    {
        TrialSwitch trial = new(game);
        return Ui.Well("trial", On(20, 96, 206, 48), 99, 0.62f, trial,
            Ui.Text("label", Left(22, 31).Inside, "Chơi thử", Texts.Secondary.In(Palette.Cream)),
            Ui.Switch("switch", In(122, 6, 76, 36), changed: on =>
            {
                if (on != game.Stake.Trial && !game.EndsCount())
                {
                    game.Try(on);
                    if (on)
                    {
                        game.Host.Input.HoldOff(trial.toggle.Node, pale: false); // a double press does not lead back to Gold
                    }
                }
            }).As(out trial.toggle));
    }

    protected override void OnUpdate(double seconds)
    {
        toggle.Checked = game.Stake.Trial;
        toggle.Usable = !game.Turns.Busy && !game.Turns.Automatic && game.Stake.Bet > 0;
    }
}
