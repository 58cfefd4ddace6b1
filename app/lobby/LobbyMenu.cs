using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>The bar at the bottom of the lobby, with entries that lead to other screens. The server decides which of them are shown.</summary>
internal sealed class LobbyMenu : Component
{
    private static readonly (Door Screen, string Picture, string Text)[] allEntries =
    [
        (Door.Exchange, "exchange", "Đổi thưởng"), (Door.GiftCode, "gift-code", "Giftcode"), (Door.FreeChips, "free-chips", "Gold miễn phí"),
        (Door.Transfer, "transfer", "Chuyển Gold"), (Door.Events, "events", "Sự kiện"), (Door.TopPlayers, "ranking", "Xếp hạng"),
    ];

    private readonly List<(Door Screen, Node Node)> entries = [];

    public static Node MakeNode(Action<Door> openScreen, out LobbyMenu menu)
    {
        menu = new();
        Node row = new("entries", FillParent, new StackLayout { Align = 0.5f });
        foreach ((Door screen, string picture, string text) in allEntries)
        {
            Node entry = MakeEntry(screen, picture, text, openScreen);
            menu.entries.Add((screen, entry));
            row.Add(entry);
        }

        return Ui.Surface("bottom", OnCanvas(0, 872, 1706, 88), new ScreenBar(IsAtBottom: true), row, menu);
    }

    private static Node MakeEntry(Door screen, string picture, string text, Action<Door> openScreen) =>
        new(screen.ToString(), InParent(0, 0, 280, 88),
            new Button { Clicked = () => openScreen(screen) },
            new BottomBarEntryLook(),
            Ui.Surface("edge", InParent(-1, 20, 2, 50), new Surface("#00B9C4F2 #66B9C4F2@50 #00B9C4F2", 0)),
            new Node("content", FillParent, new StackLayout { Gap = 8, Align = 0.5f },
                new Node("place", InParent(0, 0, 64, 64), Ui.Picture("picture", FillParent, "menu/" + picture)),
                Ui.Text("text", Left(0, 0).InParent, text, new TextStyle(24, FontWeight.ExtraBold, Palette.Cream).WithOutline(5, "#10174A"))));

    protected override void OnEnable() => ShowEntries();

    /// <summary>Asks the server after a login which entries to show.</summary>
    public void LoadEntries()
    {
        this.SendInBackground(new OutgoingRequest("UTIL.STORE_REVIEW_BYPASS_EX"), reply =>
        {
            Host.Get<SessionData>().storeReviewMode = reply.ReadByte() == 1;
            ShowEntries();
        });
        LoadRewardsEntry();
    }

    /// <summary>Asks the server whether the player can exchange Gold for rewards.</summary>
    public void LoadRewardsEntry()
    {
        SessionData session = Host.Get<SessionData>();
        OutgoingRequest request = new OutgoingRequest("BONUS_BUTTON.SHOW")
            .WriteString(AppUtil.PlatformTag)
            .WriteString(AppUtil.AppVersion)
            .WriteString(session.countryCode);
        this.SendInBackground(request, reply =>
        {
            // If the reply has an unexpected length, the rewards entry stays visible.
            session.HasRewards = reply.RemainingBytes != 1 || reply.ReadByte() == 1;
            ShowEntries();
        });
    }

    // While an app store is reviewing the client, there are no entries for rewards and for the transfer of Gold.
    private void ShowEntries()
    {
        SessionData session = Host.Get<SessionData>();
        bool isFirst = true;
        foreach ((Door screen, Node entry) in entries)
        {
            entry.Active = screen switch
            {
                Door.Exchange => session is { HasRewards: true, storeReviewMode: false },
                Door.Transfer => !session.storeReviewMode,
                _ => true,
            };
            entry.Find("edge")!.Active = !isFirst; // a thin line between two entries
            isFirst &= !entry.Active;
        }
    }
}
