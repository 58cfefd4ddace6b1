using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Shows how cards move between the deck, the hands, the melds and the discards, as reported by the server.</summary>
internal sealed partial class PhomController
{
    private void onMove(IncomingMessage message)
    {
        const double StateEventWaitSeconds = 0.1;
        List<int> cards = message.ReadByteList();
        int fromSlot = message.ReadByte();
        int fromCardGroup = message.ReadByte();
        int toSlot = message.ReadByte();
        int toCardGroup = message.ReadByte();
        int index = message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface);
        Queue.Add(() =>
        {
            eatHint.Hide();
            if (CardsOf(toSlot) is { } player)
            {
                MoveCards(player, cards, fromSlot, fromCardGroup, toSlot, toCardGroup, index);
            }

            if (IsOwnSlot(fromSlot) || IsOwnSlot(toSlot))
            {
                Actions.EnableButtons();
                Queue.Add(GroupMeldsInHand);
                if (CurrentState is { name: "drop" } state)
                {
                    // Updates the buttons, unless the server has sent another state by then.
                    UntilDestroyed.After(StateEventWaitSeconds, () => Queue.Add(() => ShowActionsAndHints(state)));
                }
            }
        });
    }

    private void MoveCards(PlayerCards player, List<int> cards, int fromSlot, int fromCardGroup, int toSlot, int toCardGroup, int index)
    {
        switch (toCardGroup)
        {
            case DiscardsCardGroup when fromCardGroup == DiscardsCardGroup:
                MoveLastDiscard(fromSlot, player.discards);
                break;
            case HandCardGroup:
                Draw(player, cards, toSlot, index);
                break;
            case MeldsCardGroup when fromSlot == toSlot && cards.Count >= 3:
                LayDownMelds(player, cards, toSlot);
                break;
            case MeldsCardGroup when fromCardGroup == DiscardsCardGroup:
                EatDiscard(player, cards, fromSlot, toSlot);
                break;
            case MeldsCardGroup:
                MoveCardsFromHand(fromSlot, cards, player.AddToMeld);
                break;
            case DiscardsCardGroup:
                MoveCardsFromHand(fromSlot, cards,
                    (card, position) => player.discards.Add(card, position, turnsFaceUp: !IsOwnSlot(fromSlot)));
                break;
            default:
                RevealHand(toSlot, cards);
                break;
        }
    }

    // Moves cards out of a hand. The player's own cards start from their positions in the hand, other players' cards from the pile at
    // the seat. A card that is not in the player's own hand is ignored.
    private void MoveCardsFromHand(int slot, IReadOnlyList<int> cards, Action<int, CardPosition> addCard)
    {
        CardPosition?[] positions = RemoveCardsFromHand(slot, cards);
        for (int i = 0; i < cards.Count; i++)
        {
            if (positions[i] is { } position)
            {
                addCard(cards[i], position);
            }
        }
    }

    private CardPosition?[] RemoveCardsFromHand(int slot, IReadOnlyList<int> cards)
    {
        if (IsOwnSlot(slot))
        {
            return hand.RemoveCards(cards);
        }

        HandPile? pile = CardsOf(slot)?.pile;
        pile?.Count -= cards.Count;
        return [.. cards.Select(_ => pile?.FrontCardPosition)];
    }

    private void Draw(PlayerCards player, IReadOnlyList<int> cards, int slot, int index)
    {
        if (!IsOwnSlot(slot))
        {
            player.pile.Draw();
        }
        else if (cards.Count > 0)
        {
            hand.Add(cards[0], PhomLook.DeckPosition, index < 0 ? int.MaxValue : index, turnsFaceUp: true);
            Queue.Delay(AnimationSeconds.PlayCard);
        }
    }

    // The server sends all cards of the player's melds, including eaten ones that already lie on the table.
    private void LayDownMelds(PlayerCards player, IReadOnlyList<int> cards, int slot)
    {
        if (IsOwnSlot(slot))
        {
            eatenCards.ExceptWith(cards);
        }

        CardPosition?[] laidPositions = [.. cards.Select(player.melds.RemoveCard)];
        int[] cardsInHand = [.. cards.Where((_, i) => laidPositions[i] == null)];
        CardPosition?[] handPositions = RemoveCardsFromHand(slot, cardsInHand);
        CardPosition fallbackPosition = CardPosition.At(326, 748, 146);
        player.melds.Add(cards, i => laidPositions[i] ?? handPositions[Array.IndexOf(cardsInHand, cards[i])] ?? fallbackPosition);
    }

    // When another player eats (takes) a discard, the server may send no card or a wrong one. The last discard is then used instead.
    private void EatDiscard(PlayerCards player, IReadOnlyList<int> cards, int fromSlot, int toSlot)
    {
        if (IsOwnSlot(toSlot) && cards.Count == 0)
        {
            return;
        }

        TextTag statusTag = SeatOf(toSlot)!.StatusTag;
        statusTag.Show("ĂN", TagColour.Gold, showSeconds: 2);
        statusTag.Node.Scale = new(1);
        statusTag.Node.ScaleTo(1.2f, 2).With(Ease.BounceOut);
        CardRow? discards = CardsOf(fromSlot)?.discards is { Count: > 0 } listedDiscards
            ? listedDiscards
            : FindPreviousPlayerDiscards(Seating.SeatOfSlot(toSlot));
        if (discards != null)
        {
            int eatenCard = cards.Count > 0 && discards.Codes.Contains(cards[0]) ? cards[0] : discards.Codes[^1];
            player.melds.Add(IsOwnSlot(toSlot) ? cards[0] : eatenCard, discards.RemoveCard(eatenCard)!.Value);
        }

        if (IsOwnSlot(toSlot))
        {
            eatenCards.Add(cards[0]);
        }
    }

    // Moves the last card of a player's discards to another row of discards.
    private void MoveLastDiscard(int fromSlot, CardRow target)
    {
        if (CardsOf(fromSlot)?.discards is { Count: > 0 } discards)
        {
            int card = discards.Codes[^1];
            target.Add(card, discards.RemoveLastCard()!.Value);
        }
    }

    private void onSetCards(IncomingMessage message)
    {
        message.ReadShort();
        if (message.ReadByte() < 0)
        {
            List<int> cards = message.ReadByteList();
            Queue.Add(() =>
            {
                eatHint.Hide();
                hand.Deal(cards, immediately: true);
                GroupMeldsInHand();
            });
        }
    }
}
