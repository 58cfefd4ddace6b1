namespace Korval.Reels;

/// <summary>The course of a spin, from the press on the spin button to the display of the last winning line.</summary>
public abstract partial class SlotGame
{
    private const double ClickedLineShownSeconds = 2, MinAmountShownSeconds = 0.25, AmountReadingSeconds = 1, SoundFadeSeconds = 0.12;

    /// <summary>
    /// How long a button ignores presses that were probably meant for the previous spin. The time is short after a press that ended
    /// an animation, and long after the last free spin or when autoplay has ended.
    /// </summary>
    private const double BriefPressBlockSeconds = 0.35, ExtendedPressBlockSeconds = 1;

    /// <summary>The last jackpot or big win.</summary>
    private BigWinOrJackpot? lastBigWinOrJackpot;
    private Routine? celebrationRoutine;
    /// <summary>The time at which the amount of the last big win finished counting up. Infinite while it is still counting.</summary>
    private double countUpEndTime;
    private bool skipsAnimation;
    private int lastPlayedBet;

    /// <summary>
    /// The maximum price of an autoplay spin: the normal price of the last spin, even if that spin was free, or the price that the
    /// player saw when switching on autoplay.
    /// </summary>
    private long maxAutoplaySpinCost;

    private double pressBlockEndTime;

    /// <summary>
    /// Whether presses on the spin button are ignored for a moment. The next spin costs Gold, and a press was probably meant for the
    /// previous spin. Ignored presses do not make this moment longer.
    /// </summary>
    internal bool IgnoresSpinPresses => !Turns.IsBusy && Stake.FreeSpins == null && !Stake.IsTrial && Host.Now < pressBlockEndTime;

    /// <summary>
    /// Called when the player presses a button. Ends the count-up of a big win or bonus early. Returns true if the player has not
    /// had time to see the final amount: the press must then have no other effect.
    /// </summary>
    internal bool TrySkipCountUp()
    {
        lastBigWinOrJackpot?.IsCountUpSkipped = true;
        bool skipsBigWin = celebrationRoutine is { Done: false } && Host.Now < countUpEndTime + MinAmountShownSeconds;
        return skipsBigWin || BonusTotal.TrySkipCountUp(MinAmountShownSeconds);
    }

    // Whether the player has had time to read the amount on the win board, so that the board can disappear. Also true if no board is shown.
    private bool CanHideWinBoard => celebrationRoutine is not { Done: false } || Host.Now >= countUpEndTime + AmountReadingSeconds;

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
            if (!IgnoresSpinPresses)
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

        IgnoreSpinPressesBriefly();
    }

    private void IgnoreSpinPressesBriefly() => pressBlockEndTime = Math.Max(pressBlockEndTime, Host.Now + BriefPressBlockSeconds);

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
            ControlBar.BlockAutoplayPresses(ExtendedPressBlockSeconds);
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
        showRoutine?.Stop();
        WinTotal.Hide();
        BonusTotal.Hide();
        Reels.HighlightCells(null);
        LineMarks.WinningLines = [];
        EndCelebration();
        ControlBar.ShowWin(0);
    }

    private IEnumerator<Wait> Show(SlotSpinResult spin)
    {
        skipsAnimation = false;
        isBonusPending = HasBonus(spin);
        yield return UntilDisabled.Run(StopReels(spin));

        double stopTime = Host.Now;
        freeSpins.AddSpin(spin);
        if (freeSpins.HaveFreeSpinsEnded && ControlBar.IsPointerOrFocusOnSpinButton)
        {
            pressBlockEndTime = stopTime + ExtendedPressBlockSeconds;
        }

        OnResult(spin);
        Turns.MarkResultShown();
        if (spin.WinningLines.Count > 0)
        {
            ShowLines(spin.WinningLines);
        }

        if (spin.IsJackpot || spin.IsBigWin)
        {
            countUpEndTime = double.PositiveInfinity;
            lastBigWinOrJackpot = new(spin.WinAmount, spin.IsJackpot, isBonusPending ? null : freeSpins.Message, () =>
            {
                countUpEndTime = Host.Now;
                ControlBar.ShowWin(spin.WinAmount);
            });
            celebrationRoutine = UntilDisabled.Run(ShowBigWinOrJackpot(lastBigWinOrJackpot, spin.WinningLines));
            showRoutine = celebrationRoutine;
        }
        else
        {
            showRoutine = UntilDisabled.Run(ShowWin(spin));
        }

        yield return Wait.Until(() =>
            skipsAnimation || Host.Now >= stopTime + (isBonusPending ? BonusDelaySeconds : GetSecondsToUnlockControls(spin)));
        if (isBonusPending)
        {
            yield return Wait.Until(() => skipsAnimation || CanHideWinBoard);
            showRoutine.Stop();
            WinTotal.Hide();
            ControlBar.ShowWin(spin.WinAmount);
            yield return Wait.Until(() => Host.Panes.IsVisible(Node));
            BonusRound round = new(lastPlayedBet, spin.BonusSize, spin.IsTrial);
            yield return UntilDisabled.Run(PlayBonus(round));
            freeSpins.AddBonusWin(round.WinAmount);
            ControlBar.ShowWin(spin.WinAmount + round.WinAmount);
            if (leaveRoutine is not { Done: false })
            {
                BonusTotal.Show(BonusGameName, round.WinAmount, freeSpins.Message);
            }
        }
    }

    private void OnAutoplayChanged(bool isOn)
    {
        ControlBar.ShowAutoplayState(isOn);
        if (isOn)
        {
            leaveRoutine?.Stop(); // the player has decided to stay
            maxAutoplaySpinCost = Math.Max(maxAutoplaySpinCost, Stake.Total); // the player sees this price next to the button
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

        if (ControlBar.IsSpinButtonPressed)
        {
            IgnoreSpinPressesBriefly();
        }
    }

    private IEnumerator<Wait> ShowWin(SlotSpinResult spin)
    {
        Voice winSound = PlaySound(spin.WinningLines.Count > 0 ? WinSound : "missed");
        WinTotal.Show(spin.WinAmount, isBonusPending ? BonusGameName + "!" : freeSpins.Message, () => ControlBar.ShowWin(spin.WinAmount));

        yield return AllLinesShownSeconds;
        if (spin.WinningLines.Count > 0 && !Turns.IsAutoplayOn)
        {
            winSound.Stop(SoundFadeSeconds); // the sounds of the lines, which are now shown one by one, must be audible
        }

        using Routine linesRoutine = UntilDisabled.Run(ShowLinesOneByOne(spin.WinningLines));
        yield return linesRoutine;
    }

    private IEnumerator<Wait> ShowBigWinOrJackpot(BigWinOrJackpot win, IReadOnlyList<LineResult> lines)
    {
        using Routine routine = UntilDisabled.Run(Celebrate(win));
        yield return routine;
        using Routine linesRoutine = UntilDisabled.Run(ShowLinesOneByOne(lines));
        yield return linesRoutine;
    }

    private IEnumerator<Wait> ShowLinesOneByOne(IReadOnlyList<LineResult> lines)
    {
        foreach (LineResult line in Turns.IsAutoplayOn ? [] : lines)
        {
            Host.Get<SoundManager>().PlayEffectSound($"win_line_{Host.Random.Next(1, 6)}");
            ShowLines([line]);
            yield return SingleLineShownSeconds;
        }
    }

    private void ShowLines(IReadOnlyList<LineResult> lines)
    {
        IReadOnlyList<int> symbols = Reels.Symbols;
        Reels.ShowLines([.. lines.Select(result =>
        {
            int[] winningCells = [.. PayLines.CellsByLine[result.Line].Where(cell => symbols[cell] == result.Symbol)];
            return LineColours.MakeWinLine(result.Line) with { WinningCells = winningCells };
        })]);
        LineMarks.WinningLines = [.. lines.Select(static result => result.Line)];
    }

    /// <summary>Shows a line on the reels for a moment. Called when the player clicks the line's number next to the reels.</summary>
    internal void ShowLine(int line)
    {
        if (!Turns.IsBusy && !TrySkipCountUp())
        {
            showRoutine?.Stop();
            showRoutine = UntilDisabled.Run(ShowLineBriefly());
        }

        IEnumerator<Wait> ShowLineBriefly()
        {
            Reels.ShowLines([LineColours.MakeWinLine(line) with { WinningCells = [] }]);
            LineMarks.WinningLines = [line];
            yield return ClickedLineShownSeconds;
            Reels.HighlightCells(null);
            LineMarks.WinningLines = [];
        }
    }
}
