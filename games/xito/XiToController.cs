using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The Xì Tố table: each player has one closed card, and four that all can see.</summary>
public sealed partial class XiToController() : BettingTable(new("XiTo", "XÌ TỐ", "XITO.BAIDEP") { CardWidths = [146, 97] }, 5)
{
    private CardRow[] rows = [];
    private Tag[] names = [];
    private CardRow folded = null!;

    protected override bool HasAnte => true;
    protected override long MostRaise => Available - HighestBet;

    protected override void OnCreated()
    {
        base.OnCreated();
        rows = [.. Seats.Select((_, seat) => Node.Get<CardRow>("cards" + seat))];
        names = [.. Seats.Select((_, seat) => Node.Get<Tag>("name" + seat))];
        folded = Node.Get<CardRow>("folded");
    }

    protected override void ListenToGame()
    {
        base.ListenToGame();
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    // ---- cards

    protected override void LayOut(IReadOnlyList<Holding> holdings, bool atOnce)
    {
        rows[0].Places = Seating.Watching ? XiToLook.WatchedCards : XiToLook.OwnCards;
        (int Slot, List<int> Cards)[] hands =
        [
            .. holdings.Where(holding => SeatOf(holding.Slot) != null)
                .Select(holding => (holding.Slot, holding.Groups.Where(group => group.Kind == 1 || holding.Slot != MySlot).SelectMany(static group => group.Cards ?? []).ToList())),
        ];
        if (atOnce)
        {
            foreach ((int slot, List<int> cards) in hands)
            {
                rows[Seating.SeatOfSlot(slot)].Lay(cards);
                NameOwnHand(slot);
            }

            return;
        }

        // Round the table, a card for each, and again.
        for (int i = 0; i < hands.Select(static hand => hand.Cards.Count).DefaultIfEmpty().Max(); i++)
        {
            foreach ((int slot, List<int> cards) in hands.Where(hand => hand.Cards.Count > i))
            {
                int card = cards[i];
                Queue.Add(() => Deal(slot, card));
            }
        }
    }

    private void Deal(int slot, int card)
    {
        const double NextPlayer = 0.09, Flies = 0.32;
        rows[Seating.SeatOfSlot(slot)].Add([card], static _ => XiToLook.Deck, turnOver: true, Flies);
        Host.Sounds.Play("card_drop", SoundChannel.Interface, gain: 0.6f);
        Queue.Hold(NextPlayer);
        NameOwnHand(slot);
    }

    private void NameOwnHand(int slot)
    {
        if (slot != MySlot || rows[0].Count == 0)
        {
            return;
        }

        if (rows[0].Node.Find("closed mark") == null)
        {
            Node mark = XiToLook.ClosedMark().Faded(0);
            rows[0].Node.Children[0].Add(mark);
            mark.FadeTo(1, 0.2).With(delay: 0.3);
        }

        string name = getChiByIds(rows[0].Codes);
        if (names[0].Text != name)
        {
            names[0].Show(name, TagColour.Cream);
        }
    }

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort(); // the deck's place
        int slot = message.ReadByte();
        message.ReadShort(); // the place in the row
        long pot = message.ReadInt();
        foreach (Seat seat in Seats.Where(static seat => seat.Word.Text != Folded))
        {
            seat.Word.Hide(); // a new round
        }

        updatePot(pot);
        foreach (int card in SeatOf(slot) == null ? [] : cards)
        {
            Queue.Add(() => Deal(slot, card));
        }
    }

    protected override void Fold(int slot)
    {
        int seat = Seating.SeatOfSlot(slot);
        rows[seat].Node.Find("closed mark")?.Destroy();
        rows[seat].GiveTo(folded);
        names[seat].Hide();
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        revealing?.Stop();
        shown.Clear();
        stillClosed = 0;
        Node.Find("felt rays")!.FadeTo(0, 0.25);
        foreach (CardRow row in (CardRow[])[.. rows, folded])
        {
            row.Clear();
        }

        foreach (Tag name in names)
        {
            name.Hide();
        }
    }
}
