/*
 * Plays out the result of a match in timed steps, from the server's message to the cleared table.
 * onDivideChip reads the message, reports the changes as unread results and lifts the bowl; once
 * it is up, payoutRoutine moves the chips while showMatchSummary runs beside it and shows the
 * amounts at the seats. Both routines are kept in resultRoutines, so that a new result can stop
 * them before it starts its own. onGameOver ends the match at once but queues ClearGates, which
 * uses hasResult to tell a settled match from a cancelled one.
 */
using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>The result of a match: the bowl is lifted, the dealer collects the lost chips, and the winners are paid.</summary>
internal sealed partial class XocDiaControler
{
    /// <summary>Duration of the result animation. Balances change only afterwards, because they would reveal the winners.</summary>
    private const double ResultAnimationSeconds = 5;

    /// <summary>
    /// Gold is the net change of a player: above 0 for a gain, below 0 for a loss.
    /// </summary>
    private readonly record struct GoldChange(int Slot, long Gold);

    private readonly List<Routine> resultRoutines = [];
    private bool hasResult;

    private void onDivideChip(IncomingMessage message)
    {
        // The reads follow the layout of the message, so their order must not change.
        int redCoinCount = message.ReadByte();
        int winningLargeGate = message.ReadByte();
        int winningSideGate = message.ReadByte();
        List<GoldChange> changes = message.ReadList(static row => new GoldChange(row.ReadByte(), row.ReadInt()));
        // This must come before hasResult is set, because it resets that flag.
        StopResultAnimation();
        hasResult = true;
        MatchResult[] results =
        [
            .. changes.Where(static change => change.Gold != 0).Select(static change => new MatchResult(change.Slot, 0, change.Gold)),
        ];
        Match.SetUnreadResults(results);
        // Holds back what is queued later, such as ClearGates, while the chips are still moving.
        Queue.Delay(ResultAnimationSeconds);
        Players.ExpectPrize(results);
        // With 30,000 Gold on the gates and a change of -20,000, 10,000 is expected back. If the
        // list lacks the player's slot, Find gives a default value with 0 Gold, so the full stake
        // is expected.
        if (changes.Find(change => change.Slot == MySlot) is { Gold: <= 0 } ownChange)
        {
            // The player gets back the part of the bets that they have not lost.
            Players.ExpectStakeReturn(MySlot, gates.Sum(static gate => gate.OwnBet) + ownChange.Gold);
        }

        EnterState(0); // betting is over
        sideBets.HideSeatMessages();
        status.StopClock();
        status.Show("Mở bát");
        history.Node.FadeTo(0, 0.2);

        // Both values are copied now because the payout runs later, when ClearGates may already
        // have set gateForSale to null.
        GateForSale? offeredGate = gateForSale;
        int dealerSlot = OwnerSlot;
        // What would reveal the outcome on the table waits for this callback: the history, the lit
        // gates and the chips.
        dish.LiftBowl(redCoinCount, onLifted: () =>
        {
            history.Node.FadeTo(1, 0.3);
            history.AddResult(redCoinCount);
            LightUpWinningGates(redCoinCount, winningSideGate);
            resultRoutines.Add(UntilDestroyed.Run(payoutRoutine(winningLargeGate, winningSideGate, offeredGate, dealerSlot)));
            resultRoutines.Add(UntilDestroyed.Run(showMatchSummary(changes)));
        });
    }

    /// <summary>
    /// Also undoes what a stopped animation leaves behind: pulsing labels at the seats and a
    /// history that is still faded out.
    /// </summary>
    private void StopResultAnimation()
    {
        resultRoutines.ForEach(static routine => routine.Stop());
        resultRoutines.Clear();
        hasResult = false;
        HideResults();
        history.Node.FadeTo(1, 0.3);
    }

    /// <summary>
    /// Takes the large gate from the parity of the red coins: 0, 2 or 4 light up even, 1 or 3 odd.
    /// Only gates with a bet of the player pulse, and the sound plays once however many of them
    /// have won.
    /// </summary>
    private void LightUpWinningGates(int redCoinCount, int winningSideGate)
    {
        int winningLargeGate = redCoinCount % 2 == 0 ? Gate.Even : Gate.Odd;
        bool hasPlayerWon = false;
        foreach (Gate gate in gates)
        {
            // A number below FirstSideGate means that no side gate has won. Without this check, it
            // could light up even or odd by mistake.
            bool isWinningSideGate = gate.Id == winningSideGate && winningSideGate >= Gate.FirstSideGate;
            gate.HasWon = isWinningSideGate || gate.Id == winningLargeGate;
            if (gate is { HasWon: true, OwnBet: > 0 })
            {
                gate.Pulse();
                hasPlayerWon = true;
            }
        }

        if (hasPlayerWon)
        {
            PlaySound("win_line_1");
        }
    }

    private IEnumerator<Wait> payoutRoutine(int winningLargeGate, int winningSideGate, GateForSale? offeredGate, int dealerSlot)
    {
        const double CoinsVisibleSeconds = 1, HalfStepSeconds = 0.5, StepSeconds = 1;
        yield return CoinsVisibleSeconds;

        // The sold gate is settled first and loses its chips in each branch, so the dealer's
        // rounds below find nothing there to collect or to pay.
        if (offeredGate != null)
        {
            Gate soldGate = gates[offeredGate.Gate];
            if (offeredGate.BuyerSlot is not { } buyer)
            {
                // The bets are returned even if the gate has won.
                status.Show($"Không ai mua {(offeredGate.Gate == Gate.Even ? "chẵn" : "lẻ")}, trả lại cược");
                ReturnChips(soldGate.TakeChips(), HalfStepSeconds);
            }
            else if (offeredGate.Gate != winningLargeGate)
            {
                CollectChips(soldGate, buyer, StepSeconds, HalfStepSeconds);
            }
            else
            {
                // The prizes must be thrown before TakeChips, because they are made from the chips
                // that still lie on the gate.
                List<TableChip> prize = PayWinners([soldGate], buyer);
                yield return HalfStepSeconds;
                ReturnChips([.. soldGate.TakeChips(), .. prize], StepSeconds);
            }

            yield return HalfStepSeconds;
        }

        yield return StepSeconds;
        Gate[] winningGates =
        [
            .. gates.Where(gate => gate.Id == winningLargeGate || (gate.Id == winningSideGate && winningSideGate >= Gate.FirstSideGate)),
        ];
        foreach (Gate losingGate in gates.Except(winningGates))
        {
            CollectChips(losingGate, dealerSlot, HalfStepSeconds, HalfStepSeconds / 2);
        }

        // Without a sold gate, the last chips leave after 1 + 1 + 1 + 1 = 4 seconds, just when
        // showMatchSummary begins to show the amounts.
        yield return StepSeconds;
        List<TableChip> prizes = PayWinners(winningGates, dealerSlot);
        yield return StepSeconds;
        if (prizes.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
        }

        ReturnChips(winningGates.SelectMany(static gate => gate.TakeChips()), StepSeconds, HalfStepSeconds / 2);
        ReturnChips(prizes, HalfStepSeconds, HalfStepSeconds / 2);
    }

    /// <summary>
    /// All chips fly to the one collector, not to their owners as in ReturnChips. An empty gate
    /// makes no sound.
    /// </summary>
    private void CollectChips(Gate gate, int collectorSlot, double flySeconds, double fadeSeconds)
    {
        if (gate.Chips.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
            Vector2 target = GetPlayerPosition(collectorSlot);
            flyingChips.FlyAndRemove(gate.TakeChips(), _ => target, flySeconds, fadeSeconds);
        }
    }

    // Throws prizes onto the winning gates: another chip of the same value for each chip that lies there.
    private List<TableChip> PayWinners(IEnumerable<Gate> winningGates, int payerSlot)
    {
        // Spreading into a list runs the query here, once. A lazy query would throw the chips
        // again each time it was read.
        List<TableChip> prizes = [.. winningGates.SelectMany(gate => flyingChips.ThrowPrizeChips(gate, GetPlayerPosition(payerSlot)))];
        if (prizes.Count > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        return prizes;
    }

    /// <summary>
    /// Starts together with payoutRoutine and waits for the time that its steps take without a sold
    /// gate.
    /// </summary>
    private IEnumerator<Wait> showMatchSummary(List<GoldChange> changes)
    {
        const double PayoutSeconds = 4, PulseSeconds = 0.5, ReadingSeconds = 1.5;
        yield return PayoutSeconds;
        status.Show("Tổng kết");
        if (!isDealerPreparing)
        {
            status.StopClock();
        }

        foreach (GoldChange change in changes)
        {
            if (change.Slot == MySlot)
            {
                PlaySound(change.Gold > 0 ? "win" : "lost");
                if (change.Gold > 0)
                {
                    SeatOf(MySlot)?.ShowWinEffects();
                }
            }

            // A player who has left has no seat for a label, and a change of 0 gets none.
            if (change.Gold != 0 && TakesPartInMatch(change.Slot) && Seating.FindBySlot(change.Slot) != null)
            {
                int seat = Seating.SeatOfSlot(change.Slot);
                Label label = resultLabels[seat];
                label.Style = SeatLook.GetGoldChangeStyle(Seats[seat].Layout, change.Gold);
                // 12500 becomes "+12,500" and -3000 becomes "-3,000".
                label.Text = $"{change.Gold:+#,0;-#,0}";
                label.Node.Active = true;
                // The pulse has no end of its own; HideResult stops it.
                label.Node.ZoomTo(1.2f, PulseSeconds).With(loops: -1, backAndForth: true);
            }
        }

        yield return ReadingSeconds;
        Match.MarkResultsAsRead();
    }

    private void HideResults()
    {
        for (int seat = 0; seat < Seats.Count; seat++)
        {
            HideResult(seat);
        }
    }

    private void HideResult(int seat)
    {
        Node label = resultLabels[seat].Node;
        label.StopTweens("zoom");
        // A stopped pulse can leave the label at any size between 1 and 1.2.
        label.Zoom = 1;
        label.Active = false;
    }

    private void onGameOver(IncomingMessage message)
    {
        Match.End();
        bets.SaveLastBets();
        EnterState(0);
        Queue.Add(ClearGates); // after the result animation
    }

    private void ClearGates()
    {
        dish.LowerBowl();
        foreach (Gate gate in gates)
        {
            gate.TotalBet = 0;
            gate.OwnBet = 0;
            gate.HasWon = false;
            // After a result, the chips are left to payoutRoutine, which may still be moving them.
            if (!hasResult)
            {
                ReturnChips(gate.TakeChips(), 1); // the match was cancelled, so all bets are returned
            }
        }

        // The tag with the name of the bought gate stays until the next match.
        Array.ForEach(buyerMarks, static buyer => buyer.Active = false);
        gateForSale = null;
        sideBets.HideSeatMessages();
        balance.ClearUnmatchedChanges();
    }
}
