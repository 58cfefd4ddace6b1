namespace Korval.Practice;

/// <summary>The bots that play at card tables. A bot takes a free seat, plays with its own Gold and leaves again.</summary>
public sealed class BotPool
{
    private readonly PracticeServer server;
    private readonly List<Account> allBots = [];
    private readonly List<Account> idleBots = [];
    private int botGroupCount;

    internal BotPool(PracticeServer server)
    {
        this.server = server;
        AddBots();
    }

    /// <summary>The bots that are at no table. A bot with the same name as a registered player is left out.</summary>
    public IEnumerable<Account> AvailableBots => idleBots.Where(bot => server.Accounts.Find(bot.Name) == null);

    public bool IsAtTable(long botId) => allBots.Except(idleBots).Any(bot => bot.Id == botId);

    /// <summary>Finds a bot by its id. Players' friend lists store these ids.</summary>
    public Account? Find(long id) => allBots.Find(bot => bot.Id == id) ?? BotAccounts.TableOnlyBots.FirstOrDefault(bot => bot.Id == id);

    /// <summary>Returns an idle bot and gives it an amount of Gold that suits the usual stake.</summary>
    /// <param name="excludedBots">Bots that must not be selected.</param>
    public Account Acquire(int bet, IReadOnlyCollection<Account> excludedBots)
    {
        Account[] availableBots = [.. AvailableBots.Except(excludedBots)];
        if (availableBots.Length == 0)
        {
            AddBots();
            return Acquire(bet, excludedBots);
        }

        Account bot = availableBots[server.Random.Next(availableBots.Length)];
        idleBots.Remove(bot);

        // The amount is not a round number, as if the bot had played before.
        bot.Gold = (long)(bet * (12 + 140 * Math.Pow(server.Random.NextDouble(), 2))) / 10 * 10;
        bot.Man = server.Random.Next(200) * 100;
        return bot;
    }

    // The first group has the names of the bots that also chat and appear in rankings. The second has those of the bots that only play at
    // tables. Further groups use the names of the first group again and add a number.
    private void AddBots()
    {
        const int TableOnlyGroup = 1;
        int groupIndex = botGroupCount;
        botGroupCount++;
        int copyNumber = Math.Max(0, groupIndex - TableOnlyGroup);
        foreach (Account template in groupIndex == TableOnlyGroup ? BotAccounts.TableOnlyBots : BotAccounts.LobbyBots)
        {
            Account bot = new()
            {
                Id = template.Id + copyNumber * BotAccounts.LobbyBots.Count,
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
