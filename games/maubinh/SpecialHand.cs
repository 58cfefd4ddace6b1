using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>A kind of hand that wins without a comparison, and the positions of its cards in the effect for it.</summary>
/// <param name="handCode">The server's name of the hand.</param>
/// <param name="name">The name that players see.</param>
internal sealed class SpecialHand(string handCode, string name)
{
    private const float CardWidth = 140, Scale = CardWidth / 100;
    public const float CardHeight = 196;
    private static readonly (float Y, float Tilt)[] dragonCardLayout =
    [
        (705, -14), (681, -10), (670, -1), (677, 8), (700, 14), (728, 14), (752, 9),
        (762, 0), (754, -9), (731, -14), (702, -14), (679, -9), (670, 0),
    ];

    public string Name => name;

    /// <summary>Whether the hand is a straight of thirteen cards, which becomes a dragon.</summary>
    public bool IsFullStraight { get; } = handCode is "FullStraight" or "FullStraightFlush";

    /// <summary>Whether the cards have gold edges.</summary>
    public bool HasGlow { get; } = handCode != "FullStraight";

    /// <summary>Returns the cards from left to right with their positions.</summary>
    /// <param name="hand">The cards, beginning with the front row.</param>
    public IEnumerable<(Node Card, CardPosition Position)> Arrange(IReadOnlyList<Node> hand) => handCode switch
    {
        "FullStraight" or "FullStraightFlush" => PlaceAsDragon(hand.OrderBy(card => (GetCode(card) + 12) % 13)), // from the two to the ace
        "SixPair" => PlaceInGroups(OrderByPairs(hand), 2, 2, 2, 2, 2, 2, 1),
        "FivePairAndATriple" => PlaceInGroups(OrderByPairs(hand), 2, 2, 2, 2, 2, 3),
        _ => PlaceInGroups(Enumerable.Range(0, HandRows.Count).SelectMany(row => hand.Take(HandRows.CardRangeOf(row))), 5, 5, 3),
    };

    private static int GetCode(Node card) => card.Get<CardView>().Code;

    // The group with an odd number of cards comes last.
    private static IEnumerable<Node> OrderByPairs(IReadOnlyList<Node> hand) =>
        hand.GroupBy(card => GetCode(card) % 13).OrderBy(rank => rank.Count() % 2).ThenBy(rank => rank.Key).SelectMany(rank => rank);

    private static IEnumerable<(Node, CardPosition)> PlaceAsDragon(IEnumerable<Node> cards)
    {
        const float Left = 314, CardSpacing = 88;
        return cards.Select((card, i) =>
        {
            Vector2 centre = new(Left + i * CardSpacing, Host.CanvasHeight - dragonCardLayout[i].Y);
            return (card, new CardPosition(centre, Scale, -dragonCardLayout[i].Tilt));
        });
    }

    private static IEnumerable<(Node, CardPosition)> PlaceInGroups(IEnumerable<Node> cards, params int[] groupSizes)
    {
        const float CentreX = 853, CentreY = 716, CardSpacing = 76, GroupSpacing = 28;
        float[] gaps = [.. groupSizes.SelectMany((size, group) => Enumerable.Repeat(group * GroupSpacing, size))];
        float left = CentreX - ((gaps.Length - 1) * CardSpacing + gaps[^1]) / 2;
        return cards.Select((card, i) =>
            (card, new CardPosition(new(left + i * CardSpacing + gaps[i], Host.CanvasHeight - CentreY), Scale)));
    }
}
