using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

internal static class PokerLook
{
    private const float DeckLeft = 816, DeckTop = 86, SmallCardWidth = 74;
    private const float LeftOfAvatar = -172, RightOfAvatar = 58;

    // The players at seats 1 to 8. All positions are counted from the upper left corner of the canvas.
    private static readonly PlayerArea[] otherPlayers =
    [
        new(MakeSeatBelowBoard(1352, 664), LeftOfAvatar, BetLayout.CreateSmall(1171, 640, Align.Right), WonGold: (1106, 640)),
        new(MakeSeatNextToBoard(1490, 470), LeftOfAvatar, BetLayout.CreateSmall(1332, 566, Align.Right), WonGold: (1230, 578)),
        new(SeatLayout.CreateSmall(1424, 254), LeftOfAvatar, BetLayout.CreateSmall(1336, 332, Align.Right), WonGold: (1289, 375)),
        new(SeatLayout.CreateSmall(1110, 136), RightOfAvatar, BetLayout.CreateSmall(1110, 278, Align.Centre), WonGold: (1110, 300)),
        new(SeatLayout.CreateSmall(596, 136), LeftOfAvatar, BetLayout.CreateSmall(596, 278, Align.Centre), WonGold: (596, 300)),
        new(SeatLayout.CreateSmall(282, 254), RightOfAvatar, BetLayout.CreateSmall(370, 332), WonGold: (417, 375)),
        new(MakeSeatNextToBoard(216, 470), RightOfAvatar, BetLayout.CreateSmall(374, 566), WonGold: (476, 578)),
        new(MakeSeatBelowBoard(354, 664), RightOfAvatar, BetLayout.CreateSmall(535, 640), WonGold: (600, 640)),
    ];

    /// <summary>Where everything that belongs to another player lies.</summary>
    /// <param name="CardsOffsetX">The distance from the avatar's centre to the left edge of the first card.</param>
    /// <param name="WonGold">The centre of the Gold that the player has won. It covers no cards, name plates or status texts.</param>
    private sealed record PlayerArea(SeatLayout Seat, float CardsOffsetX, BetLayout Bet, (float X, float Y) WonGold)
    {
        public CardLayout Cards => CardLayouts.StartingAt(Seat.X + CardsOffsetX, Seat.Y - 52, SmallCardWidth, 40);
    }

    // At these seats, chat bubbles are narrower or lower than usual, so that they do not cover the board cards.
    private static SeatLayout MakeSeatNextToBoard(float x, float y) => SeatLayout.CreateSmall(x, y) with { MaxChatWidth = 225 };
    private static SeatLayout MakeSeatBelowBoard(float x, float y) => SeatLayout.CreateSmall(x, y) with { ChatBubbleOffsetY = 46 };

    /// <summary>Returns where the Gold lies that the player at a seat has won. Y counts up from the bottom of the canvas.</summary>
    public static Vector2 GetWonGoldPosition(int seat)
    {
        (float x, float y) = seat == 0 ? (390, 852) : otherPlayers[seat - 1].WonGold;
        return new(x, Host.CanvasHeight - y);
    }

    /// <summary>Position of the deck, from which all cards are dealt and to which folded cards return.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(DeckLeft, DeckTop, SmallCardWidth);

    /// <summary>Layout of the hand at the bottom seat if the local player is a spectator.</summary>
    public static readonly CardLayout BottomHandLayoutForSpectators = CardLayouts.StartingAt(250, 760, 97, 52);

    public static CardPosition GetOwnCardPosition(int index, int count) => new(new(801 + 104 * index, 130), 1.46f, index == 0 ? 10 : -10);

    // Three cards lie in the centre. The fourth shifts the row to the left, and the fifth fills the gap at the right.
    private static CardPosition GetBoardCardPosition(int index, int count) => CardPosition.At(793 + 130 * (index - count / 2), 350, 120);

    public static Node MakeNode()
    {
        PokerController table = new();
        SeatLayout[] seats = [SeatLayout.Own, .. otherPlayers.Select(static player => player.Seat)];
        Node screen = TableLook.MakeNode(table, new()
        {
            Seats = [.. seats.Select(static seat => seat with { MinRingSeconds = 1 })],
            Cards =
            [
                CardRow.MakeNode("folded", new()
                {
                    Layout = static (index, _) => DeckPosition with { Scale = 0.1f, Tilt = 80 + index * 7 % 20 },
                }).AssignTo(out table.foldedCards),
                CardDeck.Standard.MakePile("deck", DeckLeft, DeckTop, SmallCardWidth),
                .. table.showdown.MakeLights(),
                .. otherPlayers.Select((player, i) =>
                    CardRow.MakeNode($"cards{i + 1}", new() { Layout = player.Cards }).AssignTo(out table.rows[i + 1])),
                .. otherPlayers.Select((player, i) => Bet.MakeNode($"bet{i + 1}", player.Bet).AssignTo(out table.bets[i + 1])),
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
            table.Seats[seat].Node.Add(Ui.Picture("mark", badgeBox, "badges/dealer").AssignTo(out table.badges[seat]).Hidden());
        }

        return screen;
    }
}
