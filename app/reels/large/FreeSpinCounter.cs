namespace Korval.Reels;

/// <summary>Counts a player's free spins, and has the words for what he is told of them: new ones, and what all were worth.</summary>
internal sealed class FreeSpinCounter(Stake stake)
{
    /// <summary>Won by free spins that he has seen begin, at their bet.</summary>
    private (int Bet, long Gold)? totalWin;
    private bool wasLastSpinFree;
    private int newFreeSpins;

    /// <summary>The last spin was free, and the next one is not.</summary>
    public bool HasEnded => wasLastSpinFree && stake.FreeSpins == null;

    /// <summary>Of the last spin, if there is anything to say.</summary>
    public string? Message =>
        newFreeSpins > 0 ? $"+{newFreeSpins} lượt miễn phí"
        : HasEnded && totalWin is { Gold: > 0 } all ? $"Tổng thưởng +{all.Gold:N0}"
        : null;

    /// <summary>The reels rest.</summary>
    public void AddSpin(SlotSpin spin)
    {
        FreeSpins? before = stake.FreeSpins;
        wasLastSpinFree = before != null;

        // Servers say in different ways how many are new. Without the number before nothing can be said.
        newFreeSpins = stake.AreFreeSpinsKnown ? spin.RemainingFreeSpins - (before?.Remaining - 1 ?? 0) : 0;
        stake.SetRemainingFreeSpins(spin.RemainingFreeSpins);
        if (before == null)
        {
            totalWin = newFreeSpins > 0 ? (stake.Bet, 0) : null;
        }
        else
        {
            totalWin = totalWin?.Bet == before.Bet ? (before.Bet, totalWin.Value.Gold + spin.WinAmount) : null;
        }
    }

    /// <summary>The bonus that the last spin has brought is over.</summary>
    public void AddBonus(long gold)
    {
        if (wasLastSpinFree && totalWin is { } all)
        {
            totalWin = all with { Gold = all.Gold + gold };
        }
    }
}
