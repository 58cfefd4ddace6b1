namespace Korval.CardTable.List;

/// <summary>A bet that the server offers. Four of them share a zone.</summary>
internal sealed record BetLevel(int Index, long Amount, bool IsOpen)
{
    public const int InZone = 4;

    public int Zone => Index / InZone;
}

/// <summary>What finding and creating a table depends on, for each card game.</summary>
/// <param name="Key">Its name among the games that are there.</param>
/// <param name="Seats">The most players at one table.</param>
/// <param name="Reserve">A player's Gold should be more than so many bets; without it the lowest bet suits everyone.</param>
internal sealed record CardGame(string Key, int Seats, int Reserve)
{
    private static readonly Dictionary<string, CardGame> byZone = new()
    {
        ["0"] = new("phom", 4, 3),
        ["1"] = new("tlmn", 4, 8) { HasTwoSizes = true },
        ["xocdia"] = new("xocdia", 7, 100),
        ["maubinh"] = new("maubinh", 4, 9),
        ["xito"] = new("xito", 5, 1) { HasMaximum = true },
        ["blackjack"] = new("xidach", 6, 3),
        ["chan"] = new("chan", 4, 0),
        ["poker"] = new("poker", 9, 1) { HasMaximum = true },
    };

    /// <summary>Its tables have four seats or two.</summary>
    public bool HasTwoSizes { get; private init; }

    /// <summary>Its tables limit the bets of a hand.</summary>
    public bool HasMaximum { get; private init; }

    /// <summary>The game of a zone code; none for a code that no card game has.</summary>
    public static CardGame? Of(string zoneCode) => byZone.GetValueOrDefault(zoneCode);

    /// <summary>The highest bet that suits so much Gold, or else the lowest.</summary>
    public int SuitingLevel(long gold, IReadOnlyList<BetLevel> levels)
    {
        long limit = Reserve == 0 ? 0 : gold / Reserve;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount >= limit)
        {
            level--;
        }

        return level;
    }

    /// <summary>The highest bet at which so much Gold lasts a beginner for an evening, or else the lowest.</summary>
    public static int EveningLevel(long gold, IReadOnlyList<BetLevel> levels)
    {
        const int BetsInAnEvening = 200;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount * BetsInAnEvening > gold)
        {
            level--;
        }

        return level;
    }
}
