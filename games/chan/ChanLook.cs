using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

internal static class ChanLook
{
    private const float SmallCardWidth = 43, LargeCardWidth = 54;
    private const float CentreGapWidth = 320; // between the discards of the left seat and those of the right seat

    public static readonly CardPosition DeckPosition = CardPosition.At(822, 414, LargeCardWidth, ChanGame.Deck);

    public static Node MakeNode()
    {
        PlayerCards own = MakePlayerCards(0, LargeCardWidth, hand: (826, 702), discards: (904, 702, 60), eatenCards: (748, 702, -60));
        PlayerCards[] others =
        [
            MakePlayerCards(1, SmallCardWidth, hand: (1424, 352), discards: (1360, 550, -48), eatenCards: (1360, 352, -48)),
            MakePlayerCards(2, SmallCardWidth, hand: (951, 152), discards: (712, 152, -48), eatenCards: (1015, 152, 48)),
            MakePlayerCards(3, SmallCardWidth, hand: (236, 352), discards: (300, 550, 48), eatenCards: (300, 352, 48)),
        ];
        ChanController table = new([own, .. others]);
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                WinEffect.MakeNode().AssignTo(out table.winEffect),
                Ui.Paragraph("hint", OnCanvas(853 - CentreGapWidth / 2, 604, CentreGapWidth, 94),
                    "Hệ thống đánh thay bạn,\nkhông tính thắng thua", TableLook.HintStyle, Align.Centre, 0.5f)
                    .With(new VisibleInStates { Condition = () => !table.IsMatchOver })
                    .Hidden(),
                ChanGame.Deck.MakePile("deck", 826, 420, LargeCardWidth).AssignTo(out table.deck),
                MakeRow("table", GetRowLayout(900, 420, SmallCardWidth, 24)).AssignTo(out table.tableCards),
                .. others.Select(static player => player.HandNode),
                .. others.Select(static player => player.DiscardsNode),
                .. others.Select(static player => player.EatenCardsNode),
            ],
            Hand =
            [
                own.HandNode,
                own.DiscardsNode,
                own.EatenCardsNode,
                WinningHandFan.MakeNode().AssignTo(out table.fan),
            ],
            WatchingTextPosition = TextPosition.Centre(853, 660, CentreGapWidth),
            WatchingText = "Bạn đang xem đánh chắn",
            HelpWindow = ChanRules.MakeNode(),
        });
    }

    // Makes the cards of the player at a seat. Each position is the upper left corner of the first card. Rows with a negative spacing grow to
    // the left.
    private static PlayerCards MakePlayerCards(
        int seat, float cardWidth, (float X, float Y) hand, (float X, float Y, float Spacing) discards, (float X, float Y, float Spacing) eatenCards)
    {
        CardLayout discardLayout = GetRowLayout(discards.X, discards.Y, cardWidth, discards.Spacing);
        CardLayout pairLayout = GetPairLayout(eatenCards.X, eatenCards.Y, cardWidth, eatenCards.Spacing);
        return new(
            HandStack.MakeNode(seat, hand.X, hand.Y, cardWidth),
            MakeRow("free" + seat, discardLayout, isFirstInFront: discards.Spacing < 0),
            MakeRow("pairs" + seat, pairLayout));
    }

    private static Node MakeRow(string name, CardLayout layout, bool isFirstInFront = false) =>
        CardRow.MakeNode(name, new() { Layout = layout, IsFirstCardInFront = isFirstInFront, Deck = ChanGame.Deck });

    // The cards lie side by side. If there are more than eight, they move closer together, so that the row does not get longer.
    private static CardLayout GetRowLayout(float left, float top, float cardWidth, float spacing) =>
        (index, count) => CardPosition.At(left + index * spacing * Math.Min(1, 8f / count), top, cardWidth, ChanGame.Deck);

    // The second card of each pair lies lower than the first and in front of it. More than five pairs move closer together.
    private static CardLayout GetPairLayout(float left, float top, float cardWidth, float spacing) =>
        (index, count) => CardPosition.At(
            left + index / 2 * spacing * Math.Min(1, 10f / count), top + index % 2 * Math.Abs(spacing), cardWidth, ChanGame.Deck);
}
