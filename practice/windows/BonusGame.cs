namespace Korval.Practice;

/// <summary>
/// A game that slots award. The player opens one find after the other until one of them ends it, which the first never does;
/// then he gets all that he has found. Who goes away before that has the rest opened for him.
/// </summary>
public abstract class BonusGame : WindowGame
{
    private readonly string code;
    private readonly BonusPrize[] prizes;
    private readonly WeightedReel first, laterPrizeReel;

    /// <param name="server">It runs there.</param>
    /// <param name="prizes">All that there is.</param>
    protected BonusGame(PracticeServer server, HouseGame game, BonusPrize[] prizes) : base(server, game)
    {
        (code, this.prizes) = (game.Code, prizes);
        (first, laterPrizeReel) = (new([.. prizes.Select(static find => find.EndsGame ? 0 : find.Chance)]), new([.. prizes.Select(static find => find.Chance)]));
        server.LoggedOut += session => OpenRemainingPrizes(session.Player);
        server.LoggedIn += session => OpenRemainingPrizes(session.Player); // a server that was killed could not do it
        server.OpenStakes.Add(player => AwardOf(player) is { Times: > 0, IsTrial: false } ? 0 : null);
    }

    /// <summary>How many there are: the last one ends the game, whatever it holds.</summary>
    protected virtual int MaxOpenedPrizes => int.MaxValue;

    /// <param name="Chance">How often it comes among all finds.</param>
    /// <param name="TenthsOfBet">It pays so many tenths of the stake of a line times what the spin has won.</param>
    /// <param name="EndsGame">The last one.</param>
    protected sealed record BonusPrize(int Chance, int TenthsOfBet, bool EndsGame = false);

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
        Awards awards = Server.Accounts.GetData<Awards>(player);
        return awards.TryGetValue(code, out Award? award) ? award : awards[code] = new();
    }

    /// <summary>What a whole game pays on average, as a share of the stake of a line times what the spin has won.</summary>
    public double AveragePayoutInBets => GetAveragePrize(prizes.Where(static find => !find.EndsGame)) + GetAveragePrize(prizes) * prizes.Sum(static find => find.Chance) / prizes.Sum(static find => find.EndsGame ? find.Chance : 0);

    private static double GetAveragePrize(IEnumerable<BonusPrize> prizes) => prizes.Sum(static find => find.Chance * find.TenthsOfBet / 10.0) / prizes.Sum(static find => find.Chance);

    /// <summary>A spin has won it.</summary>
    public void AwardBonus(Session player, int bet, int multiplier, bool isTrial)
    {
        OpenRemainingPrizes(player.Player);
        Award award = AwardOf(player.Player);
        (award.Bet, award.Times, award.IsTrial, award.Opened, award.Won) = (bet, multiplier, isTrial, 0, 0);
    }

    /// <summary>One find of the game that the player has won.</summary>
    protected (int Gold, bool EndsGame) OpenPrize(Session player, int bet, int multiplier, bool isTrial)
    {
        Award award = AwardOf(player.Player);
        if (award.Times == 0 || award.Bet != bet || award.Times != multiplier || award.IsTrial != isTrial)
        {
            throw new RefusedException("Bạn không có lượt thưởng này.");
        }

        return OpenPrize(player.Player, award);
    }

    /// <summary>All at once.</summary>
    protected int OpenAllPrizes(Session player, int bet, int multiplier, bool isTrial)
    {
        int sum = 0;
        for (bool ends = false; !ends;)
        {
            (int gold, ends) = OpenPrize(player, bet, multiplier, isTrial);
            sum += gold;
        }

        return sum;
    }

    private void OpenRemainingPrizes(Account player)
    {
        Award award = AwardOf(player);
        while (award.Times > 0)
        {
            OpenPrize(player, award);
        }
    }

    private (int Gold, bool EndsGame) OpenPrize(Account player, Award award)
    {
        BonusPrize find = prizes[(award.Opened++ > 0 ? laterPrizeReel : first).Draw(Random)];
        int gold = (int)((long)award.Bet * award.Times * find.TenthsOfBet / 10);
        award.Won += gold;
        Server.Accounts.RequireSave();
        bool ends = find.EndsGame || award.Opened == MaxOpenedPrizes;
        if (ends)
        {
            award.Times = 0;
            if (!award.IsTrial)
            {
                Pay(player, award.Won);
                AddToHistory(player, 0, award.Won);
            }
        }

        return (gold, ends);
    }
}
