namespace Korval.Practice;

/// <summary>
/// The Gold that changes hands in one match or round, and what it can still cost each player. When it is called off, all of
/// it goes back; once it is decided, its books are closed.
/// </summary>
public sealed class Ledger(PracticeServer server)
{
    private readonly Dictionary<Account, long> goldChanges = [], reservedGold = [];

    /// <summary>What the match has brought a player up to now; what he has staked counts below zero.</summary>
    public long this[Account player] => goldChanges.GetValueOrDefault(player);

    /// <summary>What he can lose beside his stakes. It lies in his purse, but is free for nothing else.</summary>
    public long GetReserved(Account player) => reservedGold.GetValueOrDefault(player);

    /// <summary>All that the match can cost him.</summary>
    public long GetMaxLoss(Account player) => GetReserved(player) - this[player];

    /// <summary>Not only the Gold of bots is at stake.</summary>
    public bool HasHumanStakes => goldChanges.Concat(reservedGold).Any(entry => entry.Value != 0 && server.Accounts.Find(entry.Key.Id) == entry.Key);

    /// <summary>Holds so much of a purse for this match, as far as it is free.</summary>
    public void SetReserved(Account player, long gold)
    {
        server.OpenLedgers.Add(this);
        reservedGold[player] = Math.Max(0, Math.Min(gold, server.GetFreeGold(player) + GetReserved(player)));
    }

    /// <summary>Takes a stake, and refuses what the player cannot pay. What is held for this match can be staked in it.</summary>
    public void Take(Account player, long gold)
    {
        long before = GetReserved(player);
        server.UndoOnFailure(() => reservedGold[player] = before);
        reservedGold[player] = Math.Max(0, before - gold);
        server.Take(player, gold);
        RecordChange(player, -gold);
    }

    public void Pay(Account player, long gold, bool notify = true) => RecordChange(player, server.Pay(player, gold, notify));

    private void RecordChange(Account player, long change)
    {
        server.OpenLedgers.Add(this);
        goldChanges[player] = this[player] + change;
        server.UndoOnFailure(() => goldChanges[player] = this[player] - change);
    }

    /// <summary>It is decided, and its results stand: what has been staked is gone for good, even if the server ends now.</summary>
    public void Close()
    {
        if (server.OpenLedgers.Remove(this))
        {
            goldChanges.Clear();
            reservedGold.Clear();
            server.Accounts.RequireSave();
        }
    }

    public void RefundAll()
    {
        foreach ((Account player, long change) in goldChanges)
        {
            server.Pay(player, -change);
        }

        Close();
    }
}
