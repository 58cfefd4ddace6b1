using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The large slot Tây du ký, whose scene is called "Fish". A monkey king watches the reels, and during free spins it is night.
/// </summary>
internal sealed class FishGameControllUI : SlotGame
{
    /// <summary>The server sends this code when the screen has to be loaded again before the player selects another bet.</summary>
    private const string ReloadCode = "season";

    private readonly SavedFreeSpins savedFreeSpins;

    public FishGameControllUI(SavedFreeSpins savedFreeSpins)
    {
        this.savedFreeSpins = savedFreeSpins;
        Night = new(areReelsStopped: () => Reels.IsStopped);
    }

    public MonkeyKingFigure King { get; } = new();
    public NightEffect Night { get; }
    public JourneyWinBoard WinBoard { get; } = new();

    public override string Key => JourneyGame.Info.ServerKey;
    protected override string CommandPrefix => JourneyGame.CommandPrefix;
    protected override string Music => "background_3";
    protected override string BonusGameKey => SanBauVatTDK.BonusGameKey;
    protected override string BonusGameName => "Săn báu vật";

    private long PlayerId => Host.Get<SessionData>().userId;

    protected override void OnEnable()
    {
        base.OnEnable();
        Host.Get<SessionData>().GameExitAllowed.Listen(UntilDisabled, code => NeedsReload |= code == ReloadCode);
    }

    protected override void OnBetOrTrialModeChanged(FreeSpins? leftFreeSpins)
    {
        savedFreeSpins.RestoreTo(Stake, PlayerId);
        if (Stake.FreeSpins is { } freeSpins && freeSpins.Bet != Stake.Bet)
        {
            ShowToast($"{freeSpins.Remaining} lượt miễn phí ở mức {freeSpins.Bet:N0} được quay trước.");
        }

        Night.Show(false);
    }

    protected override void OnSpinStarted()
    {
        savedFreeSpins.OnSpinStarted(Stake, PlayerId);
        Night.Show(Stake.FreeSpins != null);
    }

    protected override void OnResult(SlotSpinResult spin)
    {
        savedFreeSpins.Save(Stake, PlayerId);
        if (spin.WinAmount > 0)
        {
            King.StartCheering();
        }
    }

    protected override void RestoreSymbols()
    {
        base.RestoreSymbols();

        // If the player has left or the connection is lost, the server may still have played the spin.
        bool isRefused = Node.ActiveInTree && Host.Get<RequestSender>().Socket.IsConnected;
        if (isRefused)
        {
            savedFreeSpins.Save(Stake, PlayerId);
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win) => WinBoard.Show(win);

    protected override void EndCelebration() => King.StopCheering();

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
