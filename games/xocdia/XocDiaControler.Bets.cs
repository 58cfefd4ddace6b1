namespace Korval.Games.XocDia;

/// <summary>What the player asks for. The table shows a bet when the server has told it to everybody.</summary>
public sealed partial class XocDiaControler
{
    /// <summary>What the chips are worth, in table bets.</summary>
    internal static readonly int[] chipMultipliers = [1, 5, 10, 20];

    private const int MostRepeated = 20, MostWithdrawals = 3;
    private static readonly string[] bettingActs = ["rebet", "betx2", "unbet"];

    // In table bets by gates, in the order in which they were first chosen.
    private OrderedDictionary<int, int> myRoundBets = [], lastRoundBets = [];
    private int selectedChip, unbetCount, rebetCount, doubleCount;
    private bool betPlaced;
    private Routine? latestRequest;

    private void SetUpBets()
    {
        for (int i = 0; i < gates.Length; i++)
        {
            int gate = i;
            Press("gate" + gate, () => doBet(gate));
        }

        foreach (string act in (string[])[.. bettingActs, "buyGate"])
        {
            Press(act, () => doAction(act));
        }

        Press("sellEven", () => doSellGate(Gate.Even));
        Press("sellOdd", () => doSellGate(Gate.Odd));
        Press("sellNone", () => doSellGate(-1));
        Node.Get<Toggle>("chip0").Checked = true;
    }

    /// <summary>The chosen chip goes onto a gate.</summary>
    public void doBet(int gate)
    {
        int units = chipMultipliers[selectedChip];
        Bet(gate, units, recorded: units);
    }

    // A repeated bet may go beyond the limit, but is not remembered so.
    private void doBet(int gate, int units)
    {
        bool fits = !myRoundBets.TryGetValue(gate, out int before) || before + units <= MostRepeated;
        Bet(gate, units, recorded: fits ? units : 0);
    }

    private void Bet(int gate, int units, int recorded)
    {
        betPlaced = true;
        Record(gate, recorded);
        Request(new OutgoingRequest("BET").WriteShort(units).WriteByte(gate), refused: () =>
        {
            gates[gate].ForgetAim();
            Record(gate, -recorded);
            betPlaced = myRoundBets.Count > 0;
            ShowBets();
        });
        ShowBets();
    }

    private void Record(int gate, int units)
    {
        myRoundBets[gate] = myRoundBets.GetValueOrDefault(gate) + units;
        if (myRoundBets[gate] <= 0)
        {
            myRoundBets.Remove(gate);
        }
    }

    // One after the other, as the player meant them: no withdrawal may overtake the bets that follow it.
    private void Request(OutgoingRequest request, Action? granted = null, Action? refused = null)
    {
        Routine? before = latestRequest;
        latestRequest = UntilDisabled.Run(Send());

        IEnumerator<Wait> Send()
        {
            if (before is { Done: false })
            {
                yield return before;
            }

            yield return this.Ask(request, _ => granted?.Invoke(), refused);
        }
    }

    public void changeBet(int chip) => selectedChip = chip;

    /// <summary>"rebet" bets as in the match before, "betx2" as much again, "unbet" takes all back; "buyGate" takes the dealer's place at a gate.</summary>
    public void doAction(string action)
    {
        switch (action)
        {
            case "rebet":
                unbetCount = 0;
                if (rebetCount == 0 && lastRoundBets.Count > 0)
                {
                    Rebet();
                }

                break;
            case "betx2":
                unbetCount = 0;
                if (doubleCount == 0)
                {
                    doubleCount++;
                    Repeat(myRoundBets);
                }

                break;
            case "unbet" when unbetCount < MostWithdrawals:
                Withdraw();
                break;
            case "buyGate":
                Node.Get<Button>("buyGate").Waiting = true;
                Request(new OutgoingRequest("BUY_GATE").WriteByte(sale?.Gate ?? -1), EndWait, EndWait);
                break;
        }

        ShowBets();

        void EndWait() => Node.Get<Button>("buyGate").Waiting = false;
    }

    private void Rebet()
    {
        rebetCount++;
        if (betPlaced)
        {
            betPlaced = false;
            myRoundBets = [];
            Request(new("UNBET"));
        }

        Repeat(lastRoundBets);
    }

    private void Repeat(OrderedDictionary<int, int> bets)
    {
        foreach ((int gate, int units) in bets.ToArray())
        {
            doBet(gate, units);
        }
    }

    private void Withdraw()
    {
        OrderedDictionary<int, int> bets = myRoundBets;
        long[] own = [.. gates.Select(static gate => gate.Own)];
        myRoundBets = [];
        Array.ForEach(gates, static gate => gate.Own = 0);
        Request(new("UNBET"), granted: () => unbetCount++, refused: () =>
        {
            myRoundBets = bets;
            for (int i = 0; i < gates.Length; i++)
            {
                gates[i].Own = own[i];
            }

            ShowBets();
        });
    }

    /// <summary>The dealer gives a gate away, or none.</summary>
    public void doSellGate(int gate)
    {
        SetSelling(false);
        Request(new OutgoingRequest("SELL_GATE").WriteByte(gate), refused: ShowSale);
    }

    // ---- what can be pressed

    private void ShowBets()
    {
        for (int i = 0; i < chipMultipliers.Length; i++)
        {
            Node.Get<Label>($"chip{i}/sum").Text = baseBet == 0 ? "" : AppUtil.FormatThousands(chipMultipliers[i] * baseBet);
        }

        Node.Get<Button>("rebet").Usable = rebetCount == 0 && lastRoundBets.Count > 0;
        Node.Get<Button>("betx2").Usable = doubleCount == 0 && myRoundBets.Count > 0;
        Node.Get<Button>("unbet").Usable = unbetCount < MostWithdrawals && myRoundBets.Count > 0;
    }

    private void ShowSale() => SetSelling(CurrentState?.name == "sellGate" && sale == null);

    private void SetSelling(bool on)
    {
        foreach (string button in (string[])["sellEven", "sellOdd", "sellNone"])
        {
            Node.Get<Button>(button).Usable = on;
        }
    }

    /// <summary>The match is over: its bets can be repeated in the next one.</summary>
    private void KeepBets()
    {
        lastRoundBets = myRoundBets;
        ForgetBets();
    }

    private void ForgetBets()
    {
        myRoundBets = [];
        (unbetCount, rebetCount, doubleCount, betPlaced) = (0, 0, 0, false);
    }
}
