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
            hint.Hide();
            if (At(to) is { } player)
            {
                Move(player, cards, from, fromLine, to, toLine, index);
            }

            if (IsOwn(from) || IsOwn(to))
            {
                EndActs();
                Queue.Add(TidyHand);
                if (CurrentState is { name: "drop" } state)
                {
                    UntilDestroyed.After(Together, () => Queue.Add(() => Propose(state))); // he can go on, unless another state is told
                }
            }
        });
    }

    private void Move(PlayerCards player, List<int> cards, int from, int fromLine, int to, int toLine, int index)
    {
        switch (toLine)
        {
            case InDiscards when fromLine == InDiscards:
                Shift(from, player.discards);
                break;
            case InHand:
                Draw(player, cards, to, index);
                break;
            case InMelds when from == to && cards.Count >= 3:
                LayDown(player, cards, to);
                break;
            case InMelds when fromLine == InDiscards:
                Eat(player, cards, from, to);
                break;
            case InMelds:
                LeaveHand(from, cards, player.Join);
                break;
            case InDiscards:
                LeaveHand(from, cards, (card, place) => player.discards.Add(card, place, turnOver: !IsOwn(from)));
                break;
            default:
                Open(to, cards);
                break;
        }
    }

    // Cards leave a hand: the own ones each from its place, those of others from their pile. What is not in the hand stays away.
    private void LeaveHand(int slot, IReadOnlyList<int> cards, Action<int, CardPlace> land)
    {
        CardPlace?[] places = PlacesInHand(slot, cards);
        for (int i = 0; i < cards.Count; i++)
        {
            if (places[i] is { } place)
            {
                land(cards[i], place);
            }
        }
    }

    private CardPlace?[] PlacesInHand(int slot, IReadOnlyList<int> cards)
    {
        if (IsOwn(slot))
        {
            return hand.Take(cards);
        }

        HandPile? pile = At(slot)?.pile;
        pile?.Count -= cards.Count;
        return [.. cards.Select(_ => pile?.Place)];
    }

    private void Draw(PlayerCards player, IReadOnlyList<int> cards, int slot, int index)
    {
        if (!IsOwn(slot))
        {
            player.pile.Draw();
        }
        else if (cards.Count > 0)
        {
            hand.Add(cards[0], PhomLook.DeckTop, index < 0 ? int.MaxValue : index, turnOver: true);
            Queue.Hold(Motion.PlayCard);
        }
    }

    // The list names all that lies there afterwards, eaten cards too: those only make room for the others.
    private void LayDown(PlayerCards player, IReadOnlyList<int> cards, int slot)
    {
        if (IsOwn(slot))
        {
            eaten.ExceptWith(cards);
        }

        CardPlace?[] open = [.. cards.Select(player.melds.Take)];
        int[] hidden = [.. cards.Where((_, i) => open[i] == null)];
        CardPlace?[] places = PlacesInHand(slot, hidden);
        CardPlace elsewhere = CardPlace.At(326, 748, 146);
        player.melds.Add(cards, i => open[i] ?? places[Array.IndexOf(hidden, cards[i])] ?? elsewhere);
    }

    // Others eat what lies there, whatever the list says.
    private void Eat(PlayerCards player, IReadOnlyList<int> cards, int from, int to)
    {
        if (IsOwn(to) && cards.Count == 0)
        {
            return;
        }

        Tag word = SeatOf(to)!.Word;
        word.Show("ĂN", TagColour.Gold, stays: 2);
        word.Node.Scale = new(1);
        word.Node.ScaleTo(1.2f, 2).With(Ease.BounceOut);
        CardRow? pile = At(from)?.discards is { Count: > 0 } named ? named : PileBefore(Seating.SeatOfSlot(to));
        if (pile != null)
        {
            int taken = cards.Count > 0 && pile.Codes.Contains(cards[0]) ? cards[0] : pile.Codes[^1];
            player.melds.Add(IsOwn(to) ? cards[0] : taken, pile.Take(taken)!.Value);
        }

        if (IsOwn(to))
        {
            eaten.Add(cards[0]);
        }
    }

    // The newest card of one pile of discards goes to another.
    private void Shift(int from, CardRow to)
    {
        if (At(from)?.discards is { Count: > 0 } pile)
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
                hint.Hide();
                hand.Deal(cards, atOnce: true);
                TidyHand();
            });
        }
    }
}
