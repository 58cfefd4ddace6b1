namespace Korval.Reels;

/// <summary>A spin, from the press on the button to the last line that has won.</summary>
public abstract partial class SlotGame
{
    private const double LineShown = 2, SumIsSeen = 0.25, SumIsRead = 1, GivesWay = 0.12;

    /// <summary>How long who has pressed still means the turn that was, and who taps through free spins the last of these.</summary>
    private const double PressesOn = 0.35, TapsOn = 1;

    /// <summary>Shown last, and since when its sum stands: that runs up first.</summary>
    private GreatWin? great;
    private Routine? celebrating;
    private double stands;
    private bool impatient;
    private int played;

    /// <summary>What the last spin cost, or would have if it was free: automatic play begins none that is dearer.</summary>
    private long agreed;

    private double meantForLast;

    /// <summary>A press on the round button would pay for a spin, but can only be meant for the one before. No further press prolongs that.</summary>
    internal bool IsMeantForLast => !Turns.Busy && Stake.Free == null && !Stake.Trial && Host.Now < meantForLast;

    /// <summary>Nobody presses his jackpot away before he knows how much it was: the first press ends the count.</summary>
    internal bool EndsCount()
    {
        great?.IsHurried = true;
        return celebrating is { Done: false } && Host.Now < stands + SumIsSeen || BonusTotal.EndsCount(SumIsSeen);
    }

    private bool IsGreatWinRead => celebrating is not { Done: false } || Host.Now >= stands + SumIsRead;

    /// <summary>Plays on by itself from now on, or no more.</summary>
    internal void SwitchAutomatic()
    {
        if (Turns.Automatic || !EndsCount())
        {
            Turns.Automatic = !Turns.Automatic;
        }
    }

    /// <summary>The round button: turns the reels, or makes short work of those that turn.</summary>
    internal void Spin()
    {
        bool endsCount = EndsCount();
        if (!endsCount && !Turns.Busy)
        {
            if (!IsMeantForLast)
            {
                Turns.Start();
            }

            return;
        }

        if (endsCount)
        {
            impatient |= !bringsBonus; // the next press spins
        }
        else
        {
            impatient = Reels.AtRest;
            Reels.Hurry();
        }

        GoOnMeaningLast();
    }

    private void GoOnMeaningLast() => meantForLast = Math.Max(meantForLast, Host.Now + PressesOn);

    private OutgoingRequest? Request()
    {
        if (Stake.IsEmpty)
        {
            if (Stake.Bet == 0)
            {
                ChooseBet();
            }
            else
            {
                Say("Chọn ít nhất một dòng", Toast.Hint);
            }

            return null;
        }

        if (Turns.Automatic && Stake.Total > agreed)
        {
            Strip.HoldOffAutomatic(TapsOn); // who presses it now still wants to stop it
            return null;
        }

        if (!CanPlay())
        {
            return null;
        }

        played = Stake.Free?.Bet ?? Stake.Bet; // the last free spin leaves no other trace of it
        agreed = Stake.Worth;
        return Stake.Write(new OutgoingRequest(Command + ".START")).WriteBool(Stake.Trial).WriteString(Key).WriteByte(1);
    }

    private void Begin()
    {
        ForgetWin();
        OnSpin();
        Host.Get<SoundManager>().PlayUISound("spin");
        Turn();
    }

    /// <summary>Nothing tells of the last win any more.</summary>
    protected void ForgetWin()
    {
        showing?.Stop();
        Sum.Hide();
        BonusTotal.Hide();
        Reels.Light(null);
        Marks.Won = [];
        CalmDown();
        Strip.ShowWin(0);
    }

    private IEnumerator<Wait> Show(SlotSpin spin)
    {
        (impatient, bringsBonus) = (false, BringsBonus(spin));
        yield return UntilDisabled.Run(Rest(spin));

        double rested = Host.Now;
        free.Count(spin);
        meantForLast = free.HasEnded && Strip.HandRestsOnSpin ? rested + TapsOn : meantForLast;
        OnResult(spin);
        Turns.Told();
        if (spin.Lines.Count > 0)
        {
            ShowLines(spin.Lines);
        }

        if (spin.Jackpot || spin.BigWin)
        {
            stands = double.PositiveInfinity;
            great = new(spin.Won, spin.Jackpot, bringsBonus ? null : free.News, () =>
            {
                stands = Host.Now;
                Strip.ShowWin(spin.Won);
            });
            showing = celebrating = UntilDisabled.Run(ShowGreatWin(great, spin.Lines));
        }
        else
        {
            showing = UntilDisabled.Run(ShowWin(spin));
        }

        yield return Wait.Until(() => impatient || Host.Now >= rested + (bringsBonus ? BonusOpens : ControlsBack(spin)));
        if (bringsBonus)
        {
            yield return Wait.Until(() => impatient || IsGreatWinRead);
            showing.Stop();
            Sum.Hide();
            Strip.ShowWin(spin.Won);
            yield return Wait.Until(() => Host.Panes.IsSeen(Node));
            BonusRound round = new(played, spin.Bonus, spin.Trial);
            yield return UntilDisabled.Run(PlayBonus(round));
            free.AddBonus(round.Won);
            Strip.ShowWin(spin.Won + round.Won);
            if (leaving is not { Done: false })
            {
                BonusTotal.Show(BonusName, round.Won, free.News);
            }
        }
    }

    private void ShowAutomatic(bool on)
    {
        Strip.ShowAutomatic(on);
        if (on)
        {
            leaving?.Stop(); // he stays after all
            agreed = Math.Max(agreed, Stake.Total); // it stands beside the button
        }
    }

    // None: refused or lost, and the old symbols come back.
    private void End(SlotSpin? spin)
    {
        bringsBonus = false;
        if (spin == null)
        {
            if (IsOn && Host.Get<RequestSender>().Socket.LastRefusal.Length == 0)
            {
                Stake.LoseFree(); // without an answer it may have been played
            }

            PutBack();
        }

        if (Strip.HoldsSpin)
        {
            GoOnMeaningLast();
        }
    }

    private IEnumerator<Wait> ShowWin(SlotSpin spin)
    {
        Voice heard = PlaySound(spin.Lines.Count > 0 ? WinSound : "missed");
        Sum.Show(spin.Won, bringsBonus ? BonusName + "!" : free.News, () => Strip.ShowWin(spin.Won));

        yield return LinesTogether;
        if (spin.Lines.Count > 0 && !Turns.Automatic)
        {
            heard.Stop(GivesWay); // else no line would be
        }

        using Routine each = UntilDisabled.Run(ShowEach(spin.Lines));
        yield return each;
    }

    private IEnumerator<Wait> ShowGreatWin(GreatWin win, IReadOnlyList<WonLine> lines)
    {
        using Routine celebration = UntilDisabled.Run(Celebrate(win));
        yield return celebration;
        using Routine each = UntilDisabled.Run(ShowEach(lines));
        yield return each;
    }

    private IEnumerator<Wait> ShowEach(IReadOnlyList<WonLine> lines)
    {
        foreach (WonLine line in Turns.Automatic ? [] : lines)
        {
            Host.Get<SoundManager>().PlayEffectSound($"win_line_{Host.Random.Next(1, 6)}");
            ShowLines([line]);
            yield return EachLine;
        }
    }

    private void ShowLines(IReadOnlyList<WonLine> lines)
    {
        IReadOnlyList<int> symbols = Reels.Symbols;
        Reels.ShowLines([.. lines.Select(won => Colours.Way(won.Line) with { Won = [.. PayLines.Cells[won.Line].Where(cell => symbols[cell] == won.Symbol)] })]);
        Marks.Won = [.. lines.Select(static won => won.Line)];
    }

    /// <summary>A press on its mark shows where a line runs.</summary>
    internal void ShowLine(int line)
    {
        if (!Turns.Busy && !EndsCount())
        {
            showing?.Stop();
            showing = UntilDisabled.Run(Steps());
        }

        IEnumerator<Wait> Steps()
        {
            Reels.ShowLines([Colours.Way(line) with { Won = [] }]);
            Marks.Won = [line];
            yield return LineShown;
            Reels.Light(null);
            Marks.Won = [];
        }
    }
}
