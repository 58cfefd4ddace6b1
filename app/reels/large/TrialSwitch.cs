using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The switch for trial mode, at the upper left of the machine.</summary>
public sealed class TrialSwitch : Component
{
    private readonly TrialSlot game;
    private Toggle toggle = null!;

    private TrialSwitch(TrialSlot game) => this.game = game;

    public static Node MakeNode(TrialSlot game)
    {
        TrialSwitch trialSwitch = new(game);
        return Ui.SunkenArea("trial", OnCanvas(20, 96, 206, 48), 99, 0.62f, trialSwitch,
            Ui.Switch("switch", InParent(122, 6, 76, 36), changed: isOn =>
            {
                if (isOn != game.Stake.IsTrial && !game.TrySkipCountUp())
                {
                    game.SetTrialMode(isOn);
                    if (isOn)
                    {
                        // The second press of a double click must not switch back to playing for Gold.
                        game.Host.Input.BlockPresses(trialSwitch.toggle.Node, looksDisabled: false);
                    }
                }
            }).With(Ui.Group("text", InParent(-122, -6, 122, 48), new PointerListener(), // the text is a part of the switch
                Ui.Text("label", Left(22, 31).InParent, "Chơi thử", TextStyles.Secondary.WithFill(Palette.Cream))))
                .AssignTo(out trialSwitch.toggle));
    }

    protected override void OnUpdate(double seconds)
    {
        toggle.Checked = game.Stake.IsTrial;
        toggle.Usable = !game.Turns.IsBusy && !game.Turns.IsAutoplayOn && game.Stake.Bet > 0;
    }
}
