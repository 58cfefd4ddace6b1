namespace Korval.Practice;

/// <summary>
/// A game that slots award. The player opens one find after the other until one of them ends it, which the first never does;
/// then he gets all that he has found. Who goes away before that has the rest opened for him.
/// </summary>
public abstract class BonusGame : WindowGame
{
    private readonly string code;
    private readonly Find[] finds;
    private readonly WeightedReel first, further;

    /// <param name="server">It runs there.</param>
    /// <param name="finds">All that there is.</param>
    protected BonusGame(PracticeServer server, HouseGame game, Find[] finds) : base(server, game)
    {
        (code, this.finds) = (game.Code, finds);
        (first, further) = (new([.. finds.Select(static find => find.Ends ? 0 : find.Chance)]), new([.. finds.Select(static find => find.Chance)]));
        server.LoggedOut += session => OpenRest(session.Player);
        server.LoggedIn += session => OpenRest(session.Player); // a server that was killed could not do it
        server.StillRuns.Add(player => AwardOf(player) is { Times: > 0, IsTrial: false } ? 0 : null);
    }

    /// <summary>How many there are: the last one ends the game, whatever it holds.</summary>
    protected virtual int MostFinds => int.MaxValue;

    /// <param name="Chance">How often it comes among all finds.</param>
    /// <param name="Tenths">It pays so many tenths of the stake of a line times what the spin has won.</param>
    /// <param name="Ends">The last one.</param>
    protected sealed record Find(int Chance, int Tenths, bool Ends = false);

    private sealed class Award
    {
        public int Bet { get; set; }

        /// <summary>None: there is nothing to open.</summary>
        public int Times { get; set; }
        public bool IsTrial { get; set; }
        public int Opened { get; set; }
        public long Won { get; set; }
    }

    /// <summary>By the key of the game.</summary>
    private sealed class Awards : Dictionary<string, Award>;

    private Award AwardOf(Account player)
    {
        Awards awards = Server.Accounts.Keep<Awards>(player);
        return awards.TryGetValue(code, out Award? award) ? award : awards[code] = new();
    }

    /// <summary>What a whole game pays on average, as a share of the stake of a line times what the spin has won.</summary>
    public double Worth => Mean(finds.Where(static find => !find.Ends)) + Mean(finds) * finds.Sum(static find => find.Chance) / finds.Sum(static find => find.Ends ? find.Chance : 0);

    private static double Mean(IEnumerable<Find> some) => some.Sum(static find => find.Chance * find.Tenths / 10.0) / some.Sum(static find => find.Chance);

    /// <summary>A spin has won it.</summary>
    public void Give(Session player, int bet, int times, bool trial)
    {
        OpenRest(player.Player);
        Award award = AwardOf(player.Player);
        (award.Bet, award.Times, award.IsTrial, award.Opened, award.Won) = (bet, times, trial, 0, 0);
    }

    /// <summary>One find of the game that the player has won.</summary>
    protected (int Gold, bool Ends) Open(Session player, int bet, int times, bool trial)
    {
        Award award = AwardOf(player.Player);
        if (award.Times == 0 || award.Bet != bet || award.Times != times || award.IsTrial != trial)
        {
            throw new RefusedException("Bạn không có lượt thưởng này.");
        }

        return Open(player.Player, award);
    }

    /// <summary>All at once.</summary>
    protected int OpenAll(Session player, int bet, int times, bool trial)
    {
        int sum = 0;
        for (bool ends = false; !ends;)
        {
            (int gold, ends) = Open(player, bet, times, trial);
            sum += gold;
        }

        return sum;
    }

    private void OpenRest(Account player)
    {
        Award award = AwardOf(player);
        while (award.Times > 0)
        {
            Open(player, award);
        }
    }

    private (int Gold, bool Ends) Open(Account player, Award award)
    {
        Find find = finds[(award.Opened++ > 0 ? further : first).Draw(Random)];
        int gold = (int)((long)award.Bet * award.Times * find.Tenths / 10);
        award.Won += gold;
        Server.Accounts.Decide();
        bool ends = find.Ends || award.Opened == MostFinds;
        if (ends)
        {
            award.Times = 0;
            if (!award.IsTrial)
            {
                Pay(player, award.Won);
                Remember(player, 0, award.Won);
            }
        }

        return (gold, ends);
    }
}
