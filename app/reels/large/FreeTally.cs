namespace Korval.Reels;

/// <summary>Counts a player's free spins, and has the words for what he is told of them: new ones, and what all were worth.</summary>
internal sealed class FreeTally(Stake stake)
{
    /// <summary>Won by free spins that he has seen begin, at their bet.</summary>
    private (int Bet, long Gold)? won;
    private bool wasFree;
    private int more;

    /// <summary>The last spin was free, and the next one is not.</summary>
    public bool HasEnded => wasFree && stake.Free == null;

    /// <summary>Of the last spin, if there is anything to say.</summary>
    public string? News =>
        more > 0 ? $"+{more} lượt miễn phí"
        : HasEnded && won is { Gold: > 0 } all ? $"Tổng thưởng +{all.Gold:N0}"
        : null;

    /// <summary>The reels rest.</summary>
    public void Count(SlotSpin spin)
    {
        FreeSpins? before = stake.Free;
        wasFree = before != null;

        // Servers say in different ways how many are new. Without the number before nothing can be said.
        more = stake.KnowsFree ? spin.Free - (before?.Left - 1 ?? 0) : 0;
        stake.CountFree(spin.Free);
        if (before == null)
        {
            won = more > 0 ? (stake.Bet, 0) : null;
        }
        else
        {
            won = won?.Bet == before.Bet ? (before.Bet, won.Value.Gold + spin.Won) : null;
        }
    }

    /// <summary>The bonus that the last spin has brought is over.</summary>
    public void AddBonus(long gold)
    {
        if (wasFree && won is { } all)
        {
            won = all with { Gold = all.Gold + gold };
        }
    }
}
