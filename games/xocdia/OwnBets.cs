using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>
/// What the player himself bets on the gates. All that he wants goes out at once and is decided in that order; the table shows
/// a bet when the server has told everybody of it.
/// </summary>
internal sealed class OwnBets(XocDiaControler table) : Component
{
    /// <summary>What the chips are worth, in table bets.</summary>
    public static readonly int[] Chips = [1, 5, 10, 20];

    private const int MostRepeated = 20, MostWithdrawals = 3;

    /// <summary>What the server has still to decide.</summary>
    private abstract class Request;

    private sealed class Bet(int gate, int units) : Request
    {
        public int Gate => gate;
        public int Units => units;

        /// <summary>It may go beyond the limit, but is not remembered so.</summary>
        public bool IsRepeated { get; init; }

        /// <summary>Where the player has let his chip go.</summary>
        public Vector2? Aim { get; init; }

        /// <summary>Told when the server does not take it.</summary>
        public Action? Refused { get; init; }
    }

    /// <summary>Everything that was laid before is to come back.</summary>
    private sealed class Withdrawal : Request
    {
        /// <summary>The player sees none of it any more, whatever is still told of bets before it.</summary>
        public bool HidesStakes { get; init; }
    }

    // In table bets by gates, in the order in which they were first chosen.
    private OrderedDictionary<int, int> laid = [], lastBets = [];
    private readonly List<Request> underWay = [];
    private int chip, repeated, doubled, withdrawn;

    // Filled in by the look.
    public readonly ChipChoice[] chips = new ChipChoice[Chips.Length];
    public Button again = null!, twice = null!, back = null!;

    protected override void OnStart() => chips[0].Node.Get<Toggle>().Checked = true;

    public void Choose(int number) => chip = number;

    /// <summary>The server has still to decide something.</summary>
    public bool AreUnderWay => underWay.Count > 0;

    /// <summary>What will lie there if the server grants all that is under way.</summary>
    private OrderedDictionary<int, int> Wanted
    {
        get
        {
            OrderedDictionary<int, int> bets = new(laid);
            foreach (Request request in underWay)
            {
                if (request is Bet bet)
                {
                    Record(bets, bet);
                }
                else
                {
                    bets.Clear();
                }
            }

            return bets;
        }
    }

    private static void Record(OrderedDictionary<int, int> bets, Bet bet)
    {
        int before = bets.GetValueOrDefault(bet.Gate), sum = before + bet.Units;
        bets[bet.Gate] = bet.IsRepeated && before > 0 && sum > MostRepeated ? before : sum;
    }

    // ---- what the player wants

    /// <summary>The chosen chip goes onto a gate.</summary>
    public void Lay(int gate) => Send(new Bet(gate, Chips[chip]) { Aim = table.gates[gate].TakeAim() });

    // The server need not say that it grants it, as it tells everybody.
    private void Send(Bet bet)
    {
        underWay.Add(bet);
        this.Send(new OutgoingRequest("BET").WriteShort(bet.Units).WriteByte(bet.Gate), waitMode: 0, settled: () => !underWay.Contains(bet), lost: () => Refuse(bet));
        Show();
    }

    /// <summary>As in the match before.</summary>
    public void Again()
    {
        withdrawn = 0;
        repeated++;
        if (laid.Count + underWay.Count > 0)
        {
            Send(new Withdrawal());
        }

        Repeat(lastBets, refused: () => repeated = 0);
    }

    /// <summary>As much again on each gate.</summary>
    public void Twice()
    {
        withdrawn = 0;
        doubled++;
        Repeat(Wanted, refused: () => doubled = 0);
    }

    // When the server takes none of it the player can try again.
    private void Repeat(OrderedDictionary<int, int> some, Action refused)
    {
        int left = some.Count;
        foreach ((int gate, int units) in some)
        {
            Send(new Bet(gate, units) { IsRepeated = true, Refused = Refuse });
        }

        void Refuse()
        {
            if (--left == 0)
            {
                refused();
            }
        }
    }

    /// <summary>Takes everything back.</summary>
    public void Withdraw() => Send(new Withdrawal { HidesStakes = true }, () => withdrawn++);

    private void Send(Withdrawal all, Action? granted = null)
    {
        int match = table.Match;
        underWay.Add(all);
        this.Send(new("UNBET"), _ =>
        {
            if (match == table.Match)
            {
                granted?.Invoke();
                if (laid.Count == 0)
                {
                    Settle(underWay.IndexOf(all) + 1); // there was nothing to tell anybody of
                }

                Show();
            }
        }, lost: () => Refuse(all));
        Show();
    }

    // ---- what the server decides

    // A refused withdrawal leaves everything as it was, a refused bet what has been laid since then.
    private void Refuse(Request request)
    {
        if (underWay.Remove(request)) // else it was one of an earlier match
        {
            (request as Bet)?.Refused?.Invoke();
        }

        Show();
    }

    /// <summary>Everybody has been told of a bet of the player's, which he may have made before he went away.</summary>
    /// <returns>Where he has let the chip go, if he did.</returns>
    public Vector2? Lies(int gate, int units)
    {
        int told = underWay.FindIndex(request => request is Bet bet && bet.Gate == gate && bet.Units == units);
        Bet lies = told < 0 ? new(gate, units) : (Bet)underWay[told];
        Settle(told);
        underWay.Remove(lies);
        Record(laid, lies);
        Show();
        return lies.Aim;
    }

    /// <summary>Everybody has been told that the player has got his bets back.</summary>
    public void Returned()
    {
        laid = [];
        Settle(underWay.FindIndex(static request => request is Withdrawal) + 1);
        Show();
    }

    // What was sent before something that is decided is decided, too. A bet of which nothing has been said is not there.
    private void Settle(int count)
    {
        bool isMissing = false;
        foreach (Request request in underWay.Take(count))
        {
            isMissing = request is Bet;
            laid = isMissing ? laid : [];
        }

        underWay.RemoveRange(0, Math.Max(0, count));
        if (isMissing)
        {
            Host.Get<AppUtil>().ShowMessage("Nhà cái không nhận hết cược của bạn.");
        }
    }

    /// <summary>What can be pressed now, what waits for the server, and what the chips are worth.</summary>
    public void Show()
    {
        for (int i = 0; i < Chips.Length; i++)
        {
            chips[i].Worth = Chips[i] * table.BaseBet;
        }

        int wanted = Wanted.Count;
        again.Usable = repeated == 0 && lastBets.Count > 0;
        twice.Usable = doubled == 0 && wanted > 0;
        back.Usable = withdrawn < MostWithdrawals && wanted > 0;
        foreach (Gate gate in table.gates)
        {
            gate.IsAwaited = underWay.Exists(request => request is Bet bet && bet.Gate == gate.Id);
            gate.HidesOwn = underWay.Exists(static request => request is Withdrawal { HidesStakes: true });
        }
    }

    // ---- the match ends

    /// <summary>Its bets can be repeated in the next one.</summary>
    public void Keep()
    {
        Settle(underWay.Count);
        lastBets = laid;
        Forget();
    }

    public void Forget()
    {
        laid = [];
        underWay.Clear();
        (repeated, doubled, withdrawn) = (0, 0, 0);
        Show();
    }
}
