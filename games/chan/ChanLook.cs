using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

internal static class ChanLook
{
    private const float SmallCardWidth = 43, LargeCardWidth = 54;
    private const float CentreWidth = 320; // what eight free cards on either side leave between them

    /// <summary>Where the deck lies.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(822, 414, LargeCardWidth, ChanGame.LongCards);

    public static Node Make()
    {
        ChanController table = new();
        return TableLook.Make(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                WinEffect.Make().AssignTo(out table.winEffect),
                Ui.Paragraph("hint", On(853 - CentreWidth / 2, 604, CentreWidth, 94), "Bạn ngồi xem đánh chắn,\nkhông phải đặt cược", TableLook.HintStyle, Align.Centre, 0.5f).With(new VisibleInStates { Condition = () => !table.IsMatchOver }).Hidden(),
                ChanGame.LongCards.MakePile("deck", 826, 420, LargeCardWidth).AssignTo(out table.deck),
                Row("table", Line(900, 420, SmallCardWidth, 24)).AssignTo(out table.open),
                HandStack.Make(1, 1424, 352, SmallCardWidth).AssignTo(out table.stacks[1]),
                HandStack.Make(2, 951, 152, SmallCardWidth).AssignTo(out table.stacks[2]),
                HandStack.Make(3, 236, 352, SmallCardWidth).AssignTo(out table.stacks[3]),
                Row("free1", Line(1360, 550, SmallCardWidth, -48), isFirstInFront: true).AssignTo(out table.freeCards[1]),
                Row("free2", Line(712, 152, SmallCardWidth, -48), isFirstInFront: true).AssignTo(out table.freeCards[2]),
                Row("free3", Line(300, 550, SmallCardWidth, 48)).AssignTo(out table.freeCards[3]),
                Row("pairs1", GetPairLayout(1360, 352, SmallCardWidth, -48, 48)).AssignTo(out table.eatenCards[1]),
                Row("pairs2", GetPairLayout(1015, 152, SmallCardWidth, 48, 48)).AssignTo(out table.eatenCards[2]),
                Row("pairs3", GetPairLayout(300, 352, SmallCardWidth, 48, 48)).AssignTo(out table.eatenCards[3]),
            ],
            Hand =
            [
                HandStack.Make(0, 826, 702, LargeCardWidth).AssignTo(out table.stacks[0]),
                Row("free0", Line(904, 702, LargeCardWidth, 60)).AssignTo(out table.freeCards[0]),
                Row("pairs0", GetPairLayout(748, 702, LargeCardWidth, -60, 60)).AssignTo(out table.eatenCards[0]),
                WinningHandFan.Make().AssignTo(out table.fan),
            ],
            WatchingTextPosition = TextPosition.Centre(853, 660, CentreWidth),
            WatchingText = "Bạn đang xem đánh chắn",
            HelpWindow = ChanRules.Make(),
        });
    }

    private static Node Row(string name, CardLayout layout, bool isFirstInFront = false) =>
        CardRow.Make(name, new() { Layout = layout, IsFirstInFront = isFirstInFront, Deck = ChanGame.LongCards });

    // Free cards lie side by side; more than eight move together.
    private static CardLayout Line(float left, float top, float width, float step) =>
        (index, count) => CardPosition.At(left + index * step * Math.Min(1, 8f / count), top, width, ChanGame.LongCards);

    // Of each pair the second card lies lower, in front of the first; more than five pairs move together.
    private static CardLayout GetPairLayout(float left, float top, float width, float step, float rowHeight) =>
        (index, count) => CardPosition.At(left + index / 2 * step * Math.Min(1, 10f / count), top + index % 2 * rowHeight, width, ChanGame.LongCards);
}
