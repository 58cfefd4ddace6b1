using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.Poker;

/// <summary>The Poker table: two cards for each player, five for all.</summary>
internal sealed class PokerController() : BettingTable(new(PokerGame.Info) { CardWidths = [146, 120, 74], LetsThePoorWatch = true })
{
    private static readonly string[] marks = ["badges/dealer", "badges/small-blind", "badges/big-blind"];

    // Its parts, filled in by the look.
    internal CardRow board = null!;
    internal LastCard lastCard = null!;
    internal Tag ownHand = null!;

    private ShownHand[] shown = []; // the best one first

    protected override CardPlace Deck => PokerLook.Deck;
    protected override CardPlaces OwnPlaces(bool watched) => watched ? PokerLook.WatchedCards : PokerLook.OwnCard;
    protected override Vector2 OwnWin => new(390, 108); // below the plate of his neighbour
    protected override (Vector2 Place, float Scale) WinOf(int slot) => (PokerLook.Wins[Seating.SeatOfSlot(slot)], 0.7f);
    protected override string ChooseRoom() => "places/table-round";
    protected override bool HasBoard => true;

    /// <summary>As far as the table's rule and the player's Gold go.</summary>
    protected override long MostRaise => Math.Min(RaiseUnit * (Place.Maximum == 0 ? 10 : Place.Maximum), Session.chipBalance - ToCall);

    protected override long ProposedRaise => LastRaise;

    protected override void ListenToGame()
    {
        base.ListenToGame();
        this.Listen("DEAL", onDeal);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    // ---- a match at its start or in its middle

    protected override Action ReadMore(IncomingMessage message, IReadOnlyList<Holding> holdings)
    {
        int[] slots = [message.ReadByte(), message.ReadByte(), message.ReadByte()];
        return () =>
        {
            board.Lay([.. holdings.Where(static holding => holding.Slot < 0).SelectMany(static holding => holding.Groups).SelectMany(static group => group.Cards ?? [])]);
            for (int mark = 0; mark < slots.Length; mark++)
            {
                showSeatMark(slots[mark], mark);
            }
        };
    }

    /// <summary>0 is the dealer's, 1 and 2 those of the blinds. A seat shows the last that it gets.</summary>
    private void showSeatMark(int slot, int mark)
    {
        if (SeatOf(slot)?.Node.Find("mark") is { } badge)
        {
            badge.Get<Picture>().Name = marks[mark];
            badge.Active = true;
        }
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        board.Clear();
        lastCard.Stop();
        board.Node.X = 0;
        shown = [];
        ownHand.Hide();
        foreach (Seat seat in Seats)
        {
            seat.Node.Find("mark")!.Active = false;
        }
    }

    protected override void SeatLeft(int slot)
    {
        base.SeatLeft(slot);
        SeatOf(slot)!.Node.Find("mark")!.Active = false; // the next one to sit there deals nothing and is no blind
        if (slot == MySlot)
        {
            LeaveWithSeat();
        }
    }

    // ---- the cards of all

    private void onDeal(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadInt(); // the pot, which the bets tell too
        HideWords();
        updatePot();
        Queue.Add(() =>
        {
            if (board.Count + cards.Count == 5 && cards.Count == 1 && IsBettingOver)
            {
                ShowLastCard(cards[0]);
            }
            else
            {
                TurnUp(cards);
            }
        });
    }

    // They come closed and turn over one after the other; before the last one all hold their breath.
    private void TurnUp(IReadOnlyList<int> cards)
    {
        const double Lands = 0.4, Apart = 0.22, Breath = 0.45;
        board.Add(cards, static _ => PokerLook.Deck, seconds: 0.35);
        PlaySound("card_start", SoundChannel.Interface);
        double begins = Lands + (board.Count == 5 ? Breath : 0);
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = board.Node.Children[^(cards.Count - i)];
            card.TurnOver(begins + i * Apart);
            card.Animate("sound", 0, 1, begins + i * Apart, static _ => { }).Then(() => PlaySound("card_drop", SoundChannel.Interface));
        }

        Queue.Hold(begins + cards.Count * Apart);
    }

    private void ShowLastCard(int code)
    {
        LightSeats(StillIn);
        light.Show(1118, 434, 130, 440, 0.66f);
        board.Node.MoveXTo(-40, 0.25).With(Ease.CubicOut);
        Queue.Hold(LastCard.Seconds);
        lastCard.Show(code, landed: from =>
        {
            board.Node.MoveXTo(0, 0.25).With(Ease.CubicOut);
            board.Add(code, from);
            light.Hide();
            LightSeats();
        });
    }

    // ---- the best hand

    private sealed record ShownHand(int Slot, IReadOnlyList<int> Cards, IReadOnlyList<int> Best, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        int bestSlot = message.ReadByte();
        string bestName = message.ReadString();
        List<ShownHand> hands = message.ReadList(static row => new ShownHand(row.ReadByte(), row.ReadByteList(), row.ReadByteList(), row.ReadString()));
        updatePot();
        Queue.Add(() => ShowHands([.. hands.Where(hand => HasBegun(hand.Slot))], bestSlot));
        Queue.Add(() =>
        {
            if (hands.Find(hand => hand.Slot == bestSlot) is { } best && HasBegun(bestSlot))
            {
                Host.Log.Debug($"The best hand: {Cards.Names(best.Best)}.");
                ShowBest(bestSlot, bestName, best.Best, board, RowOf(bestSlot));
            }
        });
    }

    private void ShowHands(ShownHand[] hands, int bestSlot)
    {
        const double Turn = 0.3;
        shown = [.. hands.OrderByDescending(hand => hand.Slot == bestSlot)];
        PlaySound("card_drop", SoundChannel.Interface);
        ShowMoment(853, 680, clear: 60, dark: 860, strength: 0.74f, raysStrength: 0.18f);
        LightSeats([bestSlot]);
        foreach (ShownHand hand in hands)
        {
            RowOf(hand.Slot).Reveal(hand.Cards);
            if (hand.Slot != bestSlot)
            {
                RowOf(hand.Slot).Unlight(shaded: true);
            }

            if (hand.Slot == MySlot && hand.Name.Length > 0)
            {
                ownHand.Show(hand.Name, hand.Slot == bestSlot ? TagColour.Gold : TagColour.Soft);
            }
        }

        Queue.Hold(Turn);
    }

    // Equal hands share: the others light up too.
    protected override void WinnersKnown(IReadOnlyList<int> slots)
    {
        if (shown.Length == 0)
        {
            base.WinnersKnown(slots); // all others have folded
            return;
        }

        LightSeats(slots);
        ribbon.Node.ScaleTo(0.59f, 0.25); // makes room for the pot, wherever it goes
        foreach (ShownHand hand in shown.Where(hand => slots.Contains(hand.Slot)).Skip(1))
        {
            RowOf(hand.Slot).Light(hand.Best);
        }
    }
}
