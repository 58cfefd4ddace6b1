using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// The Xì Dách table: the owner deals and all others bet against him. The server decides everything: this one shows it, and
/// sends what the player wants.
/// </summary>
internal sealed partial class XiDachController() : TableController(new(XiDachGame.Info) { IsOwnerBanker = true })
{
    private static readonly CardPosition deckPosition = CardPosition.At(804, 444, 90);
    private readonly HashSet<int> finishedSlots = []; // slots whose players draw no more

    // Its parts, filled in by the look: cards, points and bets by seats.
    internal readonly CardRow[] rows = new CardRow[XiDachGame.Info.Seats];
    internal readonly HandPoints[] points = new HandPoints[XiDachGame.Info.Seats];
    internal readonly Bet[] bets = new Bet[XiDachGame.Info.Seats];
    internal BetPanel panel = null!;
    internal Spotlight roomLight = null!, dealerLight = null!;
    internal Button hit = null!, stay = null!;
    internal Label hint = null!;

    private bool isBettingForNextMatch; // those of the next match, while the results of the last one lie there

    private bool IsDealer => MySlot >= 0 && MySlot == OwnerSlot;
    private bool HasCards(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat && rows[seat].Count > 0;
    protected override bool HoldsCards => HasCards(MySlot);
    protected override bool CanWinOrLose => HoldsCards;

    /// <summary>A bet is played for as soon as it lies there; the dealer answers for all that can still be made.</summary>
    protected override bool HasStaked => MySlot >= 0 && (isBettingForNextMatch || !HasResults) && (IsDealer ? isClockRunning : BetOf(MySlot).Amount > 0);

    protected override void ListenToGameEvents()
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

    private sealed record PlayerHand(int Slot, List<int> Cards, string Kind, string Points, bool IsDone)
    {
        public static PlayerHand Read(IncomingMessage message) =>
            new(message.ReadByte(), message.ReadByteList(), message.ReadAsciiString(), message.ReadAsciiString(), message.ReadAsciiString() == "done");
    }

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
    {
        if (!playing)
        {
            return ClearBets;
        }

        List<PlayerHand> hands = message.ReadList(PlayerHand.Read);
        List<(int Slot, int Amount)> staked = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        return () =>
        {
            ClearBets();
            foreach ((int slot, int amount) in staked.Where(bet => SeatOf(bet.Slot) != null))
            {
                BetOf(slot).Show(amount);
            }

            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            foreach (PlayerHand hand in hands.Where(hand => SeatOf(hand.Slot) != null))
            {
                LayOutHand(hand, immediately);
            }
        };
    }

    private void LayOutHand(PlayerHand hand, bool immediately)
    {
        const double Deals = 0.4;
        CardRow row = rows[Seating.SeatOfSlot(hand.Slot)];
        if (immediately)
        {
            row.PlaceCards(hand.Cards);
        }
        else
        {
            row.Add(hand.Cards, static _ => deckPosition, turnOver: true, Deals);
            Queue.Delay(Deals);
        }

        Queue.Add(() =>
        {
            ShowPoints(hand.Slot, hand.Kind, hand.Points, shouldAnnounce: !immediately);
            if (hand.IsDone)
            {
                ShowFinished(hand.Slot);
            }
        });
    }

    protected override void ClearMatch()
    {
        finishedSlots.Clear();
        roomLight.Hide();
        dealerLight.Hide();
        for (int seat = 0; seat < rows.Length; seat++)
        {
            ClearHand(seat);
        }

        if (!isBettingForNextMatch)
        {
            ClearBets();
        }

        UnlockButtons();
    }

    private void ClearHand(int seat)
    {
        rows[seat].Clear();
        points[seat].Clear();
        points[seat].Node.DrawOffset = default;
    }

    private void ClearBets()
    {
        isBettingForNextMatch = false;
        payRoutines.ForEach(static payment => payment.Stop());
        payRoutines.Clear();
        panel.Close();
        Array.ForEach(bets, ClearBet);
    }

    private static void ClearBet(Bet bet)
    {
        bet.Clear();
        bet.Node.DrawOffset = default;
    }

    protected override void OnPlayerLeft(int slot)
    {
        int seat = Seating.SeatOfSlot(slot);
        ClearHand(seat);
        ClearBet(bets[seat]);
    }

    protected override bool IsMatchRunning => isPlaying || bets.Any(bet => bet.Amount > 0);
}
