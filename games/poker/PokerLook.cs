using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

internal static class PokerLook
{
    private static readonly SeatLayout[] seats =
    [
        SeatLayout.Own,
        MakeSeatBelowBoard(1352, 664),
        MakeSeatNextToBoard(1490, 470),
        SeatLayout.CreateSmall(1424, 254),
        SeatLayout.CreateSmall(1110, 136),
        SeatLayout.CreateSmall(596, 136),
        SeatLayout.CreateSmall(282, 254),
        MakeSeatNextToBoard(216, 470),
        MakeSeatBelowBoard(354, 664),
    ];

    /// <summary>
    /// Positions of the Gold that players have won, indexed by seat. They do not cover cards, name plates or status texts. The first
    /// position is used only if the local player is a spectator.
    /// </summary>
    public static readonly Vector2[] WonGoldPositions =
    [
        ToCanvasPoint(390, 852), ToCanvasPoint(1106, 640), ToCanvasPoint(1230, 587), ToCanvasPoint(1289, 375), ToCanvasPoint(1110, 300),
        ToCanvasPoint(596, 300), ToCanvasPoint(417, 375), ToCanvasPoint(476, 587), ToCanvasPoint(600, 640),
    ];

    // At these seats, chat bubbles are narrower or lower than usual, so that they do not cover the board cards.
    private static SeatLayout MakeSeatNextToBoard(float x, float y) => SeatLayout.CreateSmall(x, y) with { MaxChatWidth = 225 };
    private static SeatLayout MakeSeatBelowBoard(float x, float y) => SeatLayout.CreateSmall(x, y) with { ChatBubbleOffsetY = 46 };

    // The parameters are measured from the top of the screen. On the canvas, y counts up from the bottom.
    private static Vector2 ToCanvasPoint(float x, float y) => new(x, Host.CanvasHeight - y);

    /// <summary>Position of the deck, from which all cards are dealt and to which folded cards return.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(816, 86, 74);

    /// <summary>Layout of the hand at the bottom seat if the local player is a spectator.</summary>
    public static readonly CardLayout BottomHandLayoutForSpectators = CardLayouts.StartingAt(250, 760, 97, 52);

    public static CardPosition GetOwnCardPosition(int index, int count) => new(new(801 + 104 * index, 130), 1.46f, index == 0 ? 10 : -10);

    // Three cards lie in the centre. The fourth shifts the row to the left, and the fifth fills the gap at the right.
    private static CardPosition GetBoardCardPosition(int index, int count) => CardPosition.At(793 + 130 * (index - count / 2), 350, 120);

    public static Node MakeNode()
    {
        PokerController table = new();
        Node screen = TableLook.MakeNode(table, new()
        {
            Seats = [.. seats.Select(static seat => seat with { MinRingSeconds = 1 })],
            Cards =
            [
                CardRow.MakeNode("folded", new()
                {
                    Layout = static (index, _) => DeckPosition with { Scale = 0.1f, Tilt = 80 + index * 7 % 20 },
                }).AssignTo(out table.foldedCards),
                CardDeck.Standard.MakePile("deck", 816, 86, 74),
                .. table.showdown.MakeLights(),
                .. Enumerable.Range(1, 8).Select(seat =>
                    CardRow.MakeNode("cards" + seat, new() { Layout = GetSeatCardLayout(seat) }).AssignTo(out table.rows[seat])),
                Bet.MakeNode("bet1", BetLayout.CreateSmall(1171, 640, Align.Right)).AssignTo(out table.bets[1]),
                Bet.MakeNode("bet2", BetLayout.CreateSmall(1332, 566, Align.Right)).AssignTo(out table.bets[2]),
                Bet.MakeNode("bet3", BetLayout.CreateSmall(1336, 332, Align.Right)).AssignTo(out table.bets[3]),
                Bet.MakeNode("bet4", BetLayout.CreateSmall(1110, 278, Align.Centre)).AssignTo(out table.bets[4]),
                Bet.MakeNode("bet5", BetLayout.CreateSmall(596, 278, Align.Centre)).AssignTo(out table.bets[5]),
                Bet.MakeNode("bet6", BetLayout.CreateSmall(370, 332)).AssignTo(out table.bets[6]),
                Bet.MakeNode("bet7", BetLayout.CreateSmall(374, 566)).AssignTo(out table.bets[7]),
                Bet.MakeNode("bet8", BetLayout.CreateSmall(535, 640)).AssignTo(out table.bets[8]),
            ],
            Hand =
            [
                LastCardEffect.MakeNode().AssignTo(out table.lastCardEffect),
                CardRow.MakeNode("board", new() { Layout = GetBoardCardPosition }).AssignTo(out table.board),
                Bet.MakeNode("bet0", BetLayout.CreateSmall(694, 800, Align.Right)).AssignTo(out table.bets[0]),
                Pot.MakeNode("pot", 853, 296).AssignTo(out table.pot),
                table.showdown.MakeRibbon(OnCanvas(563, 528, 580, 135), 40),
                CardRow.MakeNode("cards0", new() { Layout = GetOwnCardPosition }).AssignTo(out table.rows[0]),
                TextTag.MakeNode("own hand", 1120, 800, 48, textSize: 24, minWidth: 200).AssignTo(out table.ownHandNameTag),
            ],
            Buttons = BettingButtons.MakeNodes(850, "checkTurn", "callTurn", "limitedTurn"),
            Panels = [BetPanel.MakeCompactNode("raise panel", "Tố thêm").AssignTo(out table.panel)],
            ShadeTop = 720,
            HelpWindow = PokerRules.MakeNode(),
        });
        for (int seat = 0; seat < seats.Length; seat++)
        {
            float radius = seats[seat].Radius;
            Box badgeBox = seat == 0
                ? AroundPointInParent(radius + 50, radius - 46, 23)
                : AroundPointInParent(radius + 36, radius - 34, 23);
            table.Seats[seat].Node.Add(Ui.Picture("mark", badgeBox, "badges/dealer").Hidden());
        }

        return screen;
    }

    // The cards lie next to the avatar, on the side that faces the centre of the table. At the two top seats they lie on the other side.
    private static CardLayout GetSeatCardLayout(int seat) =>
        CardLayouts.StartingAt(seats[seat].X + (seat is 1 or 2 or 3 or 5 ? -172 : 58), seats[seat].Y - 52, 74, 40);
}
