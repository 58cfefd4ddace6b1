using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The screen of the slot Tây du ký. A monkey king watches the reels, and during free spins it is night.</summary>
internal sealed class FishGameControllUI(SavedFreeSpins savedFreeSpins) : SlotGame
{
    public MonkeyKingFigure king = null!;
    public NightEffect night = null!;
    public WinBoard winBoard = null!;

    public override string Key => JourneyGame.Info.ServerKey;
    protected override string CommandPrefix => JourneyGame.CommandPrefix;
    protected override string Music => "background_3";
    protected override string BonusGameKey => SanBauVatTDK.BonusGameKey;

    protected override void OnEnable()
    {
        base.OnEnable();
        Host.Get<SessionData>().GameExitAllowed.Listen(UntilDisabled, code => NeedsReload |= code == "season");
    }

    private long PlayerId => Host.Get<SessionData>().userId;

    protected override void OnBetOrTrialModeChanged()
    {
        if (!Stake.IsTrial && savedFreeSpins.TryGetValue(PlayerId, out FreeSpins? freeSpins))
        {
            Stake.SetFreeSpins(freeSpins);
            if (freeSpins != null && freeSpins.Bet != Stake.Bet)
            {
                ShowToast($"{freeSpins.Remaining} lượt miễn phí ở mức {freeSpins.Bet:N0} được quay trước.");
            }
        }
        else
        {
            Stake.ForgetFreeSpins();
        }

        night.Show(false);
    }

    protected override void OnSpinStarted()
    {
        if (Stake is { FreeSpins: { } freeSpins, IsTrial: false })
        {
            // The spin is counted now, because the player may leave before the reply.
            savedFreeSpins[PlayerId] = freeSpins.Remaining > 1 ? freeSpins with { Remaining = freeSpins.Remaining - 1 } : null;
        }

        night.Show(Stake.FreeSpins != null);
    }

    protected override void EndCelebration() => king.StopCheering();

    protected override void RestoreSymbols()
    {
        base.RestoreSymbols();

        // If the player has left or the connection is lost, the server may still have played the spin.
        bool isRefused = Node.ActiveInTree && Host.Get<RequestSender>().Socket.IsConnected;
        if (isRefused && Stake is { AreFreeSpinsKnown: true, IsTrial: false })
        {
            savedFreeSpins[PlayerId] = Stake.FreeSpins;
        }
    }

    protected override void OnResult(SlotSpinResult spin)
    {
        if (!spin.IsTrial)
        {
            savedFreeSpins[PlayerId] = Stake.FreeSpins;
        }

        if (spin.WinAmount > 0)
        {
            king.StartCheering();
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win) => winBoard.Show(win);

    protected override string BonusGameName => "Săn báu vật";

    // The slot machine slides out of the screen while the bonus game is played.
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
