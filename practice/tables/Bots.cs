namespace Korval.Practice;

/// <summary>The regulars as players: they take free seats, play with a purse of their own and go again.</summary>
public sealed class Bots
{
    private static readonly long FirstId = Regulars.All[0].Id;

    private readonly PracticeServer server;
    private readonly List<Account> all = [];
    private readonly List<Account> idle = [];

    internal Bots(PracticeServer server)
    {
        this.server = server;
        Introduce();
    }

    /// <summary>Those who are free. Who is called like one of the people stays at home.</summary>
    public IEnumerable<Account> Idle => idle.Where(bot => server.Accounts.Find(bot.Name) == null);

    public Account? Find(long id) => id >= FirstId && id < FirstId + all.Count ? all[(int)(id - FirstId)] : null;

    /// <summary>Somebody who is free, with a purse that fits the bet.</summary>
    public Account Hire(int bet)
    {
        Account[] free = [.. Idle];
        if (free.Length == 0)
        {
            Introduce();
            return Hire(bet);
        }

        Account bot = free[server.Random.Next(free.Length)];
        idle.Remove(bot);

        // Uneven, as the purse of somebody who has played before.
        bot.Gold = (long)(bet * (12 + 140 * Math.Pow(server.Random.NextDouble(), 2))) / 10 * 10;
        bot.Man = server.Random.Next(200) * 100;
        return bot;
    }

    // More of them than there are names get a number.
    private void Introduce()
    {
        string number = all.Count == 0 ? "" : $"{all.Count / Regulars.All.Count + 1}";
        foreach (Account regular in Regulars.All)
        {
            Account bot = new() { Id = FirstId + all.Count, Name = regular.Name + number, Avatar = regular.Avatar, Gold = regular.Gold };
            all.Add(bot);
            idle.Add(bot);
        }
    }

    public void Dismiss(Account bot) => idle.Add(bot);
}
