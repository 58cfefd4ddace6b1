using System.Globalization;
using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Profile;

/// <summary>
/// The profile screen: the player's name, balance, phone number and VIP
/// points. Its menu leads to the match history and the password form.
/// </summary>
internal sealed class ProfileController : Component
{
    private const string ProfileMenuEntry = "profile", HistoryMenuEntry = "history";
    private const string PasswordMenuEntry = "password", VerifyPhoneMenuEntry = "verify";

    // Set by ProfileLook.
    internal SideMenu menu = null!;
    internal Label name = null!, idLabel = null!, txtPointVip = null!, txtSDT = null!;
    internal Picture avatar = null!;

    private SessionData session = null!;
    private bool isLoaded, hasRequestedVipPoints;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        menu.EntryClicked = Open;
        session.AvatarChanged.Listen(UntilDestroyed, _ => ShowPlayer());
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPhoneNumber()); // verifying a phone number brings Gold, so the number may be new
        ShowPlayer();
        ShowPhoneNumber();
        Open(ProfileMenuEntry);
        this.RequestProfile(OnProfile);
    }

    /// <summary>Opens a page of the menu. The entry for the phone number opens a web page instead.</summary>
    public void Open(string menuEntry)
    {
        if (menuEntry == VerifyPhoneMenuEntry)
        {
            Host.Get<ILogin>().DoAuthen(this, menu.Node.Get<Button>(VerifyPhoneMenuEntry));
            return;
        }

        menu.CurrentEntry = menuEntry;
        foreach (string page in (ReadOnlySpan<string>)[ProfileMenuEntry, HistoryMenuEntry, PasswordMenuEntry])
        {
            Node.Find(page + " page")!.Active = page == menuEntry;
        }
    }

    private void OnProfile()
    {
        isLoaded = true;
        ShowPlayer();
        ShowPhoneNumber();
    }

    private void ShowPlayer()
    {
        name.Text = session.nickname;
        idLabel.Text = $"ID {session.userId}";
        avatar.Name = session.avatarSprite;
    }

    // Players without a phone number can verify one, but cannot change their password. Guests have no password.
    private void ShowPhoneNumber()
    {
        bool hasPhone = session.HasPhoneNumber();
        string phoneText = hasPhone ? session.phoneNumber : "Chưa xác thực";
        txtSDT.Text = isLoaded ? phoneText : "";
        menu.Node.Find(PasswordMenuEntry)!.Active = hasPhone && session.HasPassword;
        menu.Node.Find(VerifyPhoneMenuEntry)!.Active = !hasPhone;
        if (isLoaded && hasPhone && !hasRequestedVipPoints)
        {
            hasRequestedVipPoints = true;
            txtPointVip.Text = "";
            this.RequestVipPoints(points => txtPointVip.Text = points.ToString(CultureInfo.InvariantCulture));
        }
        else if (isLoaded && !hasPhone)
        {
            txtPointVip.Text = "Chưa có";
        }
    }

    public void buttonAddMoney() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));
}
