namespace Korval.CardTable;

/// <summary>What the players have bet in a match, and who is still in it. Players are identified by their seat numbers on the server.</summary>
internal sealed class MatchBets(int slotCount)
{
    private readonly long[] totals = new long[slotCount];
    private readonly HashSet<int> activeSlots = [], actedSlots = [];

    /// <summary>The forced bet that all players pay before the first card; 0 if there is none.</summary>
    public long Ante { get; private set; }

    /// <summary>
    /// The highest bet that a player has made. Everybody has to bet the same amount to stay in the match. If the server returns a part of
    /// this bet because nobody has matched it, this amount stays, because nobody can bet any more.
    /// </summary>
    public long Highest { get; private set; }

    /// <summary>The players who have neither folded nor left.</summary>
    public IReadOnlyCollection<int> ActiveSlots => activeSlots;

    /// <summary>Returns a player's whole bet in this match; 0 for a spectator.</summary>
    public long TotalOf(int slot) => totals.ElementAtOrDefault(slot);

    /// <summary>Returns the amount that a player has to add to reach the highest bet.</summary>
    public long GetAmountToCall(int slot) => Highest - TotalOf(slot);

    public void Begin(long ante)
    {
        Ante = ante;
        Highest = ante;
    }

    public void Place(int slot, long total)
    {
        totals[slot] = total;
        Highest = Math.Max(Highest, total);
    }

    public void AddActive(int slot) => activeSlots.Add(slot);

    /// <summary>Called when a player has folded or left. Returns false if they were not in the match any more.</summary>
    public bool RemoveActive(int slot) => activeSlots.Remove(slot);

    /// <summary>Whether the player has already taken an action in this match, such as a call.</summary>
    public bool HasActed(int slot) => actedSlots.Contains(slot);

    public void MarkAsActed(int slot) => actedSlots.Add(slot);
}
