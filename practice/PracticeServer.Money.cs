namespace Korval.Practice;

/// <summary>The players' Gold: who may spend how much, and who is told of a change.</summary>
public sealed partial class PracticeServer
{
    /// <summary>What a player can stake or give away: his Gold less what running matches can still cost him.</summary>
    public long GetFreeGold(Account player) => player.Gold - OpenLedgers.Sum(match => match.GetReserved(player));

    /// <summary>Refuses what the player cannot pay.</summary>
    /// <param name="refusalText">What he reads when he has not got it.</param>
    public void CheckBalance(Account player, long gold, string refusalText = "Bạn không đủ Gold.")
    {
        if (gold > GetFreeGold(player))
        {
            throw new RefusedException(gold > player.Gold ? refusalText : "Gold này đang được giữ cho ván bài của bạn.");
        }
    }

    /// <summary>Takes a stake or a price. Refuses what the player cannot pay, and what is no stake at all.</summary>
    public void Take(Account player, long gold)
    {
        if (gold <= 0)
        {
            throw new RefusedException("Số Gold không hợp lệ.");
        }

        CheckBalance(player, gold);
        Pay(player, -gold);
    }

    /// <summary>Changes a player's Gold. It never falls below zero.</summary>
    /// <param name="notify">False when his table has yet to show it.</param>
    /// <returns>By how much it has changed.</returns>
    public long Pay(Account player, long gold, bool notify = true)
    {
        long change = Math.Clamp(gold, -player.Gold, long.MaxValue - player.Gold);
        player.Gold += change;
        Accounts.MarkChanged();
        UndoOnFailure(() => Pay(player, -change));
        if (notify)
        {
            SendBalance(player);
        }

        return change;
    }

    /// <summary>Takes what a player spends outside of games, as <see cref="Take"/>, and writes it into his history.</summary>
    public void Charge(Account player, (string Code, string Title) reason, long gold)
    {
        Take(player, gold);
        History.AddPlay(player, reason.Code, reason.Title, gold, -gold);
    }

    /// <summary>Gives a player what does not come from a game, and writes it into his history.</summary>
    public void Credit(Account player, (string Code, string Title) reason, long gold)
    {
        Pay(player, gold);
        History.AddPlay(player, reason.Code, reason.Title, gold, gold);
    }

    /// <summary>Tells a player what he has, and all who sit with him at a table. What that has yet to show stays out of it.</summary>
    public void SendBalance(Account player)
    {
        if (SessionOf(player) is { } session)
        {
            SendBalance(session, player, player.Gold - TableManager.Tables.Sum(table => table.SeatOf(player)?.PendingGold ?? 0));
        }

        foreach (CardTable table in TableManager.Tables)
        {
            table.BroadcastBalance(player);
        }
    }

    /// <param name="slot">Where he sits at the listener's table; -1 speaks of the listener himself.</param>
    internal static void SendBalance(Session listener, Account player, long gold, int slot = -1) =>
        listener.Push("BALANCE_CHANGED", note => note.WriteByte(slot).WriteLong(gold).WriteLong(player.Man));
}
