using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiDach;

internal static class XiDachLook
{
    public static Node Make()
    {
        XiDachController table = new();
        return TableLook.Make(table, new()
        {
            Seats = [SeatPlace.Own, new(1566, 430), new(1470, 190), new(853, 140) { WordsBeside = true, RingRoom = 10 /* his cards begin there */ }, new(236, 190), new(140, 430)],
            Cards =
            [
                MomentLight.Make("room light").As(out table.roomLight),
                CardDeck.Playing.Pile("deck", 808, 450, 90),
                CardRow.Make("cards1", new() { Places = Rows.From(1370, 362, 90, -60), Behind = true }).As(out table.rows[1]),
                CardRow.Make("cards2", new() { Places = Rows.From(1296, 172, 90, -60), Behind = true }).As(out table.rows[2]),
                CardRow.Make("cards3", new() { Places = Rows.From(723, 262, 90, 60) }).As(out table.rows[3]),
                CardRow.Make("cards4", new() { Places = Rows.From(320, 172, 90, 60) }).As(out table.rows[4]),
                CardRow.Make("cards5", new() { Places = Rows.From(246, 362, 90, 60) }).As(out table.rows[5]),
                Points(1, 1360, 514).As(out table.points[1]),
                Points(2, 1286, 324).As(out table.points[2]),
                Points(3, 823, 414).As(out table.points[3]),
                Points(4, 420, 324).As(out table.points[4]),
                Points(5, 346, 514).As(out table.points[5]),
                Bet.Make("bet1", BetPlace.Small(1246, 514, Align.Right)).As(out table.bets[1]),
                Bet.Make("bet2", BetPlace.Small(1172, 324, Align.Right)).As(out table.bets[2]),
                Bet.Make("bet3", BetPlace.Small(937, 414)).As(out table.bets[3]),
                Bet.Make("bet4", BetPlace.Small(534, 324)).As(out table.bets[4]),
                Bet.Make("bet5", BetPlace.Small(460, 514)).As(out table.bets[5]),
                MomentLight.Make("dealer light").As(out table.dealerLight),
            ],
            Hand =
            [
                Ui.Text("hint", TextPlace.Mid(853, 872), "", Texts.Secondary).With(new ShownIn { When = table.ExplainsWait }).Hidden().As(out table.hint),
                CardRow.Make("cards0", new() { Places = Rows.From(590, 740, 146, 120) }).As(out table.rows[0]),
                HandPoints.Make("points0", 700, 702, 220, 44, 22).As(out table.points[0]),
                Bet.Make("bet0", new(1010, 702, Align.Middle)).As(out table.bets[0]),
            ],
            Buttons =
            [
                Ui.Button("stay", On(1250, 578, 190, 66), "Dừng", ButtonColour.Blue, () => table.stateBtnAct("stay"), size: 27).With(new ShownIn("prepare") { When = table.MayStay }).Hidden().As(out table.stay),
                Ui.Button("hit", On(1456, 578, 220, 66), "Rút bài", clicked: () => table.stateBtnAct("hit"), size: 27).With(new ShownIn("prepare") { When = table.MayDraw }).Hidden().As(out table.hit),
            ],
            Watching = TextPlace.Mid(1450, 872), // another player's cards lie in place of the own ones
            Panels = [BetPanel.Make("bet panel", "Đặt cược", stays: true).As(out table.panel)],
            Help = XiDachRules.Make(),
        });
    }

    private static Node Points(int seat, float x, float y) => HandPoints.Make("points" + seat, x, y, 200, 36, 18);
}
