namespace Korval.Practice;

/// <summary>
/// Records how much Gold each player has won or lost in one match or round, and how much more they can lose. If the match is cancelled,
/// all winnings and losses are undone. Once the match is decided, the ledger is closed.
/// </summary>
public sealed class Ledger(PracticeServer server, string gameTitle)
{
    private readonly Dictionary<Account, long> goldChanges = [], reservedGold = [];

    /// <summary>What the player has won or lost so far in this match. A bet counts as a loss.</summary>
    public long this[Account player] => goldChanges.GetValueOrDefault(player);

    /// <summary>Returns the Gold that the player can lose in addition to their bets. They still own it, but cannot spend it elsewhere.</summary>
    public long GetReserved(Account player) => reservedGold.GetValueOrDefault(player);

    /// <summary>Returns the most that the match can cost the player, bets included.</summary>
    public long GetMaxLoss(Account player) => GetReserved(player) - this[player];

    /// <summary>Whether anybody except bots has Gold at stake.</summary>
    public bool IsHumanGoldAtStake => goldChanges.Concat(reservedGold)
        .Any(change => change.Value != 0 && IsHuman(change.Key));

    /// <summary>Reserves an amount of the player's Gold for this match, or all that is available if the player has less.</summary>
    public void SetReserved(Account player, long gold)
    {
        server.Cashier.Open(this);
        reservedGold[player] = Math.Max(0, Math.Min(gold, server.Cashier.GetFreeGold(player) + GetReserved(player)));
    }

    /// <summary>Takes a bet, first from the Gold reserved for this match. Refuses it if the player cannot pay.</summary>
    public void Take(Account player, long gold)
    {
        long previouslyReserved = GetReserved(player);
        server.Steps.UndoOnFailure(() => reservedGold[player] = previouslyReserved);
        reservedGold[player] = Math.Max(0, previouslyReserved - gold);
        server.Cashier.Take(player, gold);
        RecordChange(player, -gold);
    }

    public void Pay(Account player, long gold, bool notify = true) => RecordChange(player, server.Cashier.Pay(player, gold, notify));

    private void RecordChange(Account player, long change)
    {
        server.Cashier.Open(this);
        goldChanges[player] = this[player] + change;
        server.Steps.UndoOnFailure(() => goldChanges[player] = this[player] - change);
    }

    /// <summary>Makes the results final. Bets are no longer refunded, even if the server ends now.</summary>
    public void Close()
    {
        if (server.Cashier.Close(this))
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
            server.Cashier.Pay(player, -change);
            LogRefund(player, -change);
        }

        Close();
    }

    /// <summary>Writes to the log that a player has got back a bet, because the history contains only results.</summary>
    public void LogRefund(Account player, long gold)
    {
        if (gold != 0 && IsHuman(player))
        {
            server.Log.Info($"{player.Name}, {gameTitle}: refund {gold:+#,0;-#,0}, balance {player.Gold:N0}.");
        }
    }

    private bool IsHuman(Account player) => server.Accounts.Find(player.Id) == player;
}
