/*
 * Builds the profile screen as one node tree and fills it from the session. MakeNode creates the
 * controller first, so that the parts of the tree can store their references in its fields;
 * OnEnable needs those fields, listens to the session and requests the profile. Name, ID and
 * picture are shown at once, but phone number and VIP points wait until OnProfile has set
 * isLoaded. The pages lie side by side in the tree, and Open decides which one is active.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Profile;

/// <summary>
/// The profile screen: the player's name, balance, phone number and VIP
/// points. Its menu leads to the match history and the password form.
/// </summary>
internal sealed class ProfileController : Component
{
    public const string ScreenName = "account profile";
    /// <summary>
    /// The entry names double as node names: Open and ShowPhoneNumber look entries up by them below
    /// menu.Node.
    /// </summary>
    private const string ProfileMenuEntry = "profile", HistoryMenuEntry = "history";
    private const string PasswordMenuEntry = "password", VerifyPhoneMenuEntry = "verify";

    private static readonly Surface infoTileSurface = new(new SKColor(0x06, 0x0A, 0x24, 115), 20) { Line = "#4A5CA8 #2A3A7C" };

    private SessionData session = null!;
    private SideMenu menu = null!;
    private Node playerPage = null!, historyPage = null!, passwordPage = null!;
    private Label name = null!, idLabel = null!, txtPointVip = null!, txtSDT = null!;
    private Picture avatar = null!;
    /// <summary>
    /// isLoaded stays true once a profile has arrived. hasRequestedVipPoints limits this controller
    /// to one request for points, although ShowPhoneNumber runs again on each balance change.
    /// </summary>
    private bool isLoaded, hasRequestedVipPoints;

    public static Node MakeNode()
    {
        ProfileController profile = new();
        return AccountFrameLook.MakeNode(ScreenName, "Hồ sơ",
            SideMenu.MakeNode(
                (ProfileMenuEntry, "user", "Hồ sơ"),
                (HistoryMenuEntry, "clock", "Lịch sử chơi"),
                (PasswordMenuEntry, "lock", "Đổi mật khẩu"),
                (VerifyPhoneMenuEntry, "phone", "Xác thực SĐT")).AssignTo(out profile.menu),
            AccountFrameLook.MakeContentArea(),
            Ui.Group("profile page", FillParent,
                profile.MakePlayerPanel(),
                MakeInfoTile("money", 0, "shop/coins-4", 84, "Số dư", TextStyles.Balance.WithSize(38),
                    out _, new OwnBalanceText { ZoomFactor = 1.2f }),
                MakeInfoTile("vip", 1, "shop/vip-3", 84, "Điểm VIP", new(38, FontWeight.ExtraBold, SKColors.White),
                    out profile.txtPointVip),
                MakeInfoTile("phone", 2, "menu/security-phone", 70, "Số điện thoại", new(33, FontWeight.ExtraBold, SKColors.White),
                    out profile.txtSDT)).AssignTo(out profile.playerPage),
            ProfileHistoryController.MakeNode().Hidden().AssignTo(out profile.historyPage),
            Ui.Group("password page", FillParent,
                Ui.Picture("picture", AroundPointOnCanvas(993, 236, 66), "badges/lock"),
                Ui.Text("heading", Centre(993, 330), "Đổi mật khẩu", new(30, FontWeight.ExtraBold, SKColors.White)),
                PasswordForm.MakeNode(OnCanvas(713, 364, 0, 0), new() { PasswordChanged = () => profile.Open(ProfileMenuEntry) }))
                .Hidden().AssignTo(out profile.passwordPage))
            .With(profile);
    }

    /// <summary>
    /// An instance method, because it stores avatar, name and idLabel in the controller. The texts
    /// start empty and ShowPlayer fills them.
    /// </summary>
    private Node MakePlayerPanel() => Ui.Surface(
        "player", OnCanvas(481, 170, 1024, 252), new PlayerPanelBackground(),
        AccountFrameLook.MakeAvatarButton(150, 126, () => AccountScreens.OpenPlayerInfo(Host)).AssignTo(out avatar),
        Ui.Text("name", Left(276, 114, 460).InParent, "", new TextStyle(42, FontWeight.ExtraBold, SKColors.White).WithOutline(7, Palette.Navy))
            .AssignTo(out name),
        Ui.Text("number", Left(276, 156).InParent, "", new(21, FontWeight.SemiBold, Palette.SoftBlue)).AssignTo(out idLabel),
        Ui.Button("recharge", InParent(768, 93, 222, 66), "Nạp Gold", clicked: buttonAddMoney, icon: "plus", fontSize: 26));

    /// <summary>
    /// Extra parts are attached to the value label; this is how the balance tile gets its
    /// OwnBalanceText, so MakeNode can discard that label.
    /// </summary>
    private static Node MakeInfoTile(
        string name, int index, string picture, float radius, string label, TextStyle style,
        out Label value, params ReadOnlySpan<NodeOrComponent> parts) =>
        Ui.Surface(name, OnCanvas(481 + 347 * index, 446, 330, 388), infoTileSurface,
            SoftLight.CreateInParent(165, 128, 130),
            Ui.Picture("picture", AroundPointInParent(165, 128, radius), picture),
            Ui.Text("label", Centre(165, 274).InParent, label, new(21, FontWeight.SemiBold, Palette.SoftBlue)),
            Ui.Text("value", Centre(165, 328, 286).InParent, "", style).With(parts).AssignTo(out value));

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        menu.EntryClicked = Open;
        session.AvatarChanged.Listen(UntilDestroyed, _ => ShowPlayer());
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPhoneNumber()); // verifying a phone number brings Gold, so the number may be new
        // Shows what the session holds already, before the reply. The phone number stays blank
        // until then, so that it is not called unverified too early.
        ShowPlayer();
        ShowPhoneNumber();
        Open(ProfileMenuEntry);
        this.RequestProfile(OnProfile);
    }

    /// <summary>Opens a page of the menu. The entry for the phone number opens a web page instead.</summary>
    private void Open(string menuEntry)
    {
        // This entry is an action, not a page. Returning here leaves the highlighted entry and the
        // visible page as they were.
        if (menuEntry == VerifyPhoneMenuEntry)
        {
            Host.Get<ILogin>().DoAuthen(this, menu.Node.Get<Button>(VerifyPhoneMenuEntry));
            return;
        }

        menu.CurrentEntry = menuEntry;
        // All three flags follow from the one name, so at most one page is active; a name without
        // a page would hide all three.
        playerPage.Active = menuEntry == ProfileMenuEntry;
        historyPage.Active = menuEntry == HistoryMenuEntry;
        passwordPage.Active = menuEntry == PasswordMenuEntry;
    }

    private void OnProfile()
    {
        // Must be set before ShowPhoneNumber, which otherwise leaves the number blank and does not
        // request VIP points.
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
        // A player with phone and password sees only the password entry of these two, one without
        // a phone only the verify entry, and one with a phone but no password neither.
        menu.Node.Find(PasswordMenuEntry)!.Active = hasPhone && session.HasPassword;
        menu.Node.Find(VerifyPhoneMenuEntry)!.Active = !hasPhone;
        if (isLoaded && hasPhone && !hasRequestedVipPoints)
        {
            // Set before the request, so that a balance change that comes before the answer does
            // not start a second one.
            hasRequestedVipPoints = true;
            txtPointVip.Text = "";
            this.RequestVipPoints(points => txtPointVip.Text = points.ToString(CultureInfo.InvariantCulture));
        }
        else if (isLoaded && !hasPhone)
        {
            // If a phone number turns up later, the next balance change takes the branch above,
            // which clears this text and requests the points.
            txtPointVip.Text = "Chưa kích hoạt";
        }
    }

    private void buttonAddMoney() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));

    private sealed record PlayerPanelBackground : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            canvas.FillRoundRect(box, 16, "#4A60C8 #2C3C94@60 #222D72");
            // Save and Restore limit the rounded clip to the star; without Restore the border
            // would be clipped as well.
            canvas.Save();
            using SKRoundRect inner = new(box, 16, 16);
            canvas.ClipRoundRect(inner, antialias: true);
            canvas.DrawStarEmblem(150, height / 2, 230, 0.07f);
            canvas.Restore();
            canvas.StrokeRoundRect(box.Inset(1), 15, "#66FFFFFF #1AFFFFFF", 2);
        }
    }
}
