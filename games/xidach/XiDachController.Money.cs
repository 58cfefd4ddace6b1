/*
 * Handles the money of a match from the bet panel to the results. A bet goes out as a multiple of
 * the table's bet, and the amount on the table changes only when the server reports it through
 * onSetPlayerAttr. Payments and results arrive as separate messages; payments wait in Queue so
 * that they follow the steps queued before them, while a bet is shown at once.
 * isBettingForNextMatch separates the old match from the next one.
 */
using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Bets, payments and results.</summary>
internal sealed partial class XiDachController
{
    // Moves the winner's points and bet upwards, above the raised cards.
    private static readonly System.Numerics.Vector2 winnerLabelOffset = new(0, 14);
    private readonly List<Routine> paymentRoutines = [];
    private int lastBet = 1; // a multiple of the table's bet

    private Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    private long BaseBet => Table.Bet;

    // ---- the player's bet

    /// <summary>Opens the bet panel if the player can bet; otherwise, or if <paramref name="show"/> is false, closes it.</summary>
    public void showToPanel(bool show)
    {
        const int DefaultLimit = 50;
        long limit = Table.MaxBetMultiplier > 0 ? Table.MaxBetMultiplier : DefaultLimit;
        // The short limit is there because SendBet writes the multiple as a short. With a table
        // bet of 1000, a limit of 50 and a balance of 7500, the player can bet 7 units, so up to
        // 7000. A table bet of 0 gives 0 units, which avoids the division and keeps the panel
        // closed.
        long maxUnits = BaseBet == 0 ? 0 : Math.Min(Math.Min(limit, short.MaxValue), Session.chipBalance / BaseBet);
        // A bet that already lies at the player's own seat also keeps the panel closed.
        if (show && !IsDealer && maxUnits > 0 && bets[0].Amount == 0)
        {
            panel.Open(BaseBet, maxUnits * BaseBet, BaseBet, lastBet * BaseBet);
        }
        else
        {
            panel.Close();
        }
    }

    private void SendBet()
    {
        // An amount of 3000 at a table bet of 1000 is sent as 3. The multiple is kept, so the next
        // panel opens with the same choice even if the table's bet has changed.
        lastBet = (int)(panel.Amount / Math.Max(1, BaseBet));
        this.Send(new OutgoingRequest("BET").WriteShort(lastBet), onFailed: () =>
        {
            if (!panel.IsOpen) // otherwise the player is already choosing their next bet
            {
                // After a failure the panel reopens only while the state is still "bet"; in any
                // other state, this call closes it.
                showToPanel(CurrentState?.name == "bet");
            }
        }, waitMode: 0);
    }

    /// <summary>Whether to show the hint that explains why the player has to wait. Also sets its text.</summary>
    internal bool ShouldShowHint()
    {
        hintLabel.Text = IsDealer ? "Bạn là nhà cái, chờ mọi người đặt cược" : "Bạn chưa đặt cược, chờ ván sau để chơi";
        bool isShowingResults = Match.HasResults && !isBettingForNextMatch;
        // The dealer waits while the clock runs for the others; another player waits when a match
        // is being played without a bet of theirs.
        bool isWaiting = !isShowingResults && (IsDealer ? isClockRunning : isPlaying && bets[0].Amount == 0);
        return !HasOwnCards && TakesPartInMatch(MySlot) && !HasActions(CurrentState!) && isWaiting;
    }

    // ---- bets and payments on the table

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string key = message.ReadAsciiString();
        string value = message.ReadAsciiString();
        if (SeatOf(slot) is not { } seat)
        {
            return;
        }

        // Any attribute for the player's own slot closes the panel, not only "bet".
        if (slot == MySlot)
        {
            panel.Close();
        }

        if (key == "bet")
        {
            // Text that is not a number, zero and negative amounts are ignored.
            if (int.TryParse(value, out int amount) && amount > 0)
            {
                AddToMatch(slot);
                PlaySound("bet", SoundChannel.Interface);
                BetOf(slot).Show(amount, from: seat.Centre);
                if (slot == MySlot)
                {
                    ShowActions(); // the server may have placed the bet for the player
                }
            }
        }
        else
        {
            // Any key other than "bet" and "done" is taken as the kind of a hand, with the value
            // as its points. Queueing keeps this behind cards that were queued earlier and are
            // still being shown.
            Queue.Add(key == "done" ? () => MarkAsFinished(slot) : () => ShowPoints(slot, key, value));
        }
    }

    private void onDivideChip(IncomingMessage message)
    {
        int dealerSlot = message.ReadByte();
        List<(int Slot, int Amount)> payments = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        // BetOf looks up the seat of a slot, so payments for slots without a seat are dropped
        // first.
        payments.RemoveAll(payment => SeatOf(payment.Slot) == null);
        Queue.Add(() =>
        {
            // Once betting for the next match has begun, late payments are skipped, because they
            // would overwrite the new bets.
            if (SeatOf(dealerSlot) != null && !isBettingForNextMatch)
            {
                // The server may send a separate event for each player.
                paymentRoutines.Add(UntilDestroyed.Run(ShowPayments(BetOf(dealerSlot), payments)));
            }
        });
    }

    /// <summary>
    /// Amounts are seen from the player's side: negative goes to the dealer, positive comes from
    /// the dealer, and zero leaves the bet as it is.
    /// </summary>
    private IEnumerator<Wait> ShowPayments(Bet dealerBet, List<(int Slot, int Amount)> payments)
    {
        const double WinnerDelaySeconds = 0.75;
        PlayPaymentSound(payments.Exists(static payment => payment.Amount < 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount < 0))
        {
            Bet loserBet = BetOf(slot);
            loserBet.Show(0);
            // For an amount of -500, 500 flies to the dealer, whose bet grows from 1000 to 1500.
            // The dealer's amount is read on landing, so several losers add up. The cast comes
            // before the minus sign so that the negation cannot overflow an int.
            loserBet.ShowFlyingAmount(-(long)amount, loserBet.Centre, dealerBet.Centre,
                onLanded: () => dealerBet.Show(dealerBet.Amount - amount));
        }

        yield return WinnerDelaySeconds;

        PlayPaymentSound(payments.Exists(static payment => payment.Amount > 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount > 0))
        {
            Bet winnerBet = BetOf(slot);
            dealerBet.Show(0);
            // A payment of 300 leaves 600 at the winner, whatever the bet showed before; 2L makes
            // the doubling a long.
            dealerBet.ShowFlyingAmount(amount, dealerBet.Centre, winnerBet.Centre, onLanded: () => winnerBet.Show(2L * amount));
        }
    }

    private void PlayPaymentSound(bool hasPayments)
    {
        if (hasPayments)
        {
            PlaySound("bet", SoundChannel.Interface);
        }
    }

    // ---- results

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        // This and the next step happen on arrival, not with the displayed results, so
        // CanStopDrawing turns false for the player at once.
        isClockRunning = false;
        finishedSlots.Add(MySlot);
        if (results.Exists(result => result.Slot == MySlot && result.Money == 0))
        {
            Players.ExpectStakeReturn(MySlot, bets[0].Amount);
        }

        AddResults(results, () =>
        {
            dealerSpotlight.Hide();
            // An empty list still ends the match, but without the spotlight.
            if (results.Count > 0)
            {
                resultSpotlight.Show(853, 500, 420, 1100, 0.5f);
            }

            foreach (MatchResult result in results.Where(result => TakesPartInMatch(result.Slot)))
            {
                ShowOutcome(rows[Seating.SeatOfSlot(result.Slot)], result);
            }

            EndMatch(results);
        });
    }

    private void ShowOutcome(CardRow row, MatchResult result)
    {
        if (result.Slot == MySlot && result.Money > 0)
        {
            row.Highlight(row.Codes);
            points[0].Node.AnimateDrawOffset(winnerLabelOffset, AnimationSeconds.SelectCard);
            bets[0].Node.AnimateDrawOffset(winnerLabelOffset, AnimationSeconds.SelectCard);
        }
        else
        {
            // Other winners are not raised, but their cards stay unshaded; a result of 0 is shaded
            // like a loss.
            row.RemoveHighlight(shadesCards: result.Money <= 0);
        }
    }

    private const int TieGrade = 10, WinGrade = 11;

    /// <summary>
    /// Any grade other than the two constants counts as a loss. A tie has its own label but shares
    /// the sound of a loss.
    /// </summary>
    protected override ResultLook GetResultLook(MatchResult result) => result.Grade switch
    {
        WinGrade => new("Thắng", TagColour.Gold, "phom_win"),
        TieGrade => new("Hòa", TagColour.Soft, "lost"),
        _ => new("Thua", TagColour.Red, "lost"),
    };
}
