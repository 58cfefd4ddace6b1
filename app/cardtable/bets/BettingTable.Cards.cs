namespace Korval.CardTable;

/// <summary>The cards of the players: dealt round the table, folded, cleared.</summary>
public abstract partial class BettingTable
{
    /// <summary>The pile from which all cards come.</summary>
    protected abstract CardPosition DeckPosition { get; }

    /// <summary>Where the hand at the own seat lies: the player's, or that of another whom he watches.</summary>
    protected abstract CardLayout GetOwnHandLayout(bool isWatching);

    /// <summary>What lies at the seat of a slot that this table has.</summary>
    protected CardRow RowOf(int slot) => rows[Seating.SeatOfSlot(slot)];

    private void LayOutHands(IReadOnlyList<PlayerHolding> holdings, bool immediately)
    {
        rows[0].Layout = GetOwnHandLayout(Seating.IsWatching);
        (int Slot, int[] Cards)[] hands =
        [
            .. holdings.Where(holding => SeatOf(holding.Slot) != null)
                .Select(holding => (holding.Slot, holding.Groups.Where(group => group.Kind == 1 || holding.Slot != MySlot).SelectMany(static group => group.Cards ?? []).ToArray())),
        ];
        if (immediately)
        {
            foreach ((int slot, int[] cards) in hands.Where(static hand => hand.Cards.Length > 0))
            {
                RowOf(slot).PlaceCards(cards);
                OnCardsAdded(slot);
            }

            return;
        }

        // A card for each, and again.
        for (int i = 0; hands.Any(hand => hand.Cards.Length > i); i++)
        {
            foreach ((int slot, int[] cards) in hands.Where(hand => hand.Cards.Length > i))
            {
                int card = cards[i];
                Queue.Add(() => Deal(slot, card, "card_start"));
            }
        }
    }

    /// <summary>One more card for a player, a step of the queue.</summary>
    protected void Deal(int slot, int card, string sound)
    {
        const double NextPlayer = 0.09, Flies = 0.32;
        RowOf(slot).Add([card], _ => DeckPosition, turnOver: true, Flies);
        PlaySound(sound, SoundChannel.Interface);
        Queue.Delay(NextPlayer);
        OnCardsAdded(slot);
    }

    /// <summary>A player has got cards.</summary>
    protected virtual void OnCardsAdded(int slot) { }

    /// <summary>His cards leave the match.</summary>
    protected virtual void Fold(int slot) => RowOf(slot).MoveCardsTo(foldedCards);

    /// <summary>Nothing on the table counts, for now.</summary>
    protected void ShadeAllCards()
    {
        foreach (CardRow row in (CardRow[])[.. rows, foldedCards])
        {
            row.RemoveHighlight(isShaded: true);
        }
    }
}
