using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>The bowl is lifted, and every chip goes from the loser to the dealer and on to the winner.</summary>
internal sealed partial class XocDiaControler
{
    /// <summary>How long after the result has been told the chips still fly, and no balance says who has won.</summary>
    private const double ChipsFly = 5;

    private readonly record struct Change(int Slot, long Gold);

    private readonly List<Routine> result = [];
    private bool hasResult;

    private void onDivideChip(IncomingMessage message)
    {
        int reds = message.ReadByte(), gate = message.ReadByte(), sideGate = message.ReadByte();
        List<Change> changes = message.ReadList(static row => new Change(row.ReadByte(), row.ReadInt()));
        StopResult();
        hasResult = true;
        Unread = [.. changes.Where(static change => change.Gold != 0).Select(static change => new MatchResult(change.Slot, 0, change.Gold))];
        Queue.Hold(ChipsFly);
        ExpectPrize(Unread);
        if (changes.Find(change => change.Slot == MySlot) is { Gold: <= 0 } own)
        {
            ExpectStake(MySlot, gates.Sum(static gate => gate.Own) + own.Gold); // what he has not lost of it
        }

        EnterState(0); // nobody can bet any more
        sideBets.HideNotes();
        status.StopClock();
        status.Show("Mở bát");
        history.Node.FadeTo(0, 0.2);

        (Sale? sold, int dealer) = (sale, OwnerSlot);
        dish.Open(reds, seen: () =>
        {
            history.Node.FadeTo(1, 0.3);
            history.Add(reds);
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

    private void Light(int reds, int sideGate)
    {
        bool won = false;
        foreach (Gate gate in gates)
        {
            gate.Wins = gate.Id == sideGate && sideGate >= Gate.FirstSide || gate.Id == (reds % 2 == 0 ? Gate.Even : Gate.Odd);
            if (gate is { Wins: true, Own: > 0 })
            {
                gate.Beat();
                won = true;
            }
        }

        if (won)
        {
            PlaySound("win_line_1");
        }
    }

    private IEnumerator<Wait> payoutRoutine(int evenOrOdd, int sideGate, Sale? sold, int dealer)
    {
        const double Looked = 1, Half = 0.5, Step = 1;
        yield return Looked;

        if (sold != null)
        {
            Gate traded = gates[sold.Gate];
            if (sold.Buyer is not { } buyer)
            {
                status.Show($"Không ai mua {(sold.Gate == Gate.Even ? "chẵn" : "lẻ")}, trả lại cược"); // even where it has won
                SendHome(traded.Take(), Half);
            }
            else if (sold.Gate != evenOrOdd)
            {
                Collect(traded, buyer, Step, Half);
            }
            else
            {
                List<TableChip> prize = Pay([traded], buyer);
                yield return Half;
                SendHome([.. traded.Take(), .. prize], Step);
            }

            yield return Half;
        }

        yield return Step;
        Gate[] winners = [.. gates.Where(gate => gate.Id == evenOrOdd || (gate.Id == sideGate && sideGate >= Gate.FirstSide))];
        foreach (Gate lost in gates.Except(winners))
        {
            Collect(lost, dealer, Half, Half / 2);
        }

        yield return Step;
        List<TableChip> prizes = Pay(winners, dealer);
        yield return Step;
        if (prizes.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
        }

        SendHome(winners.SelectMany(static gate => gate.Take()), Step, Half / 2);
        SendHome(prizes, Half, Half / 2);
    }

    private void Collect(Gate gate, int slot, double seconds, double fades)
    {
        if (gate.Chips.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
            Vector2 to = PlaceOf(slot);
            chips.Send(gate.Take(), _ => to, seconds, fades);
        }
    }

    // A chip for each that has won.
    private List<TableChip> Pay(IEnumerable<Gate> won, int payer)
    {
        List<TableChip> prizes = [.. won.SelectMany(gate => chips.Pay(gate, PlaceOf(payer)))];
        if (prizes.Count > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        return prizes;
    }

    private IEnumerator<Wait> showMatchSummary(List<Change> changes)
    {
        const double ChipsArePaid = 4, Beat = 0.5, AreRead = 1.5;
        yield return ChipsArePaid;
        status.Show("Tổng kết");
        if (!isPreparing)
        {
            status.StopClock();
        }

        foreach (Change change in changes)
        {
            if (change.Slot == MySlot)
            {
                PlaySound(change.Gold > 0 ? "win" : "lost");
                if (change.Gold > 0)
                {
                    SeatOf(MySlot)?.Celebrate();
                }
            }

            if (change.Gold != 0 && HasBegun(change.Slot) && Seating.InSlot(change.Slot) != null)
            {
                int seat = Seating.SeatOfSlot(change.Slot);
                Label text = earned[seat];
                text.Style = SeatLook.Change(Seats[seat].Place, change.Gold);
                text.Text = $"{change.Gold:+#,0;-#,0}";
                text.Node.Active = true;
                text.Node.ZoomTo(1.2f, Beat).With(loops: -1, backAndForth: true);
            }
        }

        yield return AreRead;
        ResultsAreRead();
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
        Node text = earned[seat].Node;
        text.StopTweens("zoom");
        (text.Zoom, text.Active) = (1, false);
    }

    private void onGameOver(IncomingMessage message)
    {
        isPlaying = false;
        bets.Keep();
        EnterState(0);
        Queue.Add(ClearGates); // when all is paid
    }

    private void ClearGates()
    {
        dish.Close();
        foreach (Gate gate in gates)
        {
            (gate.Total, gate.Own, gate.Wins) = (0, 0, false);
            if (!hasResult)
            {
                SendHome(gate.Take(), 1); // called off: nobody has won or lost
            }
        }

        Array.ForEach(buyers, static buyer => buyer.Active = false); // his sign stays until the next match
        sale = null;
        sideBets.HideNotes();
        purse.Settle();
    }
}
