namespace Korval.Practice;

/// <summary>The regulars as players: they take free seats, play with a purse of their own and go again.</summary>
public sealed class BotPool
{
    private readonly PracticeServer server;
    private readonly List<Account> allBots = [];
    private readonly List<Account> idleBots = [];
    private int groupCount;

    internal BotPool(PracticeServer server)
    {
        this.server = server;
        AddBots();
    }

    /// <summary>Those who are free. Who is called like one of the people stays at home.</summary>
    public IEnumerable<Account> Idle => idleBots.Where(bot => server.Accounts.Find(bot.Name) == null);

    /// <summary>By the number, which a player's friends keep.</summary>
    public Account? Find(long id) => allBots.Find(bot => bot.Id == id) ?? BotAccounts.TableOnly.FirstOrDefault(bot => bot.Id == id);

    /// <summary>Somebody who is free, with a purse that fits the bet.</summary>
    /// <param name="excluded">Not one of these.</param>
    public Account Acquire(int bet, IReadOnlyCollection<Account> excluded)
    {
        Account[] free = [.. Idle.Except(excluded)];
        if (free.Length == 0)
        {
            AddBots();
            return Acquire(bet, excluded);
        }

        Account bot = free[server.Random.Next(free.Length)];
        idleBots.Remove(bot);

        // Uneven, as the purse of somebody who has played before.
        bot.Gold = (long)(bet * (12 + 140 * Math.Pow(server.Random.NextDouble(), 2))) / 10 * 10;
        bot.Man = server.Random.Next(200) * 100;
        return bot;
    }

    // Those whom all know come first, then the others; further ones are called like the first, with a number.
    private void AddBots()
    {
        const int TableOnlyGroup = 1;
        int groupIndex = groupCount++, copyNumber = Math.Max(0, groupIndex - TableOnlyGroup);
        foreach (Account template in groupIndex == TableOnlyGroup ? BotAccounts.TableOnly : BotAccounts.All)
        {
            Account bot = new()
            {
                Id = template.Id + copyNumber * BotAccounts.All.Count,
                Name = copyNumber == 0 ? template.Name : $"{template.Name}{copyNumber + 1}",
                Avatar = template.Avatar,
                Gold = template.Gold,
            };
            allBots.Add(bot);
            idleBots.Add(bot);
        }
    }

    public void Release(Account bot) => idleBots.Add(bot);
}
