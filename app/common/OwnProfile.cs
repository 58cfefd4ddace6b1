namespace Korval.Common;

public static class OwnProfile
{
    /// <summary>Reads the player's own profile anew. Gold that is told while the answer is on its way is newer than the answer.</summary>
    public static Routine AskOwnProfile(this Component screen, Action read, Action? refused = null)
    {
        SessionData session = screen.Host.Get<SessionData>();
        int told = session.BalancesTold;
        return screen.Ask(
            PlayerProfile.Question(session.userId),
            profile =>
            {
                session.ReadProfile(profile, keepsBalance: told != session.BalancesTold);
                read();
            },
            refused);
    }
}
