using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>What all see: bets, and gates that the dealer gives away.</summary>
internal sealed partial class XocDiaControler
{
    /// <param name="Gate">Even or odd.</param>
    /// <param name="Buyer">The slot of who holds it in the dealer's place, if anybody does.</param>
    private sealed record Sale(int Gate, int? Buyer = null);

    private Sale? sale;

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
                Sell(gate == Gate.Even ? Gate.Even : Gate.Odd);
                break;
            case "buy_gate" when sale != null:
                sale = sale with { Buyer = slot };
                TakePart(slot);
                PlaySound("raise", SoundChannel.Interface);
                ShowBuyer();
                ShowActs();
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
            TakePart(slot);
            int units = UnitsOf(gold);
            Vector2? aim = null;
            if (slot == MySlot)
            {
                purse.Move(-gold);
                aim = bets.Lies(gate, units);
            }

            LayBet(slot, gate, gold, ChipFlights.Split(units), aim);
        }
    }

    private int UnitsOf(long gold) => BaseBet == 0 ? 1 : (int)Math.Min(int.MaxValue, gold / BaseBet);

    private void LayBet(int slot, int gate, long gold, IReadOnlyList<int> units, Vector2? aim = null)
    {
        if (SeatOf(slot) == null)
        {
            return; // this table has no such slot; one whose player has gone keeps his bets
        }

        gates[gate].Total += gold;
        gates[gate].Own += slot == MySlot ? gold : 0;
        foreach (int chip in units)
        {
            chips.Lay(gates[gate], chip, slot, PlaceOf(slot), units.Count == 1 ? aim : null);
        }
    }

    private void ShowWithdrawal(int slot, string content)
    {
        long back = 0;
        foreach ((long gold, int gate) in ReadBets(content))
        {
            SendHome(gates[gate].Take(slot), 1);
            gates[gate].Total -= gold;
            back += gold;
        }

        if (slot == MySlot)
        {
            Array.ForEach(gates, static gate => gate.Own = 0);
            bets.Returned();
            purse.Move(back);
        }

        ExpectStake(slot, back);
    }

    /// <summary>Each chip to the seat of its owner.</summary>
    private void SendHome(IEnumerable<TableChip> some, double seconds, double fades = 0.5) => chips.Send(some, chip => PlaceOf(chip.Slot), seconds, fades);

    // What lies on the small gates of that side goes back.
    private void Sell(int gate)
    {
        sale = new(gate);
        status.Show(gate == Gate.Even ? "Nhà cái bán chẵn" : "Nhà cái bán lẻ");
        PlaySound("raise", SoundChannel.Interface);
        scale.Empty(gate);
        long back = 0;
        for (int side = Gate.FirstSide + 2 * gate; side < Gate.FirstSide + 2 * gate + 2; side++)
        {
            SendHome(gates[side].Take(), 1);
            back += gates[side].Own;
            (gates[side].Total, gates[side].Own) = (0, 0);
        }

        ExpectStake(MySlot, back);
        long others = gates[gate].Total - gates[gate].Own;
        price.Text = $"Giữ cửa <color=gold>{Gate.NameOf(gate)}</color> thay nhà cái: ăn hoặc đền <color=gold>{AppUtil.FormatThousands(others)} Gold</color>";
        ShowSale();
        ShowActs(); // who comes back hears of the sale after he has found the table
    }

    /// <summary>A gate waits for somebody who holds it.</summary>
    internal bool MayBuy => !IsDealer && sale is { Buyer: null };

    /// <summary>The player takes the dealer's place at the gate that is for sale.</summary>
    public void doBuyGate() => this.Ask(new OutgoingRequest("BUY_GATE").WriteByte(sale?.Gate ?? -1), pressed: buy);

    /// <summary>The dealer gives a gate away, or none.</summary>
    public void doSellGate(int gate)
    {
        SetSelling(false);
        this.Ask(new OutgoingRequest("SELL_GATE").WriteByte(gate), refused: ShowSale);
    }

    private void ShowSale() => SetSelling(CurrentState?.name == "sellGate" && sale == null);

    private void SetSelling(bool on) => Array.ForEach(sell, button => button.Usable = on);

    private void ShowBuyer()
    {
        for (int seat = 0; seat < Seats.Count; seat++)
        {
            bool buys = sale?.Buyer is { } buyer && Seating.InSlot(buyer) != null && Seating.SeatOfSlot(buyer) == seat;
            buyers[seat].Active = buys;
            if (buys)
            {
                bought[seat].Show("MUA " + Gate.NameOf(sale!.Gate), TagColour.Gold);
            }
            else
            {
                bought[seat].Hide();
            }
        }
    }
}
