namespace Korval.Common;

/// <summary>Those who look for a table of the same game and can be asked to the own one.</summary>
public static class ZonePlayers
{
    public static OutgoingRequest Request => new("LIST_ZONE_PLAYER");

    public static OutgoingRequest Invite(string name) => new OutgoingRequest("INVITE").WriteAsciiString(name);

    /// <summary>Their names.</summary>
    public static List<string> Read(IncomingMessage reply) => reply.ReadList(reply.ReadShort(), static player =>
    {
        player.ReadLong();
        string name = player.ReadAsciiString();
        player.Skip("1888");
        player.Skip("2a2");
        return name;
    });
}
