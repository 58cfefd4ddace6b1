using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// The Xì Dách table: the owner deals and all others bet against him. The server decides everything: this one shows it, and
/// sends what the player wants.
/// </summary>
internal sealed partial class XiDachController() : TableController(new(XiDachGame.Info) { OwnerDeals = true })
{
    private static readonly CardPlace deck = CardPlace.At(804, 444, 90);
    private readonly HashSet<int> done = []; // slots whose players draw no more

    // Its parts, filled in by the look: cards, points and bets by seats.
    internal readonly CardRow[] rows = new CardRow[XiDachGame.Info.Seats];
    internal readonly HandPoints[] points = new HandPoints[XiDachGame.Info.Seats];
    internal readonly Bet[] bets = new Bet[XiDachGame.Info.Seats];
    internal BetPanel panel = null!;
    internal MomentLight roomLight = null!, dealerLight = null!;
    internal Button hit = null!, stay = null!;
    internal Label hint = null!;

    private bool betsAreNew; // those of the next match, while the results of the last one lie there

    private bool IsDealer => MySlot >= 0 && MySlot == OwnerSlot;
    private bool HasCards(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat && rows[seat].Count > 0;
    protected override bool HoldsCards => HasCards(MySlot);
    protected override bool IsAtStake => HoldsCards;

    /// <summary>A bet is played for as soon as it lies there; the dealer answers for all that can still be made.</summary>
    protected override bool HasStaked => MySlot >= 0 && (betsAreNew || !HasResults) && (IsDealer ? clockRuns : BetOf(MySlot).Amount > 0);

    protected override void ListenToGame()
    {
        this.Listen("TAKE_CARD", onTakeCard);
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        panel.Sent = _ => stateBtnAct("bet");
    }

    // ---- all hands and bets, at a match's start or in its middle

    private sealed record HeldHand(int Slot, List<int> Cards, string Kind, string Points, bool IsDone)
    {
        public static HeldHand Read(IncomingMessage message) =>
            new(message.ReadByte(), message.ReadByteList(), message.ReadAsciiString(), message.ReadAsciiString(), message.ReadAsciiString() == "done");
    }

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        if (!playing)
        {
            return ClearBets;
        }

        List<HeldHand> hands = message.ReadList(HeldHand.Read);
        List<(int Slot, int Amount)> staked = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        return () =>
        {
            ClearBets();
            foreach ((int slot, int amount) in staked.Where(bet => SeatOf(bet.Slot) != null))
            {
                BetOf(slot).Show(amount);
            }

            if (!atOnce)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            foreach (HeldHand hand in hands.Where(hand => SeatOf(hand.Slot) != null))
            {
                LayOut(hand, atOnce);
            }
        };
    }

    private void LayOut(HeldHand hand, bool atOnce)
    {
        const double Deals = 0.4;
        CardRow row = rows[Seating.SeatOfSlot(hand.Slot)];
        if (atOnce)
        {
            row.Lay(hand.Cards);
        }
        else
        {
            row.Add(hand.Cards, static _ => deck, turnOver: true, Deals);
            Queue.Hold(Deals);
        }

        Queue.Add(() =>
        {
            ShowPoints(hand.Slot, hand.Kind, hand.Points, announces: !atOnce);
            if (hand.IsDone)
            {
                ShowDone(hand.Slot);
            }
        });
    }

    protected override void ClearMatch()
    {
        done.Clear();
        roomLight.Hide();
        dealerLight.Hide();
        for (int seat = 0; seat < rows.Length; seat++)
        {
            ClearHand(seat);
        }

        if (!betsAreNew)
        {
            ClearBets();
        }

        LetAct();
    }

    private void ClearHand(int seat)
    {
        rows[seat].Clear();
        points[seat].Clear();
        points[seat].Node.Lift = default;
    }

    private void ClearBets()
    {
        betsAreNew = false;
        paying.ForEach(static payment => payment.Stop());
        paying.Clear();
        panel.Close();
        Array.ForEach(bets, ClearBet);
    }

    private static void ClearBet(Bet bet)
    {
        bet.Clear();
        bet.Node.Lift = default;
    }

    protected override void SeatLeft(int slot)
    {
        int seat = Seating.SeatOfSlot(slot);
        ClearHand(seat);
        ClearBet(bets[seat]);
    }

    protected override bool IsUnderWay => isPlaying || bets.Any(bet => bet.Amount > 0);
}
