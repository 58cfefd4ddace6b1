namespace Korval.Games.MauBinh;

/// <summary>The comparisons of all pairs of players in a match.</summary>
/// <param name="sides">All sides. The two sides of a comparison follow each other.</param>
internal sealed class MatchComparison(DropEntry[] sides)
{
    private readonly ILookup<int, DropEntry> sidesBySlot = sides.ToLookup(static side => side.slotId);

    /// <summary>The points of each player from all their comparisons.</summary>
    public IEnumerable<(int Slot, int Points)> Totals =>
        sidesBySlot.Select(static player => (player.Key, player.Sum(static side => side.totalPoint)));

    /// <summary>Returns the comparisons of one player with the others.</summary>
    public (DropEntry Own, DropEntry Other)[] GetPairsOf(int slot) =>
    [
        .. sides.Chunk(2)
            .Where(pair => pair.Any(side => side.slotId == slot))
            .Select(pair => pair[0].slotId == slot ? (pair[0], pair[1]) : (pair[1], pair[0])),
    ];

    /// <summary>Returns a player who has lost all their comparisons in all rows, otherwise one who has won them all, or null.</summary>
    public DropEntry? FindSweep() =>
        sidesBySlot.FirstOrDefault(static player => player.All(static side => side.HasLostAllRows))?.First()
            ?? sidesBySlot.FirstOrDefault(static player => player.All(static side => side.HasWonAllRows))?.First();
}
