namespace Korval.Reels;

/// <summary>A spin, from the press on the button to the last line that has won.</summary>
public abstract partial class SlotGame
{
    private const double SingleLineSeconds = 2, MinAmountShownSeconds = 0.25, AmountReadingSeconds = 1, SoundFadeSeconds = 0.12;

    /// <summary>How long who has pressed still means the turn that was, and who taps through free spins the last of these.</summary>
    private const double PressGraceSeconds = 0.35, TapGraceSeconds = 1;

    /// <summary>Shown last, and since when its sum stands: that runs up first.</summary>
    private GreatWin? greatWin;
    private Routine? celebrationRoutine;
    private double countEndTime;
    private bool skipsAnimation;
    private int lastPlayedBet;

    /// <summary>What the last spin cost, or would have if it was free: automatic play begins none that is dearer.</summary>
    private long maxAutoplaySpinCost;

    private double ignorePressesUntil;

    /// <summary>A press on the round button would pay for a spin, but can only be meant for the one before. No further press prolongs that.</summary>
    internal bool IgnoresPresses => !Turns.IsBusy && Stake.FreeSpins == null && !Stake.IsTrial && Host.Now < ignorePressesUntil;

    /// <summary>Nobody presses his jackpot away before he knows how much it was: the first press ends the count.</summary>
    internal bool TrySkipCountUp()
    {
        greatWin?.SkipsCountUp = true;
        return celebrationRoutine is { Done: false } && Host.Now < countEndTime + MinAmountShownSeconds || BonusTotal.TrySkipCountUp(MinAmountShownSeconds);
    }

    private bool IsGreatWinRead => celebrationRoutine is not { Done: false } || Host.Now >= countEndTime + AmountReadingSeconds;

    /// <summary>Plays on by itself from now on, or no more.</summary>
    internal void ToggleAutoplay()
    {
        if (Turns.IsAutoplayOn || !TrySkipCountUp())
        {
            Turns.IsAutoplayOn = !Turns.IsAutoplayOn;
        }
    }

    /// <summary>The round button: turns the reels, or makes short work of those that turn.</summary>
    internal void Spin()
    {
        bool endsCount = TrySkipCountUp();
        if (!endsCount && !Turns.IsBusy)
        {
            if (!IgnoresPresses)
            {
                Turns.Start();
            }

            return;
        }

        if (endsCount)
        {
            skipsAnimation |= !hasBonus; // the next press spins
        }
        else
        {
            skipsAnimation = Reels.IsStopped;
            Reels.StopEarly();
        }

        IgnorePressesBriefly();
    }

    private void IgnorePressesBriefly() => ignorePressesUntil = Math.Max(ignorePressesUntil, Host.Now + PressGraceSeconds);

    private OutgoingRequest? TryCreateRequest()
    {
        if (Stake.IsEmpty)
        {
            if (Stake.Bet == 0)
            {
                ChooseBet();
            }
            else
            {
                ShowToast("Chọn ít nhất một dòng", ToastKind.Hint);
            }

            return null;
        }

        if (Turns.IsAutoplayOn && Stake.Total > maxAutoplaySpinCost)
        {
            ControlBar.BlockAutoplayPresses(TapGraceSeconds); // who presses it now still wants to stop it
            return null;
        }

        if (!CanPlay())
        {
            return null;
        }

        lastPlayedBet = Stake.FreeSpins?.Bet ?? Stake.Bet; // the last free spin leaves no other trace of it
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

    /// <summary>Nothing tells of the last win any more.</summary>
    protected void HideLastWin()
    {
        showRoutine?.Stop();
        WinTotal.Hide();
        BonusTotal.Hide();
        Reels.Light(null);
        LineMarks.WinningLines = [];
        EndCelebration();
        ControlBar.ShowWin(0);
    }

    private IEnumerator<Wait> Show(SlotSpin spin)
    {
        (skipsAnimation, hasBonus) = (false, HasBonus(spin));
        yield return UntilDisabled.Run(StopReels(spin));

        double rested = Host.Now;
        freeSpins.AddSpin(spin);
        ignorePressesUntil = freeSpins.HasEnded && ControlBar.IsPointerOrFocusOnSpinButton ? rested + TapGraceSeconds : ignorePressesUntil;
        OnResult(spin);
        Turns.MarkResultShown();
        if (spin.Lines.Count > 0)
        {
            ShowLines(spin.Lines);
        }

        if (spin.IsJackpot || spin.IsBigWin)
        {
            countEndTime = double.PositiveInfinity;
            greatWin = new(spin.WinAmount, spin.IsJackpot, hasBonus ? null : freeSpins.Message, () =>
            {
                countEndTime = Host.Now;
                ControlBar.ShowWin(spin.WinAmount);
            });
            showRoutine = celebrationRoutine = UntilDisabled.Run(ShowGreatWin(greatWin, spin.Lines));
        }
        else
        {
            showRoutine = UntilDisabled.Run(ShowWin(spin));
        }

        yield return Wait.Until(() => skipsAnimation || Host.Now >= rested + (hasBonus ? BonusDelaySeconds : SecondsToUnlockControls(spin)));
        if (hasBonus)
        {
            yield return Wait.Until(() => skipsAnimation || IsGreatWinRead);
            showRoutine.Stop();
            WinTotal.Hide();
            ControlBar.ShowWin(spin.WinAmount);
            yield return Wait.Until(() => Host.Panes.IsVisible(Node));
            BonusRound round = new(lastPlayedBet, spin.BonusMultiplier, spin.IsTrial);
            yield return UntilDisabled.Run(PlayBonus(round));
            freeSpins.AddBonus(round.WinAmount);
            ControlBar.ShowWin(spin.WinAmount + round.WinAmount);
            if (leaving is not { Done: false })
            {
                BonusTotal.Show(BonusName, round.WinAmount, freeSpins.Message);
            }
        }
    }

    private void OnAutoplayChanged(bool on)
    {
        ControlBar.ShowAutoplay(on);
        if (on)
        {
            leaving?.Stop(); // he stays after all
            maxAutoplaySpinCost = Math.Max(maxAutoplaySpinCost, Stake.Total); // it stands beside the button
        }
    }

    // None: refused or lost, and the old symbols come back.
    private void EndSpin(SlotSpin? spin)
    {
        hasBonus = false;
        if (spin == null)
        {
            if (IsActive && Host.Get<RequestSender>().Socket.LastRefusal.Length == 0)
            {
                Stake.RemoveOneFreeSpin(); // without an answer it may have been played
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
        Voice heard = PlaySound(spin.Lines.Count > 0 ? WinSound : "missed");
        WinTotal.Show(spin.WinAmount, hasBonus ? BonusName + "!" : freeSpins.Message, () => ControlBar.ShowWin(spin.WinAmount));

        yield return AllLinesSeconds;
        if (spin.Lines.Count > 0 && !Turns.IsAutoplayOn)
        {
            heard.Stop(SoundFadeSeconds); // else no line would be
        }

        using Routine each = UntilDisabled.Run(ShowLinesOneByOne(spin.Lines));
        yield return each;
    }

    private IEnumerator<Wait> ShowGreatWin(GreatWin win, IReadOnlyList<LineResult> lines)
    {
        using Routine celebration = UntilDisabled.Run(Celebrate(win));
        yield return celebration;
        using Routine each = UntilDisabled.Run(ShowLinesOneByOne(lines));
        yield return each;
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
        Reels.ShowLines([.. lines.Select(won => LineColours.MakeWinLine(won.Line) with { WinningCells = [.. PayLines.Cells[won.Line].Where(cell => symbols[cell] == won.Symbol)] })]);
        LineMarks.WinningLines = [.. lines.Select(static won => won.Line)];
    }

    /// <summary>A press on its mark shows where a line runs.</summary>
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
            yield return SingleLineSeconds;
            Reels.Light(null);
            LineMarks.WinningLines = [];
        }
    }
}
