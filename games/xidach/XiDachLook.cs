using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiDach;

internal static class XiDachLook
{
    public static Node MakeNode()
    {
        XiDachController table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats =
            [
                SeatLayout.Own,
                new(1566, 430),
                new(1470, 190),
                new(853, 140) { HasTagAtSide = true, NamePlateOffsetDuringTurn = 10 }, // the player's cards begin just below the name plate
                new(236, 190),
                new(140, 430),
            ],
            Cards =
            [
                Spotlight.MakeNode("room light").AssignTo(out table.resultSpotlight),
                CardDeck.Standard.MakePile("deck", 808, 450, 90),
                CardRow.MakeNode("cards1", new() { Layout = CardLayouts.StartingAt(1370, 362, 90, -60), IsFirstCardInFront = true })
                    .AssignTo(out table.rows[1]),
                CardRow.MakeNode("cards2", new() { Layout = CardLayouts.StartingAt(1296, 172, 90, -60), IsFirstCardInFront = true })
                    .AssignTo(out table.rows[2]),
                CardRow.MakeNode("cards3", new() { Layout = CardLayouts.StartingAt(723, 262, 90, 60) }).AssignTo(out table.rows[3]),
                CardRow.MakeNode("cards4", new() { Layout = CardLayouts.StartingAt(320, 172, 90, 60) }).AssignTo(out table.rows[4]),
                CardRow.MakeNode("cards5", new() { Layout = CardLayouts.StartingAt(246, 362, 90, 60) }).AssignTo(out table.rows[5]),
                MakePoints(1, 1360, 514).AssignTo(out table.points[1]),
                MakePoints(2, 1286, 324).AssignTo(out table.points[2]),
                MakePoints(3, 823, 414).AssignTo(out table.points[3]),
                MakePoints(4, 420, 324).AssignTo(out table.points[4]),
                MakePoints(5, 346, 514).AssignTo(out table.points[5]),
                Bet.MakeNode("bet1", BetLayout.CreateSmall(1246, 514, Align.Right)).AssignTo(out table.bets[1]),
                Bet.MakeNode("bet2", BetLayout.CreateSmall(1172, 324, Align.Right)).AssignTo(out table.bets[2]),
                Bet.MakeNode("bet3", BetLayout.CreateSmall(937, 414)).AssignTo(out table.bets[3]),
                Bet.MakeNode("bet4", BetLayout.CreateSmall(534, 324)).AssignTo(out table.bets[4]),
                Bet.MakeNode("bet5", BetLayout.CreateSmall(460, 514)).AssignTo(out table.bets[5]),
                Spotlight.MakeNode("dealer light").AssignTo(out table.dealerSpotlight),
            ],
            Hand =
            [
                Ui.Text("hint", TextPosition.Centre(853, 872), "", TextStyles.Secondary)
                    .With(new VisibleInStates { Condition = table.ShouldShowHint })
                    .Hidden()
                    .AssignTo(out table.hintLabel),
                CardRow.MakeNode("cards0", new() { Layout = CardLayouts.StartingAt(590, 740, 146, 120) }).AssignTo(out table.rows[0]),
                HandPoints.MakeNode("points0", 700, 702, 220, 44, 22).AssignTo(out table.points[0]),
                Bet.MakeNode("bet0", new(1010, 702, Align.Centre)).AssignTo(out table.bets[0]),
            ],
            Buttons =
            [
                Ui.Button("stay", OnCanvas(1250, 578, 190, 66), "Dừng", ButtonColour.Blue, () => table.stateBtnAct("stay"), fontSize: 27)
                    .With(new VisibleInStates("prepare") { Condition = table.CanStopDrawing })
                    .Hidden()
                    .AssignTo(out table.stayButton),
                Ui.Button("hit", OnCanvas(1456, 578, 220, 66), "Rút bài", clicked: () => table.stateBtnAct("hit"), fontSize: 27)
                    .With(new VisibleInStates("prepare") { Condition = table.CanDraw })
                    .Hidden()
                    .AssignTo(out table.hitButton),
            ],
            // For spectators, another player's cards lie where the player's own cards would be.
            WatchingTextPosition = TextPosition.Centre(1450, 872),
            Panels = [BetPanel.MakeNode("bet panel", "Đặt cược", isPermanent: true).AssignTo(out table.panel)],
            HelpWindow = XiDachRules.MakeNode(),
        });
    }

    private static Node MakePoints(int seat, float x, float y) => HandPoints.MakeNode("points" + seat, x, y, 200, 36, 18);
}
