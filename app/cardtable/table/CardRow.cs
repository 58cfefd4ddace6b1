using System.Numerics;

namespace Korval.CardTable;

/// <summary>A row of cards on the table, such as a revealed hand. A new card belongs to it even while it is still flying there.</summary>
public sealed class CardRow : Component
{
    private const double RevealSeconds = 0.2;
    private const float HighlightOffsetY = 14, HighlightScale = 1.04f;
    private const int MaxCards = 60; // more than any game needs; the limit is for invalid messages
    private readonly List<Node> cards = [];
    private int raisedCardIndex = -1;

    public required CardLayout Layout { get; set; }
    public CardDeck Deck { get; init; } = CardDeck.Standard;

    /// <summary>Whether each card lies behind the one before it, as in rows that grow to the left.</summary>
    public bool IsFirstCardInFront { get; init; }

    /// <summary>The codes of the cards in order; <see cref="CardTable.Cards.FaceDownCard"/> for a face-down card.</summary>
    public IReadOnlyList<int> Codes => [.. cards.Select(static card => card.Get<CardView>().Code)];

    public int Count => cards.Count;

    /// <summary>The nodes of the cards, in the same order as <see cref="Codes"/>.</summary>
    public IReadOnlyList<Node> Cards => cards;

    public static Node MakeNode(string name, CardRow row) => new(name, Box.FillParent, row);

    /// <summary>Adds cards without an animation, for example when the player joins a running match.</summary>
    public void PlaceCards(IReadOnlyList<int> codes)
    {
        foreach (int code in codes)
        {
            CreateCard(code, default);
        }

        Arrange(0);
    }

    /// <summary>Adds cards that fly in one after the other.</summary>
    /// <param name="from">Returns the position from which the card with this index comes.</param>
    /// <param name="turnsFaceUp">Whether the cards turn face up on the way. Cards with unknown codes stay face-down.</param>
    public void Add(IReadOnlyList<int> codes, Func<int, CardPosition> from, bool turnsFaceUp = false,
        double flySeconds = AnimationSeconds.PlayCard)
    {
        for (int i = 0; i < codes.Count; i++)
        {
            Node card = CreateCard(codes[i], from(i));
            if (turnsFaceUp && codes[i] != CardTable.Cards.FaceDownCard)
            {
                card.TurnFaceUp(i * AnimationSeconds.DealInterval);
            }
        }

        Arrange(flySeconds, codes.Count);
    }

    public void Add(int code, CardPosition from, bool turnsFaceUp = false) => Add([code], _ => from, turnsFaceUp);

    /// <summary>Adds a card between the others.</summary>
    public void Insert(int index, int code, CardPosition from)
    {
        Node card = CreateCard(code, from);
        cards.Remove(card);
        index = Math.Min(index, cards.Count);
        cards.Insert(index, card);
        card.SiblingIndex = IsFirstCardInFront ? cards.Count - 1 - index : index;
        Arrange(AnimationSeconds.PlayCard);
    }

    private Node CreateCard(int code, CardPosition from)
    {
        if (cards.Count >= MaxCards)
        {
            cards[0].Destroy();
            cards.RemoveAt(0);
        }

        Node card = CardView.MakeNode(code, from, Deck);
        card.AcceptsPointer = false;
        cards.Add(card);
        Node.Add(card);
        if (IsFirstCardInFront)
        {
            card.SendToBack();
        }

        return card;
    }

    // New cards start one after the other. The others move at the same time to make room.
    private void Arrange(double seconds, int newCardCount = 0)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardPosition position = PositionOf(i);
            if (seconds > 0)
            {
                cards[i].FlyTo(position, seconds, Math.Max(0, i - (cards.Count - newCardCount)) * AnimationSeconds.DealInterval);
            }
            else
            {
                cards[i].SetCardPosition(position);
            }
        }
    }

    private CardPosition PositionOf(int index)
    {
        CardPosition position = Layout(index, cards.Count);
        return index == raisedCardIndex ? position with { Centre = position.Centre + new Vector2(0, HighlightOffsetY) } : position;
    }

    /// <summary>Moves all cards to their positions in another layout.</summary>
    public void ChangeLayout(CardLayout layout)
    {
        Layout = layout;
        Arrange(AnimationSeconds.PlayCard);
    }

    /// <summary>Removes a card and returns its last position; null if the row does not contain it. The others close the gap.</summary>
    public CardPosition? RemoveCard(int code)
    {
        int index = cards.FindLastIndex(card => card.Get<CardView>().Code == code);
        if (index < 0)
        {
            return null;
        }

        CardPosition position = cards[index].GetCardPosition();
        cards[index].Destroy();
        cards.RemoveAt(index);
        Arrange(AnimationSeconds.PlayCard);
        return position;
    }

    /// <summary>Removes the last card and returns its position; null if the row is empty.</summary>
    public CardPosition? RemoveLastCard() => cards.Count == 0 ? null : RemoveCard(Codes[^1]);

    /// <summary>Moves all cards to another row. Face-down cards stay face-down.</summary>
    public void MoveCardsTo(CardRow other)
    {
        foreach (Node card in cards)
        {
            card.MoveInto(other.Node, keepCanvasPosition: false);
            other.cards.Add(card);
        }

        other.Arrange(AnimationSeconds.PlayCard, cards.Count);
        cards.Clear();
        raisedCardIndex = -1;
    }

    /// <summary>Turns over the cards that are still face-down, and adds cards that are missing.</summary>
    /// <param name="codes">The codes of the whole row.</param>
    /// <param name="raisesRevealedCard">Whether the card that has been turned over stays raised.</param>
    public void Reveal(IReadOnlyList<int> codes, bool raisesRevealedCard = false)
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
                if (raisesRevealedCard)
                {
                    raisedCardIndex = i;
                    cards[i].FlyTo(PositionOf(i), RevealSeconds);
                }
            }
        }
    }

    /// <summary>
    /// Raises the cards with these codes and gives them a golden edge. With an interval this happens one card after the other. All
    /// other cards become darker.
    /// </summary>
    public void Highlight(IReadOnlyCollection<int> codes, double delay = 0, double intervalSeconds = 0)
    {
        for (int i = 0, litCount = 0; i < cards.Count; i++)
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

            CardPosition position = Layout(i, cards.Count);
            double cardDelay = delay + litCount * intervalSeconds;
            litCount++;
            bool isLast = litCount == codes.Count(Codes.Contains);
            if (litCount == 1 || isLast)
            {
                AddSparkle(card, isLast, cardDelay);
            }

            view.ShadeTo(0);
            Vector2 raisedCentre = position.Centre + new Vector2(0, HighlightOffsetY);
            card.FlyTo(new(raisedCentre, position.Scale * HighlightScale, position.Tilt), AnimationSeconds.SelectCard, cardDelay);
            card.Animate("glow", () => view.GlowStrength, 1, AnimationSeconds.SelectCard, strength => view.GlowStrength = strength)
                .With(Ease.CubicOut, cardDelay);
        }
    }

    // The first and the last highlighted card get a sparkle at their outer corner.
    private void AddSparkle(Node card, bool isLast, double delay)
    {
        const float Size = 36;
        Box corner = Box.AroundPointInParent(isLast ? Deck.CardWidth : 0, isLast ? Deck.CardHeight : 0, Size / 2);
        Node sparkle = new("sparkle", corner, new Picture("effects/sparkle")) { Scale = Vector2.Zero };
        card.Add(sparkle);
        sparkle.ScaleTo(1, 0.3).With(Ease.BackOut, delay + AnimationSeconds.SelectCard)
            .Then(() => sparkle.ScaleTo(0.7f, 0.6).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }

    /// <summary>Lowers all cards and removes their golden edges.</summary>
    /// <param name="shadesCards">Whether the cards also become darker, because they no longer count.</param>
    public void RemoveHighlight(bool shadesCards = false)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            CardView view = cards[i].Get<CardView>();
            cards[i].Find("sparkle")?.Destroy();
            view.ShadeTo(shadesCards ? 1 : 0);
            view.GlowTo(0);
            cards[i].FlyTo(PositionOf(i), AnimationSeconds.SelectCard);
        }
    }

    public void Clear(bool immediately = false)
    {
        raisedCardIndex = -1;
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
