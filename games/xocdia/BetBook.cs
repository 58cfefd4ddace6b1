using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>A request about the player's bets that the server has not decided yet.</summary>
internal abstract class BetRequest;

/// <param name="units">The bet, as a multiple of the table's bet.</param>
/// <param name="isRepeated">
/// Whether the bet repeats or doubles earlier bets. Such a bet is sent even if the player then has more than 20 units on the gate, but the
/// additional units are not repeated in the next match.
/// </param>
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
    private const int MaxRepeatedUnits = 20;

    // Bets by gate, as multiples of the table's bet, in the order in which the player first bet on the gates.
    private OrderedDictionary<int, int> placedBets = [];
    private readonly List<BetRequest> pendingRequests = [];

    public IReadOnlyDictionary<int, int> PlacedBets => placedBets;
    public IReadOnlyList<BetRequest> PendingRequests => pendingRequests;

    /// <summary>The bets that the player will have if the server grants all pending requests.</summary>
    public IReadOnlyDictionary<int, int> ExpectedBets
    {
        get
        {
            OrderedDictionary<int, int> bets = new(placedBets);
            foreach (BetRequest request in pendingRequests)
            {
                if (request is PlaceBetRequest bet)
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

    private static void AddBet(OrderedDictionary<int, int> bets, PlaceBetRequest bet)
    {
        int previousUnits = bets.GetValueOrDefault(bet.Gate);
        int totalUnits = previousUnits + bet.Units;
        bets[bet.Gate] = bet.IsRepeated && previousUnits > 0 && totalUnits > MaxRepeatedUnits ? previousUnits : totalUnits;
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
        PlaceBetRequest placedBet = request ?? new(gate, units);
        RemoveDecidedRequests(pendingRequests.IndexOf(placedBet));
        pendingRequests.Remove(placedBet);
        AddBet(placedBets, placedBet);
        return placedBet.ClickedPoint;
    }

    /// <summary>Called when the server has announced that the player got all bets back.</summary>
    public void RemovePlacedBets()
    {
        placedBets = [];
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

    // Removes the oldest requests after the server has decided a later one. A bet that the server has never announced was not accepted.
    private void RemoveDecidedRequests(int count)
    {
        bool isBetMissing = false;
        foreach (BetRequest request in pendingRequests.Take(count))
        {
            isBetMissing = request is PlaceBetRequest;
            placedBets = isBetMissing ? placedBets : [];
        }

        pendingRequests.RemoveRange(0, Math.Max(0, count));
        if (isBetMissing)
        {
            onBetIgnored();
        }
    }
}
