using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A slot machine with five reels, twenty lines, free spins and a bonus game, on a screen of its own. The games differ in
/// their design, their bonus game and some durations.
/// </summary>
public abstract class SlotGame : MiniGame
{
    /// <summary>
    /// How long a button ignores presses that were probably meant for the previous spin. The time is short after a press that ended
    /// an animation, and long after the last free spin or when autoplay has ended.
    /// </summary>
    private const double BriefPressBlockSeconds = 0.35, ExtendedPressBlockSeconds = 1;

    private readonly FreeSpinCounter freeSpins;
    private Routine? leaveRoutine;
    private int lastPlayedBet;

    /// <summary>Whether the current spin has won a bonus game that has not ended yet.</summary>
    private bool isBonusPending;

    /// <summary>Whether the player has pressed the spin button to shorten the time for which the result is shown.</summary>
    private bool skipsAnimation;

    /// <summary>
    /// The maximum price of an autoplay spin: the normal price of the last spin, even if that spin was free, or the price that the
    /// player saw when switching on autoplay.
    /// </summary>
    private long maxAutoplaySpinCost;

    /// <param name="requestDelaySeconds">The time between the press and the request. The reels already spin during this time.</param>
    /// <param name="areFreeSpinsTiedToBet">Whether free spins are available only while the bet that has won them is selected.</param>
    protected SlotGame(double requestDelaySeconds = 0, bool areFreeSpinsTiedToBet = false)
    {
        Stake = new(PayLines.Count, areFreeSpinsTiedToBet);
        freeSpins = new(Stake);
        Offer = new(
            this, Stake, () => new(CommandPrefix + ".GET_INFO"), bets => UntilDisabled.Run(SetBetOptionsAfterSpin(bets)));
        Turns = new()
        {
            RequestDelaySeconds = requestDelaySeconds,
            CreateRequest = TryCreateRequest,
            ReadResult = SlotSpinResult.Read,
            BeginTurn = BeginSpin,
            Show = Show,
            EndTurn = EndSpin,
            GetPauseSeconds = spin => Math.Max(GetResultTimes(spin).AutoplayPauseSeconds, Parts.WinDisplay.PlannedHideTime - Host.Now),
            ShouldStopAutoplay = static spin => spin.IsJackpot,
            AutoplayChanged = OnAutoplayChanged,
        };
    }

    /// <summary>The selected bet and lines, and the free spins.</summary>
    public Stake Stake { get; }

    /// <summary>The bets and prizes that the server offers.</summary>
    public SlotOffer Offer { get; }

    public TurnRunner<SlotSpinResult> Turns { get; }

    public ReelSet Reels => Parts.Reels;

    /// <summary>The parts of the screen that the game controls. Set once, when the screen is created.</summary>
    internal SlotParts Parts { get; private set; } = null!;

    internal void SetParts(SlotParts parts) => Parts = parts;

    // ---- game-specific behaviour

    /// <summary>The first part of the names of the game's server commands.</summary>
    protected abstract string CommandPrefix { get; }

    protected abstract string Music { get; }

    /// <summary>
    /// Returns when the game continues after a result. While there are free spins, the next spin can start immediately, even during a
    /// celebration.
    /// </summary>
    protected virtual ResultTimes GetResultTimes(SlotSpinResult spin)
    {
        ResultTimes times = spin switch
        {
            { IsBigWin: true } or { IsJackpot: true } => new(UnlockSeconds: 0.5, NextSpinSeconds: 5.4),
            { WinningLines.Count: > 0 } => new(WinTotalView.ShownSeconds, NextSpinSeconds: 2.4),
            _ => new(UnlockSeconds: 0, NextSpinSeconds: 0.5),
        };
        return spin.RemainingFreeSpins > 0 ? times with { UnlockSeconds = 0 } : times;
    }

    /// <summary>
    /// Called when the bet or the trial mode has changed. Overrides load the free spins that the player has won earlier.
    /// </summary>
    /// <param name="leftFreeSpins">The free spins that the player has left behind, or null.</param>
    protected virtual void OnBetOrTrialModeChanged(FreeSpins? leftFreeSpins) { }

    /// <summary>The bet for the trial mode.</summary>
    protected virtual int TrialBet => Stake.Bets[^1];

    /// <summary>Returns whether the player can play with the current bet. If not, shows the reason.</summary>
    protected virtual bool CanPlay() => true;

    /// <summary>Called when a spin begins. The reels spin until the server replies. An override can cover the symbols instead.</summary>
    protected virtual void SpinReels() => Reels.Spin();

    /// <summary>Shows the symbols of the result.</summary>
    protected virtual IEnumerator<Wait> StopReels(SlotSpinResult spin)
    {
        yield return Reels.Stop(spin.Symbols);
    }

    /// <summary>
    /// Shows the previous symbols again if there was no reply. Also called while the screen closes, so overrides must not start
    /// anything new.
    /// </summary>
    protected virtual void RestoreSymbols() => Reels.Stop();

    /// <summary>Called when the reels start to spin.</summary>
    protected virtual void OnSpinStarted() { }

    /// <summary>Called when the last win is hidden. Overrides stop the figures that celebrate it.</summary>
    protected virtual void EndCelebration() { }

    /// <summary>Called when a reel has stopped.</summary>
    /// <param name="reel">The index of the reel.</param>
    protected virtual void OnReelStopped(int reel) => PlaySound("card_drop");

    /// <summary>Called when all reels have stopped.</summary>
    protected virtual void OnResult(SlotSpinResult spin) { }

    /// <summary>
    /// Shows a jackpot or big win until the next spin stops this routine. If the routine ends earlier, the winning lines are then
    /// shown one by one. The routine should run <see cref="BigWinOrJackpot.CountUp"/>, as a <see cref="WinBoard"/> does: the player can
    /// start the next spin or leave when the final amount is readable, or after <see cref="SkippableCountUp.MaxSeconds"/>.
    /// </summary>
    protected abstract IEnumerator<Wait> Celebrate(BigWinOrJackpot win);

    /// <summary>The key of the game's bonus game in the <see cref="BonusGameRegistry"/>.</summary>
    protected abstract string BonusGameKey { get; }

    /// <summary>The name of the bonus game that players see.</summary>
    protected abstract string BonusGameName { get; }

    protected virtual bool HasBonus(SlotSpinResult spin) => spin.BonusSize > 0;

    /// <summary>Plays the bonus game that a spin has won.</summary>
    protected virtual IEnumerator<Wait> PlayBonus(BonusRound round) => Host.Get<BonusGameRegistry>().Play(Node, BonusGameKey, round);

    // ---- opening and leaving

    /// <summary>Whether the server has changed the game. If so, the screen is reloaded when the player wants to select a bet.</summary>
    protected internal bool NeedsReload { get; protected set; }

    /// <summary>Opens the bet picker, or reloads the screen if necessary.</summary>
    internal void OpenBetPickerOrReload()
    {
        if (NeedsReload)
        {
            RunAfterSpin(() => Host.Scenes.Load(Host.Scenes.CurrentName), "Trò chơi sẽ mở lại khi lượt quay này kết thúc.");
        }
        else
        {
            leaveRoutine?.Stop(); // the player has decided to stay
            if (TrySkipCountUp())
            {
                return;
            }

            if (Stake.Bets.Count == 0)
            {
                Offer.RequestBets();
            }

            OpenBetPicker();
        }
    }

    protected void OpenBetPicker() => Parts.BetChoice.Open();

    /// <summary>Selects the next higher or lower bet.</summary>
    /// <param name="direction">1 or -1.</param>
    internal void ChangeBet(int direction)
    {
        int betIndex = Stake.Bets.ToList().IndexOf(Stake.Bet) + direction;
        if (NeedsReload)
        {
            OpenBetPickerOrReload();
        }
        else if (betIndex >= 0 && betIndex < Stake.Bets.Count && !TrySkipCountUp())
        {
            Stake.SelectBet(Stake.Bets[betIndex]);
        }
    }

    /// <summary>
    /// Opens the selection of lines. The last win is no longer highlighted, so that the numbers next to the reels show the selected
    /// lines.
    /// </summary>
    internal void OpenLineSelection()
    {
        leaveRoutine?.Stop();
        if (!TrySkipCountUp())
        {
            Parts.WinDisplay.HideLines();
            Parts.LineChoice.Open();
        }
    }

    protected override void OnCreated() => Stake.BetChanged.Listen(UntilDestroyed, leftFreeSpins =>
    {
        Turns.IsAutoplayOn = false; // the player switched on autoplay for the previous bet only
        Parts.JackpotLabel.Bet = Stake.Bet;
        if (!Turns.IsBusy)
        {
            HideLastWin(); // the win belongs to the previous bet
        }

        OnBetOrTrialModeChanged(leftFreeSpins);
    });

    protected override void OnStart()
    {
        Host.Get<SoundManager>().PlayBackgroundSound(Music);
        Reels.Show([.. Enumerable.Range(0, PayLines.ReelCount * PayLines.RowCount)
            .Select(cell => (4 * (cell / PayLines.RowCount) + cell % PayLines.RowCount) % Reels.SymbolKindCount)]);
        Reels.ReelStopped = OnReelStopped;
        foreach (WinBoard board in Node.FindAll<WinBoard>(includeHidden: true))
        {
            board.PreparePictures();
        }

        OpenBetPicker(); // players must see the bet before they play
    }

    protected override void JoinGame() => Offer.RequestBets();

    // New bets apply only after the current spin, because its result belongs to the old bet.
    private IEnumerator<Wait> SetBetOptionsAfterSpin(IReadOnlyList<int> bets)
    {
        while (Turns.IsBusy)
        {
            yield return Wait.NextFrame;
        }

        SetBetOptions(bets);
    }

    /// <summary>Called with the bets that the server offers.</summary>
    protected virtual void SetBetOptions(IReadOnlyList<int> bets) => Stake.Bets = bets;

    /// <summary>Switches to trial mode, in which spins cost and win nothing.</summary>
    public void StartTrialMode() => Stake.StartTrial(TrialBet);

    /// <summary>
    /// Whether the player could lose a bonus game by leaving now, because it has not been played yet or the reels are still spinning.
    /// </summary>
    protected virtual bool IsLeavingBlocked => isBonusPending || Turns.IsBusy && !Reels.IsStopped;

    /// <summary>Leaves the game, if necessary after the current spin.</summary>
    internal void LeaveAfterSpin() => RunAfterSpin(Leave, "Bạn sẽ thoát khi lượt quay này kết thúc.");

    /// <summary>Called by <see cref="LeaveAfterSpin"/> when the player can leave.</summary>
    protected virtual void Leave() => Close();

    /// <summary>Opens the screen for buying Gold, if necessary after the current spin.</summary>
    internal void OpenRecharge() =>
        RunAfterSpin(() => Host.Get<ScreenOpener>().Open(Door.Recharge), "Trang nạp sẽ mở khi lượt quay này kết thúc.");

    // Runs the action immediately if possible, otherwise after the current spin. Autoplay ends, so that no further spin follows.
    private void RunAfterSpin(Action action, string waitMessage)
    {
        leaveRoutine?.Stop();
        Turns.IsAutoplayOn = false;
        if (!IsLeavingBlocked && Parts.WinDisplay.CanHideCelebration)
        {
            action();
            return;
        }

        ShowToast(waitMessage);
        leaveRoutine = UntilDisabled.Run(RunWhenSpinEnds());

        IEnumerator<Wait> RunWhenSpinEnds()
        {
            yield return Wait.Until(() => !Turns.IsBusy && Parts.WinDisplay.CanHideCelebration);
            action();
        }
    }

    // ---- spinning

    /// <inheritdoc cref="WinDisplay.TrySkipCountUp"/>
    internal bool TrySkipCountUp() => Parts.WinDisplay.TrySkipCountUp();

    /// <summary>Switches autoplay on or off. A press that ends a count-up does not switch autoplay on.</summary>
    internal void ToggleAutoplay()
    {
        if (Turns.IsAutoplayOn || !TrySkipCountUp())
        {
            Turns.IsAutoplayOn = !Turns.IsAutoplayOn;
        }
    }

    /// <summary>Called when the spin button is pressed. Starts a spin, or ends the current spin or count-up early.</summary>
    internal void Spin()
    {
        bool endsCountUp = TrySkipCountUp();
        if (!endsCountUp && !Turns.IsBusy)
        {
            if (!Parts.ControlBar.IgnoresSpinPresses)
            {
                Turns.Start();
            }

            return;
        }

        if (endsCountUp)
        {
            skipsAnimation |= !isBonusPending; // ends the animation; after that, the next press starts a spin
        }
        else
        {
            skipsAnimation = Reels.IsStopped;
            Reels.StopEarly();
        }

        Parts.ControlBar.IgnoreSpinPresses(BriefPressBlockSeconds);
    }

    private OutgoingRequest? TryCreateRequest()
    {
        if (Stake.IsEmpty)
        {
            if (Stake.Bet == 0)
            {
                OpenBetPickerOrReload();
            }
            else
            {
                ShowToast("Chọn ít nhất một dòng", ToastKind.Hint);
            }

            return null;
        }

        if (Turns.IsAutoplayOn && Stake.Total > maxAutoplaySpinCost)
        {
            // A late press on the autoplay button is meant to stop autoplay, not to restart it.
            Parts.ControlBar.BlockAutoplayPresses(ExtendedPressBlockSeconds);
            return null;
        }

        if (!CanPlay())
        {
            return null;
        }

        lastPlayedBet = Stake.FreeSpins?.Bet ?? Stake.Bet; // Stake no longer contains this bet after the last free spin
        maxAutoplaySpinCost = Stake.FullPrice;
        return Stake.WriteTo(new OutgoingRequest(CommandPrefix + ".START")).WriteBool(Stake.IsTrial).WriteString(Key).WriteByte(1);
    }

    private void BeginSpin()
    {
        HideLastWin();
        OnSpinStarted();
        Host.Get<SoundManager>().PlayUISound("spin");
        SpinReels();
    }

    protected void HideLastWin()
    {
        Parts.WinDisplay.Hide();
        EndCelebration();
    }

    private IEnumerator<Wait> Show(SlotSpinResult spin)
    {
        skipsAnimation = false;
        isBonusPending = HasBonus(spin);
        yield return UntilDisabled.Run(StopReels(spin));

        double stopTime = Host.Now;
        freeSpins.AddSpin(spin);
        OnResult(spin);
        Turns.MarkResultShown();
        if (spin.IsJackpot || spin.IsBigWin)
        {
            Parts.WinDisplay.Celebrate(spin, isBonusPending ? null : freeSpins.Message, Celebrate);
        }
        else
        {
            Parts.WinDisplay.Show(spin, isBonusPending ? BonusGameName + "!" : freeSpins.Message);
        }

        ResultTimes times = GetResultTimes(spin);
        double continueTime = stopTime + (isBonusPending ? times.BonusGameSeconds : times.UnlockSeconds);
        yield return Wait.Until(() => skipsAnimation || Host.Now >= continueTime);
        if (isBonusPending)
        {
            foreach (Wait wait in PlayPendingBonus(spin))
            {
                yield return wait;
            }
        }

        if (freeSpins.HaveFreeSpinsEnded && Parts.ControlBar.IsPointerOrFocusOnSpinButton)
        {
            Parts.ControlBar.IgnoreSpinPresses(ExtendedPressBlockSeconds);
        }
    }

    private IEnumerable<Wait> PlayPendingBonus(SlotSpinResult spin)
    {
        yield return Wait.Until(() => skipsAnimation || Parts.WinDisplay.CanHideCelebration);
        Parts.WinDisplay.ShowOnlyInControlBar(spin.WinAmount);
        yield return Wait.Until(() => Host.Panes.IsVisible(Node));
        BonusRound round = new(lastPlayedBet, spin.BonusSize, spin.IsTrial);
        yield return UntilDisabled.Run(PlayBonus(round));
        freeSpins.AddBonusWin(round.WinAmount);
        Parts.WinDisplay.ShowOnlyInControlBar(spin.WinAmount + round.WinAmount);
        if (leaveRoutine is not { Done: false })
        {
            Parts.WinDisplay.ShowBonusTotal(BonusGameName, round.WinAmount, freeSpins.Message);
        }
    }

    // The result is null if the request was refused or lost. The previous symbols then return to the reels.
    private void EndSpin(SlotSpinResult? spin)
    {
        isBonusPending = false;
        if (spin == null)
        {
            if (IsActive && Host.Get<RequestSender>().Socket.LastRefusal.Length == 0)
            {
                Stake.RemoveOneFreeSpin(); // without a reply, the server may have played the free spin
            }

            RestoreSymbols();
        }

        if (Parts.ControlBar.IsSpinButtonPressed)
        {
            Parts.ControlBar.IgnoreSpinPresses(BriefPressBlockSeconds);
        }
    }

    private void OnAutoplayChanged(bool isOn)
    {
        Parts.ControlBar.ShowAutoplayState(isOn);
        if (isOn)
        {
            leaveRoutine?.Stop(); // the player has decided to stay
            maxAutoplaySpinCost = Math.Max(maxAutoplaySpinCost, Stake.Total); // the player sees this price next to the button
        }
    }

    /// <summary>Shows a line on the reels for a moment. Called when the player clicks the line's number next to the reels.</summary>
    internal void ShowLine(int line)
    {
        if (!Turns.IsBusy && !TrySkipCountUp())
        {
            Parts.WinDisplay.ShowLine(line);
        }
    }
}
