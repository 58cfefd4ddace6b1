using System.Globalization;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Another player's hand: three overlapping face-down cards and, if the game shows it, the number of cards.</summary>
public sealed class HandPile : Component
{
    private const int VisibleCardCount = 3;
    private readonly Node[] backs = new Node[VisibleCardCount]; // from back to front
    private Node countPlate = null!;
    private int count, landedCardCount;
    private Routine? dealRoutine;

    /// <summary>The upper left corner of the card at the back, counted from the upper left corner of the canvas.</summary>
    public required (float X, float Y) TopLeft { get; init; }

    public bool ShowsCount { get; init; } = true;

    /// <summary>The position from which dealt cards fly in.</summary>
    public CardPosition DeckPosition { get; init; } = CardPosition.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>The position of the front card, from which played cards fly away.</summary>
    public CardPosition FrontCardPosition => PositionOf(VisibleCardCount - 1);

    private CardPosition PositionOf(int index)
    {
        const float OffsetX = 9, OffsetY = 1.5f, CardWidth = 62;
        return CardPosition.At(TopLeft.X + index * OffsetX, TopLeft.Y - index * OffsetY, CardWidth);
    }

    public static Node MakeNode(int seat, float x, float y) => MakeNode(seat, new() { TopLeft = (x, y) });

    public static Node MakeNode(int seat, HandPile pile)
    {
        for (int i = 0; i < VisibleCardCount; i++)
        {
            pile.backs[i] = CardView.MakeNode(Cards.FaceDownCard, pile.PositionOf(i)).Hidden();
        }

        Surface countBackground = new(SKColor.Parse("#0A0E2E"), 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (2, 3, 0.45f) };
        pile.countPlate = Ui.Surface("count", AroundPointOnCanvas(pile.TopLeft.X + 49, pile.TopLeft.Y + 43, 22), countBackground,
            Ui.Text("number", TextPosition.Centre(22, 30).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White)))
            .Hidden();
        return new("pile" + seat, FillParent, [pile, .. pile.backs, pile.countPlate]);
    }

    /// <summary>The number of cards in the hand, including those that are still flying there.</summary>
    public int Count
    {
        get => count;
        set => SetCount(Math.Max(0, value), landedCards: Math.Max(0, value));
    }

    /// <summary>Whether the player has passed and waits for the next round. Their cards are then darker.</summary>
    public bool HasPassed
    {
        set
        {
            foreach (Node back in backs)
            {
                back.Get<CardView>().ShadeTo(value ? 1 : 0);
            }
        }
    }

    /// <summary>Hides the number of cards at the end of the match.</summary>
    public void HideCount() => countPlate.Active = false;

    /// <summary>Shows cards flying to the pile one by one.</summary>
    public void Deal(int cardCount)
    {
        SetCount(cardCount, landedCards: 0);
        dealRoutine = UntilDestroyed.Run(DealCards(cardCount));
    }

    private IEnumerator<Wait> DealCards(int cardCount)
    {
        for (int i = 0; i < cardCount; i++)
        {
            FlyCardIn(AnimationSeconds.DealCard);
            yield return AnimationSeconds.DealInterval;
        }
    }

    /// <summary>Adds a card that flies in from the deck, because the player has drawn it.</summary>
    public void AddDrawnCard()
    {
        count++;
        FlyCardIn(AnimationSeconds.PlayCard);
    }

    private void FlyCardIn(double seconds)
    {
        Node card = CardView.MakeNode(Cards.FaceDownCard, DeckPosition);
        Node.Add(card);
        card.FlyTo(FrontCardPosition, seconds).Then(() =>
        {
            card.Destroy();
            landedCardCount = Math.Min(landedCardCount + 1, count);
            UpdatePile();
        });
    }

    private void SetCount(int cardCount, int landedCards)
    {
        dealRoutine?.Stop();
        count = cardCount;
        landedCardCount = landedCards;
        UpdatePile();
    }

    // A single card lies in front, where played cards start.
    private void UpdatePile()
    {
        for (int i = 0; i < VisibleCardCount; i++)
        {
            backs[VisibleCardCount - 1 - i].Active = landedCardCount > i;
        }

        countPlate.Active = ShowsCount && landedCardCount > 0;
        countPlate.Get<Label>("number").Text = landedCardCount.ToString(CultureInfo.InvariantCulture);
    }
}
