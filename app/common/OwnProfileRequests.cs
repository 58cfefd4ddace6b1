namespace Korval.Common;

public static class OwnProfileRequests
{
    /// <summary>
    /// Requests the player's own profile and updates the session. If a balance update arrives before the reply, the balance in the reply is
    /// ignored.
    /// </summary>
    public static void RequestOwnProfile(this Component screen, Action onReply, Action? onRefused = null)
    {
        SessionData session = screen.Host.Get<SessionData>();
        int updateCountBefore = session.BalanceUpdateCount;
        screen.SendAndWait(
            PlayerProfile.CreateRequest(session.userId),
            reply =>
            {
                session.ReadProfile(reply, keepsBalance: updateCountBefore != session.BalanceUpdateCount);
                onReply();
            },
            onRefused);
    }
}
