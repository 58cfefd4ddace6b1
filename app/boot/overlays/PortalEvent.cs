namespace Korval.Boot.Overlays;

/// <summary>An entry in the server's list of portal events. The link can be empty.</summary>
internal sealed record PortalEvent(int Id, string Title, string Summary, string Link)
{
    public static PortalEvent Read(IncomingMessage message) =>
        new(message.ReadInt(), message.ReadString(), message.ReadString(), message.ReadString());
}
