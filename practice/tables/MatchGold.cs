namespace Korval.Practice;

/// <summary>A player's result in a match.</summary>
/// <param name="Grade">The number that tells the client whether to show a win or a loss. Games use different numbers.</param>
/// <param name="NetWin">The Gold won or lost in the whole match, including all bets.</param>
public sealed record SeatResult(Seat Seat, int Grade, long NetWin);

/// <summary>The Gold of a match: what the players bet, win and lose, and what each of them can still lose.</summary>
public sealed class MatchGold(TableSettings settings)
{
    private readonly Ledger ledger = new(settings.Server, settings.Game.Name);

    /// <summary>The results that have been paid, and how much each balance has really changed.</summary>
    internal IReadOnlyList<(SeatResult Result, long Change)> PaidResults { get; private set; } = [];

    // ---- bets

    /// <summary>Takes a bet from the player's balance. Refuses the request if the player cannot pay.</summary>
    public void Take(Seat seat, long gold) => ledger.Take(seat.Player, gold);

    public void Pay(Seat seat, long gold) => ledger.Pay(seat.Player, gold);

    /// <summary>Returns a bet to the player before the match has ended.</summary>
    public void Refund(Seat seat, long gold)
    {
        Pay(seat, gold);
        ledger.LogRefund(seat.Player, gold);
    }

    /// <summary>Reserves this amount of the player's Gold for the match, instead of the amount reserved before.</summary>
    public void Reserve(Seat seat, long gold) => ledger.SetReserved(seat.Player, gold);

    /// <summary>Returns how much the player can pay in this match: their unreserved Gold, and the Gold reserved for this match.</summary>
    public long GetAvailable(Seat seat) => settings.Server.Cashier.GetFreeGold(seat.Player) + ledger.GetReserved(seat.Player);

    /// <summary>Whether the match can cost the player Gold, bets included.</summary>
    public bool IsAtRisk(Seat seat) => ledger.GetMaxLoss(seat.Player) > 0;

    // ---- results

    /// <summary>
    /// Limits how much Gold one player wins from another or loses to them. The limit is the smaller of the two amounts that these players
    /// risk in this match.
    /// </summary>
    /// <param name="gold">The Gold that the first player wins from the other one; negative for a loss.</param>
    public long LimitToRisk(Seat seat, Seat other, long gold)
    {
        long limit = Math.Min(ledger.GetMaxLoss(seat.Player), ledger.GetMaxLoss(other.Player));
        return Math.Clamp(gold, -limit, limit);
    }

    /// <summary>
    /// Limits the total win of each player to the amount that they risk in this match. Used by games in which all players pay or are paid by
    /// each other: without this limit, a player could win that amount from every opponent.
    /// </summary>
    public IEnumerable<(Seat Seat, long Gold)> LimitWins(IReadOnlyList<(Seat Seat, long Gold)> netWins)
    {
        // The settlement limits losses. With all signs reversed, it limits wins.
        long[] negatedNetWins = [.. netWins.Select(static netWin => -netWin.Gold)];
        long[] negatedChanges = Settlement.CalculateBalanceChanges(negatedNetWins, GetMaxLosses(netWins.Select(static netWin => netWin.Seat)));
        return netWins.Zip(negatedChanges, static (netWin, negatedChange) => (netWin.Seat, -negatedChange));
    }

    private long[] GetMaxLosses(IEnumerable<Seat> seats) => [.. seats.Select(seat => ledger.GetMaxLoss(seat.Player))];

    /// <summary>
    /// Pays the final results. From then on, the match cannot be cancelled. The new balances are not sent until
    /// <see cref="ShowBalances"/> is called, so that clients can first show why the balances change.
    /// </summary>
    /// <param name="results">The results of all players who have bet something. Their net wins add up to zero.</param>
    /// <returns>The amounts that the players really win or lose. Nobody loses more than they risk in this match.</returns>
    public long[] PayResults(IReadOnlyList<SeatResult> results)
    {
        long[] netWins = [.. results.Select(static result => result.NetWin)];
        long[] changes = Settlement.CalculateBalanceChanges(netWins, GetMaxLosses(results.Select(static result => result.Seat)));
        PaidResults = [.. results.Zip(changes)];
        foreach ((SeatResult result, long change) in PaidResults)
        {
            Account player = result.Seat.Player;
            long payment = change - ledger[player]; // the player's bets have already been taken
            result.Seat.HidePayment(payment);
            ledger.Pay(player, payment, notify: false);
            if (!result.Seat.IsBot)
            {
                settings.Server.History.AddEntry(player, settings.Game.Code, settings.Game.Name, settings.Bet, change);
            }
        }

        Close();
        return changes;
    }

    /// <summary>Sends the new balances of all players whose results have been paid.</summary>
    public void ShowBalances()
    {
        foreach ((SeatResult result, _) in PaidResults)
        {
            result.Seat.ShowBalance();
            settings.Server.Cashier.SendBalance(result.Seat.Player);
        }
    }

    internal void RefundAll() => ledger.RefundAll();

    /// <summary>Makes all payments final and releases the reserved Gold.</summary>
    internal void Close() => ledger.Close();
}
