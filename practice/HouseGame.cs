namespace Korval.Practice;

/// <summary>What the house has to know of a game in a window or on a screen of its own. The game says it once.</summary>
/// <param name="Code">Its key on the wire: in requests, jackpots and histories.</param>
/// <param name="Title">As players know it.</param>
public sealed record HouseGame(string Code, string Title)
{
    /// <summary>Its key where the best players are listed; empty for a game without such a list.</summary>
    public string RankingKey { get; init; } = "";

    /// <summary>The name of the data that clients fetch before they first open it; empty where there is none.</summary>
    public string DataName { get; init; } = "";

    /// <summary>The key of the slot that awards it, and whose history tells of it too; empty for a game that is played for itself.</summary>
    public string AwardingSlotCode { get; init; } = "";

    /// <summary>Its place among the games that the history names from the start; 0 for those that come when they have been played.</summary>
    public int HistoryPosition { get; init; }

    /// <summary>For so much it is played; each bet has a jackpot of its own, where there are any.</summary>
    public IReadOnlyList<int> Bets { get; init; } = [];

    /// <summary>What good plays pay, in bets.</summary>
    public IReadOnlyList<double> PrizeMultipliers { get; init; } = [];

    /// <summary>A jackpot starts with so many times its bet; 0: there is none.</summary>
    public int JackpotMultiplier { get; init; }

    /// <summary>A win such as this game can bring.</summary>
    internal (int Bet, long Gold) SimulateWin(Random random)
    {
        int bet = Bets[random.Next(Bets.Count)];
        return (bet, (long)(bet * PrizeMultipliers[random.Next(PrizeMultipliers.Count)]));
    }
}
