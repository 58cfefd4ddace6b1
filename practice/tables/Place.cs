namespace Korval.Practice;

/// <summary>
/// Where a player is: in the lobby, in a card game, in one of its rooms, or at a table. Clients and <see cref="Session.LocationPath"/> use
/// a text: "Lobby.maubinh.2.17" is table 17 in the third room of Mậu Binh.
/// </summary>
internal sealed record Place(string? GameCode = null, int? Room = null, int? Table = null)
{
    public static Place Of(Session session)
    {
        string[] parts = session.LocationPath.Split('.');
        int?[] numbers = [.. parts.Skip(2).Select(static part => (int?)int.Parse(part))];
        return new(parts.ElementAtOrDefault(1), numbers.ElementAtOrDefault(0), numbers.ElementAtOrDefault(1));
    }

    /// <summary>Whether this is a room. Players there are looking for a table.</summary>
    public bool IsRoom => Room != null && Table == null;

    /// <summary>The place that contains this one. The lobby contains itself.</summary>
    public Place Parent => this switch
    {
        { Table: not null } => this with { Table = null },
        { Room: not null } => this with { Room = null },
        _ => new(),
    };

    public override string ToString() => string.Join('.', new object?[] { "Lobby", GameCode, Room, Table }.Where(static part => part != null));
}
