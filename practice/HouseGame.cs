namespace Korval.Practice;

/// <summary>What the house has to know of a game in a window or on a screen of its own. The game says it once.</summary>
/// <param name="Code">Its key on the wire: in requests, jackpots and histories.</param>
/// <param name="Title">As players know it.</param>
public sealed record HouseGame(string Code, string Title)
{
    /// <summary>Its key where the best players are listed; empty for a game without such a list.</summary>
    public string Ranking { get; init; } = "";

    /// <summary>The name of the data that clients fetch before they first open it; empty where there is none.</summary>
    public string Data { get; init; } = "";

    /// <summary>Its place among the games that the history names from the start; 0 for those that come when they have been played.</summary>
    public int HistoryPlace { get; init; }

    /// <summary>The bets that have a jackpot each.</summary>
    public IReadOnlyList<int> JackpotBets { get; init; } = [];

    /// <summary>A jackpot starts with so many times its bet; 0: there is none.</summary>
    public int JackpotTimes { get; init; }
}
