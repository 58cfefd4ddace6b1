using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Poker;

internal static class PokerLook
{
    private static readonly SeatPlace[] seats =
    [
        SeatPlace.Own, BelowBoard(1352, 664), BesideBoard(1490, 470), SeatPlace.Small(1424, 254), SeatPlace.Small(1110, 136),
        SeatPlace.Small(596, 136), SeatPlace.Small(282, 254), BesideBoard(216, 470), BelowBoard(354, 664),
    ];

    /// <summary>By seats, where a won pot lies: between the cards, plates and words. Who watches sees that of the own seat, too.</summary>
    public static readonly Vector2[] Wins =
        [At(390, 852), At(1106, 640), At(1230, 587), At(1289, 375), At(1110, 300), At(596, 300), At(417, 375), At(476, 587), At(600, 640)];

    private static SeatPlace BesideBoard(float x, float y) => SeatPlace.Small(x, y) with { TalkWidth = 225 };
    private static SeatPlace BelowBoard(float x, float y) => SeatPlace.Small(x, y) with { TalkRise = 46 };

    private static Vector2 At(float x, float y) => new(x, Host.CanvasHeight - y);

    /// <summary>The pile from which all cards come, and into which folded ones go.</summary>
    public static readonly CardPlace Deck = CardPlace.At(816, 86, 74);

    /// <summary>Of the first slot, as those see it who only watch.</summary>
    public static readonly CardPlaces WatchedCards = Rows.From(250, 760, 97, 52);

    public static CardPlace OwnCard(int index, int count) => new(new(801 + 104 * index, 130), 1.46f, index == 0 ? 10 : -10);

    // Three lie in the middle; the fourth and the fifth find room to both sides.
    private static CardPlace BoardCard(int index, int count) => CardPlace.At(793 + 130 * (index - count / 2), 350, 120);

    public static Node Make()
    {
        PokerController table = new();
        Node screen = TableLook.Make(table, new()
        {
            Seats = [.. seats.Select(static seat => seat with { RingEnds = 1 })],
            Cards =
            [
                CardRow.Make("folded", new() { Places = static (index, _) => Deck with { Scale = 0.1f, Tilt = 80 + index * 7 % 20 } }).As(out table.folded),
                CardDeck.Playing.Pile("deck", 816, 86, 74),
                MomentLight.Make().As(out table.light),
                new Node("felt rays", OnDisc(853, 590, 470), Rays.Bright()).Faded(0).As(out table.rays),
                .. Enumerable.Range(1, 8).Select(seat => CardRow.Make("cards" + seat, new() { Places = SeatCards(seat) }).As(out table.rows[seat])),
                Bet.Make("bet1", BetPlace.Small(1171, 640, Align.Right)).As(out table.bets[1]),
                Bet.Make("bet2", BetPlace.Small(1332, 566, Align.Right)).As(out table.bets[2]),
                Bet.Make("bet3", BetPlace.Small(1336, 332, Align.Right)).As(out table.bets[3]),
                Bet.Make("bet4", BetPlace.Small(1110, 278, Align.Middle)).As(out table.bets[4]),
                Bet.Make("bet5", BetPlace.Small(596, 278, Align.Middle)).As(out table.bets[5]),
                Bet.Make("bet6", BetPlace.Small(370, 332)).As(out table.bets[6]),
                Bet.Make("bet7", BetPlace.Small(374, 566)).As(out table.bets[7]),
                Bet.Make("bet8", BetPlace.Small(535, 640)).As(out table.bets[8]),
            ],
            Hand =
            [
                LastCard.Make().As(out table.lastCard),
                CardRow.Make("board", new() { Places = BoardCard }).As(out table.board),
                Bet.Make("bet0", BetPlace.Small(694, 800, Align.Right)).As(out table.bets[0]),
                Pot.Make("pot", 853, 296).As(out table.pot),
                HandRibbon.Make("best hand", On(563, 528, 580, 135), 40).As(out table.ribbon),
                CardRow.Make("cards0", new() { Places = OwnCard }).As(out table.rows[0]),
                Tag.Make("own hand", 1120, 800, 48, text: 24, leastWidth: 200).As(out table.ownHand),
            ],
            Buttons = BettingLook.Acts(table, 850, "checkTurn", "callTurn", "limitedTurn"),
            Panels = [BetPanel.MakeLow("raise panel", "Tố thêm").As(out table.panel)],
            ShadeTop = 720,
            Help = PokerRules.Make(),
        });
        for (int seat = 0; seat < seats.Length; seat++)
        {
            float r = seats[seat].Radius;
            table.Seats[seat].Node.Add(Ui.Picture("mark", seat == 0 ? InDisc(r + 50, r - 46, 23) : InDisc(r + 36, r - 34, 23), "badges/dealer").Hidden());
        }

        return screen;
    }

    // Beside the avatar, on the side of the middle of the table.
    private static CardPlaces SeatCards(int seat) =>
        Rows.From(seats[seat].X + (seat is 1 or 2 or 3 or 5 ? -172 : 58), seats[seat].Y - 52, 74, 40);
}
