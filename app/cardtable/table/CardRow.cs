using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// A row of cards on the table: a hand that all may see, a meld, the discards, the board. Each card takes its place at once,
/// even while the one before it still flies; so the row always knows what lies in it.
/// </summary>
public sealed class CardRow : Component
{
    private const double RevealSeconds = 0.2;
    private const float HighlightOffsetY = 14, HighlightScale = 1.04f;
    private const int MaxCards = 60; // longer than any row of any game
    private readonly List<Node> cards = [];
    private int raisedIndex = -1;

    public required CardLayout Layout { get; set; }
    public CardDeck Deck { get; init; } = CardDeck.Standard;

    /// <summary>Each further card lies behind the one before it, as in rows that grow to the left.</summary>
    public bool IsFirstInFront { get; init; }

    /// <summary>The cards in their order; <see cref="CardTable.Cards.FaceDownCard"/> for a closed one.</summary>
    public IReadOnlyList<int> Codes => [.. cards.Select(static card => card.Get<CardView>().Code)];

    public int Count => cards.Count;

    /// <summary>What is seen of them, in the same order.</summary>
    public IReadOnlyList<Node> Cards => cards;

    public static Node Make(string name, CardRow row) => new(name, Box.FillParent, row);

    /// <summary>Cards that lay there before the player came.</summary>
    public void PlaceCards(IReadOnlyList<int> codes)
    {
        foreach (int code in codes)
        {
            CreateCard(code, default);
        }

        Arrange(0);
    }

    /// <summary>Further cards fly in, one after the other.</summary>
    /// <param name="from">Where each was seen before.</param>
    /// <param name="turnOver">They show their faces on the way; closed ones stay closed.</param>
    /// <param name="seconds">For each flight.</param>
    public void Add(IReadOnlyList<int> codes, Func<int, CardPosition> from, bool turnOver = false, double seconds = AnimationSeconds.PlayCard)
    {
        for (int i = 0; i < codes.Count; i++)
        {
            Node card = CreateCard(codes[i], from(i));
            if (turnOver && codes[i] != CardTable.Cards.FaceDownCard)
            {
                card.TurnFaceUp(i * AnimationSeconds.BetweenCards);
            }
        }

        Arrange(seconds, codes.Count);
    }

    public void Add(int code, CardPosition from, bool turnOver = false) => Add([code], _ => from, turnOver);

    /// <summary>One comes between the others.</summary>
    public void Insert(int index, int code, CardPosition from)
    {
        Node card = CreateCard(code, from);
        cards.Remove(card);
        index = Math.Min(index, cards.Count);
        cards.Insert(index, card);
        card.Index = IsFirstInFront ? cards.Count - 1 - index : index;
        Arrange(AnimationSeconds.PlayCard);
    }

    private Node CreateCard(int code, CardPosition from)
    {
        if (cards.Count >= MaxCards)
        {
            cards[0].Destroy();
            cards.RemoveAt(0);
        }

        Node card = CardView.Make(code, from, Deck);
        card.AcceptsPointer = false;
        cards.Add(card);
        Node.Add(card);
        if (IsFirstInFront)
        {
            card.SendToBack();
        }

        return card;
    }

    // The newest ones set out one after the other, the others only make room.
    private void Arrange(double seconds, int newCardCount = 0)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardPosition place = PositionOf(i);
            if (seconds > 0)
            {
                cards[i].FlyTo(place, seconds, Math.Max(0, i - (cards.Count - newCardCount)) * AnimationSeconds.BetweenCards);
            }
            else
            {
                cards[i].SetCardPosition(place);
            }
        }
    }

    private CardPosition PositionOf(int index)
    {
        CardPosition place = Layout(index, cards.Count);
        return index == raisedIndex ? place with { Centre = place.Centre + new Vector2(0, HighlightOffsetY) } : place;
    }

    /// <summary>Takes a card away and tells where it was; nothing if it is not there. The rest closes up.</summary>
    public CardPosition? Take(int code)
    {
        int at = cards.FindLastIndex(card => card.Get<CardView>().Code == code);
        if (at < 0)
        {
            return null;
        }

        CardPosition place = cards[at].GetCardPosition();
        cards[at].Destroy();
        cards.RemoveAt(at);
        Arrange(AnimationSeconds.PlayCard);
        return place;
    }

    /// <summary>The same for the card that came last, whatever it is.</summary>
    public CardPosition? TakeLast() => cards.Count == 0 ? null : Take(Codes[^1]);

    /// <summary>All cards go over to another row, as they are.</summary>
    public void MoveCardsTo(CardRow other)
    {
        foreach (Node card in cards)
        {
            card.MoveInto(other.Node, keepOnScreen: false);
            other.cards.Add(card);
        }

        other.Arrange(AnimationSeconds.PlayCard, cards.Count);
        cards.Clear();
        raisedIndex = -1;
    }

    /// <summary>All closed cards turn over and show these faces; what is missing comes along.</summary>
    /// <param name="codes">The whole row.</param>
    /// <param name="raiseRevealed">The card that was closed stands out from then on.</param>
    public void Reveal(IReadOnlyList<int> codes, bool raiseRevealed = false)
    {
        for (int i = 0; i < codes.Count; i++)
        {
            if (i >= cards.Count)
            {
                CreateCard(codes[i], Layout(i, codes.Count));
            }
            else if (cards[i].Get<CardView>() is { } view && view.Code != codes[i])
            {
                view.Code = codes[i];
                cards[i].FlipAngle = 180;
                cards[i].FlipTo(0, RevealSeconds).With(Ease.QuadInOut);
                if (raiseRevealed)
                {
                    raisedIndex = i;
                    cards[i].FlyTo(PositionOf(i), RevealSeconds);
                }
            }
        }
    }

    /// <summary>Those that count rise with a gold edge, one after the other if wanted; all others step back.</summary>
    public void Light(IReadOnlyCollection<int> codes, double delay = 0, double intervalSeconds = 0)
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
                card.FlyTo(PositionOf(i), AnimationSeconds.SelectCard);
                continue;
            }

            CardPosition place = Layout(i, cards.Count);
            double begins = delay + lit++ * intervalSeconds;
            bool isLast = lit == codes.Count(Codes.Contains);
            if (lit == 1 || isLast)
            {
                AddSparkle(card, isLast, begins);
            }

            view.ShadeTo(0);
            card.FlyTo(new(place.Centre + new Vector2(0, HighlightOffsetY), place.Scale * HighlightScale, place.Tilt), AnimationSeconds.SelectCard, begins);
            card.Animate("glow", () => view.GlowStrength, 1, AnimationSeconds.SelectCard, to => view.GlowStrength = to).With(Ease.CubicOut, begins);
        }
    }

    // On the outer corners of those that count.
    private void AddSparkle(Node card, bool isLast, double delay)
    {
        const float Size = 36;
        Node sparkle = new("sparkle", Box.AroundPointInParent(isLast ? Deck.CardWidth : 0, isLast ? Deck.CardHeight : 0, Size / 2), new Picture("effects/sparkle")) { Scale = Vector2.Zero };
        card.Add(sparkle);
        sparkle.ScaleTo(1, 0.3).With(Ease.BackOut, delay + AnimationSeconds.SelectCard).Then(() => sparkle.ScaleTo(0.7f, 0.6).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }

    /// <summary>Nothing counts more than the rest, or the whole row no longer does.</summary>
    public void RemoveHighlight(bool isShaded = false)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardView view = cards[i].Get<CardView>();
            cards[i].Find("sparkle")?.Destroy();
            view.ShadeTo(isShaded ? 1 : 0);
            view.GlowTo(0);
            cards[i].FlyTo(PositionOf(i), AnimationSeconds.SelectCard);
        }
    }

    public void Clear(bool immediately = false)
    {
        raisedIndex = -1;
        foreach (Node card in cards)
        {
            if (immediately)
            {
                card.Destroy();
            }
            else
            {
                card.FadeAndDestroy();
            }
        }

        cards.Clear();
    }
}
