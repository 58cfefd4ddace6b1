namespace Korval.Practice;

/// <summary>
/// A bonus game that slots award. The player opens prizes until one of them ends the game; the first prize never ends it. Then the player
/// receives the total. If they leave earlier, the server opens the remaining prizes for them.
/// </summary>
public abstract class BonusGame : WindowGame
{
    private readonly BonusPrize[] prizes;
    private readonly WeightedReel firstPrizeReel, laterPrizeReel;

    /// <param name="server">The server that runs the game.</param>
    /// <param name="prizes">The possible prizes.</param>
    protected BonusGame(PracticeServer server, WindowGameInfo game, BonusPrize[] prizes) : base(server, game)
    {
        this.prizes = prizes;
        firstPrizeReel = new([.. prizes.Select(static prize => prize.EndsGame ? 0 : prize.Weight)]);
        laterPrizeReel = new([.. prizes.Select(static prize => prize.Weight)]);
        server.LoggedOut += session => OpenRemainingPrizes(session.Player);

        // Prizes are left if the server was killed before it could open them.
        server.LoggedIn += session => OpenRemainingPrizes(session.Player);
        server.Cashier.AddStakeLookup(player => FindAward(player) is { IsTrial: false } ? 0 : null);
    }

    /// <summary>The maximum number of prizes. The last one always ends the game.</summary>
    protected virtual int MaxOpenedPrizes => int.MaxValue;

    /// <param name="Weight">How often the prize is drawn, relative to the others.</param>
    /// <param name="TenthsOfBet">The prize in tenths of the line bet, before it is multiplied by <see cref="Award.Times"/>.</param>
    /// <param name="EndsGame">Whether the game ends with this prize.</param>
    protected sealed record BonusPrize(int Weight, int TenthsOfBet, bool EndsGame = false);

    private sealed class Award
    {
        public int Bet { get; init; }

        /// <summary>The factor for all prizes. In older files, 0 means that the bonus game is over.</summary>
        public int Times { get; init; }
        public bool IsTrial { get; init; }
        public int Opened { get; set; }
        public long Won { get; set; }
    }

    /// <summary>A player's unfinished bonus games, by game code.</summary>
    private sealed class Awards : Dictionary<string, Award>;

    private Awards GetAwards(Account player) => Server.Accounts.GetData<Awards>(player);

    private Award? FindAward(Account player) =>
        GetAwards(player).GetValueOrDefault(Info.Code) is { Times: > 0 } award ? award : null;

    /// <summary>The average payout of a whole game for a multiplier of 1, as a multiple of the line bet.</summary>
    public double AveragePayoutInBets
    {
        get
        {
            double averageFirstPrize = GetAveragePrize(prizes.Where(static prize => !prize.EndsGame));
            int totalWeight = prizes.Sum(static prize => prize.Weight);
            int endingWeight = prizes.Sum(static prize => prize.EndsGame ? prize.Weight : 0);
            return averageFirstPrize + GetAveragePrize(prizes) * totalWeight / endingWeight;
        }
    }

    private static double GetAveragePrize(IEnumerable<BonusPrize> prizes) =>
        prizes.Sum(static prize => prize.Weight * prize.TenthsOfBet / 10.0) / prizes.Sum(static prize => prize.Weight);

    /// <summary>Called when a spin has won the bonus game.</summary>
    public void AwardBonus(Session session, int bet, int multiplier, bool isTrial)
    {
        OpenRemainingPrizes(session.Player);
        GetAwards(session.Player)[Info.Code] = new() { Bet = bet, Times = multiplier, IsTrial = isTrial };
    }

    /// <summary>Opens one prize. Refuses the request if the player has not won a bonus game with these values.</summary>
    protected (int Gold, bool EndsGame) OpenPrize(Session session, int bet, int multiplier, bool isTrial)
    {
        return FindAward(session.Player) is { } award && award.Bet == bet && award.Times == multiplier && award.IsTrial == isTrial
            ? OpenPrize(session.Player, award)
            : throw new RefusedException("Bạn không có lượt thưởng này.");
    }

    /// <summary>Opens all remaining prizes and returns their total.</summary>
    protected int OpenAllPrizes(Session session, int bet, int multiplier, bool isTrial)
    {
        int totalGold = 0;
        for (bool isOver = false; !isOver;)
        {
            (int gold, isOver) = OpenPrize(session, bet, multiplier, isTrial);
            totalGold += gold;
        }

        return totalGold;
    }

    private void OpenRemainingPrizes(Account player)
    {
        while (FindAward(player) is { } award)
        {
            OpenPrize(player, award);
        }
    }

    private (int Gold, bool EndsGame) OpenPrize(Account player, Award award)
    {
        WeightedReel reel = award.Opened > 0 ? laterPrizeReel : firstPrizeReel;
        BonusPrize prize = prizes[reel.Draw(Random)];
        award.Opened++;
        int gold = (int)((long)award.Bet * award.Times * prize.TenthsOfBet / 10);
        award.Won += gold;
        Server.Accounts.RequireSave();
        bool isOver = prize.EndsGame || award.Opened == MaxOpenedPrizes;
        if (isOver)
        {
            GetAwards(player).Remove(Info.Code);
            if (!award.IsTrial)
            {
                Pay(player, award.Won);
                AddToHistory(player, 0, award.Won);
            }
        }

        return (gold, isOver);
    }
}
