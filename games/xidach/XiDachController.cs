using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// The Xì Dách table, at which all players bet against the owner, who is the dealer. It sends the player's actions and shows
/// what the server reports; only the server knows the rules.
/// </summary>
internal sealed partial class XiDachController() : TableController(new(XiDachGame.Info) { IsOwnerBanker = true })
{
    private static readonly CardPosition deckPosition = CardPosition.At(804, 444, 90);
    private readonly HashSet<int> finishedSlots = []; // players who cannot draw any more

    // Assigned by XiDachLook. Cards, points and bets are indexed by seat.
    internal readonly CardRow[] rows = new CardRow[XiDachGame.Info.Seats];
    internal readonly HandPoints[] points = new HandPoints[XiDachGame.Info.Seats];
    internal readonly Bet[] bets = new Bet[XiDachGame.Info.Seats];
    internal BetPanel panel = null!;
    internal Spotlight resultSpotlight = null!, dealerSpotlight = null!;
    internal Button hitButton = null!, stayButton = null!;
    internal Label hintLabel = null!;

    private bool isBettingForNextMatch; // while the results of the last match are still shown

    private bool IsDealer => MySlot >= 0 && MySlot == OwnerSlot;
    private bool HasCards(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat && rows[seat].Count > 0;
    protected override bool HasOwnCards => HasCards(MySlot);
    protected override bool HasGoldAtStake => HasOwnCards;

    /// <summary>Whether the player can lose Gold: after placing a bet or, as the dealer, while the clock runs for bets or cards.</summary>
    protected override bool HasPlacedBet =>
        MySlot >= 0 && (isBettingForNextMatch || !Match.HasResults) && (IsDealer ? isClockRunning : BetOf(MySlot).Amount > 0);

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

    // ---- hands and bets on the table

    private sealed record PlayerHand(int Slot, List<int> Cards, string Kind, string Points, bool IsDone)
    {
        public static PlayerHand Read(IncomingMessage message) => new(
            Slot: message.ReadByte(),
            Cards: message.ReadByteList(),
            Kind: message.ReadAsciiString(),
            Points: message.ReadAsciiString(),
            IsDone: message.ReadAsciiString() == "done");
    }

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        if (!isMatchRunning)
        {
            return ClearBets;
        }

        List<PlayerHand> hands = message.ReadList(PlayerHand.Read);
        List<(int Slot, int Amount)> placedBets = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        return () =>
        {
            ClearBets();
            foreach ((int slot, int amount) in placedBets.Where(bet => SeatOf(bet.Slot) != null))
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
        const double DealSeconds = 0.4;
        CardRow row = rows[Seating.SeatOfSlot(hand.Slot)];
        if (immediately)
        {
            row.PlaceCards(hand.Cards);
        }
        else
        {
            row.Add(hand.Cards, static _ => deckPosition, turnsFaceUp: true, DealSeconds);
            Queue.Delay(DealSeconds);
        }

        Queue.Add(() =>
        {
            ShowPoints(hand.Slot, hand.Kind, hand.Points, shouldAnnounce: !immediately);
            if (hand.IsDone)
            {
                MarkAsFinished(hand.Slot);
            }
        });
    }

    protected override void ClearMatch()
    {
        finishedSlots.Clear();
        resultSpotlight.Hide();
        dealerSpotlight.Hide();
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
        paymentRoutines.ForEach(static payment => payment.Stop());
        paymentRoutines.Clear();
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
