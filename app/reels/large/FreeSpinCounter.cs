namespace Korval.Reels;

/// <summary>Counts the player's free spins and provides the messages about new free spins and their total win amount.</summary>
internal sealed class FreeSpinCounter(Stake stake)
{
    /// <summary>
    /// The bet and the total win amount of the current free spins. Null if the player has no free spins, or has won them before
    /// opening the game: their total is then unknown.
    /// </summary>
    private (int Bet, long Gold)? totalWin;
    private bool wasLastSpinFree;
    private int newFreeSpins;

    /// <summary>Whether the latest spin has used up the free spins.</summary>
    public bool HaveFreeSpinsEnded => wasLastSpinFree && stake.FreeSpins == null;

    /// <summary>The message about the last spin, or null if there is nothing to report.</summary>
    public string? Message
    {
        get
        {
            if (newFreeSpins > 0)
            {
                return $"+{newFreeSpins} lượt miễn phí";
            }

            return HaveFreeSpinsEnded && totalWin is { Gold: > 0 } total ? $"Tổng thưởng +{total.Gold:N0}" : null;
        }
    }

    /// <summary>Called when the reels have stopped.</summary>
    public void AddSpin(SlotSpinResult spin)
    {
        FreeSpins? previousFreeSpins = stake.FreeSpins;
        wasLastSpinFree = previousFreeSpins != null;

        // Servers report new free spins in different ways. So their number is calculated, if the number before this spin is known.
        newFreeSpins = stake.AreFreeSpinsKnown ? spin.RemainingFreeSpins - (previousFreeSpins?.Remaining - 1 ?? 0) : 0;
        stake.SetRemainingFreeSpins(spin.RemainingFreeSpins);
        if (previousFreeSpins == null)
        {
            totalWin = newFreeSpins > 0 ? (stake.Bet, 0) : null;
        }
        else
        {
            totalWin = totalWin?.Bet == previousFreeSpins.Bet ? (previousFreeSpins.Bet, totalWin.Value.Gold + spin.WinAmount) : null;
        }
    }

    /// <summary>Adds the win amount of the bonus game that the last spin has started.</summary>
    public void AddBonusWin(long gold)
    {
        if (wasLastSpinFree && totalWin is { } total)
        {
            totalWin = total with { Gold = total.Gold + gold };
        }
    }
}
