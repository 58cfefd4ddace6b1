using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The board with its six gates. Chips fly between the gates and the players' seats.</summary>
internal sealed class Board(Seating seating, FlyingChipLayer flyingChips) : Component
{
    private readonly Gate[] gates = [.. Enumerable.Range(0, Gate.Count).Select(static id => new Gate(id))];

    public IReadOnlyList<Gate> Gates => gates;

    /// <summary>The bets of the player on all gates, in Gold.</summary>
    public long OwnBet => gates.Sum(static gate => gate.OwnBet);

    /// <summary>Whether the player can bet now.</summary>
    public bool IsOpen { set => Array.ForEach(gates, gate => gate.IsOpen = value); }

    /// <param name="gateClicked">Called with the gate and the clicked point; the point is null if a key was used.</param>
    public Node MakeNode(Action<int, Vector2?> gateClicked) =>
        Ui.Picture("board", OnCanvas(315, 474, 1075, 361), "xocdia/board", null,
            [.. gates.Select(gate => gate.MakeNode(clicked: point => gateClicked(gate.Id, point)))])
            .With(this);

    // Returns the side gates of even or odd: the exact results that belong to it.
    private Gate[] GetSideGates(int gate) => gate == Gate.Even
        ? [gates[Gate.FourWhite], gates[Gate.FourRed]]
        : [gates[Gate.ThreeWhite], gates[Gate.ThreeRed]];

    /// <summary>Returns the most that the dealer may have to pay if even (or odd) wins. Only one of its side gates can win, too.</summary>
    public long GetMaxPayout(int gate) => gates[gate].Payout + GetSideGates(gate).Max(static sideGate => sideGate.Payout);

    // ---- bets

    /// <summary>Adds a player's bet, even if the player has left the table meanwhile.</summary>
    /// <param name="chipValuesInUnits">The chips of the bet, as multiples of the table's bet.</param>
    /// <param name="clickedPoint">Where the player wants the chip to lie. Several chips are distributed at random.</param>
    public void AddBet(int slot, GateBet bet, IReadOnlyList<int> chipValuesInUnits, Vector2? clickedPoint)
    {
        const int MaxChipsPerGate = 200; // nobody would notice more chips
        if (seating.SeatOfSlot(slot) < 0)
        {
            return; // the table has no such slot
        }

        Gate gate = gates[bet.Gate];
        gate.AddBet(bet.Gold, isOwn: slot == seating.MySlot);
        foreach (int units in chipValuesInUnits.Take(MaxChipsPerGate - gate.Pile.Chips.Count))
        {
            gate.Pile.Add(flyingChips.Throw(gate.Pile, units, slot, slot, chipValuesInUnits.Count == 1 ? clickedPoint : null));
        }
    }

    /// <summary>Returns a player's chips.</summary>
    public void WithdrawBets(int slot, IEnumerable<GateBet> bets)
    {
        foreach (GateBet bet in bets)
        {
            ReturnChips(gates[bet.Gate].Pile.Take(slot), 1);
            gates[bet.Gate].RemoveBet(bet.Gold);
        }

        if (slot == seating.MySlot)
        {
            Array.ForEach(gates, static gate => gate.RemoveOwnBet());
        }
    }

    /// <summary>Returns the bets on the side gates of even or odd to all players.</summary>
    /// <returns>The Gold that the player gets back.</returns>
    public long ReturnSideGateBets(int gate)
    {
        long refund = 0;
        foreach (Gate sideGate in GetSideGates(gate))
        {
            ReturnChips(sideGate.Pile.Take(), 1);
            refund += sideGate.OwnBet;
            sideGate.RemoveAllBets();
        }

        return refund;
    }

    private void ReturnChips(IEnumerable<TableChip> chips, double flySeconds, double fadeSeconds = 0.5) =>
        flyingChips.FlyAndRemove(chips, recipientSlot: null, flySeconds, fadeSeconds);

    // ---- the result

    public void ShowWinningGates(IReadOnlyList<Gate> winningGates, GateOffer? soldGate)
    {
        Array.ForEach(gates, gate => gate.ShowResult(winningGates.Contains(gate)));

        // Bets on a sold gate win nothing if nobody has bought it. Neither does the buyer's own bet.
        int? unpaidGate = (soldGate?.BuyerSlot ?? seating.MySlot) == seating.MySlot ? soldGate?.Gate : null;
        if (winningGates.Any(gate => gate.OwnBet > 0 && gate.Id != unpaidGate))
        {
            PlaySound("win_line_1");
        }
    }

    /// <summary>Moves the chips: first those on a sold gate, then the losing ones to the dealer, then prizes to the winners.</summary>
    /// <param name="status">Shows that nobody has bought the sold gate.</param>
    public IEnumerator<Wait> PayOut(Gate[] winningGates, GateOffer? soldGate, int dealerSlot, StatusLine status)
    {
        const double CoinsVisibleSeconds = 1, HalfStepSeconds = 0.5, StepSeconds = 1;
        yield return CoinsVisibleSeconds;

        if (soldGate != null)
        {
            Gate gate = gates[soldGate.Gate];
            if (soldGate.BuyerSlot is not { } buyer)
            {
                // The bets are returned even if the gate has won.
                status.Show($"Không ai mua {(gate.Id == Gate.Even ? "chẵn" : "lẻ")}, trả lại cược");
                ReturnChips(gate.Pile.Take(), HalfStepSeconds);
            }
            else if (!winningGates.Contains(gate))
            {
                CollectChips(gate, buyer, StepSeconds, HalfStepSeconds);
            }
            else
            {
                List<TableChip> prize = PayWinners([gate], buyer);
                yield return HalfStepSeconds;
                ReturnChips([.. gate.Pile.Take(), .. prize], StepSeconds);
            }

            yield return HalfStepSeconds;
        }

        yield return StepSeconds;
        foreach (Gate losingGate in gates.Except(winningGates))
        {
            CollectChips(losingGate, dealerSlot, HalfStepSeconds, HalfStepSeconds / 2);
        }

        yield return StepSeconds;
        List<TableChip> prizes = PayWinners(winningGates, dealerSlot);
        yield return StepSeconds;
        if (prizes.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
        }

        ReturnChips(winningGates.SelectMany(static gate => gate.Pile.Take()), StepSeconds, HalfStepSeconds / 2);
        ReturnChips(prizes, HalfStepSeconds, HalfStepSeconds / 2);
    }

    private void CollectChips(Gate gate, int collectorSlot, double flySeconds, double fadeSeconds)
    {
        if (gate.Pile.Chips.Count > 0)
        {
            PlaySound("raise", SoundChannel.Interface);
            flyingChips.FlyAndRemove(gate.Pile.Take(), collectorSlot, flySeconds, fadeSeconds);
        }
    }

    // Throws prizes onto the winning gates: another chip of the same value for each chip that lies there.
    private List<TableChip> PayWinners(Gate[] winningGates, int payerSlot)
    {
        List<TableChip> prizes = [];
        foreach (ChipPile pile in winningGates.Select(static gate => gate.Pile))
        {
            foreach (TableChip chip in pile.Chips)
            {
                TableChip prize = flyingChips.Throw(pile, chip.Units, chip.PlayerSlot, payerSlot);
                prize.Node.Scale = new(pile.ChipScale);
                prizes.Add(prize);
            }
        }

        if (prizes.Count > 0)
        {
            PlaySound("bet", SoundChannel.Interface);
        }

        return prizes;
    }

    /// <summary>Removes the bets of the last match.</summary>
    /// <param name="returnsChips">Whether the chips that still lie on the gates fly back to their owners.</param>
    public void EndMatch(bool returnsChips)
    {
        foreach (Gate gate in gates)
        {
            gate.RemoveAllBets();
            gate.ShowResult(hasWon: false);
            if (returnsChips)
            {
                ReturnChips(gate.Pile.Take(), 1);
            }
        }
    }

    /// <summary>Removes all bets and chips immediately.</summary>
    public void Clear()
    {
        flyingChips.Clear();
        EndMatch(returnsChips: false);
        Array.ForEach(gates, static gate => gate.Pile.Clear());
    }
}
