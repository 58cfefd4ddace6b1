using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>The bowl is lifted, and every chip goes from the loser to the dealer and on to the winner.</summary>
internal sealed partial class XocDiaControler
{
    /// <summary>How long after the result has been told the chips still fly, and no balance says who has won.</summary>
    private const double QueueDelaySeconds = 5;

    private readonly record struct GoldChange(int Slot, long Gold);

    private readonly List<Routine> result = [];
    private bool hasResult;

    private void onDivideChip(IncomingMessage message)
    {
        int reds = message.ReadByte(), gate = message.ReadByte(), sideGate = message.ReadByte();
        List<GoldChange> changes = message.ReadList(static row => new GoldChange(row.ReadByte(), row.ReadInt()));
        StopResult();
        hasResult = true;
        UnreadResults = [.. changes.Where(static change => change.Gold != 0).Select(static change => new MatchResult(change.Slot, 0, change.Gold))];
        Queue.Delay(QueueDelaySeconds);
        ExpectPrize(UnreadResults);
        if (changes.Find(change => change.Slot == MySlot) is { Gold: <= 0 } own)
        {
            ExpectStakeReturn(MySlot, gates.Sum(static gate => gate.OwnBet) + own.Gold); // what he has not lost of it
        }

        EnterState(0); // nobody can bet any more
        sideBets.HideNotes();
        status.StopClock();
        status.Show("Mở bát");
        history.Node.FadeTo(0, 0.2);

        (GateSale? sold, int dealer) = (sale, OwnerSlot);
        dish.LiftBowl(reds, onLifted: () =>
        {
            history.Node.FadeTo(1, 0.3);
            history.AddResult(reds);
            Light(reds, sideGate);
            result.Add(UntilDestroyed.Run(payoutRoutine(gate, sideGate, sold, dealer)));
            result.Add(UntilDestroyed.Run(showMatchSummary(changes)));
        });
    }

    private void StopResult()
    {
        result.ForEach(static routine => routine.Stop());
        result.Clear();
        hasResult = false;
        HideResults();
        history.Node.FadeTo(1, 0.3);
    }

    private void Light(int redCount, int sideGate)
    {
        bool won = false;
        foreach (Gate gate in gates)
        {
            gate.HasWon = gate.Id == sideGate && sideGate >= Gate.FirstSideGate || gate.Id == (redCount % 2 == 0 ? Gate.Even : Gate.Odd);
            if (gate is { HasWon: true, OwnBet: > 0 })
            {
                gate.Pulse();
                won = true;
            }
        }

        if (won)
        {
            PlaySound("win_line_1");
        }
    }

    private IEnumerator<Wait> payoutRoutine(int evenOrOdd, int sideGate, GateSale? sold, int dealer)
    {
        const double Looked = 1, Half = 0.5, Step = 1;
        yield return Looked;

        if (sold != null)
        {
            Gate traded = gates[sold.Gate];
            if (sold.Buyer is not { } buyer)
            {
                status.Show($"Không ai mua {(sold.Gate == Gate.Even ? "chẵn" : "lẻ")}, trả lại cược"); // even where it has won
                ReturnChips(traded.TakeChips(), Half);
            }
            else if (sold.Gate != evenOrOdd)
            {
                CollectChips(traded, buyer, Step, Half);
            }
            else
            {
                List<TableChip> prize = PayWinners([traded], buyer);
                yield return Half;
                ReturnChips([.. traded.TakeChips(), .. prize], Step);
            }

            yield return Half;
        }

        yield return Step;
        Gate[] winners = [.. gates.Where(gate => gate.Id == evenOrOdd || (gate.Id == sideGate && sideGate >= Gate.FirstSideGate))];
        foreach (Gate lost in gates.Except(winners))
        {
            CollectChips(lost, dealer, Half, Half / 2);
        }

        yield return Step;
        List<TableChip> prizes = PayWinners(winners, dealer);
        yield return Step;
        if (prizes.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
        }

        ReturnChips(winners.SelectMany(static gate => gate.TakeChips()), Step, Half / 2);
        ReturnChips(prizes, Half, Half / 2);
    }

    private void CollectChips(Gate gate, int slot, double seconds, double fadeSeconds)
    {
        if (gate.Chips.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
            Vector2 to = PositionOf(slot);
            chips.Send(gate.TakeChips(), _ => to, seconds, fadeSeconds);
        }
    }

    // A chip for each that has won.
    private List<TableChip> PayWinners(IEnumerable<Gate> winningGates, int payerSlot)
    {
        List<TableChip> prizes = [.. winningGates.SelectMany(gate => chips.PayChips(gate, PositionOf(payerSlot)))];
        if (prizes.Count > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        return prizes;
    }

    private IEnumerator<Wait> showMatchSummary(List<GoldChange> changes)
    {
        const double ChipsArePaid = 4, Beat = 0.5, AreRead = 1.5;
        yield return ChipsArePaid;
        status.Show("Tổng kết");
        if (!isPreparing)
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
                    SeatOf(MySlot)?.Celebrate();
                }
            }

            if (change.Gold != 0 && TakesPartInMatch(change.Slot) && Seating.FindBySlot(change.Slot) != null)
            {
                int seat = Seating.SeatOfSlot(change.Slot);
                Label text = resultLabels[seat];
                text.Style = SeatLook.GoldChangeStyle(Seats[seat].Layout, change.Gold);
                text.Text = $"{change.Gold:+#,0;-#,0}";
                text.Node.Active = true;
                text.Node.ZoomTo(1.2f, Beat).With(loops: -1, backAndForth: true);
            }
        }

        yield return AreRead;
        EndResultReading();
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
        Node text = resultLabels[seat].Node;
        text.StopTweens("zoom");
        (text.Zoom, text.Active) = (1, false);
    }

    private void onGameOver(IncomingMessage message)
    {
        isPlaying = false;
        bets.SaveLastBets();
        EnterState(0);
        Queue.Add(ClearGates); // when all is paid
    }

    private void ClearGates()
    {
        dish.Close();
        foreach (Gate gate in gates)
        {
            (gate.TotalBet, gate.OwnBet, gate.HasWon) = (0, 0, false);
            if (!hasResult)
            {
                ReturnChips(gate.TakeChips(), 1); // called off: nobody has won or lost
            }
        }

        Array.ForEach(buyerMarks, static buyer => buyer.Active = false); // his sign stays until the next match
        sale = null;
        sideBets.HideNotes();
        balance.ClearUnmatched();
    }
}
