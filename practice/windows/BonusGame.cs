namespace Korval.Practice;

/// <summary>
/// A game that slots award. The player opens one find after the other, and each pays, until one of them ends it; the first
/// never does. Who goes away before that has the rest opened for him.
/// </summary>
public abstract class BonusGame : WindowGame
{
    private readonly Find[] finds;
    private readonly double shownAfter;

    /// <param name="server">It runs there.</param>
    /// <param name="shownAfter">Seconds until the player sees what he has found.</param>
    /// <param name="finds">All that there is.</param>
    protected BonusGame(PracticeServer server, HouseGame game, double shownAfter, Find[] finds) : base(server, game)
    {
        (this.shownAfter, this.finds) = (shownAfter, finds);
        server.LoggedOut += OpenRest;
    }

    /// <param name="Chance">So often among all finds.</param>
    /// <param name="Tenths">It pays so many tenths of the stake of a line times what the spin has won.</param>
    /// <param name="Ends">The last one.</param>
    protected sealed record Find(int Chance, int Tenths, bool Ends = false);

    private sealed class Award
    {
        public BonusGame? Game { get; set; }
        public int Bet { get; set; }
        public int Times { get; set; }
        public bool IsTrial { get; set; }
        public int Opened { get; set; }
        public long Won { get; set; }
    }

    /// <summary>What a whole game pays on average, as a share of the stake of a line times what the spin has won.</summary>
    public double Worth => Mean(finds.Where(static find => !find.Ends)) + Mean(finds) * finds.Sum(static find => find.Chance) / finds.Sum(static find => find.Ends ? find.Chance : 0);

    private static double Mean(IEnumerable<Find> some) => some.Sum(static find => find.Chance * find.Tenths / 10.0) / some.Sum(static find => find.Chance);

    /// <summary>A spin has won it.</summary>
    public void Give(Session player, int bet, int times, bool trial)
    {
        Award award = player.Note<Award>();
        award.Game?.OpenRest(player);
        (award.Game, award.Bet, award.Times, award.IsTrial, award.Opened, award.Won) = (this, bet, times, trial, 0, 0);
    }

    /// <summary>One find of the game that the player has won.</summary>
    protected (int Gold, bool Ends) Open(Session player, int bet, int times, bool trial)
    {
        Award award = player.Note<Award>();
        if (award.Game != this || award.Bet != bet || award.Times != times || award.IsTrial != trial)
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

    private void OpenRest(Session player)
    {
        Award award = player.Note<Award>();
        while (award.Game == this)
        {
            Open(player.Player, award);
        }
    }

    private (int Gold, bool Ends) Open(Account player, Award award)
    {
        Find find = Draw(award.Opened++ > 0 ? finds : [.. finds.Where(static find => !find.Ends)]);
        int gold = (int)((long)award.Bet * award.Times * find.Tenths / 10);
        if (!award.IsTrial && gold > 0)
        {
            Pay(player, gold, shownAfter);
        }

        award.Won += gold;
        if (find.Ends)
        {
            award.Game = null;
            if (!award.IsTrial)
            {
                Remember(player, 0, award.Won);
            }
        }

        return (gold, find.Ends);
    }

    private Find Draw(Find[] from)
    {
        int drawn = Random.Next(from.Sum(static find => find.Chance));
        return from.First(find => (drawn -= find.Chance) < 0);
    }
}
