using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Another player's hand: three overlapping face-down cards and, if the game shows it, the number of cards.</summary>
public sealed class HandPile : Component
{
    private int count, landedCardCount;
    private Routine? dealRoutine;

    /// <summary>The upper left corner of the card at the back, counted from the upper left corner of the canvas.</summary>
    public required (float X, float Y) TopLeft { get; init; }

    public bool ShowsCount { get; init; } = true;

    /// <summary>The position from which dealt cards fly in.</summary>
    public CardPosition DeckPosition { get; init; } = CardPosition.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>The position of the front card, from which played cards fly away.</summary>
    public CardPosition FrontCardPosition => PositionOf(2);

    private CardPosition PositionOf(int index) => CardPosition.At(TopLeft.X + 9 * index, TopLeft.Y - 1.5f * index, 62);

    public static Node MakeNode(int seat, float x, float y) => MakeNode(seat, new() { TopLeft = (x, y) });

    public static Node MakeNode(int seat, HandPile pile)
    {
        Surface countBackground = new(SKColor.Parse("#0A0E2E"), 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (2, 3, 0.45f) };
        return new("pile" + seat, FillParent, pile,
            CardView.MakeNode(Cards.FaceDownCard, pile.PositionOf(0)).Hidden(),
            CardView.MakeNode(Cards.FaceDownCard, pile.PositionOf(1)).Hidden(),
            CardView.MakeNode(Cards.FaceDownCard, pile.PositionOf(2)).Hidden(),
            Ui.Surface("count", AroundPointOnCanvas(pile.TopLeft.X + 49, pile.TopLeft.Y + 43, 22), countBackground,
                Ui.Text("number", TextPosition.Centre(22, 30).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White)))
                .Hidden());
    }

    public int Count
    {
        get => count;
        set
        {
            dealRoutine?.Stop();
            dealRoutine = null;
            count = Math.Max(0, value);
            landedCardCount = count;
            UpdatePile();
        }
    }

    /// <summary>Whether the player has passed and waits for the next round. Their cards are then darker.</summary>
    public bool HasPassed
    {
        set
        {
            foreach (Node back in Node.Children.Take(3))
            {
                back.Get<CardView>().ShadeTo(value ? 1 : 0);
            }
        }
    }

    /// <summary>Hides the number of cards at the end of the match.</summary>
    public void HideCount() => Node.Children[3].Active = false;

    /// <summary>Shows cards flying to the pile one by one.</summary>
    public void Deal(int cardCount)
    {
        Count = 0;
        count = cardCount;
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
    public void Draw()
    {
        count++;
        FlyCardIn(AnimationSeconds.PlayCard);
    }

    private void FlyCardIn(double seconds)
    {
        Node back = CardView.MakeNode(Cards.FaceDownCard, DeckPosition);
        Node.Add(back);
        back.FlyTo(FrontCardPosition, seconds).Then(() =>
        {
            back.Destroy();
            landedCardCount = Math.Min(landedCardCount + 1, count);
            UpdatePile();
        });
    }

    private void UpdatePile()
    {
        for (int i = 0; i < 3; i++)
        {
            Node.Children[2 - i].Active = landedCardCount > i;
        }

        Node number = Node.Children[3];
        number.Active = ShowsCount && landedCardCount > 0;
        number.Get<Label>("number").Text = landedCardCount.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}
