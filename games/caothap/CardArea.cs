using System.Numerics;
using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>The cards in the window: the current card in the centre, the latest cards of the round in a row, and the collected aces.</summary>
internal sealed class CardArea
{
    public const int MaxCardsInRow = 11;
    private const int MaxAces = 3;
    private static readonly CardPosition currentCardPosition = MakePosition(380, 242, 1.6f);

    private readonly CardView currentCard;
    private readonly CardRow row, aces;
    private int shownCardCount;

    public CardArea()
    {
        CurrentCard = new("card", FillParent, CardView.MakeNode(Cards.FaceDownCard, currentCardPosition).AssignTo(out currentCard));
        Row = CardRow.MakeNode("row", new() { Layout = static (index, _) => GetPositionInRow(index) }).AssignTo(out row);
        Aces = MakeAcePlaces().With(
            CardRow.MakeNode("cards", new() { Layout = static (index, _) => GetAcePosition(index) }).AssignTo(out aces));
    }

    public Node CurrentCard { get; }
    public Node Row { get; }
    public Node Aces { get; }

    /// <summary>Returns a card position, given the distances of the card's centre from the left and top edges of the window.</summary>
    public static CardPosition MakePosition(float x, float y, float scale, float tilt = 0) =>
        new(new(x, CaoThapControl.Height - y), scale, tilt);

    public static CardPosition GetPositionInRow(int index) => MakePosition(68 + index * 62, 434.5f, 0.52f);

    private static CardPosition GetAcePosition(int index) => MakePosition(636 + index * 40, 68.5f, 0.32f);

    /// <summary>Creates the dark places in which the collected aces appear.</summary>
    private static Node MakeAcePlaces()
    {
        Node places = new("aces", FillParent);
        for (int i = 0; i < MaxAces; i++)
        {
            Vector2 centre = GetAcePosition(i).Centre;
            Surface background = new(SKColor.Parse("#1E0A16"), 4) { Line = Palette.GoldLeaf.Fade(0.6f), LineWidth = 1.5f };
            places.Add(Ui.Surface("place", InParent(centre.X - 16, CaoThapControl.Height - centre.Y - 22.5f, 32, 45), background,
                new Node("star", AroundPointInParent(16, 22.5f, 7), new DrawingView(new StarMarkDrawing()))));
        }

        return places;
    }

    private sealed record StarMarkDrawing : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPath star = CanvasExtensions.CreateStarPath(width / 2, height / 2, width / 2, innerRadiusFraction: 0.36f);
            canvas.DrawShape(star, Palette.GoldLeaf, 0, height, alpha: 0.7f);
        }
    }

    // ---- cards of a round

    /// <summary>Flashes a hundred cards within a second, before the dealt card appears.</summary>
    public IEnumerator<Wait> PlayShuffleAnimation(IReadOnlyList<int> cards)
    {
        const int FlashedCardCount = 100;
        Voice sound = currentCard.PlaySound("mnp_spin_auto");
        if (currentCard.Code == Cards.FaceDownCard)
        {
            currentCard.Node.TurnFaceUp();
        }

        for (int i = 0; i < FlashedCardCount && cards.Count > 0; i++)
        {
            currentCard.Code = cards[^(i % cards.Count + 1)];
            yield return 0.01;
        }

        sound.Stop(0.03);
    }

    public void TurnUp(int code)
    {
        currentCard.Code = code;
        currentCard.Node.TurnFaceUp();
    }

    /// <summary>Adds the cards that are not shown yet to the row. The oldest card leaves a full row.</summary>
    /// <param name="dealtCards">All cards of the round.</param>
    public void ShowDealtCards(IReadOnlyList<DealtCard> dealtCards)
    {
        for (; shownCardCount < dealtCards.Count; shownCardCount++)
        {
            currentCard.Code = dealtCards[shownCardCount].Card;
            if (row.Count == MaxCardsInRow)
            {
                row.RemoveCard(row.Codes[0]);
            }

            row.Add(currentCard.Code, currentCardPosition);
            row.RemoveHighlight();
            row.Node.Children[^1].Get<CardView>().GlowTo(1);
        }
    }

    /// <param name="codes">All aces of the round. Those that are already shown stay.</param>
    public void ShowAces(IReadOnlyList<int> codes)
    {
        foreach (int code in codes.Skip(aces.Count).Take(MaxAces - aces.Count).Where(static code => code != Cards.FaceDownCard))
        {
            aces.Add(code, currentCardPosition);
        }
    }

    public void DarkenCurrentCard() => currentCard.ShadeTo(1);

    public void Clear()
    {
        shownCardCount = 0;
        row.Clear();
        aces.Clear();
        currentCard.Code = Cards.FaceDownCard;
        currentCard.ShadeTo(0, 0);
    }
}
