using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The face-down hands of the other players. When players appear at other seats, their cards move with them.</summary>
/// <param name="piles">The piles, indexed by the seat on the screen.</param>
internal sealed class HandPiles(HandPile[] piles, Seating seating)
{
    private readonly int[] cardCounts = new int[piles.Length]; // indexed by the server's seat number

    /// <summary>Returns a player's pile; null for the local player, whose cards are face up.</summary>
    public HandPile? PileOf(int slot) => seating.SeatOfSlot(slot) is >= 0 and int seat && slot != seating.MySlot ? piles[seat] : null;

    public void SetCount(int slot, int count)
    {
        if (PileOf(slot) is { } pile)
        {
            cardCounts[slot] = count;
            pile.Count = count;
        }
    }

    public void RemoveCards(int slot, int count) => SetCount(slot, Math.Max(0, cardCounts[slot] - count));

    /// <summary>Shows the cards at the current seats of their players.</summary>
    public void OnSeatsMoved()
    {
        Array.ForEach(piles, static pile => pile.Count = 0);
        for (int slot = 0; slot < cardCounts.Length; slot++)
        {
            PileOf(slot)?.Count = cardCounts[slot];
        }
    }

    /// <summary>Called at the end of a round. Players who have passed can play again.</summary>
    public void ClearPasses() => Array.ForEach(piles, static pile => pile.HasPassed = false);

    public void Clear()
    {
        Array.Clear(cardCounts);
        OnSeatsMoved();
        ClearPasses();
    }
}
