using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// The player's own cards. A card and its code are one thing here, and each change of the hand takes effect at once in their
/// order; what is seen only travels to where it belongs. So the hand on screen is always the one that is played from.
/// </summary>
public sealed partial class OwnHand : Component
{
    public const double RearrangeSeconds = 0.25;
    private const int MaxCards = 60; // more than any hand of any game
    private const float SelectedOffsetY = 65; // so far a chosen card stands out
    private readonly List<HandCard> cards = [];
    private Routine? dealRoutine;

    /// <summary>The cards go to new places when it changes: the later ones lie in front.</summary>
    public CardLayout Layout
    {
        get;
        set
        {
            field = value;
            Arrange(RearrangeSeconds);
        }
    } = CardLayouts.CentredAt(903, 740, 146, 90);

    /// <summary>Where dealt cards come from.</summary>
    public CardPosition DeckPosition { get; init; } = CardPosition.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>The cards, their order or the choice among them is another one.</summary>
    public Action? Changed { get; set; }

    public IReadOnlyList<HandCard> Cards => cards;

    /// <summary>The chosen cards from left to right.</summary>
    public IReadOnlyList<int> SelectedCodes => [.. cards.Where(card => card.IsSelected).Select(card => card.Code)];

    // ---- dealing

    /// <summary>A new hand takes the place of the old one.</summary>
    public void Deal(IReadOnlyList<int> codes, bool immediately)
    {
        Clear();
        for (int i = 0; i < codes.Count; i++)
        {
            Make(i, codes[i], immediately ? Layout(i, codes.Count) : DeckPosition);
        }

        if (!immediately)
        {
            DelayQueue(codes.Count * AnimationSeconds.BetweenCards + AnimationSeconds.FlipCard);
            dealRoutine = UntilDestroyed.Run(DealCards([.. cards]));
        }

        Changed?.Invoke();
    }

    private HandCard Make(int index, int code, CardPosition position)
    {
        HandCard card = new(this);
        cards.Insert(index, card);
        Node.Add(CardView.Make(code, position, CardDeck.Standard, card));
        return card;
    }

    private IEnumerator<Wait> DealCards(HandCard[] hand)
    {
        foreach (HandCard card in hand)
        {
            card.Node.FlipAngle = 180;
            card.Node.Active = false;
        }

        for (int i = 0; i < hand.Length; i++)
        {
            if (hand[i] is { IsLive: true } card)
            {
                card.Node.Active = true;
                card.Node.FlyTo(PositionOf(card), AnimationSeconds.DealCard);
                card.Node.FlipTo(0, AnimationSeconds.FlipCard).With(Ease.QuadInOut, delay: AnimationSeconds.BetweenCards);
                if (i % 2 == 0)
                {
                    PlaySound("card_start", SoundChannel.Interface);
                }
            }

            yield return AnimationSeconds.BetweenCards;
        }
    }

    public void Clear()
    {
        dealRoutine?.Stop();
        (draggedCard, swapTarget, dragPointer) = (null, null, null);
        foreach (HandCard card in cards)
        {
            card.Node.FadeAndDestroy();
        }

        cards.Clear();
        Changed?.Invoke();
    }

    // ---- changes from outside. A drag ends for them: the card goes where it would have gone.

    /// <summary>One more card comes from somewhere, to the end or to a place between the others.</summary>
    /// <param name="from">Where it was seen before.</param>
    /// <param name="index">Its new number in the hand.</param>
    /// <param name="turnOver">Nobody could see its face.</param>
    public void Add(int code, CardPosition from, int index = int.MaxValue, bool turnOver = false)
    {
        if (cards.Count >= MaxCards)
        {
            return;
        }

        EndDrag();
        HandCard card = Make(Math.Clamp(index, 0, cards.Count), code, from);
        if (turnOver)
        {
            card.Node.TurnFaceUp();
        }

        Arrange(AnimationSeconds.PlayCard);
        Changed?.Invoke();
    }

    /// <summary>Takes cards out of the hand and tells where each was; nothing for one that is not there. The rest closes up.</summary>
    public CardPosition?[] Take(IReadOnlyList<int> codes)
    {
        EndDrag();
        CardPosition?[] places = new CardPosition?[codes.Count];
        for (int i = 0; i < codes.Count; i++)
        {
            if (cards.Find(card => card.Code == codes[i]) is { } card)
            {
                places[i] = card.Node.GetCardPosition();
                cards.Remove(card);
                card.Node.Destroy();
            }
        }

        foreach (HandCard card in cards)
        {
            card.SetSelected(false);
        }

        Arrange(AnimationSeconds.PlayCard);
        Changed?.Invoke();
        return places;
    }

    /// <summary>Brings the cards into another order; those that it does not name come last.</summary>
    public void SetOrder(IReadOnlyList<int> codes)
    {
        EndDrag();
        int[] order = [.. codes];
        HandCard[] sorted = [.. cards.OrderBy(card => (uint)Array.IndexOf(order, card.Code))];
        cards.Clear();
        cards.AddRange(sorted);
        Arrange(RearrangeSeconds);
        Changed?.Invoke();
    }

    /// <summary>The cards go to new places one after the other, the last one first.</summary>
    public void SpreadOut(CardLayout layout)
    {
        const double Next = 0.1, Slides = 0.1;
        Layout = layout;
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Node.FlyTo(PositionOf(cards[i]), Slides, (cards.Count - 1 - i) * Next);
        }
    }

    // ---- places

    private CardPosition PositionOf(HandCard card)
    {
        CardPosition place = Layout(cards.IndexOf(card), cards.Count);
        return card.IsSelected ? place with { Centre = place.Centre + new Vector2(0, SelectedOffsetY) } : place;
    }

    private void Arrange(double seconds)
    {
        UpdateDrawOrder();
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.Node.FlyTo(PositionOf(card), seconds);
        }
    }

    private void UpdateDrawOrder()
    {
        foreach (HandCard card in cards.Where(card => card != draggedCard))
        {
            card.Node.BringToFront();
        }

        draggedCard?.Node.BringToFront();
    }
}
