namespace Korval.Practice;

/// <summary>The Gold that changes hands in one match or round. When that is called off, all of it goes back.</summary>
public sealed class Ledger(PracticeServer server)
{
    private readonly Dictionary<Account, long> changes = [];

    /// <summary>What the match has brought a player up to now; what he has staked counts below zero.</summary>
    public long this[Account player] => changes.GetValueOrDefault(player);

    /// <summary>Takes a stake, and refuses what the player cannot pay.</summary>
    public void Take(Account player, long gold)
    {
        server.Take(player, gold);
        Note(player, -gold);
    }

    public void Pay(Account player, long gold, double tellAfter = 0) => Note(player, server.Pay(player, gold, tellAfter));

    private void Note(Account player, long change)
    {
        server.OpenLedgers.Add(this);
        changes[player] = this[player] + change;
        server.OnFailure(() => changes[player] = this[player] - change);
    }

    /// <summary>The match is over and its results stand.</summary>
    public void Close()
    {
        changes.Clear();
        server.OpenLedgers.Remove(this);
        server.Accounts.Touch(); // what has been staked is gone for good from now on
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
