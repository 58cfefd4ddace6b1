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
        ChanController table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                WinEffect.MakeNode().AssignTo(out table.winEffect),
                Ui.Paragraph("hint", OnCanvas(853 - CentreGapWidth / 2, 604, CentreGapWidth, 94),
                    "Bạn ngồi xem đánh chắn,\nkhông phải đặt cược", TableLook.HintStyle, Align.Centre, 0.5f)
                    .With(new VisibleInStates { Condition = () => !table.IsMatchOver })
                    .Hidden(),
                ChanGame.Deck.MakePile("deck", 826, 420, LargeCardWidth).AssignTo(out table.deck),
                MakeRow("table", GetRowLayout(900, 420, SmallCardWidth, 24)).AssignTo(out table.tableCards),
                HandStack.MakeNode(1, 1424, 352, SmallCardWidth).AssignTo(out table.stacks[1]),
                HandStack.MakeNode(2, 951, 152, SmallCardWidth).AssignTo(out table.stacks[2]),
                HandStack.MakeNode(3, 236, 352, SmallCardWidth).AssignTo(out table.stacks[3]),
                MakeRow("free1", GetRowLayout(1360, 550, SmallCardWidth, -48), isFirstInFront: true).AssignTo(out table.discards[1]),
                MakeRow("free2", GetRowLayout(712, 152, SmallCardWidth, -48), isFirstInFront: true).AssignTo(out table.discards[2]),
                MakeRow("free3", GetRowLayout(300, 550, SmallCardWidth, 48)).AssignTo(out table.discards[3]),
                MakeRow("pairs1", GetPairLayout(1360, 352, SmallCardWidth, -48, 48)).AssignTo(out table.eatenCards[1]),
                MakeRow("pairs2", GetPairLayout(1015, 152, SmallCardWidth, 48, 48)).AssignTo(out table.eatenCards[2]),
                MakeRow("pairs3", GetPairLayout(300, 352, SmallCardWidth, 48, 48)).AssignTo(out table.eatenCards[3]),
            ],
            Hand =
            [
                HandStack.MakeNode(0, 826, 702, LargeCardWidth).AssignTo(out table.stacks[0]),
                MakeRow("free0", GetRowLayout(904, 702, LargeCardWidth, 60)).AssignTo(out table.discards[0]),
                MakeRow("pairs0", GetPairLayout(748, 702, LargeCardWidth, -60, 60)).AssignTo(out table.eatenCards[0]),
                WinningHandFan.MakeNode().AssignTo(out table.fan),
            ],
            WatchingTextPosition = TextPosition.Centre(853, 660, CentreGapWidth),
            WatchingText = "Bạn đang xem đánh chắn",
            HelpWindow = ChanRules.MakeNode(),
        });
    }

    private static Node MakeRow(string name, CardLayout layout, bool isFirstInFront = false) =>
        CardRow.MakeNode(name, new() { Layout = layout, IsFirstCardInFront = isFirstInFront, Deck = ChanGame.Deck });

    // The cards lie side by side. If there are more than eight, they move closer together, so that the row does not get longer.
    private static CardLayout GetRowLayout(float left, float top, float cardWidth, float spacing) =>
        (index, count) => CardPosition.At(left + index * spacing * Math.Min(1, 8f / count), top, cardWidth, ChanGame.Deck);

    // The second card of each pair lies lower than the first and in front of it. More than five pairs move closer together.
    private static CardLayout GetPairLayout(float left, float top, float cardWidth, float spacing, float secondCardOffsetY) =>
        (index, count) => CardPosition.At(
            left + index / 2 * spacing * Math.Min(1, 10f / count), top + index % 2 * secondCardOffsetY, cardWidth, ChanGame.Deck);
}
