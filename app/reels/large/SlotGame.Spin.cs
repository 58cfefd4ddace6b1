namespace Korval.Reels;

/// <summary>The course of a spin, from the press on the spin button to the display of the last winning line.</summary>
public abstract partial class SlotGame
{
    private const double ClickedLineSeconds = 2, MinAmountShownSeconds = 0.25, AmountReadingSeconds = 1, SoundFadeSeconds = 0.12;

    /// <summary>
    /// How long a button ignores presses: briefly after a press that ended an animation, longer after the last free spin or when
    /// autoplay has ended. Such presses were probably meant for the previous spin.
    /// </summary>
    private const double ShortPressBlockSeconds = 0.35, LongPressBlockSeconds = 1;

    /// <summary>The last jackpot or big win.</summary>
    private GreatWin? greatWin;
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

    private double ignorePressesUntil;

    /// <summary>
    /// Whether presses on the spin button are ignored, because the next spin costs Gold and a press was probably meant for the
    /// previous spin. Further presses do not extend this time.
    /// </summary>
    internal bool IgnoresPresses => !Turns.IsBusy && Stake.FreeSpins == null && !Stake.IsTrial && Host.Now < ignorePressesUntil;

    /// <summary>
    /// Ends the count-up of a big win or bonus early. Returns true if the press must have no other effect, because the player has
    /// not had time to see the final amount.
    /// </summary>
    internal bool TrySkipCountUp()
    {
        greatWin?.SkipsCountUp = true;
        return celebrationRoutine is { Done: false } && Host.Now < countUpEndTime + MinAmountShownSeconds || BonusTotal.TrySkipCountUp(MinAmountShownSeconds);
    }

    // Whether the player has had time to read the big win. Also true if there is none.
    private bool IsGreatWinRead => celebrationRoutine is not { Done: false } || Host.Now >= countUpEndTime + AmountReadingSeconds;

    /// <summary>Switches autoplay on or off. A press that ends a count-up does not switch it on.</summary>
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
            if (!IgnoresPresses)
            {
                Turns.Start();
            }

            return;
        }

        if (endsCountUp)
        {
            skipsAnimation |= !hasBonus; // unlocks the controls, so that the next press starts a spin
        }
        else
        {
            skipsAnimation = Reels.IsStopped;
            Reels.StopEarly();
        }

        IgnorePressesBriefly();
    }

    private void IgnorePressesBriefly() => ignorePressesUntil = Math.Max(ignorePressesUntil, Host.Now + ShortPressBlockSeconds);

    private OutgoingRequest? TryCreateRequest()
    {
        if (Stake.IsEmpty)
        {
            if (Stake.Bet == 0)
            {
                OpenBetSelection();
            }
            else
            {
                ShowToast("Chọn ít nhất một dòng", ToastKind.Hint);
            }

            return null;
        }

        if (Turns.IsAutoplayOn && Stake.Total > maxAutoplaySpinCost)
        {
            ControlBar.BlockAutoplayPresses(LongPressBlockSeconds); // a late press on the autoplay button is meant to stop autoplay, not to restart it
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
        OnSpin();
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

    private IEnumerator<Wait> Show(SlotSpin spin)
    {
        (skipsAnimation, hasBonus) = (false, HasBonus(spin));
        yield return UntilDisabled.Run(StopReels(spin));

        double stopTime = Host.Now;
        freeSpins.AddSpin(spin);
        ignorePressesUntil = freeSpins.WasLastFreeSpin && ControlBar.IsPointerOrFocusOnSpinButton ? stopTime + LongPressBlockSeconds : ignorePressesUntil;
        OnResult(spin);
        Turns.MarkResultShown();
        if (spin.Lines.Count > 0)
        {
            ShowLines(spin.Lines);
        }

        if (spin.IsJackpot || spin.IsBigWin)
        {
            countUpEndTime = double.PositiveInfinity;
            greatWin = new(spin.WinAmount, spin.IsJackpot, hasBonus ? null : freeSpins.Message, () =>
            {
                countUpEndTime = Host.Now;
                ControlBar.ShowWin(spin.WinAmount);
            });
            showRoutine = celebrationRoutine = UntilDisabled.Run(ShowGreatWin(greatWin, spin.Lines));
        }
        else
        {
            showRoutine = UntilDisabled.Run(ShowWin(spin));
        }

        yield return Wait.Until(() => skipsAnimation || Host.Now >= stopTime + (hasBonus ? BonusDelaySeconds : GetSecondsToUnlockControls(spin)));
        if (hasBonus)
        {
            yield return Wait.Until(() => skipsAnimation || IsGreatWinRead);
            showRoutine.Stop();
            WinTotal.Hide();
            ControlBar.ShowWin(spin.WinAmount);
            yield return Wait.Until(() => Host.Panes.IsVisible(Node));
            BonusRound round = new(lastPlayedBet, spin.BonusSize, spin.IsTrial);
            yield return UntilDisabled.Run(PlayBonus(round));
            freeSpins.AddBonus(round.WinAmount);
            ControlBar.ShowWin(spin.WinAmount + round.WinAmount);
            if (leaveRoutine is not { Done: false })
            {
                BonusTotal.Show(BonusName, round.WinAmount, freeSpins.Message);
            }
        }
    }

    private void OnAutoplayChanged(bool isOn)
    {
        ControlBar.ShowAutoplay(isOn);
        if (isOn)
        {
            leaveRoutine?.Stop(); // the player has decided to stay
            maxAutoplaySpinCost = Math.Max(maxAutoplaySpinCost, Stake.Total); // the player sees this price next to the button
        }
    }

    // The result is null if the request was refused or lost. The previous symbols then return.
    private void EndSpin(SlotSpin? spin)
    {
        hasBonus = false;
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
            IgnorePressesBriefly();
        }
    }

    private IEnumerator<Wait> ShowWin(SlotSpin spin)
    {
        Voice winSound = PlaySound(spin.Lines.Count > 0 ? WinSound : "missed");
        WinTotal.Show(spin.WinAmount, hasBonus ? BonusName + "!" : freeSpins.Message, () => ControlBar.ShowWin(spin.WinAmount));

        yield return AllLinesSeconds;
        if (spin.Lines.Count > 0 && !Turns.IsAutoplayOn)
        {
            winSound.Stop(SoundFadeSeconds); // the sounds of the lines, which are now shown one by one, must be audible
        }

        using Routine linesRoutine = UntilDisabled.Run(ShowLinesOneByOne(spin.Lines));
        yield return linesRoutine;
    }

    private IEnumerator<Wait> ShowGreatWin(GreatWin win, IReadOnlyList<LineResult> lines)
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
            yield return EachLineSeconds;
        }
    }

    private void ShowLines(IReadOnlyList<LineResult> lines)
    {
        IReadOnlyList<int> symbols = Reels.Symbols;
        Reels.ShowLines([.. lines.Select(result => LineColours.MakeWinLine(result.Line) with { WinningCells = [.. PayLines.Cells[result.Line].Where(cell => symbols[cell] == result.Symbol)] })]);
        LineMarks.WinningLines = [.. lines.Select(static result => result.Line)];
    }

    /// <summary>Shows briefly where a line runs. Called when the player clicks the line's mark.</summary>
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
            yield return ClickedLineSeconds;
            Reels.HighlightCells(null);
            LineMarks.WinningLines = [];
        }
    }
}
