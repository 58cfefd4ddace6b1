namespace Korval.Games.MauBinh;

/// <summary>The comparisons of all pairs of players in a match.</summary>
internal sealed class MatchComparison
{
    private readonly (DropEntry One, DropEntry Other)[] pairs;

    /// <summary>Reads all comparisons. A comparison without two complete sides is left out.</summary>
    public MatchComparison(IncomingMessage message)
    {
        List<List<DropEntry>> groups = message.ReadList(static group => group.ReadList(DropEntry.Read));
        pairs =
        [
            .. groups.SelectMany(static group => group.Chunk(2)) // the two sides of a comparison follow each other
                .Where(static pair => pair.Length == 2 && pair.All(static side => side.bands.Count == HandRows.Count))
                .Select(static pair => (pair[0], pair[1])),
        ];
    }

    public bool IsEmpty => pairs.Length == 0;

    private ILookup<int, DropEntry> SidesBySlot =>
        pairs.SelectMany(static pair => (DropEntry[])[pair.One, pair.Other]).ToLookup(static side => side.slotId);

    /// <summary>The seat numbers of all players whose hands are compared.</summary>
    public IEnumerable<int> Slots => SidesBySlot.Select(static player => player.Key);

    /// <summary>The points of each player from all their comparisons.</summary>
    public IEnumerable<(int Slot, int Points)> Totals =>
        SidesBySlot.Select(static player => (player.Key, player.Sum(static side => side.totalPoint)));

    /// <summary>Returns the comparisons of one player with the others.</summary>
    public (DropEntry Own, DropEntry Other)[] GetPairsOf(int slot) =>
    [
        .. pairs.Where(pair => pair.One.slotId == slot || pair.Other.slotId == slot)
            .Select(pair => pair.One.slotId == slot ? pair : (pair.Other, pair.One)),
    ];

    /// <summary>Returns a player who has lost all their comparisons in all rows, otherwise one who has won them all, or null.</summary>
    public DropEntry? FindSweep() =>
        SidesBySlot.FirstOrDefault(static player => player.All(static side => side.HasLostAllRows))?.First()
            ?? SidesBySlot.FirstOrDefault(static player => player.All(static side => side.HasWonAllRows))?.First();
}
