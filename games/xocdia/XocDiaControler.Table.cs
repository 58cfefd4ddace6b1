using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>What all see: bets, and gates that the dealer gives away.</summary>
internal sealed partial class XocDiaControler
{
    /// <param name="Gate">Even or odd.</param>
    /// <param name="Buyer">The slot of who holds it in the dealer's place, if anybody does.</param>
    private sealed record GateSale(int Gate, int? Buyer = null);

    private GateSale? sale;

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string what = message.ReadAsciiString(), content = message.ReadAsciiString();
        message.ReadByte();
        switch (what)
        {
            case "bet":
                ShowBet(slot, content);
                break;
            case "unbet":
                ShowWithdrawal(slot, content);
                break;
            case "sell_gate" when int.TryParse(content, out int gate) && gate >= 0:
                OnGateOffered(gate == Gate.Even ? Gate.Even : Gate.Odd);
                break;
            case "buy_gate" when sale != null:
                sale = sale with { Buyer = slot };
                JoinMatch(slot);
                PlaySound("raise", SoundChannel.Interface);
                ShowBuyer();
                ShowActions();
                break;
        }
    }

    // "5000-1;20000-3": so much on these gates. What does not read so is left out.
    private static IEnumerable<(long Gold, int Gate)> ReadBets(string text)
    {
        foreach (string bet in text.Split(';'))
        {
            if (bet.Split('-') is [string amount, string place] && long.TryParse(amount, out long gold) && gold > 0 && int.TryParse(place, out int gate) && gate is >= 0 and < Gate.Count)
            {
                yield return (gold, gate);
            }
        }
    }

    private void ShowBet(int slot, string content)
    {
        PlaySound("bet", SoundChannel.Interface);
        foreach ((long gold, int gate) in ReadBets(content).Take(1))
        {
            JoinMatch(slot);
            int units = UnitsOf(gold);
            Vector2? dropPoint = null;
            if (slot == MySlot)
            {
                balance.ApplyBet(-gold);
                dropPoint = bets.OnBetPlaced(gate, units);
            }

            AddBetToGate(slot, gate, gold, FlyingChipLayer.SplitIntoChips(units), dropPoint);
        }
    }

    private int UnitsOf(long gold) => BaseBet == 0 ? 1 : (int)Math.Min(int.MaxValue, gold / BaseBet);

    private void AddBetToGate(int slot, int gate, long gold, IReadOnlyList<int> units, Vector2? dropPoint = null)
    {
        if (SeatOf(slot) == null)
        {
            return; // this table has no such slot; one whose player has gone keeps his bets
        }

        gates[gate].TotalBet += gold;
        gates[gate].OwnBet += slot == MySlot ? gold : 0;
        foreach (int chip in units)
        {
            chips.PlaceChip(gates[gate], chip, slot, PositionOf(slot), units.Count == 1 ? dropPoint : null);
        }
    }

    private void ShowWithdrawal(int slot, string content)
    {
        long back = 0;
        foreach ((long gold, int gate) in ReadBets(content))
        {
            ReturnChips(gates[gate].TakeChips(slot), 1);
            gates[gate].TotalBet -= gold;
            back += gold;
        }

        if (slot == MySlot)
        {
            Array.ForEach(gates, static gate => gate.OwnBet = 0);
            bets.OnBetsReturned();
            balance.ApplyBet(back);
        }

        ExpectStakeReturn(slot, back);
    }

    /// <summary>Each chip to the seat of its owner.</summary>
    private void ReturnChips(IEnumerable<TableChip> returnedChips, double seconds, double fadeSeconds = 0.5) => chips.Send(returnedChips, chip => PositionOf(chip.Slot), seconds, fadeSeconds);

    // What lies on the small gates of that side goes back.
    private void OnGateOffered(int gate)
    {
        sale = new(gate);
        status.Show(gate == Gate.Even ? "Nhà cái bán chẵn" : "Nhà cái bán lẻ");
        PlaySound("raise", SoundChannel.Interface);
        scale.EmptyPan(gate);
        long back = 0;
        for (int side = Gate.FirstSideGate + 2 * gate; side < Gate.FirstSideGate + 2 * gate + 2; side++)
        {
            ReturnChips(gates[side].TakeChips(), 1);
            back += gates[side].OwnBet;
            (gates[side].TotalBet, gates[side].OwnBet) = (0, 0);
        }

        ExpectStakeReturn(MySlot, back);
        long others = gates[gate].TotalBet - gates[gate].OwnBet;
        price.Text = $"Giữ cửa <color=gold>{Gate.NameOf(gate)}</color> thay nhà cái: ăn hoặc đền <color=gold>{AppUtil.FormatThousands(others)} Gold</color>";
        UpdateSellButtons();
        ShowActions(); // who comes back hears of the sale after he has found the table
    }

    /// <summary>A gate waits for somebody who holds it.</summary>
    internal bool CanBuyGate => !IsDealer && sale is { Buyer: null };

    /// <summary>The player takes the dealer's place at the gate that is for sale.</summary>
    public void doBuyGate() => this.SendAndWait(new OutgoingRequest("BUY_GATE").WriteByte(sale?.Gate ?? -1), pressed: buy);

    /// <summary>The dealer gives a gate away, or none.</summary>
    public void doSellGate(int gate)
    {
        SetSellButtonsUsable(false);
        this.SendAndWait(new OutgoingRequest("SELL_GATE").WriteByte(gate), onRefused: UpdateSellButtons);
    }

    private void UpdateSellButtons() => SetSellButtonsUsable(CurrentState?.name == "sellGate" && sale == null);

    private void SetSellButtonsUsable(bool isUsable) => Array.ForEach(sell, button => button.Usable = isUsable);

    private void ShowBuyer()
    {
        for (int seat = 0; seat < Seats.Count; seat++)
        {
            bool buys = sale?.Buyer is { } buyer && Seating.FindBySlot(buyer) != null && Seating.SeatOfSlot(buyer) == seat;
            buyerMarks[seat].Active = buys;
            if (buys)
            {
                boughtTags[seat].Show("MUA " + Gate.NameOf(sale!.Gate), TagColour.Gold);
            }
            else
            {
                boughtTags[seat].Hide();
            }
        }
    }
}
