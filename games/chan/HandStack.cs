using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>The cards that a player still holds, in one stack. Only his own top card is open.</summary>
internal sealed class HandStack : Component
{
    private const int MaxVisibleCards = 3, FaceDownCard = -1;
    private readonly List<int> cards = [];
    private Routine? dealRoutine;

    /// <summary>Upper left corner of the top card.</summary>
    public required (float X, float Y) Corner { get; init; }

    public required float CardWidth { get; init; }

    /// <summary>The top card: played ones leave from here.</summary>
    public CardPosition TopCardPosition => PositionOf(0);

    public int Count => cards.Count;

    // The lower ones peep out to the right.
    private CardPosition PositionOf(int depth)
    {
        float step = 3 * depth * CardWidth / 54;
        return CardPosition.At(Corner.X + step, Corner.Y + step, CardWidth, ChanGame.LongCards);
    }

    public static Node Make(int seat, float x, float y, float width)
    {
        HandStack stack = new() { Corner = (x, y), CardWidth = width };
        return new("stack" + seat, Box.FillParent, stack, Back(2), Back(1), Back(0));

        Node Back(int depth) => CardView.Make(FaceDownCard, stack.PositionOf(depth), ChanGame.LongCards).Hidden();
    }

    /// <summary>Further cards, on top; below 0 closed ones.</summary>
    public void AddCards(IEnumerable<int> codes)
    {
        cards.AddRange(codes);
        Show();
    }

    public void AddFaceDownCards(int count) => AddCards(Enumerable.Repeat(FaceDownCard, Math.Max(0, count)));

    /// <summary>The cards that it has by now come from the deck.</summary>
    public void DealFrom(CardPosition deckPosition)
    {
        dealRoutine?.Stop();
        dealRoutine = UntilDestroyed.Run(Deal(deckPosition));
    }

    private IEnumerator<Wait> Deal(CardPosition deckPosition)
    {
        const int Flying = 8;
        foreach (Node card in Node.Children.Take(MaxVisibleCards))
        {
            card.Active = false;
        }

        for (int i = 0; i < Flying; i++)
        {
            Node card = CardView.Make(FaceDownCard, deckPosition, ChanGame.LongCards);
            Node.Add(card);
            card.FlyTo(TopCardPosition, AnimationSeconds.DealCard).Then(card.Destroy);
            yield return AnimationSeconds.BetweenCards;
        }

        yield return AnimationSeconds.DealCard;
        Show();
    }

    /// <summary>One leaves, and tells from where.</summary>
    public CardPosition Take(int code)
    {
        if (!cards.Remove(code) && cards.Count > 0)
        {
            cards.RemoveAt(cards.Count - 1);
        }

        Show();
        return TopCardPosition;
    }

    private void Show()
    {
        for (int under = 0; under < MaxVisibleCards; under++)
        {
            Node card = Node.Children[MaxVisibleCards - 1 - under];
            card.Active = cards.Count > under;
            card.Get<CardView>().Code = under == 0 && cards.Count > 0 ? cards[^1] : FaceDownCard;
        }
    }

    public void Clear()
    {
        dealRoutine?.Stop();
        cards.Clear();
        Show();
    }
}
