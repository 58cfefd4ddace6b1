namespace Korval.Practice;

/// <summary>Takes and pays the players' Gold, and knows which Gold is still at stake.</summary>
public sealed class Cashier
{
    private readonly PracticeServer server;
    private readonly HashSet<Ledger> openLedgers = [];
    private readonly List<Func<Account, long?>> unsettledStakeLookups = [];

    internal Cashier(PracticeServer server) => this.server = server;

    // ---- payments

    /// <summary>Returns how much a player can bet or give away: their Gold without the part that is reserved for running matches.</summary>
    public long GetFreeGold(Account player) => player.Gold - openLedgers.Sum(ledger => ledger.GetReserved(player));

    /// <summary>Refuses the current request if the player cannot pay an amount.</summary>
    /// <param name="refusalText">The text for a player who does not have enough Gold.</param>
    public void RequireBalance(Account player, long gold, string refusalText = "Bạn không đủ Gold.")
    {
        if (gold > GetFreeGold(player))
        {
            throw new RefusedException(gold > player.Gold ? refusalText : "Gold này đang được giữ cho ván bài của bạn.");
        }
    }

    /// <summary>Takes a bet or a price. Refuses the request if the amount is not positive or the player cannot pay it.</summary>
    public void Take(Account player, long gold)
    {
        if (gold <= 0)
        {
            throw new RefusedException("Số Gold không hợp lệ.");
        }

        RequireBalance(player, gold);
        Pay(player, -gold);
    }

    /// <summary>Changes a player's Gold by an amount, which can be negative. The balance never falls below zero.</summary>
    /// <param name="notify">False if the player must not see the new balance yet.</param>
    /// <returns>The actual change.</returns>
    public long Pay(Account player, long gold, bool notify = true)
    {
        long change = Math.Clamp(gold, -player.Gold, long.MaxValue - player.Gold);
        player.Gold += change;
        server.Accounts.MarkChanged();
        server.Steps.UndoOnFailure(() => Pay(player, -change));
        if (notify)
        {
            SendBalance(player);
        }

        return change;
    }

    /// <summary>Takes Gold that a player spends outside of games, and adds the payment to their history.</summary>
    public void Charge(Account player, PaymentKind kind, long gold)
    {
        Take(player, gold);
        server.History.AddEntry(player, kind.Code, kind.Title, gold, -gold);
    }

    /// <summary>Gives a player Gold that does not come from a game, and adds the payment to their history.</summary>
    public void Credit(Account player, PaymentKind kind, long gold)
    {
        Pay(player, gold);
        server.History.AddEntry(player, kind.Code, kind.Title, gold, gold);
    }

    /// <summary>Sends a player's balance to them and to everybody at their table, without winnings that the table has not shown yet.</summary>
    public void SendBalance(Account player)
    {
        if (server.FindSession(player) is { } session)
        {
            SendBalance(session, player, player.Gold - server.TableManager.Tables.Sum(table => table.SeatOf(player)?.PendingGold ?? 0));
        }

        foreach (CardTable table in server.TableManager.Tables)
        {
            table.Seats.BroadcastBalance(player);
        }
    }

    /// <param name="slot">The player's seat number at the receiver's table; null if the balance is the receiver's own.</param>
    internal static void SendBalance(Session receiver, Account player, long gold, int? slot = null) =>
        receiver.SendEvent("BALANCE_CHANGED", message => message.WriteByte(slot ?? -1).WriteLong(gold).WriteLong(player.Man));

    // ---- Gold at stake

    /// <summary>Called when a player has Gold at stake in a match or round.</summary>
    internal void Open(Ledger ledger) => openLedgers.Add(ledger);

    /// <summary>Called when a match or round has been decided or cancelled. Returns false if no Gold was at stake.</summary>
    internal bool Close(Ledger ledger) => openLedgers.Remove(ledger);

    /// <summary>Refunds the bets of all matches and rounds that are still running.</summary>
    internal void CancelAllMatches()
    {
        foreach (Ledger ledger in openLedgers.ToArray())
        {
            ledger.RefundAll();
        }
    }

    /// <summary>Returns how much a player has won or lost so far in matches that are still running. A bet counts as a loss.</summary>
    internal long GetUnsettledChange(Account player) => openLedgers.Sum(ledger => ledger[player]);

    /// <summary>Whether anybody except bots has Gold at stake in a match or round.</summary>
    internal bool IsHumanGoldAtStake => openLedgers.Any(static ledger => ledger.IsHumanGoldAtStake);

    /// <summary>Functions that return a player's stake in an unfinished game or order outside of matches; null if there is none.</summary>
    internal IReadOnlyList<Func<Account, long?>> UnsettledStakeLookups => unsettledStakeLookups;

    internal void AddStakeLookup(Func<Account, long?> getUnsettledStake) => unsettledStakeLookups.Add(getUnsettledStake);

    /// <summary>Whether a player can still receive Gold from a match, a game or an order that has not been settled.</summary>
    internal bool HasGoldAtStake(Account player) =>
        openLedgers.Any(ledger => ledger[player] != 0) || unsettledStakeLookups.Exists(getStake => getStake(player) != null);
}
