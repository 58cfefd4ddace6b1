using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>
/// The player's own bets on the gates. Requests are sent immediately, and the server decides them in the order in which they were
/// sent. A bet appears on the table when the server announces it to all players.
/// </summary>
internal sealed class OwnBets(XocDiaControler table) : Component
{
    /// <summary>Values of the chips, as multiples of the table's bet.</summary>
    public static readonly int[] ChipValuesInUnits = [1, 5, 10, 20];

    private const int MaxRepeatedUnits = 20, MaxWithdrawals = 3;

    /// <summary>A request that the server has not decided yet.</summary>
    private abstract class Request;

    private sealed class Bet(int gate, int units) : Request
    {
        public int Gate => gate;
        public int Units => units;

        /// <summary>
        /// Whether the bet repeats or doubles earlier bets. Such a bet is sent even if the player then has more than 20 units on the gate,
        /// but the additional units are not repeated in the next match.
        /// </summary>
        public bool IsRepeated { get; init; }

        /// <summary>The point on the canvas that the player clicked, where the chip will lie; null if a key was used.</summary>
        public Vector2? ClickedPoint { get; init; }

        /// <summary>Called when the server refuses the bet.</summary>
        public Action? Refused { get; init; }
    }

    /// <summary>A request to take back all earlier bets.</summary>
    private sealed class Withdrawal : Request
    {
        /// <summary>Whether the player's bets are hidden while the server has not decided the request.</summary>
        public bool HidesBets { get; init; }
    }

    // Bets by gate, as multiples of the table's bet, in the order in which the player first bet on the gates.
    private OrderedDictionary<int, int> placedBets = [], lastBets = [];
    private readonly List<Request> pendingRequests = [];
    private int selectedChip, repeatCount, doubleCount, withdrawalCount;

    // Assigned by XocDiaLook.
    public readonly ChipButton[] chipButtons = new ChipButton[ChipValuesInUnits.Length];
    public Button repeatButton = null!, doubleButton = null!, withdrawButton = null!;

    protected override void OnStart() => chipButtons[0].Node.Get<Toggle>().Checked = true;

    public void SelectChip(int index) => selectedChip = index;

    public bool HasPendingRequests => pendingRequests.Count > 0;

    /// <summary>The bets that the player will have if the server grants all pending requests.</summary>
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
        int previousUnits = bets.GetValueOrDefault(bet.Gate);
        int totalUnits = previousUnits + bet.Units;
        bets[bet.Gate] = bet.IsRepeated && previousUnits > 0 && totalUnits > MaxRepeatedUnits ? previousUnits : totalUnits;
    }

    // ---- requests of the player

    /// <summary>Bets the selected chip on a gate.</summary>
    public void PlaceChip(int gate) =>
        Send(new Bet(gate, ChipValuesInUnits[selectedChip]) { ClickedPoint = table.gates[gate].TakeClickedPoint() });

    // The server may send no reply to a granted bet, because it announces the bet to all players.
    private void Send(Bet bet)
    {
        pendingRequests.Add(bet);
        OutgoingRequest request = new OutgoingRequest("BET").WriteShort(bet.Units).WriteByte(bet.Gate);
        this.Send(request, waitMode: 0, isGranted: () => !pendingRequests.Contains(bet), onFailed: () => OnRequestRefused(bet));
        UpdateControls();
    }

    /// <summary>Replaces the current bets with those of the previous match.</summary>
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

    /// <summary>Doubles the bet on each gate.</summary>
    public void DoubleBets()
    {
        withdrawalCount = 0;
        doubleCount++;
        PlaceBets(ExpectedBets, onRefused: () => doubleCount = 0);
    }

    // Calls onRefused if the server refuses all of these bets, so that the player can try again.
    private void PlaceBets(OrderedDictionary<int, int> betsByGate, Action onRefused)
    {
        int remainingCount = betsByGate.Count;
        foreach ((int gate, int units) in betsByGate)
        {
            Send(new Bet(gate, units) { IsRepeated = true, Refused = OnBetRefused });
        }

        void OnBetRefused()
        {
            if (--remainingCount == 0)
            {
                onRefused();
            }
        }
    }

    public void WithdrawBets() => Send(new Withdrawal { HidesBets = true }, () => withdrawalCount++);

    private void Send(Withdrawal withdrawal, Action? onGranted = null)
    {
        int clearCount = table.TableClearCount;
        pendingRequests.Add(withdrawal);
        this.Send(new("UNBET"), _ =>
        {
            if (clearCount == table.TableClearCount)
            {
                onGranted?.Invoke();
                if (placedBets.Count == 0)
                {
                    // The server announces no withdrawal if the player has no bets.
                    RemoveDecidedRequests(pendingRequests.IndexOf(withdrawal) + 1);
                }

                UpdateControls();
            }
        }, onFailed: () => OnRequestRefused(withdrawal));
        UpdateControls();
    }

    // ---- decisions of the server

    // Removes a refused request. The other requests and bets do not change.
    private void OnRequestRefused(Request request)
    {
        if (pendingRequests.Remove(request)) // false if the request belongs to an earlier match
        {
            (request as Bet)?.Refused?.Invoke();
        }

        UpdateControls();
    }

    /// <summary>Called when the server has announced a bet of the player. After a reconnect, the bet may have no pending request.</summary>
    /// <returns>The point that the player clicked, or null if it is unknown.</returns>
    public Vector2? OnBetPlaced(int gate, int units)
    {
        int index = pendingRequests.FindIndex(request => request is Bet bet && bet.Gate == gate && bet.Units == units);
        Bet placedBet = index < 0 ? new(gate, units) : (Bet)pendingRequests[index];
        RemoveDecidedRequests(index);
        pendingRequests.Remove(placedBet);
        AddBet(placedBets, placedBet);
        UpdateControls();
        return placedBet.ClickedPoint;
    }

    /// <summary>Called when the server has announced that the player got all bets back.</summary>
    public void OnBetsReturned()
    {
        placedBets = [];
        RemoveDecidedRequests(pendingRequests.FindIndex(static request => request is Withdrawal) + 1);
        UpdateControls();
    }

    // Removes the oldest requests after the server has decided a later one: it decides requests in the order in which they were sent. A
    // bet that the server has never announced was not accepted, and the player is informed.
    private void RemoveDecidedRequests(int count)
    {
        bool isBetMissing = false;
        foreach (Request request in pendingRequests.Take(count))
        {
            isBetMissing = request is Bet;
            placedBets = isBetMissing ? placedBets : [];
        }

        pendingRequests.RemoveRange(0, Math.Max(0, count));
        if (isBetMissing)
        {
            Host.Get<AppUtil>().ShowMessage("Nhà cái không nhận hết cược của bạn.");
        }
    }

    /// <summary>Updates the buttons, the values of the chips, and the gates on which bets are pending.</summary>
    public void UpdateControls()
    {
        for (int i = 0; i < ChipValuesInUnits.Length; i++)
        {
            chipButtons[i].Value = ChipValuesInUnits[i] * table.BaseBet;
        }

        int expectedGateCount = ExpectedBets.Count;
        repeatButton.Usable = repeatCount == 0 && lastBets.Count > 0;
        doubleButton.Usable = doubleCount == 0 && expectedGateCount > 0;
        withdrawButton.Usable = withdrawalCount < MaxWithdrawals && expectedGateCount > 0;
        foreach (Gate gate in table.gates)
        {
            gate.IsBetPending = pendingRequests.Exists(request => request is Bet bet && bet.Gate == gate.Id);
            gate.IsOwnBetHidden = pendingRequests.Exists(static request => request is Withdrawal { HidesBets: true });
        }
    }

    // ---- end of a match

    /// <summary>Called at the end of a match. Stores the player's bets, so that they can be repeated in the next match.</summary>
    public void SaveLastBets()
    {
        RemoveDecidedRequests(pendingRequests.Count);
        lastBets = placedBets;
        ClearBets();
    }

    public void ClearBets()
    {
        placedBets = [];
        pendingRequests.Clear();
        repeatCount = 0;
        doubleCount = 0;
        withdrawalCount = 0;
        UpdateControls();
    }
}
