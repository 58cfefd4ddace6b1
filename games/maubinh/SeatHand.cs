using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>Where three rows lie, counted from the upper left corner of the canvas. Cards are 76 wide at scale 1, 65 apart.</summary>
/// <param name="Left">Of the first card of the back row; the front row begins a card further right.</param>
/// <param name="Top">Of the back row.</param>
/// <param name="RowSpacing">How much higher is each next row.</param>
/// <param name="Scale">Of cards and steps.</param>
internal readonly record struct HandLayout(float Left, float Top, float RowSpacing, float Scale = 1)
{
    public const float CardWidth = 76, CardSpacing = 65;

    /// <summary>The own hand grows from the lower middle of the table.</summary>
    public static HandLayout ForOwnHand(float scale) => new(853 - 168 * scale, 944 - 106 * scale, 60 * scale, scale);

    public CardPosition this[int card]
    {
        get
        {
            int band = HandBands.BandOfCard(card), column = card - HandBands.RangeOf(band).Start.Value + (band == 2 ? 1 : 0);
            return CardPosition.At(Left + column * CardSpacing * Scale, Top - band * RowSpacing, CardWidth * Scale);
        }
    }
}

/// <summary>
/// A player's thirteen cards on the table: closed while he arranges them, then opened row by row. The own ones come here
/// when all hands are shown.
/// </summary>
internal sealed class SeatHand : Component
{
    private const double FlipSeconds = 0.25;
    public static readonly CardPosition DeckPosition = CardPosition.InRow(0, 1, 853, 444, 80, 0);
    private static readonly (float X, float Y, float Tilt)[] heapOffsets =
    [
        (-168, -52, -34), (-86, -86, -10), (22, -93, 15), (118, -69, -20), (196, -33, 38), (-206, 20, 22), (-118, -7, -16),
        (-20, -20, 7), (84, -7, -10), (176, 33, 17), (-142, 67, -9), (-24, 74, 10), (102, 78, -15),
    ];

    private readonly List<Node> cards = []; // from the front row on, whatever is drawn on top

    public required HandLayout Layout { get; init; }

    /// <summary>Where his cards come to lie when he has lost them all: their middle from the upper left corner, and their scale.</summary>
    public required (float X, float Y, float Scale) HeapLayout { get; init; }

    /// <summary>The same on the canvas, from its lower left corner.</summary>
    public Vector2 HeapCentre => new(HeapLayout.X, Host.CanvasHeight - HeapLayout.Y);

    /// <summary>Thirteen cards that nobody may see.</summary>
    public static int[] FaceDownCards { get; } = [.. Enumerable.Repeat(CardTable.Cards.FaceDownCard, HandBands.Cards)];

    /// <summary>The cards from the front row on, as they lie now.</summary>
    public IReadOnlyList<int> Codes => [.. cards.Select(static card => card.Get<CardView>().Code)];

    public bool IsEmpty => cards.Count == 0;
    public bool IsFaceDown => cards.Count > 0 && cards.TrueForAll(static card => card.Get<CardView>().Code == CardTable.Cards.FaceDownCard);

    /// <summary>Cards that lie there when the player comes.</summary>
    public void PlaceCards(IReadOnlyList<int> codes) => CreateCards(codes, i => Layout[i]);

    public void Deal()
    {
        CreateCards(FaceDownCards, _ => DeckPosition);
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = cards[i];
            card.Alpha = 0;
            card.FadeTo(1, 0.02).With(delay: i * AnimationSeconds.BetweenCards);
            card.FlyTo(Layout[i], AnimationSeconds.DealCard, i * AnimationSeconds.BetweenCards);
        }
    }

    /// <summary>The cards come from where they were arranged, or shown to all.</summary>
    public void ReceiveCards(IReadOnlyList<int> codes, Func<int, CardPosition> from)
    {
        CreateCards(codes, from);
        GatherCards(OwnHand.RearrangeSeconds);
    }

    private void CreateCards(IReadOnlyList<int> codes, Func<int, CardPosition> getPosition)
    {
        Clear();
        for (int i = 0; i < codes.Count; i++)
        {
            Node card = CardView.Make(codes[i], getPosition(i));
            card.AcceptsPointer = false;
            cards.Add(card);
            Node.Add(card);
        }
    }

    // ---- the comparison

    /// <summary>Another row is to be compared: no card counts yet.</summary>
    public void ShadeCards()
    {
        foreach (Node card in cards)
        {
            card.Get<CardView>().ShadeTo(1);
        }
    }

    /// <summary>The own cards lie open as he has left them, and the server tells how they count.</summary>
    public void UpdateCodes(IReadOnlyList<int> codes)
    {
        foreach ((Node card, int code) in cards.Zip(codes))
        {
            card.Get<CardView>().Code = code;
        }
    }

    /// <summary>A row comes to the front and shows its faces.</summary>
    public void RevealBand(int band, IReadOnlyList<int> codes)
    {
        Show(HandBands.RangeOf(band), codes);
        foreach (Node card in cards.Take(HandBands.RangeOf(band)).ToArray())
        {
            card.BringToFront();
        }
    }

    /// <summary>All cards lie open, each row over the one behind it.</summary>
    public void RevealAll(IReadOnlyList<int> codes)
    {
        Show(Range.All, codes);
        cards.ForEach(static card => card.BringToFront());
    }

    private void Show(Range range, IReadOnlyList<int> codes)
    {
        (int from, int count) = range.GetOffsetAndLength(HandBands.Cards);
        for (int i = from; i < Math.Min(from + count, cards.Count); i++)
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

    // ---- the great moments

    /// <summary>Light behind the whole hand, and none between its cards.</summary>
    public bool IsLit { set => Node.Get<CardGlow>().Show(value ? cards : []); }

    /// <summary>It has won by itself: each of its cards has a gold edge.</summary>
    public void ShowGoldEdges() => cards.ForEach(static card => card.Get<CardView>().GlowTo(1));

    /// <summary>He knocks on the table, towards the one who has lost.</summary>
    public void KnockTowards(SeatHand loser, double seconds)
    {
        Vector2 way = Vector2.Normalize(loser.HeapCentre - HeapCentre) * 16;
        Node.MoveTo(way, seconds / 2).With(Ease.CubicOut).Then(() => Node.MoveTo(Vector2.Zero, seconds / 2).With(Ease.CubicOut));
    }

    /// <summary>The rows fall into a heap.</summary>
    public void FallApart(double seconds)
    {
        for (int i = 0; i < cards.Count && i < heapOffsets.Length; i++)
        {
            (float x, float y, float tilt) = heapOffsets[i];
            cards[i].FlyTo(new(HeapCentre + new Vector2(x, -y) * HeapLayout.Scale, HeapLayout.Scale, -tilt), seconds).With(Ease.QuadIn);
        }
    }

    /// <summary>They lie in their rows again, each over the one behind it.</summary>
    public void GatherCards(double seconds)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].BringToFront();
            cards[i].FlyTo(Layout[i], seconds);
        }
    }

    /// <summary>The cards go on to somewhere else; closed ones turn over on the way.</summary>
    public IReadOnlyList<Node> ReleaseCards(IReadOnlyList<int> codes)
    {
        Show(Range.All, codes);
        Node[] given = [.. cards];
        cards.Clear();
        return given;
    }

    public void Clear()
    {
        IsLit = false;
        foreach (Node card in cards)
        {
            card.Alpha *= Node.Alpha; // a great moment has hidden the whole hand
            card.FadeAndDestroy();
        }

        cards.Clear();
        Node.StopTweens();
        (Node.Position, Node.Alpha) = (Vector2.Zero, 1);
    }
}
