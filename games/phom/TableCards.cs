using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>The cards of all players, and how they move between the deck, the hands, the melds and the discards.</summary>
/// <param name="players">The cards on the table, indexed by seat.</param>
/// <param name="hand">The local player's hand.</param>
internal sealed class TableCards(IReadOnlyList<PlayerCards> players, OwnHand hand, HandMelds handMelds, Seating seating)
{
    private Node deck = null!;

    /// <summary>Called with the seat number of a player who takes ("eats") a discard.</summary>
    public required Action<int> DiscardEaten { get; init; }

    public Node MakeDeck() => CardDeck.Standard.MakePile("deck", 813, 400, 80).Hidden().AssignTo(out deck);

    /// <summary>Whether a seat number is that of the local player. A spectator has none.</summary>
    public bool IsOwn(int slot) => slot == seating.MySlot && !seating.IsWatching;

    /// <summary>Returns the cards at the seat with this number; null if there is no such seat.</summary>
    public PlayerCards? Of(int slot) => seating.SeatOfSlot(slot) is >= 0 and int seat ? players[seat] : null;

    /// <summary>Whether the local player has laid all melds, and can only add cards to other players' melds or discard them.</summary>
    public bool HasLaidAllMelds => players[0].LaidMelds.Count >= 3 && handMelds.Find().Length == 0;

    /// <summary>Returns the cards in the local player's hand that could be added to a meld on the table.</summary>
    public int[] FindCardsFittingMelds() =>
        [.. handMelds.Codes.Where(card => players.Any(player => Melds.FindInsertIndex(card, player.LaidMelds.Codes) >= 0))];

    /// <summary>Returns the discards whose last card the player at a seat can eat: those of the nearest previous player with any.</summary>
    public CardRow? FindPreviousPlayerDiscards(int seat) => Enumerable.Range(1, players.Count - 1)
        .Select(stepsBack => (seat - stepsBack + players.Count) % players.Count)
        .Where(previousSeat => seating.FindBySeat(previousSeat) != null)
        .Select(previousSeat => players[previousSeat].Discards)
        .FirstOrDefault(static row => row.Count > 0);

    /// <summary>Fades all cards in or out. Invisible cards cannot be pressed.</summary>
    public void FadeTo(float alpha)
    {
        foreach (Node cards in (Node[])[handMelds.Node, .. players.Select(static player => player.Node)])
        {
            cards.FadeTo(alpha, 0.2);
            cards.AcceptsPointer = alpha > 0;
        }
    }

    /// <summary>Removes the deck from the centre of the table, and moves the discards aside.</summary>
    public void MakeRoomForRevealedHands()
    {
        deck.Active = false;
        foreach (PlayerCards player in players)
        {
            player.MoveDiscardsAside();
        }
    }

    public void Clear()
    {
        deck.Active = false;
        handMelds.Clear();
        foreach (PlayerCards player in players)
        {
            player.Clear();
        }
    }

    // ---- dealing

    /// <summary>Deals the cards of a new match or, immediately, lays out those of a match that is in progress.</summary>
    public void Deal(IEnumerable<CardGroup> board, bool immediately)
    {
        deck.Active = true;
        foreach (CardGroup group in board)
        {
            if (Of(group.Slot) is { } player)
            {
                Deal(group, player, immediately);
            }
        }
    }

    private void Deal(CardGroup group, PlayerCards player, bool immediately)
    {
        switch ((CardArea)group.Kind)
        {
            case CardArea.Hand when IsOwn(group.Slot):
                hand.Deal(group.Cards ?? [], immediately);
                break;
            case CardArea.Hand when immediately:
                player.Pile.Count = group.Count;
                break;
            case CardArea.Hand:
                player.Pile.Deal(group.Count);
                break;
            case CardArea.Melds:
                player.LaidMelds.PlaceCards(group.Cards ?? []);
                if (IsOwn(group.Slot))
                {
                    handMelds.AddEatenCards(player.LaidMelds.Codes.Except(Melds.FindBest(player.LaidMelds.Codes).SelectMany(static meld => meld)));
                }

                break;
            case CardArea.Discards:
                player.Discards.PlaceCards(group.Cards ?? []);
                break;
        }
    }

    // ---- moves

    public void Move(CardMove move)
    {
        if (Of(move.ToSlot) is not { } player)
        {
            return;
        }

        switch (move.To)
        {
            case CardArea.Hand:
                Draw(player, move);
                break;
            case CardArea.Melds when move.FromSlot == move.ToSlot && move.Cards.Count >= 3:
                LayDownMelds(player, move);
                break;
            case CardArea.Melds when move.From == CardArea.Discards:
                EatDiscard(player, move);
                break;
            case CardArea.Melds:
                MoveCardsFromHand(move, player.AddToMeld);
                break;
            case CardArea.Discards when move.From == CardArea.Discards:
                if (Of(move.FromSlot)?.Discards is { Count: > 0 } discards)
                {
                    player.Discards.Add(discards.Codes[^1], discards.RemoveLastCard()!.Value);
                }

                break;
            case CardArea.Discards:
                MoveCardsFromHand(move, (card, position) => player.Discards.Add(card, position, turnsFaceUp: !IsOwn(move.FromSlot)));
                break;
        }
    }

    private void Draw(PlayerCards player, CardMove move)
    {
        if (!IsOwn(move.ToSlot))
        {
            player.Pile.AddDrawnCard();
        }
        else if (move.Cards.Count > 0)
        {
            hand.Add(move.Cards[0], PhomLook.DeckPosition, move.Index < 0 ? int.MaxValue : move.Index, turnsFaceUp: true);
        }
    }

    // A card that is not in the player's own hand is ignored.
    private void MoveCardsFromHand(CardMove move, Action<int, CardPosition> addCard)
    {
        foreach ((int card, CardPosition? lastPosition) in move.Cards.Zip(RemoveCardsFromHand(move.FromSlot, move.Cards)))
        {
            if (lastPosition is { } position)
            {
                addCard(card, position);
            }
        }
    }

    // The player's own cards start from their positions in the hand, other players' cards from the pile at the seat.
    private CardPosition?[] RemoveCardsFromHand(int slot, IReadOnlyList<int> cards)
    {
        if (IsOwn(slot))
        {
            return hand.RemoveCards(cards);
        }

        HandPile? pile = Of(slot)?.Pile;
        pile?.Count -= cards.Count;
        return [.. cards.Select(_ => pile?.FrontCardPosition)];
    }

    // The server sends all cards of the player's melds, including eaten ones that already lie on the table.
    private void LayDownMelds(PlayerCards player, CardMove move)
    {
        if (IsOwn(move.ToSlot))
        {
            handMelds.OnMeldsLaid(move.Cards);
        }

        CardPosition?[] laidPositions = [.. move.Cards.Select(player.LaidMelds.RemoveCard)];
        int[] cardsInHand = [.. move.Cards.Where((_, i) => laidPositions[i] == null)];
        CardPosition?[] handPositions = RemoveCardsFromHand(move.ToSlot, cardsInHand);
        CardPosition fallbackPosition = CardPosition.At(326, 748, 146);
        player.LaidMelds.Add(move.Cards, i =>
            laidPositions[i] ?? handPositions[Array.IndexOf(cardsInHand, move.Cards[i])] ?? fallbackPosition);
    }

    // When another player eats a discard, the server may send no card or a wrong one. The last discard is then used instead.
    private void EatDiscard(PlayerCards player, CardMove move)
    {
        bool isOwn = IsOwn(move.ToSlot);
        if (isOwn && move.Cards.Count == 0)
        {
            return;
        }

        DiscardEaten(move.ToSlot);
        CardRow? discards = Of(move.FromSlot)?.Discards is { Count: > 0 } listedDiscards
            ? listedDiscards
            : FindPreviousPlayerDiscards(seating.SeatOfSlot(move.ToSlot));
        if (discards != null)
        {
            int eatenCard = move.Cards.Count > 0 && discards.Codes.Contains(move.Cards[0]) ? move.Cards[0] : discards.Codes[^1];
            player.LaidMelds.Add(isOwn ? move.Cards[0] : eatenCard, discards.RemoveCard(eatenCard)!.Value);
        }

        if (isOwn)
        {
            handMelds.AddEatenCards([move.Cards[0]]);
        }
    }
}
