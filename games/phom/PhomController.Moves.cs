using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Cards that go from one place to another, as the server tells it.</summary>
internal sealed partial class PhomController
{
    private void onMove(IncomingMessage message)
    {
        const double Together = 0.1;
        List<int> cards = message.ReadByteList();
        int from = message.ReadByte(), fromLine = message.ReadByte(), to = message.ReadByte(), toLine = message.ReadByte(), index = message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface);
        Queue.Add(() =>
        {
            eatHint.Hide();
            if (CardsOf(to) is { } player)
            {
                MoveCards(player, cards, from, fromLine, to, toLine, index);
            }

            if (IsOwnSlot(from) || IsOwnSlot(to))
            {
                ReleaseButtons();
                Queue.Add(TidyHand);
                if (CurrentState is { name: "drop" } state)
                {
                    UntilDestroyed.After(Together, () => Queue.Add(() => ShowActionsAndHints(state))); // he can go on, unless another state is told
                }
            }
        });
    }

    private void MoveCards(PlayerCards player, List<int> cards, int from, int fromLine, int to, int toLine, int index)
    {
        switch (toLine)
        {
            case DiscardsLine when fromLine == DiscardsLine:
                MoveLastDiscard(from, player.discards);
                break;
            case HandLine:
                Draw(player, cards, to, index);
                break;
            case MeldsLine when from == to && cards.Count >= 3:
                LayDownMelds(player, cards, to);
                break;
            case MeldsLine when fromLine == DiscardsLine:
                EatDiscard(player, cards, from, to);
                break;
            case MeldsLine:
                MoveFromHand(from, cards, player.AddToMeld);
                break;
            case DiscardsLine:
                MoveFromHand(from, cards, (card, place) => player.discards.Add(card, place, turnOver: !IsOwnSlot(from)));
                break;
            default:
                RevealHand(to, cards);
                break;
        }
    }

    // Cards leave a hand: the own ones each from its place, those of others from their pile. What is not in the hand stays away.
    private void MoveFromHand(int slot, IReadOnlyList<int> cards, Action<int, CardPosition> addCard)
    {
        CardPosition?[] places = TakeFromHand(slot, cards);
        for (int i = 0; i < cards.Count; i++)
        {
            if (places[i] is { } place)
            {
                addCard(cards[i], place);
            }
        }
    }

    private CardPosition?[] TakeFromHand(int slot, IReadOnlyList<int> cards)
    {
        if (IsOwnSlot(slot))
        {
            return hand.Take(cards);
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
            hand.Add(cards[0], PhomLook.DeckPosition, index < 0 ? int.MaxValue : index, turnOver: true);
            Queue.Delay(AnimationSeconds.PlayCard);
        }
    }

    // The list names all that lies there afterwards, eaten cards too: those only make room for the others.
    private void LayDownMelds(PlayerCards player, IReadOnlyList<int> cards, int slot)
    {
        if (IsOwnSlot(slot))
        {
            eatenCards.ExceptWith(cards);
        }

        CardPosition?[] open = [.. cards.Select(player.melds.Take)];
        int[] hidden = [.. cards.Where((_, i) => open[i] == null)];
        CardPosition?[] places = TakeFromHand(slot, hidden);
        CardPosition elsewhere = CardPosition.At(326, 748, 146);
        player.melds.Add(cards, i => open[i] ?? places[Array.IndexOf(hidden, cards[i])] ?? elsewhere);
    }

    // Others eat what lies there, whatever the list says.
    private void EatDiscard(PlayerCards player, IReadOnlyList<int> cards, int from, int to)
    {
        if (IsOwnSlot(to) && cards.Count == 0)
        {
            return;
        }

        TextTag word = SeatOf(to)!.StatusTag;
        word.Show("ĂN", TagColour.Gold, showSeconds: 2);
        word.Node.Scale = new(1);
        word.Node.ScaleTo(1.2f, 2).With(Ease.BounceOut);
        CardRow? pile = CardsOf(from)?.discards is { Count: > 0 } named ? named : FindPreviousDiscards(Seating.SeatOfSlot(to));
        if (pile != null)
        {
            int taken = cards.Count > 0 && pile.Codes.Contains(cards[0]) ? cards[0] : pile.Codes[^1];
            player.melds.Add(IsOwnSlot(to) ? cards[0] : taken, pile.Take(taken)!.Value);
        }

        if (IsOwnSlot(to))
        {
            eatenCards.Add(cards[0]);
        }
    }

    // The newest card of one pile of discards goes to another.
    private void MoveLastDiscard(int from, CardRow to)
    {
        if (CardsOf(from)?.discards is { Count: > 0 } pile)
        {
            int card = pile.Codes[^1];
            to.Add(card, pile.TakeLast()!.Value);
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
                TidyHand();
            });
        }
    }
}
