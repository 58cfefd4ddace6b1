namespace Korval.Games.MauBinh;

/// <summary>The result of one row when two players compare their hands, as seen by one of them.</summary>
/// <param name="bandName">The name of this player's cards in the row.</param>
/// <param name="bandPoint">The points that this player wins with the row; negative if they lose it.</param>
internal sealed record BandResult(string bandName, int bandPoint);

/// <summary>One player's side when two players compare their hands.</summary>
/// <param name="slotId">The player's seat number on the server.</param>
/// <param name="title">"win3band" if the player has won all three rows, "lost3band" if they have lost them all.</param>
/// <param name="totalPoint">All points that the comparison brings this player.</param>
/// <param name="bands">The rows, starting at the back.</param>
internal sealed record DropEntry(int slotId, string title, int totalPoint, IReadOnlyList<BandResult> bands)
{
    public bool HasWonAllRows => title == "win3band";
    public bool HasLostAllRows => title == "lost3band";

    /// <summary>
    /// Reads all comparisons. The two sides of a comparison follow each other. A comparison without two complete sides is left out.
    /// </summary>
    public static DropEntry[] ReadAll(IncomingMessage message)
    {
        List<List<DropEntry>> groups = message.ReadList(static group => group.ReadList(Read));
        return
        [
            .. groups.SelectMany(group => group.Chunk(2))
                .Where(pair => pair.Length == 2 && pair.All(side => side.bands.Count == HandRows.Count))
                .SelectMany(pair => pair),
        ];
    }

    private static DropEntry Read(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string title = message.ReadAsciiString();
        message.ReadAsciiString();
        int extraPoints = message.ReadByte();
        List<BandResult> bands = message.ReadList(static row =>
        {
            row.ReadByte(); // the row's number is not needed: the rows arrive in order
            return new BandResult(row.ReadString(), row.ReadByte());
        });
        return new(slot, title, extraPoints + bands.Sum(band => band.bandPoint), bands);
    }
}
