namespace Korval.Common;

public interface IInvites
{
    /// <summary>Invites a few players of the zone to the player's table. After that, the player has to wait before they can do so again.</summary>
    /// <param name="pressed">The control that the player pressed. It is disabled until the server has replied to the first invitation.</param>
    void sendInvite(Control? pressed = null);

    /// <summary>Requests the names of the players who are looking for a table. Passes null if the request fails.</summary>
    void FindPlayers(Component screen, Action<IReadOnlyList<string>?> onFound);

    /// <summary>Invites one player to the table.</summary>
    void Invite(string name);
}
