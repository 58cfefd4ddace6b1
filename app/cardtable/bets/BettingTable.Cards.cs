namespace Korval.CardTable;

/// <summary>The players' cards: dealing, folding and shading them.</summary>
public abstract partial class BettingTable
{
    /// <summary>The position of the pile from which cards are dealt.</summary>
    protected abstract CardPosition DeckPosition { get; }

    /// <summary>Returns the layout of the cards at seat 0: the local player's hand or, for a spectator, another player's.</summary>
    protected abstract CardLayout GetOwnHandLayout(bool isWatching);

    /// <summary>Returns the cards of the player with this seat number. Throws an exception if the table has no such seat.</summary>
    protected CardRow RowOf(int slot) => rows[Seating.SeatOfSlot(slot)];

    private void LayOutHands(IReadOnlyList<PlayerMatchData> players, bool immediately)
    {
        const int HandKind = 1;
        rows[0].Layout = GetOwnHandLayout(Seating.IsWatching);
        (int Slot, int[] Cards)[] hands =
        [
            .. players.Where(player => SeatOf(player.Slot) != null)
                .Select(player => (player.Slot, player.CardGroups
                    .Where(group => group.Kind == HandKind || player.Slot != MySlot)
                    .SelectMany(static group => group.Cards ?? [])
                    .ToArray())),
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

        // Each player gets one card, then each gets a second one, and so on.
        for (int i = 0; hands.Any(hand => hand.Cards.Length > i); i++)
        {
            foreach ((int slot, int[] cards) in hands.Where(hand => hand.Cards.Length > i))
            {
                int card = cards[i];
                Queue.Add(() => DealCard(slot, card, "card_start"));
            }
        }
    }

    /// <summary>Deals one card to a player and delays the next step of the queue.</summary>
    protected void DealCard(int slot, int card, string sound)
    {
        const double IntervalSeconds = 0.09, FlySeconds = 0.32;
        RowOf(slot).Add([card], _ => DeckPosition, turnsFaceUp: true, FlySeconds);
        PlaySound(sound, SoundChannel.Interface);
        Queue.Delay(IntervalSeconds);
        OnCardsAdded(slot);
    }

    /// <summary>Called when a player has received cards.</summary>
    protected virtual void OnCardsAdded(int slot) { }

    /// <summary>Moves a player's cards to the folded cards.</summary>
    protected virtual void Fold(int slot) => RowOf(slot).MoveCardsTo(foldedCards);

    /// <summary>Darkens all cards on the table. Afterwards the game highlights the cards that decide the match.</summary>
    protected void ShadeAllCards()
    {
        foreach (CardRow row in (CardRow[])[.. rows, foldedCards])
        {
            row.RemoveHighlight(shadesCards: true);
        }
    }
}
