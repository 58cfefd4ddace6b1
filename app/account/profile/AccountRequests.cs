namespace Korval.AccountUi.Profile;

/// <summary>What both screens about the player ask the server.</summary>
internal static class AccountRequests
{
    /// <summary>Reads the player's own profile anew; his Gold runs to the amount that the server knows.</summary>
    public static void AskProfile(this Component screen, Action answered) => screen.Ask(
        new OutgoingRequest("PLAYER_PROFILE").WriteLong(screen.Host.Get<SessionData>().userId).WriteByte(15).WriteAsciiString(""),
        profile =>
        {
            SessionData session = screen.Host.Get<SessionData>();
            session.ReadProfile(profile);
            session.BalanceChanged.Raise("chip");
            answered();
        });

    public static void AskVipPoints(this Component screen, Action<int> answered) => screen.Ask(
        new OutgoingRequest("CASH_OUT.GET_PLAYER_VIP_POINT").WriteString(screen.Host.Get<SessionData>().nickname.ToLowerInvariant()),
        reply =>
        {
            reply.ReadString();
            int points = reply.ReadInt();
            answered(points);
        });

    /// <summary>When the change is accepted, this computer remembers the new password in place of the old one.</summary>
    public static void ChangePassword(this Component screen, string old, string next, Action changed, Action refused)
    {
        (Credentials kept, string player) = (new(screen.Host.Preferences), screen.Host.Get<SessionData>().nickname);
        screen.Host.Get<RequestSender>().Send(
            new OutgoingRequest("CHANGE_PASSWORD").WriteString(old).WriteString(next),
            _ =>
            {
                kept.Change(player, next); // also when the player has gone on to another screen
                Tell(changed);
            },
            lost: () => Tell(refused));

        void Tell(Action end)
        {
            if (screen.IsLive)
            {
                end();
            }
        }
    }

    /// <summary>A shorter number counts as none.</summary>
    public static bool HasPhone(this SessionData session) => session.phoneNumber.Trim().Length >= 3;
}
