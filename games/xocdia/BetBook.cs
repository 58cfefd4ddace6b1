using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>A request about the player's bets that the server has not decided yet.</summary>
internal abstract class BetRequest;

/// <param name="units">The bet, as a multiple of the table's bet.</param>
/// <param name="isRepeated">Whether the bet repeats or doubles earlier bets.</param>
/// <param name="clickedPoint">The point on the canvas that the player clicked, where the chip will lie; null if it is unknown.</param>
internal sealed class PlaceBetRequest(int gate, int units, bool isRepeated = false, Vector2? clickedPoint = null) : BetRequest
{
    public int Gate => gate;
    public int Units => units;
    public bool IsRepeated => isRepeated;
    public Vector2? ClickedPoint => clickedPoint;
}

/// <summary>A request to take back all earlier bets.</summary>
/// <param name="hidesBets">Whether the player's bets are hidden while the server has not decided the request.</param>
internal sealed class WithdrawBetsRequest(bool hidesBets) : BetRequest
{
    public bool HidesBets => hidesBets;
}

/// <summary>
/// The player's own bets in one match: those that the server has announced, and the pending requests. The server decides requests in the
/// order in which they were sent.
/// </summary>
/// <param name="onBetIgnored">Called if the server has skipped a bet, which means that it has not accepted it.</param>
internal sealed class BetBook(Action onBetIgnored)
{
    private readonly List<PlaceBetRequest> placedBets = [];
    private readonly List<BetRequest> pendingRequests = [];

    /// <summary>The bets that the server has announced and the player has not taken back.</summary>
    public IReadOnlyList<PlaceBetRequest> PlacedBets => placedBets;
    public IReadOnlyList<BetRequest> PendingRequests => pendingRequests;

    /// <summary>The bets that the player will have if the server grants all pending requests.</summary>
    public IReadOnlyList<PlaceBetRequest> ExpectedBets => GetRemainingBets([.. placedBets, .. pendingRequests]);

    // Returns the bets that no later withdrawal takes back.
    private static PlaceBetRequest[] GetRemainingBets(IEnumerable<BetRequest> requests) =>
        [.. requests.Reverse().TakeWhile(static request => request is not WithdrawBetsRequest).Reverse().Cast<PlaceBetRequest>()];

    /// <summary>
    /// Returns the units to bet on each gate if the player repeats or doubles these bets. A bet that was itself repeated is left out if it
    /// took the gate above 20 units. Otherwise, the bets could double in each match.
    /// </summary>
    public static IReadOnlyDictionary<int, int> GetUnitsToRepeat(IEnumerable<PlaceBetRequest> bets)
    {
        const int MaxUnits = 20;
        OrderedDictionary<int, int> unitsByGate = []; // in the order in which the player first bet on the gates
        foreach (PlaceBetRequest bet in bets)
        {
            int earlierUnits = unitsByGate.GetValueOrDefault(bet.Gate);
            int totalUnits = earlierUnits + bet.Units;
            if (!bet.IsRepeated || earlierUnits == 0 || totalUnits <= MaxUnits)
            {
                unitsByGate[bet.Gate] = totalUnits;
            }
        }

        return unitsByGate;
    }

    public void AddRequest(BetRequest request) => pendingRequests.Add(request);

    /// <summary>Removes a refused request. The other requests and bets do not change.</summary>
    /// <returns>False if the request belongs to an earlier match.</returns>
    public bool RemoveRefusedRequest(BetRequest request) => pendingRequests.Remove(request);

    /// <summary>Adds a bet that the server has announced. After a reconnect, the bet may have no pending request.</summary>
    /// <returns>The point that the player clicked, or null if it is unknown.</returns>
    public Vector2? AddPlacedBet(int gate, int units)
    {
        PlaceBetRequest? request = pendingRequests.OfType<PlaceBetRequest>().FirstOrDefault(bet => bet.Gate == gate && bet.Units == units);
        if (request != null)
        {
            RemoveDecidedRequests(pendingRequests.IndexOf(request));
            pendingRequests.Remove(request);
        }

        placedBets.Add(request ?? new(gate, units));
        return request?.ClickedPoint;
    }

    /// <summary>Called when the server has announced that the player got all bets back.</summary>
    public void RemovePlacedBets()
    {
        placedBets.Clear();
        RemoveDecidedRequests(pendingRequests.FindIndex(static request => request is WithdrawBetsRequest) + 1);
    }

    /// <summary>Called when the server has granted a withdrawal. It announces the withdrawal only if the player had any bets.</summary>
    public void OnWithdrawalGranted(WithdrawBetsRequest withdrawal)
    {
        if (placedBets.Count == 0)
        {
            RemoveDecidedRequests(pendingRequests.IndexOf(withdrawal) + 1);
        }
    }

    /// <summary>Called at the end of the match, when the server has decided all requests.</summary>
    public void Close() => RemoveDecidedRequests(pendingRequests.Count);

    // Removes the oldest requests. The server has decided them, because it has decided a later request or the match is over.
    private void RemoveDecidedRequests(int count)
    {
        List<BetRequest> requests = pendingRequests.GetRange(0, count);
        pendingRequests.RemoveRange(0, count);
        if (requests.Exists(static request => request is WithdrawBetsRequest))
        {
            placedBets.Clear();
        }

        if (GetRemainingBets(requests).Length > 0)
        {
            onBetIgnored(); // the server would have announced these bets if it had accepted them
        }
    }
}
