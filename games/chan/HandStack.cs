using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>The cards that a player still holds, in one stack. Only his own top card is open.</summary>
internal sealed class HandStack : Component
{
    private const int Seen = 3, Closed = -1;
    private readonly List<int> cards = [];
    private Routine? dealing;

    /// <summary>Upper left corner of the top card.</summary>
    public required (float X, float Y) Corner { get; init; }

    public required float Width { get; init; }

    /// <summary>The top card: played ones leave from here.</summary>
    public CardPlace Place => PlaceOf(0);

    public int Count => cards.Count;

    // The lower ones peep out to the right.
    private CardPlace PlaceOf(int under)
    {
        float step = 3 * under * Width / 54;
        return CardPlace.At(Corner.X + step, Corner.Y + step, Width, ChanGame.LongCards);
    }

    public static Node Make(int seat, float x, float y, float width)
    {
        HandStack stack = new() { Corner = (x, y), Width = width };
        return new("stack" + seat, Box.All, stack, Back(2), Back(1), Back(0));

        Node Back(int under) => CardView.Make(Closed, stack.PlaceOf(under), ChanGame.LongCards).Hidden();
    }

    /// <summary>Further cards, on top; below 0 closed ones.</summary>
    public void Lay(IEnumerable<int> codes)
    {
        cards.AddRange(codes);
        Show();
    }

    public void LayClosed(int count) => Lay(Enumerable.Repeat(Closed, Math.Max(0, count)));

    /// <summary>The cards that it has by now come from the deck.</summary>
    public void DealFrom(CardPlace deck)
    {
        dealing?.Stop();
        dealing = UntilDestroyed.Run(Deal(deck));
    }

    private IEnumerator<Wait> Deal(CardPlace deck)
    {
        const int Flying = 8;
        foreach (Node card in Node.Children.Take(Seen))
        {
            card.Active = false;
        }

        for (int i = 0; i < Flying; i++)
        {
            Node card = CardView.Make(Closed, deck, ChanGame.LongCards);
            Node.Add(card);
            card.FlyTo(Place, Motion.DealCard).Then(card.Destroy);
            yield return Motion.NextCard;
        }

        yield return Motion.DealCard;
        Show();
    }

    /// <summary>One leaves, and tells from where.</summary>
    public CardPlace Take(int code)
    {
        if (!cards.Remove(code) && cards.Count > 0)
        {
            cards.RemoveAt(cards.Count - 1);
        }

        Show();
        return Place;
    }

    private void Show()
    {
        for (int under = 0; under < Seen; under++)
        {
            Node card = Node.Children[Seen - 1 - under];
            card.Active = cards.Count > under;
            card.Get<CardView>().Code = under == 0 && cards.Count > 0 ? cards[^1] : Closed;
        }
    }

    public void Clear()
    {
        dealing?.Stop();
        cards.Clear();
        Show();
    }
}
