namespace Korval.Common;

/// <summary>One of the places in which the server sees the player: a game, in it a room, in it a table.</summary>
public sealed record ServerPlace(string Type, string Id, string Name)
{
    /// <summary>Leads out of the innermost one.</summary>
    public static OutgoingRequest LeaveRequest => new OutgoingRequest("ENTER_PARENT_PLACE").WriteString("").WriteByte(0);

    /// <summary>Outermost first.</summary>
    public static List<ServerPlace> ReadAll(IncomingMessage message) =>
        message.ReadList(static place => new ServerPlace(place.ReadAsciiString(), place.ReadAsciiString(), place.ReadString()));
}
