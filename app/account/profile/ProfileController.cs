using System.Globalization;
using Korval.AccountUi.Frame;

namespace Korval.AccountUi.Profile;

/// <summary>The player's own account: his name, his Gold, his phone and VIP points, and two further pages behind the menu.</summary>
internal sealed class ProfileController : Component
{
    private const string Profile = "profile", History = "history", Password = "password", Verify = "verify";

    // Its parts, filled in by the look.
    internal SideMenu menu = null!;
    internal Label name = null!, number = null!, txtPointVip = null!, txtSDT = null!;
    internal Picture avatar = null!;

    private SessionData session = null!;
    private bool isLoaded, hasRequestedPoints;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        menu.EntryRequested = Open;
        session.AvatarChanged.Listen(UntilDestroyed, _ => ShowPlayer());
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPhone()); // a number that has just been proven has brought Gold
        ShowPlayer();
        ShowPhone();
        Open(Profile);
        this.RequestProfile(OnProfile);
    }

    /// <summary>Opens one of the pages in the frame.</summary>
    public void Open(string entry)
    {
        if (entry == Verify)
        {
            Host.Get<ILogin>().DoAuthen(this, menu.Node.Get<Button>(Verify));
            return;
        }

        menu.CurrentEntry = entry;
        foreach (string page in (ReadOnlySpan<string>)[Profile, History, Password])
        {
            Node.Find(page + " page")!.Active = page == entry;
        }
    }

    private void OnProfile()
    {
        isLoaded = true;
        ShowPlayer();
        ShowPhone();
    }

    private void ShowPlayer()
    {
        (name.Text, number.Text, avatar.Name) = (session.nickname, $"ID {session.userId}", session.avatarSprite);
    }

    // Who has no phone number cannot change his password, but prove a number. A guest has no password.
    private void ShowPhone()
    {
        bool has = session.HasPhone();
        txtSDT.Text = !isLoaded ? "" : has ? session.phoneNumber : "Chưa xác thực";
        menu.Node.Find(Password)!.Active = has && session.HasPassword;
        menu.Node.Find(Verify)!.Active = !has;
        if (isLoaded && has && !hasRequestedPoints)
        {
            hasRequestedPoints = true;
            txtPointVip.Text = "";
            this.RequestVipPoints(points => txtPointVip.Text = points.ToString(CultureInfo.InvariantCulture));
        }
        else if (isLoaded && !has)
        {
            txtPointVip.Text = "Chưa có";
        }
    }

    public void buttonAddMoney() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));
}
