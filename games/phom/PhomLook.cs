/*
 * Sets out the Phỏm table and wires it to its controller. MakeNode creates the cards of four seats
 * from the static layouts, passes them with the local player's hand to a PhomController, and gives
 * the resulting nodes to TableLook. Seat 0 is the local player, followed by right, top and left;
 * TableCards relies on this order. A layout maps a card's index and the card count to a position,
 * so a row or column can tighten as it fills.
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

internal static class PhomLook
{
    /// <summary>The position from which dealt and drawn cards fly.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(809, 394, 80);

    private static readonly PlayerCardsLayout ownLayout = new(
        PileCorner: (240, 742),
        Melds: GetOwnMeldCardPosition,
        Discards: CardLayouts.StartingAt(1183, 580, 103, -65),
        RevealedHand: CardLayouts.StartingAt(425, 760, 110, 65))
    {
        AddsDiscardsOnLeft = true,
    };

    /// <summary>
    /// Four discards reach left to 1092 - 3 * 65 = 897, across a nine-card hand revealed at the
    /// top, which ends at 705 + 8 * 30 + 62 = 1007. Moved aside, they stop at 1206 - 195 = 1011 and
    /// clear it.
    /// </summary>
    private static readonly PlayerCardsLayout rightLayout = new(
        PileCorner: (1396, 312),
        Melds: GetColumnLayout(1300),
        Discards: CardLayouts.StartingAt(1092, 398, 80, -65),
        RevealedHand: GetRevealedHandLayout(1392))
    {
        AddsDiscardsOnLeft = true,
        DiscardsBesideRevealedHands = CardLayouts.StartingAt(1206, 398, 80, -65),
    };

    private static readonly PlayerCardsLayout topLayout = new(
        PileCorner: (918, 100),
        Melds: GetRowLayout(618, 266, 80, 65, 580),
        Discards: CardLayouts.StartingAt(1010, 146, 80, 65),
        RevealedHand: CardLayouts.StartingAt(705, 412, 62, 30));

    private static readonly PlayerCardsLayout leftLayout = new(
        PileCorner: (232, 312),
        Melds: GetColumnLayout(326),
        Discards: CardLayouts.StartingAt(534, 398, 80, 65),
        RevealedHand: GetRevealedHandLayout(234))
    {
        DiscardsBesideRevealedHands = CardLayouts.StartingAt(420, 398, 80, 65),
    };

    public static Node MakeNode()
    {
        OwnHand hand = new() { Layout = CardLayouts.StartingAt(425, 740, 146, 90), DeckPosition = DeckPosition };
        Node[] players =
        [
            PlayerCards.MakeNode(0, ownLayout), PlayerCards.MakeNode(1, rightLayout),
            PlayerCards.MakeNode(2, topLayout), PlayerCards.MakeNode(3, leftLayout),
        ];
        // Needed before the table is built, because the glow, deck, buttons and hand nodes below
        // come from its members.
        PhomController table = new([.. players.Select(static player => player.Get<PlayerCards>())], hand);
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                .. table.HandReveal.MakeTableNodes(),
                table.EatHint.MakeGlow(),
                table.Cards.MakeDeck(),
                .. players[1..],
            ],
            Hand =
            [
                players[0],
                new Node("eat way", FillParent, table.EatHint),
                table.HandMelds.MakeNode(),
                .. table.HandReveal.MakeNodes(),
            ],
            Buttons = table.ActionButtons.MakeNodes(table.stateBtnActions, () => table.Cards.HasLaidAllMelds),
            HelpWindow = PhomRules.MakeNode(),
        });
    }

    // ---- card layouts

    private static CardPosition GetOwnMeldCardPosition(int index, int count)
    {
        // Fewer than three cards are always eaten cards, whose melds are still in the hand.
        const float EatenCardSpacing = 90, LaidCardSpacing = 65;
        // Seven laid cards keep the spacing of 65, since (550 - 122) / 6 is 71; with eight it
        // shrinks to 428 / 7, about 61.
        return GetRowLayout(420, 566, 122, count < 3 ? EatenCardSpacing : LaidCardSpacing, 550)(index, count);
    }

    // The cards move closer together if the row would be wider than maxWidth.
    private static CardLayout GetRowLayout(float left, float top, float cardWidth, float cardSpacing, float maxWidth) => (index, count) =>
        CardPosition.At(left + index * Math.Min(cardSpacing, (maxWidth - cardWidth) / Math.Max(1, count - 1)), top, cardWidth);

    // The first card lies at the top. The cards move closer together if the column would be too high.
    private static CardLayout GetColumnLayout(float left) => (index, count) =>
    {
        const float CentreY = 376, MaxCardSpacing = 65, MaxHeight = 420;
        float spacing = Math.Min(MaxCardSpacing, MaxHeight / Math.Max(1, count - 1));
        // The integer division puts card offsets at -1, 0 and 1 spacings for three cards, but at
        // -1 to 2 for four, so an even column sits half a step low.
        return CardPosition.At(left, CentreY + (count / 2 - (count - 1 - index)) * spacing, 80);
    };

    private static CardLayout GetRevealedHandLayout(float left) => (index, count) =>
    {
        const float CentreY = 356, CardSpacing = 42, CardHeight = 112;
        // Centres the whole stack: three cards span 2 * 42 + 112 = 196, so the first starts at 356
        // - 98 = 258.
        return CardPosition.At(left, CentreY - ((count - 1) * CardSpacing + CardHeight) / 2 + index * CardSpacing, 80);
    };
}
