using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Chan;

internal static class ChanLook
{
    private const float Small = 43, Large = 54;
    private const float Middle = 320; // what eight free cards on either side leave between them

    /// <summary>Where the deck lies.</summary>
    public static readonly CardPlace Deck = CardPlace.At(822, 414, Large, ChanGame.LongCards);

    public static Node Make()
    {
        ChanController table = new();
        return TableLook.Make(table, new()
        {
            Seats = SeatPlace.Four,
            Cards =
            [
                FeltLight.Make().As(out table.felt),
                Ui.Paragraph("hint", On(853 - Middle / 2, 604, Middle, 94), "Bạn ngồi xem đánh chắn,\nkhông phải đặt cược", TableLook.Told, Align.Middle, 0.5f).With(new ShownIn { When = () => !table.IsOver }).Hidden(),
                ChanGame.LongCards.Pile("deck", 826, 420, Large).As(out table.deck),
                Row("table", Line(900, 420, Small, 24)).As(out table.open),
                HandStack.Make(1, 1424, 352, Small).As(out table.stacks[1]),
                HandStack.Make(2, 951, 152, Small).As(out table.stacks[2]),
                HandStack.Make(3, 236, 352, Small).As(out table.stacks[3]),
                Row("free1", Line(1360, 550, Small, -48), behind: true).As(out table.free[1]),
                Row("free2", Line(712, 152, Small, -48), behind: true).As(out table.free[2]),
                Row("free3", Line(300, 550, Small, 48)).As(out table.free[3]),
                Row("pairs1", Pairs(1360, 352, Small, -48, 48)).As(out table.eaten[1]),
                Row("pairs2", Pairs(1015, 152, Small, 48, 48)).As(out table.eaten[2]),
                Row("pairs3", Pairs(300, 352, Small, 48, 48)).As(out table.eaten[3]),
            ],
            Hand =
            [
                HandStack.Make(0, 826, 702, Large).As(out table.stacks[0]),
                Row("free0", Line(904, 702, Large, 60)).As(out table.free[0]),
                Row("pairs0", Pairs(748, 702, Large, -60, 60)).As(out table.eaten[0]),
                WinningFan.Make().As(out table.fan),
            ],
            Watching = TextPlace.Mid(853, 660, Middle),
            WatchingText = "Bạn đang xem đánh chắn",
            Help = ChanRules.Make(),
        });
    }

    private static Node Row(string name, CardPlaces places, bool behind = false) =>
        CardRow.Make(name, new() { Places = places, Behind = behind, Deck = ChanGame.LongCards });

    // Free cards lie side by side; more than eight move together.
    private static CardPlaces Line(float left, float top, float width, float step) =>
        (index, count) => CardPlace.At(left + index * step * Math.Min(1, 8f / count), top, width, ChanGame.LongCards);

    // Of each pair the second card lies lower, in front of the first; more than five pairs move together.
    private static CardPlaces Pairs(float left, float top, float width, float step, float down) =>
        (index, count) => CardPlace.At(left + index / 2 * step * Math.Min(1, 10f / count), top + index % 2 * down, width, ChanGame.LongCards);
}
