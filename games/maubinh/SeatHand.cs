using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The positions of a hand's three rows, measured from the top left corner of the canvas.</summary>
/// <param name="Left">The left edge of the back row. The front row begins one card further right.</param>
/// <param name="Top">The top of the back row.</param>
/// <param name="RowSpacing">How much higher the next row lies.</param>
/// <param name="Scale">The scale of the cards and of the space between them.</param>
internal readonly record struct HandLayout(float Left, float Top, float RowSpacing, float Scale = 1)
{
    private const float CardWidth = 76, CardSpacing = 65;

    /// <summary>Returns the layout of the player's own hand, which stays at the bottom centre of the table at any scale.</summary>
    public static HandLayout ForOwnHand(float scale) => new(853 - 168 * scale, 944 - 106 * scale, 60 * scale, scale);

    public CardPosition this[int card]
    {
        get
        {
            int row = HandRows.RowOfCard(card);
            int column = card - HandRows.CardRangeOf(row).Start.Value + (row == 2 ? 1 : 0);
            return CardPosition.At(Left + column * CardSpacing * Scale, Top - row * RowSpacing, CardWidth * Scale);
        }
    }
}

/// <summary>
/// A player's thirteen cards on the table. They are face down while the player arranges them, and are then revealed row by
/// row. The player's own cards come here when the hands are revealed.
/// </summary>
internal sealed class SeatHand : Component
{
    private const double FlipSeconds = 0.25;
    public static readonly CardPosition DeckPosition = CardPosition.InRow(0, 1, 853, 444, 80, 0);
    private static readonly (float X, float Y, float Tilt)[] heapCardOffsets =
    [
        (-168, -52, -34), (-86, -86, -10), (22, -93, 15), (118, -69, -20), (196, -33, 38), (-206, 20, 22), (-118, -7, -16),
        (-20, -20, 7), (84, -7, -10), (176, 33, 17), (-142, 67, -9), (-24, 74, 10), (102, 78, -15),
    ];

    private readonly List<Node> cards = []; // from the front row to the back row; the drawing order can differ

    public required HandLayout Layout { get; init; }

    /// <summary>The labels on and below the cards.</summary>
    public required HandTags Tags { get; init; }

    /// <summary>
    /// The heap into which the cards fall when the player loses all rows: centre, from the top left corner of the canvas, and scale.
    /// </summary>
    public required (float X, float Y, float Scale) HeapLayout { get; init; }

    /// <summary>The centre of the heap on the canvas, whose origin is the bottom left corner.</summary>
    public Vector2 HeapCentre => new(HeapLayout.X, Host.CanvasHeight - HeapLayout.Y);

    /// <summary>Thirteen face-down cards.</summary>
    public static int[] FaceDownCards { get; } = [.. Enumerable.Repeat(CardTable.Cards.FaceDownCard, HandRows.CardCount)];

    /// <summary>The codes of the cards as they are shown now, beginning with the front row.</summary>
    public IReadOnlyList<int> Codes => [.. cards.Select(static card => card.Get<CardView>().Code)];

    public bool IsEmpty => cards.Count == 0;
    public bool IsFaceDown => cards.Count > 0 && cards.TrueForAll(static card => card.Get<CardView>().Code == CardTable.Cards.FaceDownCard);

    /// <summary>Shows cards that were already on the table when the player opened it.</summary>
    public void PlaceCards(IReadOnlyList<int> codes) => CreateCards(codes, i => Layout[i]);

    public void Deal()
    {
        CreateCards(FaceDownCards, _ => DeckPosition);
        foreach ((int i, Node card) in cards.Index())
        {
            card.Alpha = 0;
            card.FadeTo(1, 0.02).With(delay: i * AnimationSeconds.DealInterval);
            card.FlyTo(Layout[i], AnimationSeconds.DealCard, i * AnimationSeconds.DealInterval);
        }
    }

    /// <summary>Takes over cards from the player's hand or from an effect and puts them in their rows.</summary>
    /// <param name="startPositions">Where each card lies now; null for a card that appears in its row.</param>
    public void ReceiveCards(IReadOnlyList<int> codes, IReadOnlyList<CardPosition?> startPositions)
    {
        CreateCards(codes, i => startPositions[i] ?? Layout[i]);
        MoveCardsToRows(OwnHand.RearrangeSeconds);
    }

    private void CreateCards(IReadOnlyList<int> codes, Func<int, CardPosition> getPosition)
    {
        Clear();
        for (int i = 0; i < codes.Count; i++)
        {
            Node card = CardView.MakeNode(codes[i], getPosition(i));
            card.AcceptsPointer = false;
            cards.Add(card);
            Node.Add(card);
        }
    }

    // ---- comparison

    /// <summary>Greys out all cards before the next row is compared.</summary>
    public void ShadeCards() => cards.ForEach(static card => card.Get<CardView>().ShadeTo(1));

    /// <summary>Applies the server's arrangement of the player's own cards, which can differ from the arrangement on the table.</summary>
    public void UpdateCodes(IReadOnlyList<int> codes)
    {
        foreach ((Node card, int code) in cards.Zip(codes))
        {
            card.Get<CardView>().Code = code;
        }
    }

    /// <summary>Turns a row face up and brings it to the front.</summary>
    public void RevealRow(int row, IReadOnlyList<int> codes)
    {
        Show(HandRows.CardRangeOf(row), codes);
        foreach (Node card in cards.Take(HandRows.CardRangeOf(row)).ToArray())
        {
            card.BringToFront();
        }
    }

    /// <summary>Turns all cards face up and restores their drawing order.</summary>
    public void RevealAll(IReadOnlyList<int> codes)
    {
        Show(Range.All, codes);
        cards.ForEach(static card => card.BringToFront());
    }

    private void Show(Range range, IReadOnlyList<int> codes)
    {
        (int start, int count) = range.GetOffsetAndLength(HandRows.CardCount);
        for (int i = start; i < Math.Min(start + count, cards.Count); i++)
        {
            CardView card = cards[i].Get<CardView>();
            card.ShadeTo(0, FlipSeconds);
            if (i < codes.Count && card.Code != codes[i])
            {
                card.Code = codes[i];
                cards[i].FlipAngle = 180;
                cards[i].FlipTo(0, FlipSeconds).With(Ease.QuadInOut);
            }
        }
    }

    // ---- effects

    /// <summary>Whether a glow surrounds the hand.</summary>
    public bool HasGlow { set => Node.Get<CardGlow>().Show(value ? cards : []); }

    /// <summary>Gives each card a gold edge, because the hand has won without a comparison.</summary>
    public void ShowGoldEdges() => cards.ForEach(static card => card.Get<CardView>().GlowTo(1));

    /// <summary>Moves the hand a short way towards the loser's hand and back.</summary>
    public void BumpTowards(SeatHand loser, double seconds)
    {
        Vector2 offset = Vector2.Normalize(loser.HeapCentre - HeapCentre) * 16;
        Node.MoveTo(offset, seconds / 2).With(Ease.CubicOut).Then(() => Node.MoveTo(Vector2.Zero, seconds / 2).With(Ease.CubicOut));
    }

    /// <summary>Lets the cards fall into a heap.</summary>
    public void CollapseIntoHeap(double seconds)
    {
        for (int i = 0; i < cards.Count && i < heapCardOffsets.Length; i++)
        {
            (float x, float y, float tilt) = heapCardOffsets[i];
            cards[i].FlyTo(new(HeapCentre + new Vector2(x, -y) * HeapLayout.Scale, HeapLayout.Scale, -tilt), seconds).With(Ease.QuadIn);
        }
    }

    /// <summary>Moves all cards back to their rows and restores their drawing order.</summary>
    public void MoveCardsToRows(double seconds)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].BringToFront();
            cards[i].FlyTo(Layout[i], seconds);
        }
    }

    /// <summary>Turns all cards face up and passes them to an effect, which moves them from then on.</summary>
    public IReadOnlyList<Node> ReleaseCards(IReadOnlyList<int> codes)
    {
        Show(Range.All, codes);
        Node[] releasedCards = [.. cards];
        cards.Clear();
        return releasedCards;
    }

    public void Clear()
    {
        HasGlow = false;
        foreach (Node card in cards)
        {
            card.Alpha *= Node.Alpha; // an effect may have hidden the whole hand
            card.FadeAndDestroy();
        }

        cards.Clear();
        Node.StopTweens();
        Node.Position = Vector2.Zero;
        Node.Alpha = 1;
    }
}
