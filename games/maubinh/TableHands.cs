using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The hands on the table and the cards that the server has shown. The hands can reveal these cards later.</summary>
/// <param name="hands">All hands, indexed by seat.</param>
/// <param name="takesPartInMatch">Returns whether the player with this seat number takes part in the match.</param>
internal sealed class TableHands(IReadOnlyList<SeatHand> hands, Seating seating, Func<int, bool> takesPartInMatch)
{
    private readonly Dictionary<int, int[]> shownCards = [];

    public IReadOnlyList<SeatHand> All => hands;

    /// <summary>The hand in front of the local player. For a spectator, another player's hand lies there.</summary>
    public SeatHand Own => hands[0];

    /// <summary>Returns a player's hand; null if nobody with this seat number takes part in the match.</summary>
    public SeatHand? Of(int slot) =>
        takesPartInMatch(slot) && seating.FindBySlot(slot) != null ? hands[seating.SeatOfSlot(slot)] : null;

    public bool AreCardsShown => shownCards.Count > 0;

    /// <summary>Returns the cards that the server has shown, beginning with the front row; null if it has not shown them yet.</summary>
    public int[]? FindShownCards(int slot) => shownCards.GetValueOrDefault(slot);

    /// <summary>Returns a player's cards; all of them are face down if the server has not shown them yet.</summary>
    public int[] CardsOf(int slot) => FindShownCards(slot) ?? SeatHand.FaceDownCards;

    public void SetShownCards(int slot, int[] cards) => shownCards[slot] = cards;

    /// <summary>Turns all hands face up. Cards that the server has not shown yet stay face down.</summary>
    public void RevealAll()
    {
        foreach (SeatPlayer player in seating.Players)
        {
            Of(player.slotId)?.RevealAll(CardsOf(player.slotId));
        }
    }

    /// <summary>Turns the hands face up whose cards the server has shown, and shows them again if an effect has hidden them.</summary>
    public void RevealShownHands()
    {
        foreach ((int slot, int[] cards) in shownCards)
        {
            if (Of(slot) is { } hand)
            {
                hand.RevealAll(cards);
                hand.Node.FadeTo(1, 0.2);
            }
        }
    }

    public void HideTags()
    {
        foreach (SeatHand hand in hands)
        {
            hand.Tags.Hide();
        }
    }

    public void Clear()
    {
        shownCards.Clear();
        HideTags();
        foreach (SeatHand hand in hands)
        {
            hand.Clear();
        }
    }
}
