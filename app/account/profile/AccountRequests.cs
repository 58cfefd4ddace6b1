using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Profile;

/// <summary>What both screens about the player ask the server.</summary>
internal static class AccountRequests
{
    /// <summary>Reads the player's own profile anew; his Gold runs to the amount that the server knows.</summary>
    public static void AskProfile(this Component screen, Action answered) => screen.AskOwnProfile(() =>
    {
        screen.Host.Get<SessionData>().BalanceChanged.Raise("chip");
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
    public static void ChangePassword(this Component screen, string old, string next, Control pressed, Action changed)
    {
        (Credentials kept, string player) = (new(screen.Host.Preferences), screen.Host.Get<SessionData>().loginName);
        screen.Host.Get<Orders>().Send(
            new OutgoingRequest("CHANGE_PASSWORD").WriteString(old).WriteString(next),
            _ =>
            {
                kept.Change(player, next);
                return "Đổi mật khẩu thành công";
            },
            pressed,
            changed);
    }

    /// <summary>A shorter number counts as none.</summary>
    public static bool HasPhone(this SessionData session) => session.phoneNumber.Trim().Length >= 3;
}
