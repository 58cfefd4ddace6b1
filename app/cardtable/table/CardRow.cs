using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// A row of cards on the table: a hand that all may see, a meld, the discards, the board. Each card takes its place at once,
/// even while the one before it still flies; so the row always knows what lies in it.
/// </summary>
public sealed class CardRow : Component
{
    private const double Reveals = 0.2;
    private const float CountsHigher = 14, CountsLarger = 1.04f;
    private const int Most = 60; // longer than any row of any game
    private readonly List<Node> cards = [];
    private int raised = -1;

    public required CardPlaces Places { get; set; }
    public CardDeck Deck { get; init; } = CardDeck.Playing;

    /// <summary>Each further card lies behind the one before it, as in rows that grow to the left.</summary>
    public bool Behind { get; init; }

    /// <summary>The cards in their order; <see cref="CardTable.Cards.Hidden"/> for a closed one.</summary>
    public IReadOnlyList<int> Codes => [.. cards.Select(static card => card.Get<CardView>().Code)];

    public int Count => cards.Count;

    /// <summary>What is seen of them, in the same order.</summary>
    public IReadOnlyList<Node> Cards => cards;

    public static Node Make(string name, CardRow row) => new(name, Box.All, row);

    /// <summary>Cards that lay there before the player came.</summary>
    public void Lay(IReadOnlyList<int> codes)
    {
        foreach (int code in codes)
        {
            Put(code, default);
        }

        Arrange(0);
    }

    /// <summary>Further cards fly in, one after the other.</summary>
    /// <param name="from">Where each was seen before.</param>
    /// <param name="turnOver">They show their faces on the way; closed ones stay closed.</param>
    /// <param name="seconds">For each flight.</param>
    public void Add(IReadOnlyList<int> codes, Func<int, CardPlace> from, bool turnOver = false, double seconds = Motion.PlayCard)
    {
        for (int i = 0; i < codes.Count; i++)
        {
            Node card = Put(codes[i], from(i));
            if (turnOver && codes[i] != CardTable.Cards.Hidden)
            {
                card.TurnOver(i * Motion.NextCard);
            }
        }

        Arrange(seconds, codes.Count);
    }

    public void Add(int code, CardPlace from, bool turnOver = false) => Add([code], _ => from, turnOver);

    /// <summary>One comes between the others.</summary>
    public void Insert(int index, int code, CardPlace from)
    {
        Node card = Put(code, from);
        cards.Remove(card);
        index = Math.Min(index, cards.Count);
        cards.Insert(index, card);
        card.Index = Behind ? cards.Count - 1 - index : index;
        Arrange(Motion.PlayCard);
    }

    private Node Put(int code, CardPlace from)
    {
        if (cards.Count >= Most)
        {
            cards[0].Destroy();
            cards.RemoveAt(0);
        }

        Node card = CardView.Make(code, from, Deck);
        card.TakesHits = false;
        cards.Add(card);
        Node.Add(card);
        if (Behind)
        {
            card.ToBack();
        }

        return card;
    }

    // The newest ones set out one after the other, the others only make room.
    private void Arrange(double seconds, int newest = 0)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardPlace place = PlaceOf(i);
            if (seconds > 0)
            {
                cards[i].FlyTo(place, seconds, Math.Max(0, i - (cards.Count - newest)) * Motion.NextCard);
            }
            else
            {
                cards[i].Put(place);
            }
        }
    }

    private CardPlace PlaceOf(int index)
    {
        CardPlace place = Places(index, cards.Count);
        return index == raised ? place with { Middle = place.Middle + new Vector2(0, CountsHigher) } : place;
    }

    /// <summary>Takes a card away and tells where it was; nothing if it is not there. The rest closes up.</summary>
    public CardPlace? Take(int code)
    {
        int at = cards.FindLastIndex(card => card.Get<CardView>().Code == code);
        if (at < 0)
        {
            return null;
        }

        CardPlace place = cards[at].Place();
        cards[at].Destroy();
        cards.RemoveAt(at);
        Arrange(Motion.PlayCard);
        return place;
    }

    /// <summary>The same for the card that came last, whatever it is.</summary>
    public CardPlace? TakeLast() => cards.Count == 0 ? null : Take(Codes[^1]);

    /// <summary>All cards go over to another row, as they are.</summary>
    public void GiveTo(CardRow other)
    {
        foreach (Node card in cards)
        {
            card.MoveInto(other.Node, keepOnScreen: false);
            other.cards.Add(card);
        }

        other.Arrange(Motion.PlayCard, cards.Count);
        cards.Clear();
        raised = -1;
    }

    /// <summary>All closed cards turn over and show these faces; what is missing comes along.</summary>
    /// <param name="codes">The whole row.</param>
    /// <param name="rises">The card that was closed stands out from then on.</param>
    public void Reveal(IReadOnlyList<int> codes, bool rises = false)
    {
        for (int i = 0; i < codes.Count; i++)
        {
            if (i >= cards.Count)
            {
                Put(codes[i], Places(i, codes.Count));
            }
            else if (cards[i].Get<CardView>() is { } view && view.Code != codes[i])
            {
                view.Code = codes[i];
                cards[i].Turn = 180;
                cards[i].TurnTo(0, Reveals).With(Ease.QuadInOut);
                if (rises)
                {
                    raised = i;
                    cards[i].FlyTo(PlaceOf(i), Reveals);
                }
            }
        }
    }

    /// <summary>Those that count rise with a gold edge, one after the other if wanted; all others step back.</summary>
    public void Light(IReadOnlyCollection<int> codes, double delay = 0, double apart = 0)
    {
        for (int i = 0, lit = 0; i < cards.Count; i++)
        {
            Node card = cards[i];
            CardView view = card.Get<CardView>();
            card.Find("sparkle")?.Destroy();
            if (!codes.Contains(view.Code))
            {
                view.ShadeTo(1);
                view.GlowTo(0);
                card.FlyTo(PlaceOf(i), Motion.ChooseCard);
                continue;
            }

            CardPlace place = Places(i, cards.Count);
            double begins = delay + lit++ * apart;
            bool isLast = lit == codes.Count(Codes.Contains);
            if (lit == 1 || isLast)
            {
                Sparkle(card, isLast, begins);
            }

            view.ShadeTo(0);
            card.FlyTo(new(place.Middle + new Vector2(0, CountsHigher), place.Scale * CountsLarger, place.Tilt), Motion.ChooseCard, begins);
            card.Animate("glow", () => view.Glow, 1, Motion.ChooseCard, to => view.Glow = to).With(Ease.CubicOut, begins);
        }
    }

    // On the outer corners of those that count.
    private void Sparkle(Node card, bool isLast, double begins)
    {
        const float Size = 36;
        Node sparkle = new("sparkle", Box.InDisc(isLast ? Deck.Width : 0, isLast ? Deck.Height : 0, Size / 2), new Picture("effects/sparkle")) { Scale = Vector2.Zero };
        card.Add(sparkle);
        sparkle.ScaleTo(1, 0.3).With(Ease.BackOut, begins + Motion.ChooseCard).Then(() => sparkle.ScaleTo(0.7f, 0.6).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }

    /// <summary>Nothing counts more than the rest, or the whole row no longer does.</summary>
    public void Unlight(bool shaded = false)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardView view = cards[i].Get<CardView>();
            cards[i].Find("sparkle")?.Destroy();
            view.ShadeTo(shaded ? 1 : 0);
            view.GlowTo(0);
            cards[i].FlyTo(PlaceOf(i), Motion.ChooseCard);
        }
    }

    public void Clear(bool atOnce = false)
    {
        raised = -1;
        foreach (Node card in cards)
        {
            if (atOnce)
            {
                card.Destroy();
            }
            else
            {
                card.Dissolve();
            }
        }

        cards.Clear();
    }
}
