using System.Globalization;

namespace Korval.Games.Heroes;

/// <summary>An achievement that players reach by spinning.</summary>
/// <param name="Bit">The bit under which the achievement is stored. It must never change.</param>
/// <param name="SymbolIndex">The symbol whose picture is shown.</param>
/// <param name="Goal">The progress at which the achievement is reached.</param>
/// <param name="GetProgress">Calculates the progress from the player's latest spins.</param>
internal sealed record Achievement(
    int Bit, int SymbolIndex, string Name, string Description, long Goal, Func<IReadOnlyList<PlayedSpin>, long> GetProgress)
{
    /// <summary>No achievement needs more than this number of spins.</summary>
    public const int MaxSpinsNeeded = 50;

    public static readonly Achievement[] All =
    [
        new(0, 0, "Chào thành phố", "Quay lượt đầu tiên", 1, static spins => spins.Count),
        new(1, 2, "Tuần tra đêm", "Quay 50 lượt", MaxSpinsNeeded, static spins => spins.Count),
        new(2, 4, "Bắt được đom đóm", "10 lượt có lãi", 10, static spins => spins.Count(static spin => spin.GoldChange > 0)),
        new(3, 3, "Đầy năng lượng", "3 lượt liên tiếp có lãi", 3, GetMaxWinStreak),
        new(4, 5, "Gan lớn", "Cược 20,000 Gold trong một lượt", 20_000,
            static spins => spins.Select(static spin => spin.Bet).DefaultIfEmpty().Max()),
        new(5, 8, "Sét đánh trúng", "Một lượt lãi gấp 10 lần cược", 10,
            static spins => spins.Where(static spin => spin.Bet > 0)
                .Select(static spin => spin.GoldChange / spin.Bet).DefaultIfEmpty().Max()),
    ];

    private static long GetMaxWinStreak(IReadOnlyList<PlayedSpin> spins)
    {
        int maxStreak = 0, streak = 0;
        foreach (PlayedSpin spin in spins)
        {
            streak = spin.GoldChange > 0 ? streak + 1 : 0;
            maxStreak = Math.Max(maxStreak, streak);
        }

        return maxStreak;
    }
}

internal readonly record struct PlayedSpin(long Bet, long GoldChange)
{
    public static PlayedSpin FromHistory(GameHistoryEntry entry) => new(ParseNumber(entry.BetLevel), ParseNumber(entry.BalanceChange));

    private static long ParseNumber(string text)
    {
        const NumberStyles Styles = NumberStyles.AllowThousands | NumberStyles.AllowLeadingSign;
        return long.TryParse(text, Styles, CultureInfo.InvariantCulture, out long number) ? number : 0;
    }
}
