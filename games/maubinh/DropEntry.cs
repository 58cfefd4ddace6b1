namespace Korval.Games.MauBinh;

/// <summary>A row in the comparison of two players, seen from one of them.</summary>
/// <param name="bandName">What the row is called.</param>
/// <param name="bandPoint">What he wins with it, in chi; below 0 he loses.</param>
internal sealed record BandResult(string bandName, int bandPoint);

/// <summary>One player's side of a comparison.</summary>
/// <param name="slotId">Who he is.</param>
/// <param name="title">"win3band" or "lost3band" when all three rows went the same way.</param>
/// <param name="totalPoint">What the comparison brings him in all.</param>
/// <param name="bands">From the back row to the front.</param>
internal sealed record DropEntry(int slotId, string title, int totalPoint, IReadOnlyList<BandResult> bands)
{
    public bool WonAllBands => title == "win3band";
    public bool LostAllBands => title == "lost3band";

    /// <summary>The comparisons of all players, the two sides of each after one another. What has no other side or not all rows is left out.</summary>
    public static DropEntry[] ReadAll(IncomingMessage message)
    {
        List<List<DropEntry>> groups = message.ReadList(static group => group.ReadList(Read));
        return [.. groups.SelectMany(group => group.Chunk(2)).Where(pair => pair.Length == 2 && pair.All(side => side.bands.Count == HandBands.Count)).SelectMany(pair => pair)];
    }

    private static DropEntry Read(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string title = message.ReadAsciiString();
        message.ReadAsciiString();
        int point = message.ReadByte();
        List<BandResult> bands = message.ReadList(static row =>
        {
            row.ReadByte(); // its number: they come in order
            return new BandResult(row.ReadString(), row.ReadByte());
        });
        return new(slot, title, point + bands.Sum(band => band.bandPoint), bands);
    }
}
