using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiTo;

internal static class XiToLook
{
    /// <summary>Position of the deck, from which all cards are dealt.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(805, 150, 97);

    public static readonly CardLayout OwnHandLayout = CardLayouts.StartingAt(590, 740, 146, 120);

    /// <summary>Layout of the hand at the bottom seat if the local player is a spectator.</summary>
    public static readonly CardLayout BottomHandLayoutForSpectators = CardLayouts.StartingAt(250, 760, 97, 65);

    /// <summary>
    /// Positions for the Gold that players have won, indexed by seat. Y counts up from the bottom of the canvas. The first position is
    /// above the cards and used only if the local player is a spectator; the others are below the cards.
    /// </summary>
    public static readonly Vector2[] WonGoldPositions = [new(428, 256), new(1216, 370), new(1040, 602), new(666, 602), new(498, 370)];

    public static Node MakeNode()
    {
        XiToController table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats = [SeatLayout.Own, new(1566, 430), new(1470, 190), new(236, 190), new(140, 430)],
            Cards =
            [
                CardDeck.Standard.MakePile("deck", 805, 150, 97),
                .. table.showdown.MakeLights(),
                CardRow.MakeNode("folded", new() { Layout = GetFoldedCardPosition }).AssignTo(out table.foldedCards),
                CardRow.MakeNode("cards1", new() { Layout = CardLayouts.StartingAt(1373, 362, 97, -65), IsFirstCardInFront = true })
                    .AssignTo(out table.rows[1]),
                CardRow.MakeNode("cards2", new() { Layout = CardLayouts.StartingAt(1280, 172, 97, -65), IsFirstCardInFront = true })
                    .AssignTo(out table.rows[2]),
                CardRow.MakeNode("cards3", new() { Layout = CardLayouts.StartingAt(329, 172, 97, 65) }).AssignTo(out table.rows[3]),
                CardRow.MakeNode("cards4", new() { Layout = CardLayouts.StartingAt(236, 362, 97, 65) }).AssignTo(out table.rows[4]),
                MakeHandNameTag("name1", 1291, 498).AssignTo(out table.handNameTags[1]),
                MakeHandNameTag("name2", 1198, 308).AssignTo(out table.handNameTags[2]),
                MakeHandNameTag("name3", 507, 308).AssignTo(out table.handNameTags[3]),
                MakeHandNameTag("name4", 414, 498).AssignTo(out table.handNameTags[4]),
                Bet.MakeNode("bet1", new(1121, 526)).AssignTo(out table.bets[1]),
                Bet.MakeNode("bet2", new(1028, 336)).AssignTo(out table.bets[2]),
                Bet.MakeNode("bet3", new(686, 336, Align.Right)).AssignTo(out table.bets[3]),
                Bet.MakeNode("bet4", new(593, 526, Align.Right)).AssignTo(out table.bets[4]),
            ],
            Hand =
            [
                Bet.MakeNode("bet0", new(1100, 702, Align.Centre)).AssignTo(out table.bets[0]),
                Pot.MakeNode("pot", 853, 444).AssignTo(out table.pot),
                table.showdown.MakeRibbon(OnCanvas(603, 378, 500, 117), 47),
                CardRow.MakeNode("cards0", new() { Layout = OwnHandLayout }).AssignTo(out table.rows[0]),
                TextTag.MakeNode("name0", 680, 696, 44, textSize: 22, minWidth: 180).AssignTo(out table.handNameTags[0]),
            ],
            Buttons = BettingButtons.MakeNodes(578, "checkTurn", "callTurn"),
            Panels = [BetPanel.MakeNode("raise panel", "Tố thêm").AssignTo(out table.panel)],
            HelpWindow = XiToRules.MakeNode(),
        });
    }

    private static Node MakeHandNameTag(string name, float x, float y) => TextTag.MakeNode(name, x, y, 40, textSize: 20, minWidth: 200);

    // Folded cards form a heap, in which each card has a slightly different position and angle.
    private static CardPosition GetFoldedCardPosition(int index, int count) =>
        CardPosition.At(804 + index * 5 % 4 * 4, 502 - index * 3 % 4 * 4, 97) with { Tilt = 80 + index * 7 % 20 };

    /// <summary>The eye symbol on the card that only its owner can see.</summary>
    public static Node MakeHiddenCardMark()
    {
        Surface background = new("#0A0E2E", 999) { Line = Palette.GoldLeaf, LineWidth = 1.4f };
        return Ui.Surface("closed mark", AroundPointInParent(22, 118, 11.6f), background,
            Ui.Icon("eye", AroundPointInParent(11.6f, 11.6f, 8.2f), Palette.Cream));
    }
}
