/*
 * Builds the node tree of the table and wires it to its controller. Each seat gets a PlayerArea of
 * card row, points and bet; the controller receives these areas first, and the same nodes are then
 * placed into the layers of the table. Spotlights, hint and bet panel are stored in the
 * controller's fields through AssignTo while the layout is being built, so the controller must
 * exist before the layout.
 */
using Korval.CardTable;

namespace Korval.Games.XiDach;

internal static class XiDachLook
{
    public static Node MakeNode()
    {
        PlayerArea ownArea = new(
            CardRow.MakeNode("cards0", new() { Layout = CardLayouts.StartingAt(590, 740, 146, 120) }).Get<CardRow>(),
            HandPoints.MakeNode("points0", 700, 702, 220, 44, 22).Get<HandPoints>(),
            Bet.MakeNode("bet0", new(1010, 702, Align.Centre)).Get<Bet>());
        // The position in the array is the seat number, because the controller looks areas up by
        // seat: the player's own area is 0, and these follow as 1 to 5. The Seats list below must
        // keep the same order.
        PlayerArea[] otherAreas =
        [
            MakeArea(1, 1460, 362, growsLeft: true),
            MakeArea(2, 1386, 172, growsLeft: true),
            MakeArea(3, 723, 262),
            MakeArea(4, 320, 172),
            MakeArea(5, 246, 362),
        ];
        XiDachController table = new([ownArea, .. otherAreas]);
        // The initialisers run in written order, so table.panel is still null while
        // DrawButtons.MakeNodes runs.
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
                .. otherAreas.Select(static area => area.Cards.Node),
                .. otherAreas.Select(static area => area.Points.Node),
                .. otherAreas.Select(static area => area.Bet.Node),
                Spotlight.MakeNode("dealer light").AssignTo(out table.dealerSpotlight),
            ],
            Hand =
            [
                Ui.Text("hint", TextPosition.Centre(853, 872), "", TextStyles.Secondary)
                    .With(new VisibleInStates { Condition = table.UpdateHint })
                    .Hidden()
                    .AssignTo(out table.hintLabel),
                ownArea.Cards.Node,
                ownArea.Points.Node,
                ownArea.Bet.Node,
            ],
            Buttons = DrawButtons.MakeNodes(table),
            // For spectators, another player's cards lie where the player's own cards would be.
            WatchingTextPosition = TextPosition.Centre(1450, 872),
            Panels = [BetPanel.MakeNode("bet panel", "Đặt cược", isPermanent: true).AssignTo(out table.panel)],
            HelpWindow = XiDachRules.MakeNode(),
        });
    }

    /// <param name="edge">The left edge of the first card, or its right edge if the cards grow to the left.</param>
    private static PlayerArea MakeArea(int seat, float edge, float top, bool growsLeft = false)
    {
        const float CardWidth = 90, CardSpacing = 60, PointsOffset = 100, BetOffset = 214, LabelOffsetY = 152;
        // Mirrors the offsets for seats on the right. Seat 1 has edge 1460: its first card starts
        // at 1370, points are at 1360 and the bet at 1246. Seat 5 has edge 246: card 246, points
        // 346, bet 460. Both pairs of edges lie symmetrically about x = 853.
        int direction = growsLeft ? -1 : 1;
        // Cards are 90 wide but 60 apart, so neighbours overlap by 30. In a row that grows left,
        // the first card lies in front, which keeps the left side of each later card visible.
        CardRow cards = new()
        {
            Layout = CardLayouts.StartingAt(growsLeft ? edge - CardWidth : edge, top, CardWidth, direction * CardSpacing),
            IsFirstCardInFront = growsLeft,
        };
        BetLayout bet = BetLayout.CreateSmall(edge + direction * BetOffset, top + LabelOffsetY, growsLeft ? Align.Right : Align.Left);
        return new(
            CardRow.MakeNode("cards" + seat, cards).Get<CardRow>(),
            HandPoints.MakeNode("points" + seat, edge + direction * PointsOffset, top + LabelOffsetY, 200, 36, 18).Get<HandPoints>(),
            Bet.MakeNode("bet" + seat, bet).Get<Bet>());
    }
}
