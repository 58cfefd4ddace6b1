/*
 * Builds the top bar with two groups of controls in the same place and switches between them.
 * MakeNode creates the component together with its tree and stores the parts that change later in
 * the component's fields. ShowPlayer copies the state from SessionData into them; nothing in this
 * class calls it, so the owner of the bar has to do so when the login state changes. In between,
 * the two listeners of OnEnable keep the badge and the avatar up to date.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>The bar at the top of the lobby: the player's name and balance or, for a guest, the buttons for the login.</summary>
internal sealed class LobbyTopBar : Component
{
    /// <summary>
    /// AssignTo sets these in MakeNode, so a component made in another way has only nulls here.
    /// </summary>
    private Node playerContent = null!, guestContent = null!;
    private Picture avatar = null!;
    private Label playerName = null!, playerId = null!;
    private Badge unreadBadge = null!;

    private SessionData Session => Host.Get<SessionData>();

    public static Node MakeNode(Action<Door> openScreen, out LobbyTopBar topBar)
    {
        // A lambda cannot capture an out parameter, so the callbacks of the login buttons use this
        // local variable instead.
        LobbyTopBar bar = new();
        topBar = bar;
        return Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
            Ui.Picture("house", OnCanvas(755, 0, 340, 96), "title/korval-wide"),
            Ui.Group("player", FillParent,
                Ui.Pressable("profile", OnCanvas(16, 4, 244, 80), () => openScreen(Door.Profile),
                    new PressableLook { Light = 0.07f, Radius = 16, PressedScale = 0.98f }),
                Ui.Avatar("face", AroundPointOnCanvas(58, 43, 37)).AssignTo(out bar.avatar),
                Ui.Text("name", Left(108, 39, 150), "", new(24, FontWeight.Bold, Palette.Cream)).AssignTo(out bar.playerName),
                Ui.Text("number", Left(108, 65, 150), "", TextStyles.Label).AssignTo(out bar.playerId),
                Ui.Balance("gold", OnCanvas(272, 18, 300, 50), caption: "Gold").ShowOwnBalance(),
                Ui.Button("recharge", OnCanvas(586, 16, 138, 50), "Nạp", icon: "plus", fontSize: 25, clicked: () => openScreen(Door.Recharge)),
                MakeCornerButton("inbox", 1560, "mail", "Hòm thư", () => openScreen(Door.Inbox))
                    .With(Ui.Badge("badge", new(45, 7), "").AssignTo(out bar.unreadBadge)),
                MakeCornerButton("settings", 1652, "gear", "Cài đặt", () => openScreen(Door.Settings))).AssignTo(out bar.playerContent),
            Ui.Group("guest", FillParent,
                Ui.Button("login", OnCanvas(24, 17, 190, 50), "Đăng nhập", fontSize: 23,
                    clicked: () => bar.Host.Get<ILogin>().OpenLogin()),
                Ui.Button("register", OnCanvas(230, 17, 150, 50), "Đăng ký", ButtonColour.Blue, fontSize: 23,
                    clicked: () => bar.Host.Get<ILogin>().OpenRegistration()),
                Ui.Button("play now", OnCanvas(396, 17, 170, 50), "Chơi ngay", ButtonColour.Blue, fontSize: 23,
                    clicked: () => bar.Host.Get<ILogin>().PlayNow()),
                MakeCornerButton("inbox", 1652, "mail", "Hòm thư", () => openScreen(Door.Inbox))).AssignTo(out bar.guestContent),
            bar);
    }

    private static Node MakeCornerButton(string name, float centreX, string icon, string text, Action clicked) =>
        Ui.RoundButton(name, AroundPointOnCanvas(centreX, 34, 26), icon, clicked: clicked)
            .With(Ui.Text("text", Centre(26, 71).InParent, text, new(15, FontWeight.SemiBold, Palette.SoftBlue))
                .With(new PointerListener()));

    protected override void OnEnable()
    {
        // Both listeners end when the bar is disabled. A change made meanwhile is picked up by the
        // next call of ShowPlayer, which reads the current values.
        Session.UnreadMessagesChanged.Listen(UntilDisabled, ShowUnreadBadge);
        Session.AvatarChanged.Listen(UntilDisabled, picture => avatar.Name = picture);
    }

    /// <summary>Shows the player, or the buttons for the login if nobody is logged in.</summary>
    public void ShowPlayer()
    {
        // Exactly one group is active. The player's fields below are filled for a guest too, but
        // they stay hidden with their group.
        playerContent.Active = Session.loggedIn;
        guestContent.Active = !Session.loggedIn;
        playerName.UsesMarkup = false; // shows tags in the name as text
        playerName.Text = Session.ShownName;
        playerId.Text = "ID " + Session.userId;
        avatar.Name = Session.avatarSprite;
        ShowUnreadBadge(Session.unreadMessages);
    }

    /// <summary>
    /// The badge tells only whether there are unread messages: 1 and 12 both give "1+", and 0 or
    /// less gives an empty text.
    /// </summary>
    private void ShowUnreadBadge(int count) => unreadBadge.Text = count > 0 ? "1+" : "";
}
