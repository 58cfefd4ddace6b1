using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>The parts of the lobby that its behaviour touches.</summary>
internal sealed class LobbyParts
{
    public Node Tiles = null!, Top = null!, Notices = null!, Bottom = null!;

    /// <summary>The top strip has one of two contents.</summary>
    public Node Player = null!, Guest = null!;
    public Picture Face = null!;
    public Label Name = null!, Number = null!, Spins = null!;
    public Badge Unread = null!;
    public LoopText Headlines = null!;
    public Node BannerPlace = null!, Drawer = null!, Chart = null!;
    public Node Floating = null!, Wheel = null!, Chat = null!, JackpotButton = null!;
    public List<Node> Entries { get; } = [];

    /// <summary>While a store reviews the app, nothing offers to change Gold for goods or to hand it on.</summary>
    /// <param name="rewards">The server has goods for this player.</param>
    public void ShowEntries(bool review, bool rewards)
    {
        bool first = true;
        foreach (Node entry in Entries)
        {
            entry.Active = entry.Name switch { nameof(Door.Exchange) => rewards && !review, nameof(Door.Transfer) => !review, _ => true };
            entry.Find("edge")!.Active = !first; // a fine line between two
            first &= !entry.Active;
        }
    }
}

internal static class LobbyLook
{
    private static readonly (Door Door, string Picture, string Text)[] entries =
    [
        (Door.Exchange, "exchange", "Đổi thưởng"), (Door.GiftCode, "gift-code", "Giftcode"), (Door.FreeChips, "free-chips", "Gold miễn phí"),
        (Door.Transfer, "transfer", "Chuyển Gold"), (Door.Events, "events", "Sự kiện"), (Door.TopPlayers, "ranking", "Xếp hạng"),
    ];

    /// <summary>What the notices say to a guest.</summary>
    private static readonly string[] greetings =
    [
        "Chào mừng bạn đến với <b><color=#FFC63D>Korval</color></b>!",
        "Người chơi quay được <b><color=#FFC63D>Nổ Hũ</color></b> sẽ thông báo tới toàn server.",
        "<b><color=#FFC63D>Minigame</color></b> có thể chơi cùng lúc với các game chính.",
        "Người chơi <b><color=#FFC63D>thắng lớn</color></b> sẽ hiển thị trong phần vinh danh.",
    ];

    public static Node Make(GameRegistry registry, WheelStatus wheel)
    {
        LobbyParts parts = new();
        LobbyControl lobby = new() { Parts = parts, Wheel = wheel };
        GameLauncher games = new();
        Node screen = new("lobby", All, games,
            Ui.Picture("sky", All, "places/river-night"),
            TileShelf.Make(registry, games.Open).As(out parts.Tiles),
            TopJackpots.Make(games.Open).As(out parts.Drawer),
            Ui.Group("banner place", All).As(out parts.BannerPlace),
            Bottom(parts, lobby).As(out parts.Bottom),
            Notices(parts).As(out parts.Notices),
            Top(parts, lobby).As(out parts.Top),
            FloatingButtons.Make(parts, lobby).As(out parts.Floating),
            ChartLook.Make(lobby, registry).Hidden().As(out parts.Chart));
        parts.ShowEntries(review: false, rewards: true);
        return screen.With(
            new SlidesAway((parts.Top, new(0, 170)), (parts.Notices, new(0, 220)), (parts.Bottom, new(0, -160)), (parts.Tiles, new(-2700, 0))),
            lobby);
    }

    private static Node Top(LobbyParts parts, LobbyControl lobby) => Ui.Surface("top", On(0, 0, 1706, 88), new Strip(),
        Ui.Picture("house", On(755, 0, 340, 96), "title/korval-wide"),
        Ui.Group("player", All,
            Ui.Pressable("profile", On(16, 4, 244, 80), () => lobby.Enter(Door.Profile), new PressLook { Light = 0.07f, Radius = 16, PressedScale = 0.98f }),
            Ui.Face("face", OnDisc(58, 43, 37)).As(out parts.Face),
            Ui.Text("name", Left(108, 39, 150), "", new(24, Weight.Bold, Palette.Cream)).As(out parts.Name),
            Ui.Text("number", Left(108, 65, 150), "", Texts.Label).As(out parts.Number),
            Ui.Balance("gold", On(272, 18, 300, 50), caption: "Gold").WithOwnGold(),
            Ui.Button("recharge", On(586, 16, 138, 50), "Nạp", icon: "plus", size: 25, clicked: () => lobby.Enter(Door.Recharge)),
            Corner("inbox", 1560, "mail", "Hòm thư", () => lobby.Enter(Door.Inbox)).With(Ui.Badge("badge", new(45, 7), "").As(out parts.Unread)),
            Corner("settings", 1652, "gear", "Cài đặt", () => lobby.Enter(Door.Settings))).As(out parts.Player),
        Ui.Group("guest", All,
            Ui.Button("login", On(24, 17, 190, 50), "Đăng nhập", size: 23, clicked: () => lobby.Host.Get<ILogin>().showLogPanel("log")),
            Ui.Button("register", On(230, 17, 150, 50), "Đăng ký", ButtonColour.Blue, size: 23, clicked: () => lobby.Host.Get<ILogin>().showLogPanel("reg")),
            Ui.Button("play now", On(396, 17, 170, 50), "Chơi ngay", ButtonColour.Blue, size: 23, clicked: () => lobby.Host.Get<ILogin>().PlayNow()),
            Corner("inbox", 1652, "mail", "Hòm thư", () => lobby.Enter(Door.Inbox))).As(out parts.Guest));

    private static Node Corner(string name, float middle, string icon, string text, Action clicked) =>
        Ui.RoundButton(name, OnDisc(middle, 34, 26), icon, clicked: clicked)
            .With(Ui.Text("text", Mid(26, 71).Inside, text, new(15, Weight.SemiBold, Palette.Soft)));

    private static Node Notices(LobbyParts parts) => Ui.Surface("notices", On(0, 88, 1706, 40), new NoticeStrip(),
        Ui.Icon("speaker", OnDisc(34, 108, 12), Palette.Gold2),
        new Node("window", On(66, 88, 1624, 40), new Clip(),
            new Node("line", All, new LoopText().Out(out parts.Headlines)).With([.. greetings.Select(LoopText.Item)])));

    private static Node Bottom(LobbyParts parts, LobbyControl lobby)
    {
        Node strip = Ui.Surface("bottom", On(0, 872, 1706, 88), new Strip(AtBottom: true));
        Node row = new("entries", All, new Row { Align = 0.5f });
        foreach ((Door door, string picture, string text) in entries)
        {
            Node entry = new(door.ToString(), In(0, 0, 280, 88),
                new Button { Clicked = () => lobby.Enter(door) },
                new EntryLook(),
                Ui.Surface("edge", In(-1, 20, 2, 50), new Surface("#00B9C4F2 #66B9C4F2@50 #00B9C4F2", 0)),
                new Node("content", All, new Row { Gap = 8, Align = 0.5f },
                    new Node("place", In(0, 0, 64, 64), Ui.Picture("picture", All, "menu/" + picture)),
                    Ui.Text("text", Left(0, 0).Inside, text, new TextStyle(24, Weight.ExtraBold, Palette.Cream).Outlined(5, "#10174A"))));
            parts.Entries.Add(entry);
            row.Add(entry);
        }

        return strip.With(row);
    }

    private sealed record NoticeStrip : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            canvas.Round(new(0, 0, width, height), 0, SKColor.Parse("#050927"), 0.78f);
            canvas.Round(new(0, height - 1.5f, width, height), 0, Palette.Leaf, 0.45f);
        }
    }
}
