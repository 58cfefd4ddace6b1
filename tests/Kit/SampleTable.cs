/*
 * Builds a six-seat card table on top of TableController and turns server messages into cards,
 * bets and buttons. Messages name players by slot, while the nodes are numbered by seat on the
 * screen, so handlers convert with Seating.SeatOfSlot before they pick a node. Message fields are
 * read on arrival, but dealt cards and the board are shown by actions that run later. The set of
 * slots that have acted decides, through CanAct, whether the local player is offered buttons; it
 * is emptied with each new state and when the match is cleared.
 */
using Korval.CardTable;
using Korval.Common;
using Korval.Engine;
using Korval.Look;
using Korval.Net;
using static Korval.Engine.Box;

namespace Korval.Kit;

/// <summary>
/// A card table of an invented game, for tests of the code that all card games share. The owner deals. The other players bet and draw
/// cards at the same time, and all hands are face-up.
/// </summary>
public sealed class SampleTable : TableController
{
    public const string Scene = "Sample";
    public static readonly CardGameInfo Info = new("sample", "Xì Tố", "tiles/xi-to", "#C48BFF #6A36B8 #2C1260") { Scene = Scene, Seats = 6, QuickChatTexts = ["Rút nào"] };

    private const long BetUnit = 100_000;
    private readonly HashSet<int> slotsThatHaveActed = [];

    /// <summary>
    /// Seat 3 is the one at (853, 140) in the seat list. Without the flag, no owner seat is fixed.
    /// </summary>
    private SampleTable(bool hasFixedDealerSeat) : base(new(Info) { FixedOwnerSeat = hasFixedDealerSeat ? 3 : null }) { }

    public OwnHand Hand => Node.Get<OwnHand>("hand");
    public Pot Pot => Node.Get<Pot>("pot");
    public BetPanel Panel => Node.Get<BetPanel>("bet panel");
    /// <summary>
    /// Indexed by seat, with the local player's bet node at 0. The lookup is by name, so the names
    /// must match those in CreateNode. Each access builds a new array.
    /// </summary>
    public Bet[] Bets => [.. Enumerable.Range(0, 6).Select(seat => Node.Get<Bet>("bet" + seat))];
    /// <summary>
    /// Seat 0 uses Hand instead, so the cards of a seat are at index seat - 1: "cards1" is at 0.
    /// </summary>
    public CardRow[] OtherHands => [.. Enumerable.Range(1, 5).Select(seat => Node.Get<CardRow>("cards" + seat))];

    protected override bool HasOwnCards => Hand.Cards.Count > 0;

    public static void Add(Host host, bool hasFixedDealerSeat = false) => host.Get<GameRegistry>().AddScreenGame(Info, () => CreateNode(new(hasFixedDealerSeat)));

    private static Node CreateNode(SampleTable table) => TableLook.MakeNode(table, new()
    {
        Seats = [SeatLayout.Own, new(1566, 430), new(1470, 190), new(853, 140) { HasTagAtSide = true }, new(236, 190), new(140, 430)],
        Cards =
        [
            CardDeck.Standard.MakePile("deck", 808, 450, 90),
            CardRow.MakeNode("cards1", new() { Layout = CardTable.CardLayouts.StartingAt(1370, 362, 90, -60), IsFirstCardInFront = true }),
            CardRow.MakeNode("cards2", new() { Layout = CardTable.CardLayouts.StartingAt(1296, 172, 90, -60), IsFirstCardInFront = true }),
            CardRow.MakeNode("cards3", new() { Layout = CardTable.CardLayouts.StartingAt(723, 262, 90, 60) }),
            CardRow.MakeNode("cards4", new() { Layout = CardTable.CardLayouts.StartingAt(320, 172, 90, 60) }),
            CardRow.MakeNode("cards5", new() { Layout = CardTable.CardLayouts.StartingAt(246, 362, 90, 60) }),
            Bet.MakeNode("bet1", BetLayout.CreateSmall(1246, 514, Align.Right)),
            Bet.MakeNode("bet2", BetLayout.CreateSmall(1172, 324, Align.Right)),
            Bet.MakeNode("bet3", BetLayout.CreateSmall(937, 414)),
            Bet.MakeNode("bet4", BetLayout.CreateSmall(534, 324)),
            Bet.MakeNode("bet5", BetLayout.CreateSmall(460, 514)),
            Spotlight.MakeNode(),
            Pot.MakeNode("pot", 853, 640),
        ],
        Hand =
        [
            Bet.MakeNode("bet0", new(1010, 702, Align.Centre)),
            new Node("hand", FillParent, new OwnHand { Layout = CardTable.CardLayouts.StartingAt(590, 740, 146, 120), DeckPosition = CardPosition.At(808, 450, 90), CanSelect = false, CanRearrange = false }),
        ],
        Buttons =
        [
            Ui.Button("bet", OnCanvas(1456, 578, 220, 66), "Cược", clicked: table.OpenBetPanel).With(new VisibleInStates("bet") { Condition = () => table.CanAct && !table.Panel.IsOpen }).Hidden(),
            Ui.Button("stay", OnCanvas(1250, 578, 190, 66), "Dừng", ButtonColour.Blue).With(new VisibleInStates("prepare") { Condition = () => table.CanAct }).Hidden(),
        ],
        Panels = [BetPanel.MakeNode("bet panel", "Đặt cược")],
        HelpWindow = Ui.Dialog("rules", Ui.Window("window", OnCanvas(303, 176, 1100, 620), "", null), hasCloseButton: true),
    });

    /// <summary>
    /// The owner deals and gets no buttons; another player can act until an attribute arrives for
    /// their slot. The buttons check the table state themselves.
    /// </summary>
    private bool CanAct => MySlot != OwnerSlot && !slotsThatHaveActed.Contains(MySlot);

    private void OpenBetPanel() => Panel.Open(BetUnit, 8 * BetUnit + 50_000, BetUnit, 3 * BetUnit);

    /// <summary>
    /// While nobody has the turn, all players except the owner act at the same time, so they all
    /// have a clock.
    /// </summary>
    protected override bool HasClock(int slot) => Turns.Slot < 0 ? slot != OwnerSlot : slot == Turns.Slot;

    protected override void ListenToGameEvents()
    {
        // The bet button is hidden while the panel is open, so the buttons must be updated when it
        // opens or closes.
        Panel.Toggled = ShowActions;
        // The server gets whole bet units, and the division drops any remainder: 300,000 is sent
        // as 3, and 850,000 as 8.
        Panel.Sent = amount => this.Send(new OutgoingRequest("BET").WriteShort((int)(amount / BetUnit)));
        this.Listen("SET_PLAYER_ATTR", onAttribute);
        this.Listen("MOVE", onMove);
        this.Listen("GAMEOVER", message =>
        {
            List<MatchResult> results = MatchResult.ReadAll(message);
            AddResults(results, () => EndMatch(results));
        });
    }

    // A card group of kind 2 is a bet: its count is the number of bet units.
    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        // The board is read now, while the returned action shows it when the caller runs it.
        // Without a running match the board is not read, and the action shows nothing.
        IReadOnlyList<CardGroup> board = isMatchRunning ? CardGroup.ReadBoard(message) : [];
        return () =>
        {
            foreach (CardGroup group in board.Where(group => SeatOf(group.Slot) != null))
            {
                int seat = Seating.SeatOfSlot(group.Slot);
                if (group.Kind == 2)
                {
                    Bets[seat].Show(group.Count * BetUnit);
                }
                else if (group.Slot == MySlot)
                {
                    Hand.Deal(group.Cards ?? [], immediately);
                }
                else if (seat > 0)
                {
                    // The check for a seat above 0 keeps the index from becoming -1.
                    OtherHands[seat - 1].Add(group.Cards ?? [], _ => CardPosition.At(808, 450, 90), turnsFaceUp: true);
                }
            }
        };
    }

    private void onAttribute(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string attribute = message.ReadAsciiString();
        // The value is not used, but must be read to reach the units behind it.
        message.ReadAsciiString();
        int units = message.ReadByte();
        if (attribute == "bet" && SeatOf(slot) is { } seat)
        {
            Bets[Seating.SeatOfSlot(slot)].Show(units * BetUnit, seat.Centre);
        }

        // Any attribute counts as the player's action, not just a bet. The slot must be added
        // before ShowActions, because the button conditions read the set.
        slotsThatHaveActed.Add(slot);
        ShowActions();
    }

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        // The cards wait their turn in the queue. The message has already been read by then, so
        // the action needs just the cards and the slot.
        Queue.Add(() =>
        {
            int seat = Seating.SeatOfSlot(slot);
            foreach (int card in cards)
            {
                if (slot == MySlot)
                {
                    Hand.Add(card, CardPosition.At(808, 450, 90), turnsFaceUp: true);
                }
                else if (seat > 0)
                {
                    OtherHands[seat - 1].Add(card, CardPosition.At(808, 450, 90), turnsFaceUp: true);
                }
            }
        });
    }

    protected override void OnStateEntered(TableState state)
    {
        // In a new state, players may act again. Clearing comes first, so that ShowActions sees
        // the empty set.
        slotsThatHaveActed.Clear();
        ShowActions();
    }

    protected override void ClearMatch()
    {
        // Whatever a match puts on the table has to be removed here, or it would remain for the
        // next match.
        slotsThatHaveActed.Clear();
        Hand.Clear();
        Pot.Clear();
        Panel.Close();
        foreach (CardRow row in OtherHands)
        {
            row.Clear();
        }

        foreach (Bet bet in Bets)
        {
            bet.Clear();
        }
    }
}
