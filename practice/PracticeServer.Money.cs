namespace Korval.Practice;

/// <summary>The players' Gold: payments, and the events that report a new balance.</summary>
public sealed partial class PracticeServer
{
    /// <summary>Returns how much a player can bet or give away: their Gold without the part that is reserved for running matches.</summary>
    public long GetFreeGold(Account player) => player.Gold - OpenLedgers.Sum(ledger => ledger.GetReserved(player));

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
        Accounts.MarkChanged();
        UndoOnFailure(() => Pay(player, -change));
        if (notify)
        {
            SendBalance(player);
        }

        return change;
    }

    /// <summary>Takes Gold that a player spends outside of games, and adds the payment to their history.</summary>
    public void Charge(Account player, (string Code, string Title) reason, long gold)
    {
        Take(player, gold);
        History.AddEntry(player, reason.Code, reason.Title, gold, -gold);
    }

    /// <summary>Gives a player Gold that does not come from a game, and adds the payment to their history.</summary>
    public void Credit(Account player, (string Code, string Title) reason, long gold)
    {
        Pay(player, gold);
        History.AddEntry(player, reason.Code, reason.Title, gold, gold);
    }

    /// <summary>Sends a player's balance to them and to everybody at their table, without winnings that the table has not shown yet.</summary>
    public void SendBalance(Account player)
    {
        if (FindSession(player) is { } session)
        {
            SendBalance(session, player, player.Gold - TableManager.Tables.Sum(table => table.SeatOf(player)?.PendingGold ?? 0));
        }

        foreach (CardTable table in TableManager.Tables)
        {
            table.Seats.BroadcastBalance(player);
        }
    }

    /// <param name="slot">The player's seat number at the receiver's table; -1 if the balance is the receiver's own.</param>
    internal static void SendBalance(Session receiver, Account player, long gold, int slot = -1) =>
        receiver.SendEvent("BALANCE_CHANGED", message => message.WriteByte(slot).WriteLong(gold).WriteLong(player.Man));
}
