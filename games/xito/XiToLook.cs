using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiTo;

internal static class XiToLook
{
    /// <summary>The pile from which all cards come.</summary>
    public static readonly CardPlace Deck = CardPlace.At(805, 150, 97);

    public static readonly CardPlaces OwnCards = Rows.From(590, 740, 146, 120);

    /// <summary>Of the first slot, as those see it who only watch.</summary>
    public static readonly CardPlaces WatchedCards = Rows.From(250, 760, 97, 65);

    /// <summary>Where a seat's win comes to lie, below its cards; from the lower left corner upwards.</summary>
    public static readonly Vector2[] Wins = [default, new(1216, 370), new(1040, 602), new(666, 602), new(498, 370)];

    public static Node Make()
    {
        XiToController table = new();
        return TableLook.Make(table, new()
        {
            Seats = [SeatPlace.Own, new(1566, 430), new(1470, 190), new(236, 190), new(140, 430)],
            Cards =
            [
                CardDeck.Playing.Pile("deck", 805, 150, 97),
                MomentLight.Make().As(out table.light),
                new Node("felt rays", OnDisc(853, 590, 470), Rays.Bright()).Faded(0).As(out table.rays),
                CardRow.Make("folded", new() { Places = FoldedPlace }).As(out table.folded),
                CardRow.Make("cards1", new() { Places = Rows.From(1373, 362, 97, -65), Behind = true }).As(out table.rows[1]),
                CardRow.Make("cards2", new() { Places = Rows.From(1280, 172, 97, -65), Behind = true }).As(out table.rows[2]),
                CardRow.Make("cards3", new() { Places = Rows.From(329, 172, 97, 65) }).As(out table.rows[3]),
                CardRow.Make("cards4", new() { Places = Rows.From(236, 362, 97, 65) }).As(out table.rows[4]),
                HandName("name1", 1291, 498).As(out table.names[1]),
                HandName("name2", 1198, 308).As(out table.names[2]),
                HandName("name3", 507, 308).As(out table.names[3]),
                HandName("name4", 414, 498).As(out table.names[4]),
                Bet.Make("bet1", new(1121, 526)).As(out table.bets[1]),
                Bet.Make("bet2", new(1028, 336)).As(out table.bets[2]),
                Bet.Make("bet3", new(686, 336, Align.Right)).As(out table.bets[3]),
                Bet.Make("bet4", new(593, 526, Align.Right)).As(out table.bets[4]),
            ],
            Hand =
            [
                Bet.Make("bet0", new(1100, 702, Align.Middle)).As(out table.bets[0]),
                Pot.Make("pot", 853, 444).As(out table.pot),
                HandRibbon.Make("best hand", On(603, 378, 500, 117), 47).As(out table.ribbon),
                CardRow.Make("cards0", new() { Places = OwnCards }).As(out table.rows[0]),
                Tag.Make("name0", 680, 696, 44, text: 22, leastWidth: 180).As(out table.names[0]),
            ],
            Buttons = BettingLook.Acts(table, 578, "checkTurn", "callTurn"),
            Panels = [BetPanel.Make("raise panel", "Tố thêm").As(out table.panel)],
            Help = XiToRules.Make(),
        });
    }

    private static Node HandName(string name, float x, float y) => Tag.Make(name, x, y, 40, text: 20, leastWidth: 200);

    // Thrown there, each a little differently.
    private static CardPlace FoldedPlace(int index, int count) =>
        CardPlace.At(804 + index * 5 % 4 * 4, 502 - index * 3 % 4 * 4, 97) with { Tilt = 80 + index * 7 % 20 };

    /// <summary>Lies on the card that nobody else can see.</summary>
    public static Node ClosedMark() => Ui.Surface("closed mark", InDisc(22, 118, 11.6f), new Surface("#0A0E2E", 999) { Line = Palette.Leaf, LineWidth = 1.4f },
        Ui.Icon("eye", InDisc(11.6f, 11.6f, 8.2f), Palette.Cream));
}
