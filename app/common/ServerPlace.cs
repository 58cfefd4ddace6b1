namespace Korval.Common;

/// <summary>A place that the player has entered on the server. Places are nested: a game contains rooms, and a room contains tables.</summary>
public sealed record ServerPlace(string Type, string Id, string Name)
{
    /// <summary>Leaves the innermost place.</summary>
    public static OutgoingRequest LeaveRequest => new OutgoingRequest("ENTER_PARENT_PLACE").WriteString("").WriteByte(0);

    /// <summary>Reads the player's current places, the outermost first.</summary>
    public static List<ServerPlace> ReadAll(IncomingMessage message) =>
        message.ReadList(static place => new ServerPlace(place.ReadAsciiString(), place.ReadAsciiString(), place.ReadString()));
}
