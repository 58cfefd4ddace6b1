/*
 * Builds the node tree of the lobby and decides which entries of the bottom bar are visible.
 * LobbyLook.MakeNode creates one LobbyParts and hands it to the LobbyControl and to the methods
 * that make the bars, which store nodes and components in it while the tree grows. The control can
 * thus reach them without searching the tree. Clicks go the other way, through lambdas that call
 * the control or the login service. The fields are null until the tree is built, so whatever reads
 * them has to come after it.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>The nodes of the lobby that <see cref="LobbyControl"/> uses.</summary>
internal sealed class LobbyParts
{
    public Node Tiles = null!, TopBar = null!, NoticeBar = null!, BottomBar = null!;

    /// <summary>The top bar shows one of these two, depending on whether the player is logged in.</summary>
    public Node PlayerContent = null!, GuestContent = null!;
    public Picture Avatar = null!;
    public Label PlayerName = null!, PlayerId = null!, SpinCount = null!;
    public Badge UnreadBadge = null!;
    public LoopText Headlines = null!;
    public Node BannerContainer = null!, JackpotDrawer = null!, TopPlayersChart = null!;
    public Node FloatingButtons = null!, WheelButton = null!, ChatButton = null!, JackpotButton = null!;
    /// <summary>
    /// MakeBottomBar fills this in the order of the row, and ShowMenuEntries relies on that order
    /// to find the first visible entry.
    /// </summary>
    public List<Node> MenuEntries { get; } = [];

    /// <summary>Shows the entries of the bottom bar that are available to the player.</summary>
    /// <param name="isStoreReview">Whether an app store is reviewing the client. During a review, there are no
    /// entries for rewards and for the transfer of Gold.</param>
    /// <param name="hasRewards">Whether this player can exchange Gold for rewards.</param>
    public void ShowMenuEntries(bool isStoreReview, bool hasRewards)
    {
        // Stays true until an active entry has been passed. Without Exchange, for example,
        // GiftCode comes first and gets no line, while FreeChips after it has one.
        bool isFirst = true;
        foreach (Node entry in MenuEntries)
        {
            // The name is the Door value as text, set in MakeBottomBar. An entry with another name
            // falls through to the last case and is shown.
            entry.Active = entry.Name switch
            {
                nameof(Door.Exchange) => hasRewards && !isStoreReview,
                nameof(Door.Transfer) => !isStoreReview,
                _ => true,
            };
            entry.Find("edge")!.Active = !isFirst; // a thin line between two entries
            isFirst &= !entry.Active;
        }
    }
}

internal static class LobbyLook
{
    /// <summary>
    /// Entries are added to the row in this order. Six of them at 280 units take 1680 of the bar's
    /// 1706, so a seventh would not fit at this width.
    /// </summary>
    private static readonly (Door Screen, string Picture, string Text)[] menuEntries =
    [
        (Door.Exchange, "exchange", "Đổi thưởng"), (Door.GiftCode, "gift-code", "Giftcode"), (Door.FreeChips, "free-chips", "Gold miễn phí"),
        (Door.Transfer, "transfer", "Chuyển Gold"), (Door.Events, "events", "Sự kiện"), (Door.TopPlayers, "ranking", "Xếp hạng"),
    ];

    /// <summary>The texts in the notice bar for guests.</summary>
    private static readonly string[] greetings =
    [
        "Chào mừng bạn đến với <b><color=#FFC63D>Korval</color></b>!",
        "Người chơi quay được <b><color=#FFC63D>Nổ Hũ</color></b> sẽ thông báo tới toàn server.",
        "<b><color=#FFC63D>Minigame</color></b> có thể chơi cùng lúc với các game chính.",
        "Người chơi <b><color=#FFC63D>thắng lớn</color></b> sẽ hiển thị trong phần vinh danh.",
    ];

    public static Node MakeNode(GameRegistry registry, LuckyWheelStatus wheel)
    {
        LobbyParts parts = new();
        LobbyControl lobby = new() { Parts = parts, Wheel = wheel };
        GameLauncher games = new();
        Node screen = new("lobby", FillParent, games,
            Ui.Picture("sky", FillParent, "places/river-night"),
            GameTileGrid.MakeNode(registry, games.Open).AssignTo(out parts.Tiles),
            TopJackpotsDrawer.MakeNode(games.Open).AssignTo(out parts.JackpotDrawer),
            Ui.Group("banner place", FillParent).AssignTo(out parts.BannerContainer),
            MakeBottomBar(parts, lobby).AssignTo(out parts.BottomBar),
            MakeNoticeBar(parts).AssignTo(out parts.NoticeBar),
            MakeTopBar(parts, lobby).AssignTo(out parts.TopBar),
            FloatingButtons.MakeNode(parts, lobby).AssignTo(out parts.FloatingButtons),
            ChartLook.MakeNode(lobby, registry).Hidden().AssignTo(out parts.TopPlayersChart));
        // Needs the entries that MakeBottomBar has added. These values show all of them until the
        // method is called with others.
        parts.ShowMenuEntries(isStoreReview: false, hasRewards: true);
        // ScreenSlideOut takes the nodes themselves, so it can be made only after the tree has set
        // the fields. Each bar's offset exceeds the space it takes up at its edge: the notice bar
        // ends 128 units below the top and has an offset of 220.
        return screen.With(
            new ScreenSlideOut(
                (parts.TopBar, new(0, 170)),
                (parts.NoticeBar, new(0, 220)),
                (parts.BottomBar, new(0, -160)),
                (parts.Tiles, new(-2700, 0))),
            lobby);
    }

    /// <summary>
    /// Both groups fill the whole bar, so only one of them should be active. The callbacks look up
    /// lobby.Host on the click, because the control joins the tree only at the end of MakeNode.
    /// </summary>
    private static Node MakeTopBar(LobbyParts parts, LobbyControl lobby) => Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
        Ui.Picture("house", OnCanvas(755, 0, 340, 96), "title/korval-wide"),
        Ui.Group("player", FillParent,
            Ui.Pressable("profile", OnCanvas(16, 4, 244, 80), () => lobby.OpenScreen(Door.Profile),
                new PressableLook { Light = 0.07f, Radius = 16, PressedScale = 0.98f }),
            Ui.Avatar("face", AroundPointOnCanvas(58, 43, 37)).AssignTo(out parts.Avatar),
            Ui.Text("name", Left(108, 39, 150), "", new(24, FontWeight.Bold, Palette.Cream)).AssignTo(out parts.PlayerName),
            Ui.Text("number", Left(108, 65, 150), "", TextStyles.Label).AssignTo(out parts.PlayerId),
            Ui.Balance("gold", OnCanvas(272, 18, 300, 50), caption: "Gold").ShowOwnBalance(),
            Ui.Button("recharge", OnCanvas(586, 16, 138, 50), "Nạp", icon: "plus", fontSize: 25, clicked: () => lobby.OpenScreen(Door.Recharge)),
            MakeCornerButton("inbox", 1560, "mail", "Hòm thư", () => lobby.OpenScreen(Door.Inbox))
                .With(Ui.Badge("badge", new(45, 7), "").AssignTo(out parts.UnreadBadge)),
            MakeCornerButton("settings", 1652, "gear", "Cài đặt", () => lobby.OpenScreen(Door.Settings))).AssignTo(out parts.PlayerContent),
        Ui.Group("guest", FillParent,
            Ui.Button("login", OnCanvas(24, 17, 190, 50), "Đăng nhập", fontSize: 23,
                clicked: () => lobby.Host.Get<ILogin>().OpenLogin()),
            Ui.Button("register", OnCanvas(230, 17, 150, 50), "Đăng ký", ButtonColour.Blue, fontSize: 23,
                clicked: () => lobby.Host.Get<ILogin>().OpenRegistration()),
            Ui.Button("play now", OnCanvas(396, 17, 170, 50), "Chơi ngay", ButtonColour.Blue, fontSize: 23,
                clicked: () => lobby.Host.Get<ILogin>().PlayNow()),
            MakeCornerButton("inbox", 1652, "mail", "Hòm thư", () => lobby.OpenScreen(Door.Inbox))).AssignTo(out parts.GuestContent));

    /// <summary>
    /// The text is placed relative to the button, whose box is 52 wide: x 26 is its middle. On the
    /// canvas, y 71 becomes 34 - 26 + 71 = 79, below the circle but still inside the bar's 88
    /// units.
    /// </summary>
    private static Node MakeCornerButton(string name, float centreX, string icon, string text, Action clicked) =>
        Ui.RoundButton(name, AroundPointOnCanvas(centreX, 34, 26), icon, clicked: clicked)
            .With(Ui.Text("text", Centre(26, 71).InParent, text, new(15, FontWeight.SemiBold, Palette.SoftBlue)));

    /// <summary>
    /// LoopText takes its items from the children of its node and reads the first one on each
    /// update, so the line needs at least one greeting from the start.
    /// </summary>
    private static Node MakeNoticeBar(LobbyParts parts) => Ui.Surface("notices", OnCanvas(0, 88, 1706, 40), new NoticeBarBackground(),
        Ui.Icon("speaker", AroundPointOnCanvas(34, 108, 12), Palette.Gold2),
        new Node("window", OnCanvas(66, 88, 1624, 40), new ClipMask(),
            new Node("line", FillParent, new LoopText().AssignTo(out parts.Headlines)).With([.. greetings.Select(LoopText.MakeItem)])));

    private static Node MakeBottomBar(LobbyParts parts, LobbyControl lobby)
    {
        Node bar = Ui.Surface("bottom", OnCanvas(0, 872, 1706, 88), new ScreenBar(IsAtBottom: true));
        Node row = new("entries", FillParent, new StackLayout { Align = 0.5f });
        TextStyle textStyle = new TextStyle(24, FontWeight.ExtraBold, Palette.Cream).WithOutline(5, "#10174A");
        foreach ((Door screen, string picture, string text) in menuEntries)
        {
            // The loop variables are new in each round, so every lambda keeps its own screen.
            // ShowMenuEntries depends on this node's name and on the child named "edge".
            Node entry = new(screen.ToString(), InParent(0, 0, 280, 88),
                new Button { Clicked = () => lobby.OpenScreen(screen) },
                new BottomBarEntryLook(),
                Ui.Surface("edge", InParent(-1, 20, 2, 50), new Surface("#00B9C4F2 #66B9C4F2@50 #00B9C4F2", 0)),
                new Node("content", FillParent, new StackLayout { Gap = 8, Align = 0.5f },
                    new Node("place", InParent(0, 0, 64, 64), Ui.Picture("picture", FillParent, "menu/" + picture)),
                    Ui.Text("text", Left(0, 0).InParent, text, textStyle)));
            parts.MenuEntries.Add(entry);
            row.Add(entry);
        }

        return bar.With(row);
    }

    private sealed record NoticeBarBackground : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            canvas.FillRoundRect(new(0, 0, width, height), 0, SKColor.Parse("#050927"), 0.78f);
            // SKRect takes edges, not sizes: at a height of 40, the gold line covers 38.5 to 40.
            canvas.FillRoundRect(new(0, height - 1.5f, width, height), 0, Palette.GoldLeaf, 0.45f);
        }
    }
}
