namespace Korval.Games.XocDia;

/// <summary>What the player himself bets on the gates. The table shows a bet when the server has told it to everybody.</summary>
internal sealed class OwnBets(XocDiaControler table) : Component
{
    /// <summary>What the chips are worth, in table bets.</summary>
    public static readonly int[] Chips = [1, 5, 10, 20];

    private const int MostRepeated = 20, MostWithdrawals = 3;

    // In table bets by gates, in the order in which they were first chosen.
    private OrderedDictionary<int, int> bets = [], lastBets = [];
    private int chip, repeated, doubled, withdrawn;
    private bool placed, unseen;
    private Routine? latestRequest;

    // Filled in by the look.
    public readonly ChipChoice[] chips = new ChipChoice[Chips.Length];
    public Button again = null!, twice = null!, back = null!;

    protected override void OnStart() => chips[0].Node.Get<Toggle>().Checked = true;

    public void Choose(int number) => chip = number;

    /// <summary>The chosen chip goes onto a gate.</summary>
    public void Lay(int gate)
    {
        int units = Chips[chip];
        Bet(gate, units, recorded: units);
    }

    /// <summary>The player finds a bet that he has made before he went away.</summary>
    public void Resume(int gate, int units)
    {
        placed = true;
        Record(gate, units);
    }

    /// <summary>All have seen the player's latest bet: the next one can go.</summary>
    public void Seen() => unseen = false;

    /// <summary>The server has given everything back.</summary>
    public void Returned() => placed = false;

    private void Bet(int gate, int units, int recorded, Action? refused = null)
    {
        placed = true;
        Record(gate, recorded);
        int match = table.Match;
        InTurn(() => UntilDisabled.Run(SendBet(gate, units, () =>
        {
            if (match != table.Match)
            {
                return; // its chips are gone
            }

            table.gates[gate].ForgetAim();
            Record(gate, -recorded);
            placed = bets.Count > 0;
            refused?.Invoke();
            Show();
        })));
        Show();
    }

    private void Record(int gate, int units)
    {
        bets[gate] = bets.GetValueOrDefault(gate) + units;
        if (bets[gate] <= 0)
        {
            bets.Remove(gate);
        }
    }

    // One after the other, as the player meant them: no withdrawal may overtake the bets that follow it.
    private void InTurn(Func<Routine> send)
    {
        Routine? before = latestRequest;
        int match = table.Match;
        latestRequest = UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            if (before is { Done: false })
            {
                yield return before;
            }

            if (match == table.Match)
            {
                table.purse.Ask();
                yield return send();
            }
        }
    }

    // The server need not answer, and a bet that it passes over in silence holds up the next one only for a while. What is
    // still to be sent when the gates close is too late.
    private IEnumerator<Wait> SendBet(int gate, int units, Action refused)
    {
        const double Patience = 3;
        if (!table.MayBet)
        {
            refused();
            yield break;
        }

        double end = Host.Now + Patience;
        unseen = true;
        this.Send(new OutgoingRequest("BET").WriteShort(units).WriteByte(gate), waitMode: 0, lost: () =>
        {
            unseen = false;
            refused();
        });
        yield return Wait.Until(() => !unseen || !table.MayBet || Host.Now >= end);
    }

    // ---- all at once

    /// <summary>As in the match before.</summary>
    public void Again()
    {
        withdrawn = 0;
        repeated++;
        if (placed)
        {
            placed = false;
            bets = [];
            InTurn(() => TakeBack());
        }

        Repeat(lastBets, refused: () => repeated = 0);
    }

    /// <summary>As much again on each gate.</summary>
    public void Twice()
    {
        withdrawn = 0;
        doubled++;
        Repeat(bets, refused: () => doubled = 0);
    }

    // It may go beyond the limit, but is not remembered so. When none of it has been taken he can try again.
    private void Repeat(OrderedDictionary<int, int> some, Action refused)
    {
        int left = some.Count;
        foreach ((int gate, int units) in some.ToArray())
        {
            bool fits = !bets.TryGetValue(gate, out int before) || before + units <= MostRepeated;
            Bet(gate, units, recorded: fits ? units : 0, () =>
            {
                if (--left == 0)
                {
                    refused();
                }
            });
        }
    }

    /// <summary>Takes everything back.</summary>
    public void Withdraw()
    {
        OrderedDictionary<int, int> before = bets;
        long[] own = [.. table.gates.Select(static gate => gate.Own)];
        bets = [];
        Array.ForEach(table.gates, static gate => gate.Own = 0);
        InTurn(() => TakeBack(() => withdrawn++, refused: () =>
        {
            bets = before;
            foreach ((Gate gate, long gold) in table.gates.Zip(own))
            {
                gate.Own = gold;
            }

            Show();
        }));
        Show();
    }

    // What is said of it in a later match is no news.
    private Routine TakeBack(Action? granted = null, Action? refused = null)
    {
        int match = table.Match;
        return this.Ask(new("UNBET"), _ => IfSame(granted), () => IfSame(refused), wanted: () => match == table.Match);

        void IfSame(Action? settle)
        {
            if (match == table.Match)
            {
                settle?.Invoke();
            }
        }
    }

    /// <summary>What can be pressed now, and what the chips are worth.</summary>
    public void Show()
    {
        for (int i = 0; i < Chips.Length; i++)
        {
            chips[i].Worth = Chips[i] * table.BaseBet;
        }

        again.Usable = repeated == 0 && lastBets.Count > 0;
        twice.Usable = doubled == 0 && bets.Count > 0;
        back.Usable = withdrawn < MostWithdrawals && bets.Count > 0;
    }

    // ---- the match ends

    /// <summary>Its bets can be repeated in the next one.</summary>
    public void Keep()
    {
        lastBets = bets;
        Forget();
    }

    public void Forget()
    {
        bets = [];
        latestRequest = null; // the next match does not wait for it
        (repeated, doubled, withdrawn, placed) = (0, 0, 0, false);
        Show();
    }
}
