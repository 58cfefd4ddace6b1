using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Profile;

/// <summary>Requests that are used by both the profile screen and the screen with the player's latest matches.</summary>
internal static class AccountRequests
{
    /// <summary>Requests the player's profile and updates the balance on the screen.</summary>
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

    /// <summary>Changes the password. If the old one is saved on this computer, the new one replaces it.</summary>
    public static void ChangePassword(this Component screen, string oldPassword, string newPassword, Control pressedControl, Action onChanged)
    {
        Credentials credentials = new(screen.Host.Preferences);
        string player = screen.Host.Get<SessionData>().loginName;
        screen.Host.Get<OrderSender>().Send(
            new OutgoingRequest("CHANGE_PASSWORD").WriteString(oldPassword).WriteString(newPassword),
            _ =>
            {
                credentials.UpdateSavedPassword(player, newPassword);
                return "Đổi mật khẩu thành công";
            },
            pressedControl,
            onChanged);
    }

    /// <summary>Whether the player has a phone number. A text of one or two characters does not count.</summary>
    public static bool HasPhoneNumber(this SessionData session) => session.phoneNumber.Trim().Length >= 3;
}
