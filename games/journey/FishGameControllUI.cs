using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The room of the monkey king, who looks on and rejoices; with free spins night falls in it.</summary>
internal sealed class FishGameControllUI(SavedFreeSpins savedFreeSpins) : SlotGame
{
    public MonkeyKingFigure king = null!;
    public NightEffect night = null!;
    public WinBoard winBoard = null!;

    public override string Key => JourneyGame.Info.ServerKey;
    protected override string CommandPrefix => JourneyGame.CommandPrefix;
    protected override string Music => "background_3";
    protected override string BonusKey => SanBauVatTDK.BonusKey;

    protected override void OnEnable()
    {
        base.OnEnable();
        Host.Get<SessionData>().GameExitAllowed.Listen(UntilDisabled, code => NeedsReload |= code == "season");
    }

    private long PlayerId => Host.Get<SessionData>().userId;

    protected override void OnBetOrTrialChanged()
    {
        if (!Stake.IsTrial && savedFreeSpins.TryGetValue(PlayerId, out FreeSpins? free))
        {
            Stake.SetFreeSpins(free);
            if (free != null && free.Bet != Stake.Bet)
            {
                ShowToast($"{free.Remaining} lượt miễn phí ở mức {free.Bet:N0} được quay trước.");
            }
        }
        else
        {
            Stake.ForgetFreeSpins();
        }

        night.Show(false);
    }

    protected override void OnSpin()
    {
        if (Stake is { FreeSpins: { } free, IsTrial: false })
        {
            savedFreeSpins[PlayerId] = free.Remaining > 1 ? free with { Remaining = free.Remaining - 1 } : null; // it counts, even if he leaves now
        }

        night.Show(Stake.FreeSpins != null);
    }

    protected override void EndCelebration() => king.StopCheering();

    protected override void RestoreSymbols()
    {
        base.RestoreSymbols();
        bool isRefused = Node.ActiveInTree && Host.Get<RequestSender>().Socket.IsConnected; // else it may have been played: he has left in the middle of it, or the link is gone
        if (isRefused && Stake is { AreFreeSpinsKnown: true, IsTrial: false })
        {
            savedFreeSpins[PlayerId] = Stake.FreeSpins;
        }
    }

    protected override void OnResult(SlotSpin spin)
    {
        if (!spin.IsTrial)
        {
            savedFreeSpins[PlayerId] = Stake.FreeSpins;
        }

        if (spin.WinAmount > 0)
        {
            king.Cheer();
        }
    }

    protected override IEnumerator<Wait> Celebrate(GreatWin win) => winBoard.Show(win);

    protected override string BonusName => "Săn báu vật";

    // The machine makes way for the hunt.
    protected override IEnumerator<Wait> PlayBonus(BonusRound round)
    {
        ScreenSlideOut machine = Node.Get<ScreenSlideOut>();
        machine.SlideOut(static () => { });
        try
        {
            yield return UntilDisabled.Run(base.PlayBonus(round));
        }
        finally
        {
            machine.SlideBack();
        }
    }
}
