namespace Korval.Common;

public static class OwnProfileRequests
{
    /// <summary>Reads the player's own profile anew. Gold that is told while the answer is on its way is newer than the answer.</summary>
    public static Routine RequestOwnProfile(this Component screen, Action onReply, Action? onRefused = null)
    {
        SessionData session = screen.Host.Get<SessionData>();
        int told = session.BalanceUpdateCount;
        return screen.SendAndWait(
            PlayerProfile.CreateRequest(session.userId),
            profile =>
            {
                session.ReadProfile(profile, keepsBalance: told != session.BalanceUpdateCount);
                onReply();
            },
            onRefused);
    }
}
