using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XiTo;

internal static class XiToLook
{
    private const float DeckLeft = 805, DeckTop = 150, CardWidth = 97, OwnCardWidth = 146;

    /// <summary>Position of the deck, from which all cards are dealt.</summary>
    public static readonly CardPosition DeckPosition = CardPosition.At(DeckLeft, DeckTop, CardWidth);

    public static readonly CardLayout OwnHandLayout = CardLayouts.StartingAt(590, 740, OwnCardWidth, 120);

    /// <summary>Layout of the hand at the bottom seat if the local player is a spectator.</summary>
    public static readonly CardLayout BottomHandLayoutForSpectators = CardLayouts.StartingAt(250, 760, CardWidth, 65);

    // The players at seats 1 to 4. All positions are counted from the upper left corner of the canvas.
    private static readonly PlayerArea[] otherPlayers =
    [
        new(new(1566, 430), CardsLeft: 1373, CardsTop: 362, WonGold: (1216, 590)),
        new(new(1470, 190), CardsLeft: 1280, CardsTop: 172, WonGold: (1040, 358)),
        new(new(236, 190), CardsLeft: 329, CardsTop: 172, WonGold: (666, 358)),
        new(new(140, 430), CardsLeft: 236, CardsTop: 362, WonGold: (498, 590)),
    ];

    /// <summary>Where everything that belongs to another player lies. The name of the hand and the bet are below the cards.</summary>
    /// <param name="CardsLeft">The left edge of the first card. Each further card lies closer to the centre of the table.</param>
    /// <param name="WonGold">The centre of the Gold that the player has won.</param>
    private sealed record PlayerArea(SeatLayout Seat, float CardsLeft, float CardsTop, (float X, float Y) WonGold)
    {
        private bool IsAtRight => Seat.X > Host.CanvasWidth / 2;

        public CardRow MakeCardRow() => new()
        {
            Layout = CardLayouts.StartingAt(CardsLeft, CardsTop, CardWidth, IsAtRight ? -65 : 65),
            IsFirstCardInFront = IsAtRight,
        };

        public Node MakeHandNameTag(string name) =>
            TextTag.MakeNode(name, CardsLeft + (IsAtRight ? -82 : 178), CardsTop + 136, 40, textSize: 20, minWidth: 200);

        public BetLayout Bet => IsAtRight ? new(CardsLeft - 252, CardsTop + 164) : new(CardsLeft + 357, CardsTop + 164, Align.Right);
    }

    /// <summary>Returns where the Gold lies that the player at a seat has won. Y counts up from the bottom of the canvas.</summary>
    public static Vector2 GetWonGoldPosition(int seat)
    {
        (float x, float y) = seat == 0 ? (428, 704) : otherPlayers[seat - 1].WonGold; // a spectator sees another player at seat 0
        return new(x, Host.CanvasHeight - y);
    }

    public static Node MakeNode()
    {
        XiToController table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats = [SeatLayout.Own, .. otherPlayers.Select(static player => player.Seat)],
            Cards =
            [
                CardDeck.Standard.MakePile("deck", DeckLeft, DeckTop, CardWidth),
                .. table.showdown.MakeLights(),
                CardRow.MakeNode("folded", new() { Layout = GetFoldedCardPosition }).AssignTo(out table.foldedCards),
                .. otherPlayers.Select((player, i) =>
                    CardRow.MakeNode($"cards{i + 1}", player.MakeCardRow()).AssignTo(out table.rows[i + 1])),
                .. otherPlayers.Select((player, i) => player.MakeHandNameTag($"name{i + 1}").AssignTo(out table.handNameTags[i + 1])),
                .. otherPlayers.Select((player, i) => Bet.MakeNode($"bet{i + 1}", player.Bet).AssignTo(out table.bets[i + 1])),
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

    // Folded cards form a heap, in which each card has a slightly different position and angle.
    private static CardPosition GetFoldedCardPosition(int index, int count) =>
        CardPosition.At(804 + index * 5 % 4 * 4, 502 - index * 3 % 4 * 4, CardWidth) with { Tilt = 80 + index * 7 % 20 };

    /// <summary>The eye symbol on the card that only its owner can see.</summary>
    public static Node MakeHiddenCardMark()
    {
        Surface background = new("#0A0E2E", 999) { Line = Palette.GoldLeaf, LineWidth = 1.4f };
        return Ui.Surface("closed mark", AroundPointInParent(22, 118, 11.6f), background,
            Ui.Icon("eye", AroundPointInParent(11.6f, 11.6f, 8.2f), Palette.Cream));
    }
}
