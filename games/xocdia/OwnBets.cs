using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>
/// What the player himself bets on the gates. All that he wants goes out at once and is decided in that order; the table shows
/// a bet when the server has told everybody of it.
/// </summary>
internal sealed class OwnBets(XocDiaControler table) : Component
{
    /// <summary>What the chips are worth, in table bets.</summary>
    public static readonly int[] ChipUnits = [1, 5, 10, 20];

    private const int MaxRepeatedUnits = 20, MaxWithdrawals = 3;

    /// <summary>What the server has still to decide.</summary>
    private abstract class Request;

    private sealed class Bet(int gate, int units) : Request
    {
        public int Gate => gate;
        public int Units => units;

        /// <summary>It may go beyond the limit, but is not remembered so.</summary>
        public bool IsRepeated { get; init; }

        /// <summary>Where the player has let his chip go.</summary>
        public Vector2? DropPoint { get; init; }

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
    private OrderedDictionary<int, int> placedBets = [], lastBets = [];
    private readonly List<Request> pendingRequests = [];
    private int chip, repeatCount, doubleCount, withdrawalCount;

    // Filled in by the look.
    public readonly ChipChoice[] chips = new ChipChoice[ChipUnits.Length];
    public Button repeatButton = null!, doubleButton = null!, back = null!;

    protected override void OnStart() => chips[0].Node.Get<Toggle>().Checked = true;

    public void SelectChip(int number) => chip = number;

    /// <summary>The server has still to decide something.</summary>
    public bool HasPendingRequests => pendingRequests.Count > 0;

    /// <summary>What will lie there if the server grants all that is under way.</summary>
    private OrderedDictionary<int, int> ExpectedBets
    {
        get
        {
            OrderedDictionary<int, int> bets = new(placedBets);
            foreach (Request request in pendingRequests)
            {
                if (request is Bet bet)
                {
                    AddBet(bets, bet);
                }
                else
                {
                    bets.Clear();
                }
            }

            return bets;
        }
    }

    private static void AddBet(OrderedDictionary<int, int> bets, Bet bet)
    {
        int before = bets.GetValueOrDefault(bet.Gate), sum = before + bet.Units;
        bets[bet.Gate] = bet.IsRepeated && before > 0 && sum > MaxRepeatedUnits ? before : sum;
    }

    // ---- what the player wants

    /// <summary>The chosen chip goes onto a gate.</summary>
    public void PlaceChip(int gate) => Send(new Bet(gate, ChipUnits[chip]) { DropPoint = table.gates[gate].TakeDropPoint() });

    // The server need not say that it grants it, as it tells everybody.
    private void Send(Bet bet)
    {
        pendingRequests.Add(bet);
        this.Send(new OutgoingRequest("BET").WriteShort(bet.Units).WriteByte(bet.Gate), waitMode: 0, isGranted: () => !pendingRequests.Contains(bet), onFailed: () => OnRefused(bet));
        Show();
    }

    /// <summary>As in the match before.</summary>
    public void RepeatLastBets()
    {
        withdrawalCount = 0;
        repeatCount++;
        if (placedBets.Count + pendingRequests.Count > 0)
        {
            Send(new Withdrawal());
        }

        PlaceBets(lastBets, onRefused: () => repeatCount = 0);
    }

    /// <summary>As much again on each gate.</summary>
    public void DoubleBets()
    {
        withdrawalCount = 0;
        doubleCount++;
        PlaceBets(ExpectedBets, onRefused: () => doubleCount = 0);
    }

    // When the server takes none of it the player can try again.
    private void PlaceBets(OrderedDictionary<int, int> betsByGate, Action onRefused)
    {
        int left = betsByGate.Count;
        foreach ((int gate, int units) in betsByGate)
        {
            Send(new Bet(gate, units) { IsRepeated = true, Refused = OnBetRefused });
        }

        void OnBetRefused()
        {
            if (--left == 0)
            {
                onRefused();
            }
        }
    }

    /// <summary>Takes everything back.</summary>
    public void WithdrawBets() => Send(new Withdrawal { HidesStakes = true }, () => withdrawalCount++);

    private void Send(Withdrawal withdrawal, Action? onGranted = null)
    {
        int match = table.ClearCount;
        pendingRequests.Add(withdrawal);
        this.Send(new("UNBET"), _ =>
        {
            if (match == table.ClearCount)
            {
                onGranted?.Invoke();
                if (placedBets.Count == 0)
                {
                    SettleRequests(pendingRequests.IndexOf(withdrawal) + 1); // there was nothing to tell anybody of
                }

                Show();
            }
        }, onFailed: () => OnRefused(withdrawal));
        Show();
    }

    // ---- what the server decides

    // A refused withdrawal leaves everything as it was, a refused bet what has been laid since then.
    private void OnRefused(Request request)
    {
        if (pendingRequests.Remove(request)) // else it was one of an earlier match
        {
            (request as Bet)?.Refused?.Invoke();
        }

        Show();
    }

    /// <summary>Everybody has been told of a bet of the player's, which he may have made before he went away.</summary>
    /// <returns>Where he has let the chip go, if he did.</returns>
    public Vector2? OnBetPlaced(int gate, int units)
    {
        int told = pendingRequests.FindIndex(request => request is Bet bet && bet.Gate == gate && bet.Units == units);
        Bet lies = told < 0 ? new(gate, units) : (Bet)pendingRequests[told];
        SettleRequests(told);
        pendingRequests.Remove(lies);
        AddBet(placedBets, lies);
        Show();
        return lies.DropPoint;
    }

    /// <summary>Everybody has been told that the player has got his bets back.</summary>
    public void OnBetsReturned()
    {
        placedBets = [];
        SettleRequests(pendingRequests.FindIndex(static request => request is Withdrawal) + 1);
        Show();
    }

    // What was sent before something that is decided is decided, too. A bet of which nothing has been said is not there.
    private void SettleRequests(int count)
    {
        bool isMissing = false;
        foreach (Request request in pendingRequests.Take(count))
        {
            isMissing = request is Bet;
            placedBets = isMissing ? placedBets : [];
        }

        pendingRequests.RemoveRange(0, Math.Max(0, count));
        if (isMissing)
        {
            Host.Get<AppUtil>().ShowMessage("Nhà cái không nhận hết cược của bạn.");
        }
    }

    /// <summary>What can be pressed now, what waits for the server, and what the chips are worth.</summary>
    public void Show()
    {
        for (int i = 0; i < ChipUnits.Length; i++)
        {
            chips[i].Value = ChipUnits[i] * table.BaseBet;
        }

        int wanted = ExpectedBets.Count;
        repeatButton.Usable = repeatCount == 0 && lastBets.Count > 0;
        doubleButton.Usable = doubleCount == 0 && wanted > 0;
        back.Usable = withdrawalCount < MaxWithdrawals && wanted > 0;
        foreach (Gate gate in table.gates)
        {
            gate.IsBetPending = pendingRequests.Exists(request => request is Bet bet && bet.Gate == gate.Id);
            gate.HidesOwnBet = pendingRequests.Exists(static request => request is Withdrawal { HidesStakes: true });
        }
    }

    // ---- the match ends

    /// <summary>Its bets can be repeated in the next one.</summary>
    public void SaveLastBets()
    {
        SettleRequests(pendingRequests.Count);
        lastBets = placedBets;
        ClearBets();
    }

    public void ClearBets()
    {
        placedBets = [];
        pendingRequests.Clear();
        (repeatCount, doubleCount, withdrawalCount) = (0, 0, 0);
        Show();
    }
}
