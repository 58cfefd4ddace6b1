namespace Korval.Practice;

/// <summary>Describes a game that is not a card game: one in a window, or a slot with its own screen.</summary>
/// <param name="Code">Identifies the game in requests, jackpots and histories.</param>
/// <param name="Title">The name that players see.</param>
public sealed record WindowGameInfo(string Code, string Title)
{
    /// <summary>Identifies the game in requests for its ranking; null if it has none.</summary>
    public string? RankingKey { get; init; }

    /// <summary>The name of the data bundle that clients download before they first open the game; null if there is none.</summary>
    public string? DataBundleName { get; init; }

    /// <summary>The code of the slot that awards this bonus game, and whose history also lists it; null if this is not a bonus game.</summary>
    public string? AwardingSlotCode { get; init; }

    /// <summary>
    /// The game's position in the history's menu of games; null if the menu contains the game only after the player has played it.
    /// </summary>
    public int? HistoryPosition { get; init; }

    /// <summary>The bets of the simulated wins. If the game has jackpots, there is one for each of these bets.</summary>
    public IReadOnlyList<int> Bets { get; init; } = [];

    /// <summary>The prizes, as multiples of the bet, from which the simulated wins of bots are drawn.</summary>
    public IReadOnlyList<double> PrizeMultipliers { get; init; } = [];

    /// <summary>The initial amount of a jackpot, as a multiple of its bet; 0 if the game has no jackpots.</summary>
    public int InitialJackpotInBets { get; init; }

    /// <summary>Returns a random bet and its prize, for a simulated win of a bot.</summary>
    internal (int Bet, long Gold) SimulateWin(Random random)
    {
        int bet = Bets[random.Next(Bets.Count)];
        return (bet, (long)(bet * PrizeMultipliers[random.Next(PrizeMultipliers.Count)]));
    }
}
