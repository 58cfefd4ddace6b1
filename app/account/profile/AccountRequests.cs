using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Profile;

/// <summary>What both screens about the player ask the server.</summary>
internal static class AccountRequests
{
    /// <summary>Reads the player's own profile anew; his Gold runs to the amount that the server knows.</summary>
    public static void RequestProfile(this Component screen, Action onReply) => screen.RequestOwnProfile(() =>
    {
        screen.Host.Get<SessionData>().BalanceChanged.Raise("chip");
        onReply();
    });

    public static void RequestVipPoints(this Component screen, Action<int> onReply) => screen.SendAndWait(
        new OutgoingRequest("CASH_OUT.GET_PLAYER_VIP_POINT").WriteString(screen.Host.Get<SessionData>().nickname.ToLowerInvariant()),
        reply =>
        {
            reply.ReadString();
            int points = reply.ReadInt();
            onReply(points);
        });

    /// <summary>When the change is accepted, this computer remembers the new password in place of the old one.</summary>
    public static void ChangePassword(this Component screen, string oldPassword, string newPassword, Control pressed, Action onChanged)
    {
        (Credentials kept, string player) = (new(screen.Host.Preferences), screen.Host.Get<SessionData>().loginName);
        screen.Host.Get<OrderSender>().Send(
            new OutgoingRequest("CHANGE_PASSWORD").WriteString(oldPassword).WriteString(newPassword),
            _ =>
            {
                kept.UpdateSavedPassword(player, newPassword);
                return "Đổi mật khẩu thành công";
            },
            pressed,
            onChanged);
    }

    /// <summary>A shorter number counts as none.</summary>
    public static bool HasPhone(this SessionData session) => session.phoneNumber.Trim().Length >= 3;
}
