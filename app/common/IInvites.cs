namespace Korval.Common;

public interface IInvites
{
    /// <summary>Invites a few players who are looking for a table. The player can invite more players only after a pause.</summary>
    /// <param name="pressedControl">The control that the player pressed. It is disabled until the server has replied
    /// to the first invitation.</param>
    void sendInvite(Control? pressedControl = null);

    /// <summary>
    /// Requests the names of the players who are looking for a table. Calls <paramref name="onFound"/> with null if the request fails.
    /// </summary>
    void FindPlayersToInvite(Component screen, Action<IReadOnlyList<string>?> onFound);

    /// <summary>Invites one player to the table.</summary>
    void Invite(string name);
}
