namespace Korval.Common;

public interface IInvites
{
    /// <summary>Invites some players of the zone to the own table, then not again for a while.</summary>
    /// <param name="pressed">Waits until the first of them has been asked.</param>
    void sendInvite(Control? pressed = null);

    /// <summary>Names the players who look for a table; none when the server does not say.</summary>
    void FindPlayers(Component screen, Action<IReadOnlyList<string>?> onFound);

    /// <summary>Invites one of them.</summary>
    void Invite(string name);
}
