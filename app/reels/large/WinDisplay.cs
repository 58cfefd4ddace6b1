using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// Shows the last win until the next spin: the amount or, for a jackpot or big win, a celebration, and then the winning lines one by
/// one. Also shows the total of a bonus game, and any line that the player clicks.
/// </summary>
internal sealed class WinDisplay(
    SlotDesign design, TurnRunner<SlotSpinResult> turns, LineDisplay lines, WinTotalView winTotal, BonusTotalView bonusTotal) : Component
{
    private const double ClickedLineShownSeconds = 2, MinAmountShownSeconds = 0.25, AmountReadingSeconds = 1, SoundFadeSeconds = 0.12;

    private Routine? showRoutine;
    private BigWinOrJackpot? celebratedWin;

    /// <summary>When the amounts start to disappear. The next autoplay spin does not start earlier.</summary>
    public double PlannedHideTime => Math.Max(winTotal.PlannedHideTime, bonusTotal.PlannedHideTime);

    /// <summary>Whether the player has had time to read the amount of a jackpot or big win. Also true if there is none.</summary>
    public bool CanHideCelebration => celebratedWin == null || celebratedWin.CountUp.HasShownFinalAmountFor(AmountReadingSeconds);

    /// <summary>
    /// Called when the player presses a button. Ends the count-up of a big win or bonus early. Returns true if the player has not
    /// had time to see the final amount: the press must then have no other effect.
    /// </summary>
    public bool TrySkipCountUp()
    {
        SkippableCountUp? countUp = celebratedWin?.CountUp ?? bonusTotal.CountUp;
        countUp?.Skip();
        return countUp != null && !countUp.HasShownFinalAmountFor(MinAmountShownSeconds);
    }

    /// <summary>Shows the result of a spin that is neither a jackpot nor a big win.</summary>
    /// <param name="message">A message about free spins or a bonus game that appears after the amount, or null.</param>
    public void Show(SlotSpinResult spin, string? message)
    {
        ShowAllLines(spin);
        showRoutine = UntilDisabled.Run(ShowAmountAndLines());

        IEnumerator<Wait> ShowAmountAndLines()
        {
            Voice sound = PlaySound(spin.WinningLines.Count > 0 ? design.WinSound : "missed");
            winTotal.Show(spin.WinAmount, message);

            yield return design.AllLinesShownSeconds;
            if (spin.WinningLines.Count > 0 && !turns.IsAutoplayOn)
            {
                sound.Stop(SoundFadeSeconds); // the sounds of the lines, which are now shown one by one, must be audible
            }

            using Routine linesRoutine = UntilDisabled.Run(ShowLinesOneByOne(spin));
            yield return linesRoutine;
        }
    }

    /// <summary>Shows a jackpot or big win.</summary>
    /// <param name="message">A message about free spins that appears after the amount, or null.</param>
    /// <param name="celebrate">Plays the game's own celebration.</param>
    public void Celebrate(SlotSpinResult spin, string? message, Func<BigWinOrJackpot, IEnumerator<Wait>> celebrate)
    {
        ShowAllLines(spin);
        SkippableCountUp countUp = new(Host) { Ended = () => winTotal.ShowOnlyInControlBar(spin.WinAmount) };
        showRoutine = UntilDisabled.Run(ShowCelebrationAndLines(new(spin.WinAmount, spin.IsJackpot, message, countUp)));

        IEnumerator<Wait> ShowCelebrationAndLines(BigWinOrJackpot win)
        {
            celebratedWin = win;
            try
            {
                using Routine celebrationRoutine = UntilDisabled.Run(celebrate(win));
                yield return celebrationRoutine;
                using Routine linesRoutine = UntilDisabled.Run(ShowLinesOneByOne(spin));
                yield return linesRoutine;
            }
            finally
            {
                celebratedWin = null;
            }
        }
    }

    private void ShowAllLines(SlotSpinResult spin)
    {
        if (spin.WinningLines.Count > 0)
        {
            lines.ShowWins(spin.WinningLines);
        }
    }

    private IEnumerator<Wait> ShowLinesOneByOne(SlotSpinResult spin)
    {
        foreach (LineResult line in turns.IsAutoplayOn ? [] : spin.WinningLines)
        {
            Host.Get<SoundManager>().PlayEffectSound($"win_line_{Host.Random.Next(1, 6)}");
            if (spin.WinningLines.Count > 1) // a single line is visible already and would only be drawn again
            {
                lines.ShowWins([line]);
            }

            yield return design.SingleLineShownSeconds;
        }
    }

    /// <summary>Shows a line for a moment, instead of the last win.</summary>
    public void ShowLine(int line)
    {
        showRoutine?.Stop();
        showRoutine = UntilDisabled.Run(ShowLineBriefly());

        IEnumerator<Wait> ShowLineBriefly()
        {
            lines.Show(line);
            yield return ClickedLineShownSeconds;
            lines.Hide();
        }
    }

    /// <summary>Ends the celebration, hides the large amount, and shows an amount in the control bar. The lines stay visible.</summary>
    public void ShowOnlyInControlBar(long winAmount)
    {
        showRoutine?.Stop();
        winTotal.ShowOnlyInControlBar(winAmount);
    }

    /// <param name="bonusName">The name of the bonus game.</param>
    /// <param name="winAmount">The Gold won in the bonus game.</param>
    /// <param name="message">A message about free spins that appears after the amount, or null.</param>
    public void ShowBonusTotal(string bonusName, long winAmount, string? message) => bonusTotal.Show(bonusName, winAmount, message);

    public void HideLines()
    {
        showRoutine?.Stop();
        lines.Hide();
    }

    public void Hide()
    {
        HideLines();
        winTotal.ShowOnlyInControlBar(0);
        bonusTotal.Hide();
    }
}
