using System.Numerics;

namespace Korval.CardTable;

/// <summary>
/// The player's own cards. A card and its code are one thing here, and each change of the hand takes effect at once in their
/// order; what is seen only travels to where it belongs. So the hand on screen is always the one that is played from.
/// </summary>
public sealed partial class OwnHand : Component
{
    public const double Swap = 0.25;
    private const int Most = 60; // more than any hand of any game
    private const float Raise = 65; // so far a chosen card stands out
    private readonly List<HandCard> cards = [];
    private Routine? dealing;

    /// <summary>The cards go to new places when it changes: the later ones lie in front.</summary>
    public CardPlaces Places
    {
        get;
        set
        {
            field = value;
            Arrange(Swap);
        }
    } = Rows.Round(903, 740, 146, 90);

    /// <summary>Where dealt cards come from.</summary>
    public CardPlace DealtFrom { get; init; } = CardPlace.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>The cards, their order or the choice among them is another one.</summary>
    public Action? Changed { get; set; }

    public IReadOnlyList<HandCard> Cards => cards;

    /// <summary>The chosen cards from left to right.</summary>
    public IReadOnlyList<int> Chosen => [.. cards.Where(card => card.Chosen).Select(card => card.Code)];

    // ---- dealing

    /// <summary>A new hand takes the place of the old one.</summary>
    public void Deal(IReadOnlyList<int> codes, bool atOnce)
    {
        Clear();
        for (int i = 0; i < codes.Count; i++)
        {
            Make(i, codes[i], atOnce ? Places(i, codes.Count) : DealtFrom);
        }

        if (!atOnce)
        {
            Hold(codes.Count * Motion.NextCard + Motion.TurnCard);
            dealing = UntilDestroyed.Run(DealCards([.. cards]));
        }

        Changed?.Invoke();
    }

    private HandCard Make(int index, int code, CardPlace place)
    {
        HandCard card = new(this);
        cards.Insert(index, card);
        Node.Add(CardView.Make(code, place, CardDeck.Playing, card));
        return card;
    }

    private IEnumerator<Wait> DealCards(HandCard[] hand)
    {
        foreach (HandCard card in hand)
        {
            card.Node.Turn = 180;
            card.Node.Active = false;
        }

        for (int i = 0; i < hand.Length; i++)
        {
            if (hand[i] is { IsLive: true } card)
            {
                card.Node.Active = true;
                card.Node.FlyTo(PlaceOf(card), Motion.DealCard);
                card.Node.TurnTo(0, Motion.TurnCard).With(Ease.QuadInOut, delay: Motion.NextCard);
                if (i % 2 == 0)
                {
                    PlaySound("card_start", SoundChannel.Interface);
                }
            }

            yield return Motion.NextCard;
        }
    }

    public void Clear()
    {
        dealing?.Stop();
        (dragged, under, finger) = (null, null, null);
        foreach (HandCard card in cards)
        {
            card.Node.Dissolve();
        }

        cards.Clear();
        Changed?.Invoke();
    }

    // ---- changes from outside. A drag ends for them: the card goes where it would have gone.

    /// <summary>One more card comes from somewhere, to the end or to a place between the others.</summary>
    /// <param name="from">Where it was seen before.</param>
    /// <param name="index">Its new number in the hand.</param>
    /// <param name="turnOver">Nobody could see its face.</param>
    public void Add(int code, CardPlace from, int index = int.MaxValue, bool turnOver = false)
    {
        if (cards.Count >= Most)
        {
            return;
        }

        EndDrag();
        HandCard card = Make(Math.Clamp(index, 0, cards.Count), code, from);
        if (turnOver)
        {
            card.Node.TurnOver();
        }

        Arrange(Motion.PlayCard);
        Changed?.Invoke();
    }

    /// <summary>Takes cards out of the hand and tells where each was; nothing for one that is not there. The rest closes up.</summary>
    public CardPlace?[] Take(IReadOnlyList<int> codes)
    {
        EndDrag();
        CardPlace?[] places = new CardPlace?[codes.Count];
        for (int i = 0; i < codes.Count; i++)
        {
            if (cards.Find(card => card.Code == codes[i]) is { } card)
            {
                places[i] = card.Node.Place();
                cards.Remove(card);
                card.Node.Destroy();
            }
        }

        foreach (HandCard card in cards)
        {
            card.Choose(false);
        }

        Arrange(Motion.PlayCard);
        Changed?.Invoke();
        return places;
    }

    /// <summary>Brings the cards into another order; those that it does not name come last.</summary>
    public void Sort(IReadOnlyList<int> codes)
    {
        EndDrag();
        int[] order = [.. codes];
        HandCard[] sorted = [.. cards.OrderBy(card => (uint)Array.IndexOf(order, card.Code))];
        cards.Clear();
        cards.AddRange(sorted);
        Arrange(Swap);
        Changed?.Invoke();
    }

    /// <summary>The cards go to new places one after the other, the last one first.</summary>
    public void Open(CardPlaces places)
    {
        const double Next = 0.1, Slides = 0.1;
        Places = places;
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Node.FlyTo(PlaceOf(cards[i]), Slides, (cards.Count - 1 - i) * Next);
        }
    }

    // ---- places

    private CardPlace PlaceOf(HandCard card)
    {
        CardPlace place = Places(cards.IndexOf(card), cards.Count);
        return card.Chosen ? place with { Middle = place.Middle + new Vector2(0, Raise) } : place;
    }

    private void Arrange(double seconds)
    {
        Order();
        foreach (HandCard card in cards.Where(card => card != dragged))
        {
            card.Node.FlyTo(PlaceOf(card), seconds);
        }
    }

    private void Order()
    {
        foreach (HandCard card in cards.Where(card => card != dragged))
        {
            card.Node.ToFront();
        }

        dragged?.Node.ToFront();
    }
}
