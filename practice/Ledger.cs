namespace Korval.Practice;

/// <summary>
/// The Gold that changes hands in one match or round, and what it can still cost each player. When it is called off, all of
/// it goes back; once it is decided, its books are closed.
/// </summary>
public sealed class Ledger(PracticeServer server)
{
    private readonly Dictionary<Account, long> changes = [], held = [];

    /// <summary>What the match has brought a player up to now; what he has staked counts below zero.</summary>
    public long this[Account player] => changes.GetValueOrDefault(player);

    /// <summary>What he can lose beside his stakes. It lies in his purse, but is free for nothing else.</summary>
    public long Held(Account player) => held.GetValueOrDefault(player);

    /// <summary>All that the match can cost him.</summary>
    public long Risk(Account player) => Held(player) - this[player];

    /// <summary>Not only the Gold of bots is at stake.</summary>
    public bool ConcernsPeople => changes.Concat(held).Any(entry => entry.Value != 0 && server.Accounts.Find(entry.Key.Id) == entry.Key);

    /// <summary>Holds so much of a purse for this match, as far as it is free.</summary>
    public void Hold(Account player, long gold)
    {
        server.OpenLedgers.Add(this);
        held[player] = Math.Max(0, Math.Min(gold, server.Free(player) + Held(player)));
    }

    /// <summary>Takes a stake, and refuses what the player cannot pay. What is held for this match can be staked in it.</summary>
    public void Take(Account player, long gold)
    {
        long before = Held(player);
        server.OnFailure(() => held[player] = before);
        held[player] = Math.Max(0, before - gold);
        server.Take(player, gold);
        Note(player, -gold);
    }

    public void Pay(Account player, long gold, bool tell = true) => Note(player, server.Pay(player, gold, tell));

    private void Note(Account player, long change)
    {
        server.OpenLedgers.Add(this);
        changes[player] = this[player] + change;
        server.OnFailure(() => changes[player] = this[player] - change);
    }

    /// <summary>It is decided, and its results stand: what has been staked is gone for good, even if the server ends now.</summary>
    public void Close()
    {
        if (server.OpenLedgers.Remove(this))
        {
            changes.Clear();
            held.Clear();
            server.Accounts.Decide();
        }
    }

    public void GiveBack()
    {
        foreach ((Account player, long change) in changes)
        {
            server.Pay(player, -change);
        }

        Close();
    }
}
