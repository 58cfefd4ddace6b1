namespace Korval.Practice;

/// <summary>The players' Gold: who may spend how much, and who is told of a change.</summary>
public sealed partial class PracticeServer
{
    /// <summary>What a player can stake or give away: his Gold less what running matches can still cost him.</summary>
    public long Free(Account player) => player.Gold - OpenLedgers.Sum(match => match.Held(player));

    /// <summary>Refuses what the player cannot pay.</summary>
    /// <param name="poor">What he reads when he has not got it.</param>
    public void CheckPurse(Account player, long gold, string poor = "Bạn không đủ Gold.")
    {
        if (gold > Free(player))
        {
            throw new RefusedException(gold > player.Gold ? poor : "Gold này đang được giữ cho ván bài của bạn.");
        }
    }

    /// <summary>Takes a stake or a price. Refuses what the player cannot pay, and what is no stake at all.</summary>
    public void Take(Account player, long gold)
    {
        if (gold <= 0)
        {
            throw new RefusedException("Số Gold không hợp lệ.");
        }

        CheckPurse(player, gold);
        Pay(player, -gold);
    }

    /// <summary>Changes a player's Gold. It never falls below zero.</summary>
    /// <param name="tell">False when his table has yet to show it.</param>
    /// <returns>By how much it has changed.</returns>
    public long Pay(Account player, long gold, bool tell = true)
    {
        long change = Math.Clamp(gold, -player.Gold, long.MaxValue - player.Gold);
        player.Gold += change;
        Accounts.Touch();
        OnFailure(() => Pay(player, -change));
        if (tell)
        {
            TellBalance(player);
        }

        return change;
    }

    /// <summary>Takes what a player spends outside of games, as <see cref="Take"/>, and writes it into his history.</summary>
    public void Charge(Account player, (string Code, string Title) what, long gold)
    {
        Take(player, gold);
        History.Add(player, what.Code, what.Title, gold, -gold);
    }

    /// <summary>Gives a player what does not come from a game, and writes it into his history.</summary>
    public void Credit(Account player, (string Code, string Title) what, long gold)
    {
        Pay(player, gold);
        History.Add(player, what.Code, what.Title, gold, gold);
    }

    /// <summary>Tells a player what he has, and all who sit with him at a table. What that has yet to show stays out of it.</summary>
    public void TellBalance(Account player)
    {
        if (SessionOf(player) is { } session)
        {
            TellBalance(session, player, player.Gold - Places.Tables.Sum(table => table.SeatOf(player)?.Untold ?? 0));
        }

        foreach (CardTable table in Places.Tables)
        {
            table.TellGold(player);
        }
    }

    /// <param name="slot">Where he sits at the listener's table; -1 speaks of the listener himself.</param>
    internal static void TellBalance(Session listener, Account player, long gold, int slot = -1) =>
        listener.Push("BALANCE_CHANGED", note => note.WriteByte(slot).WriteLong(gold).WriteLong(player.Man));
}
