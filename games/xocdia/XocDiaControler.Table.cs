using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>The bets of all players, and the sale of a gate.</summary>
internal sealed partial class XocDiaControler
{
    /// <param name="Gate">The gate that the dealer sells: even or odd.</param>
    /// <param name="BuyerSlot">Slot of the player who has bought the gate and pays its winners; null if nobody has bought it yet.</param>
    private sealed record GateForSale(int Gate, int? BuyerSlot = null);

    private GateForSale? gateForSale;

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string attribute = message.ReadAsciiString();
        string content = message.ReadAsciiString();
        message.ReadByte();
        switch (attribute)
        {
            case "bet":
                ShowBet(slot, content);
                break;
            case "unbet":
                ShowWithdrawal(slot, content);
                break;
            case "sell_gate" when int.TryParse(content, out int gate) && gate >= 0:
                OnGateOfferedForSale(gate == Gate.Even ? Gate.Even : Gate.Odd);
                break;
            case "buy_gate" when gateForSale != null:
                gateForSale = gateForSale with { BuyerSlot = slot };
                AddParticipant(slot);
                PlaySound("raise", SoundChannel.Interface);
                ShowBuyer();
                ShowActions();
                break;
        }
    }

    // Reads bets such as "5000-1;20000-3": 5,000 Gold on gate 1 and 20,000 on gate 3. Malformed entries are skipped.
    private static IEnumerable<(long Gold, int Gate)> ReadBets(string text)
    {
        foreach (string bet in text.Split(';'))
        {
            if (bet.Split('-') is not [string amountText, string gateText])
            {
                continue;
            }

            bool isAmountValid = long.TryParse(amountText, out long gold) && gold > 0;
            bool isGateValid = int.TryParse(gateText, out int gate) && gate is >= 0 and < Gate.Count;
            if (isAmountValid && isGateValid)
            {
                yield return (gold, gate);
            }
        }
    }

    private void ShowBet(int slot, string betsText)
    {
        PlaySound("bet", SoundChannel.Interface);
        foreach ((long gold, int gate) in ReadBets(betsText).Take(1))
        {
            AddParticipant(slot);
            int units = ToUnits(gold);
            Vector2? clickedPoint = null;
            if (slot == MySlot)
            {
                balance.ApplyBetOrRefund(-gold);
                clickedPoint = bets.OnBetPlaced(gate, units);
            }

            AddBetToGate(slot, gate, gold, FlyingChipLayer.SplitIntoChips(units), clickedPoint);
        }
    }

    private int ToUnits(long gold) => BaseBet == 0 ? 1 : (int)Math.Min(int.MaxValue, gold / BaseBet);

    private void AddBetToGate(int slot, int gate, long gold, IReadOnlyList<int> chipValuesInUnits, Vector2? clickedPoint = null)
    {
        if (SeatOf(slot) == null)
        {
            return; // the table has no such slot; bets of a player who has left are still added
        }

        gates[gate].TotalBet += gold;
        gates[gate].OwnBet += slot == MySlot ? gold : 0;
        foreach (int chipUnits in chipValuesInUnits)
        {
            flyingChips.PlaceChip(gates[gate], chipUnits, slot, GetPlayerPosition(slot), chipValuesInUnits.Count == 1 ? clickedPoint : null);
        }
    }

    private void ShowWithdrawal(int slot, string betsText)
    {
        long refund = 0;
        foreach ((long gold, int gate) in ReadBets(betsText))
        {
            ReturnChips(gates[gate].TakeChips(slot), 1);
            gates[gate].TotalBet -= gold;
            refund += gold;
        }

        if (slot == MySlot)
        {
            Array.ForEach(gates, static gate => gate.OwnBet = 0);
            bets.OnBetsReturned();
            balance.ApplyBetOrRefund(refund);
        }

        Players.ExpectStakeReturn(slot, refund);
    }

    /// <summary>Lets each chip fly to the seat of its owner.</summary>
    private void ReturnChips(IEnumerable<TableChip> returnedChips, double flySeconds, double fadeSeconds = 0.5) =>
        flyingChips.FlyAndRemove(returnedChips, chip => GetPlayerPosition(chip.PlayerSlot), flySeconds, fadeSeconds);

    // Called when the dealer offers to sell even or odd. The bets on the two side gates of that gate are returned.
    private void OnGateOfferedForSale(int gate)
    {
        gateForSale = new(gate);
        status.Show(gate == Gate.Even ? "Nhà cái bán chẵn" : "Nhà cái bán lẻ");
        PlaySound("raise", SoundChannel.Interface);
        scale.EmptyPan(gate);
        long refund = 0;
        for (int sideGate = Gate.FirstSideGate + 2 * gate; sideGate < Gate.FirstSideGate + 2 * gate + 2; sideGate++)
        {
            ReturnChips(gates[sideGate].TakeChips(), 1);
            refund += gates[sideGate].OwnBet;
            gates[sideGate].TotalBet = 0;
            gates[sideGate].OwnBet = 0;
        }

        Players.ExpectStakeReturn(MySlot, refund);
        long otherPlayersBets = gates[gate].TotalBet - gates[gate].OwnBet;
        priceLabel.Text = $"Giữ cửa <color=gold>{Gate.NameOf(gate)}</color> thay nhà cái: "
            + $"ăn hoặc đền <color=gold>{AppUtil.FormatThousands(otherPlayersBets)} Gold</color>";
        UpdateSellButtons();
        ShowActions(); // shows the button for buyers: after a reconnect, the server announces the sale later than the state of the table
    }

    /// <summary>Whether the player can buy a gate now.</summary>
    internal bool CanBuyGate => !IsDealer && gateForSale is { BuyerSlot: null };

    /// <summary>
    /// Buys the gate that is for sale. At this gate, the buyer then gets the lost bets and pays the winners instead of the dealer.
    /// </summary>
    public void doBuyGate() =>
        this.SendAndWait(new OutgoingRequest("BUY_GATE").WriteByte(gateForSale?.Gate ?? -1), pressedControl: buyButton);

    /// <summary>Offers even or odd to the other players. If the number is below 0, the dealer sells no gate.</summary>
    public void doSellGate(int gate)
    {
        SetSellButtonsUsable(false);
        this.SendAndWait(new OutgoingRequest("SELL_GATE").WriteByte(gate), onRefused: UpdateSellButtons);
    }

    private void UpdateSellButtons() => SetSellButtonsUsable(CurrentState?.name == "sellGate" && gateForSale == null);

    private void SetSellButtonsUsable(bool isUsable) => Array.ForEach(sellButtons, button => button.Usable = isUsable);

    private void ShowBuyer()
    {
        for (int seat = 0; seat < Seats.Count; seat++)
        {
            bool isBuyer = gateForSale?.BuyerSlot is { } buyer && Seating.FindBySlot(buyer) != null && Seating.SeatOfSlot(buyer) == seat;
            buyerMarks[seat].Active = isBuyer;
            if (isBuyer)
            {
                boughtGateTags[seat].Show("MUA " + Gate.NameOf(gateForSale!.Gate), TagColour.Gold);
            }
            else
            {
                boughtGateTags[seat].Hide();
            }
        }
    }
}
