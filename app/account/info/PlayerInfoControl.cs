/*
 * Joins the player's details, the account buttons and the match history on one screen, together
 * with the windows they open. MakeNode builds everything around one PlayerInfoControl, whose
 * fields are filled during construction and connect the parts. When enabled, the screen takes the
 * shared session, shows what is already known and then requests the profile. The reply and balance
 * changes lead back to ShowPlayer, which copies the session into the labels and buttons.
 */
using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Info;

/// <summary>The screen on which players can change their avatar. It also shows their matches of the last days.</summary>
internal sealed class PlayerInfoControl : Component
{
    public const string ScreenName = "player info";

    /// <summary>
    /// Null until OnEnable, so nothing that reads it, such as HasSocialLogin, can run earlier.
    /// </summary>
    private SessionData session = null!;
    private Picture avatar = null!;
    private Label nick = null!, phoneLabel = null!, vipLabel = null!;
    private AccountActionsPanel actions = null!;
    private MatchHistoryPanel history = null!;
    private Popup passwordPopup = null!, avatarPopup = null!;
    private DatePopup datePopup = null!;
    private GameFilterPopup gameFilterPopup = null!;

    public static Node MakeNode()
    {
        PlayerInfoControl info = new();
        // The history is created before the windows it opens. That works because these actions
        // read the popup fields only when pressed, after the calls below have filled them.
        info.history = new()
        {
            FirstDayClicked = () => info.datePopup.Open(info.history.SelectFirstDay),
            LastDayClicked = () => info.datePopup.Open(info.history.SelectLastDay),
            GameClicked = () => info.gameFilterPopup.Open(info.history.Games, info.history.Game, info.DoGameSelect),
        };
        return AccountFrameLook.MakeNode(ScreenName, "Tài khoản",
            (info.MakePlayerPanel(), new(-560, 0)),
            (AccountActionsPanel.MakeNode(() => info.passwordPopup.Open(), info.OpenRecharge, out info.actions), new(0, -280)),
            (MatchHistoryPanel.MakeNode(info.history), new(1200, 0)))
            .With(
                Ui.Dialog("password popup",
                    Ui.Window("window", OnCanvas(539, 220, 628, 520), "Đổi mật khẩu", null,
                        PasswordForm.MakeNode(InParent(34, 52, 0, 0), new() { PasswordChanged = () => info.passwordPopup.Close() })),
                    hasCloseButton: true).AssignTo(out info.passwordPopup),
                Ui.Dialog("avatar popup",
                    Ui.Window("window", OnCanvas(501, 170, 704, 620), "Chọn avatar", null, MakeAvatarGrid(info.SelectAvatar)),
                    hasCloseButton: true,
                    closesOnOutsidePress: true).AssignTo(out info.avatarPopup),
                DatePopup.MakeNode(out info.datePopup),
                GameFilterPopup.MakeNode(out info.gameFilterPopup),
                info);
    }

    private Node MakePlayerPanel() => Ui.Window("player", OnCanvas(24, 112, 430, 544), "", null,
        AccountFrameLook.MakeAvatarButton(215, 144, OpenAvatarPopup).AssignTo(out avatar).With(
            Ui.Surface("change", AroundPointInParent(152, 152, 24),
                new Surface("#6F86E8 #2F3F9C", 24) { Line = SKColors.White, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) },
                Ui.Icon("swap", InParent(10, 10, 28, 28), SKColors.White))),
        Ui.Text("nick", Centre(215, 298, 370).InParent, "", new TextStyle(36, FontWeight.ExtraBold, SKColors.White).WithOutline(6, Palette.Navy))
            .AssignTo(out nick),
        Ui.Balance("balance", InParent(60, 330, 310, 54), coinRadius: 28).ShowOwnBalance(),
        Ui.Text("phone", Centre(215, 434, 370).InParent, "", TextStyles.Body).AssignTo(out phoneLabel),
        Ui.Text("vip", Centre(215, 476, 370).InParent, "", TextStyles.Body.WithFill(Palette.Gold2)).AssignTo(out vipLabel));

    private static Node MakeAvatarGrid(Action<int> onSelected)
    {
        // Six columns fill the grid exactly: five steps of 105.6 plus one cell of 88 make 616.
        GridLayout layout = new() { Columns = 6, CellSize = new(88, 88), CellStep = new(105.6f, 104) };
        Node grid = new("avatars", InParent(44, 60, 616, 530), layout);
        for (int i = 0; i < Avatars.Count; i++)
        {
            // Each button needs its own copy. The loop variable is shared, so without the copy
            // every press would report Avatars.Count, the value after the loop.
            int index = i;
            grid.Add(Ui.Pressable(
                "avatar" + i, InParent(0, 0, 88, 88), () => onSelected(index),
                new PressableLook { Radius = 44, HoverRise = 3, PressedScale = 0.94f },
                Ui.Avatar("face", AroundPointInParent(44, 44, 42), Avatars.GetPictureName(i))));
        }

        return grid;
    }

    // Players with a social login see their whole name and cannot change their avatar.
    private bool HasSocialLogin => session.loginType == "fb";

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        // The session is the common source for the avatar, so a change made elsewhere also reaches
        // the picture here.
        session.AvatarChanged.Listen(UntilDestroyed, picture => avatar.Name = picture);
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowPlayer());
        // Shows the session's present values at once, so the screen is not blank while the profile
        // is being requested.
        ShowPlayer();
        this.RequestProfile(OnProfile);
    }

    private void OnProfile()
    {
        // The profile can change what the session holds, so the labels and the visible buttons are
        // worked out again.
        ShowPlayer();
        // VIP points are requested only for a player with a phone number; otherwise the label
        // keeps its empty text.
        if (session.phoneNumber.Length > 0)
        {
            this.RequestVipPoints(points => vipLabel.Text = $"Điểm VIP: {points}");
        }
    }

    /// <summary>
    /// Runs again after each profile reply and balance change, so it only overwrites what is shown
    /// and must not add nodes or listeners.
    /// </summary>
    private void ShowPlayer()
    {
        // A name from a social login is shown whole; other names go through TruncateText with a
        // limit of 12.
        nick.Text = HasSocialLogin ? session.nickname : AppUtil.TruncateText(session.nickname, 12);
        avatar.Name = session.avatarSprite;
        phoneLabel.Text = session.phoneNumber.Length > 0 ? "SĐT: " + session.phoneNumber : "";
        // The panel depends on the phone number too: once one is known, the verify button
        // disappears.
        actions.Show(session);
    }

    /// <summary>
    /// The opening of the recharge screen is handed to the account frame as an action, so the frame
    /// decides when it runs while it is being replaced.
    /// </summary>
    private void OpenRecharge() => Node.Get<AccountFrame>().ReplaceWith(() => Host.Get<ScreenOpener>().Open(Door.Recharge));

    private void OpenAvatarPopup()
    {
        // The avatar button stays on the screen for a social login, but pressing it does nothing.
        if (!HasSocialLogin)
        {
            avatarPopup.Open();
        }
    }

    /// <summary>Changes the avatar on all screens of this client. The server is not informed.</summary>
    public void SelectAvatar(int index)
    {
        avatarPopup.Close();
        // The picture is not set here. The AvatarChanged listener from OnEnable and ShowPlayer are
        // what bring the session's avatar to this screen.
        session.avatarSprite = Avatars.GetPictureName(index);
    }

    /// <summary>
    /// Selecting a game starts a search at once, unlike the two day callbacks, which only change
    /// their fields.
    /// </summary>
    private void DoGameSelect(GameFilter selectedGame) => history.SelectGame(selectedGame);
}
