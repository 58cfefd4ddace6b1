/*
 * Assembles the lobby screen and switches it between guest and logged-in content. MakeNode builds
 * the parts, connects them through callbacks and stores them in the fields that the other methods
 * use. OnEnable then chooses the path: guests get simulated jackpots, while logged-in players get
 * the server's jackpots and a profile request that ends in OnProfileReceived. A login while the
 * lobby is shown takes the same path through OnLoggedIn, but without the request. For the ranking,
 * OpenChart slides the lobby's parts out and back.
 */
using static Korval.Engine.Box;

namespace Korval.Lobby;

/// <summary>The lobby, both for guests and for players who are logged in.</summary>
internal sealed class LobbyControl : Component, ILobby
{
    /// <summary>
    /// Set in OnEnable, unlike the fields below, which MakeNode fills.
    /// </summary>
    private SessionData session = null!;
    private LobbyTopBar topBar = null!;
    private LobbyNotices notices = null!;
    private LobbyMenu menu = null!;
    private GameTileGrid tileGrid = null!;
    private TileJackpots tileJackpots = null!;
    private FloatingButtons floatingButtons = null!;
    private TopJackpotsDrawer drawer = null!;
    private ChartControl chart = null!;
    private ScreenSlideOut slideOut = null!;
    private Node bannerContainer = null!;

    public static Node MakeNode(GameRegistry registry, LuckyWheelStatus wheel, ServerNotices serverNotices)
    {
        LobbyControl lobby = new();
        // The lambda reads tileGrid only when a tile is needed, because the grid does not exist
        // yet at this point.
        GameLauncher games = new() { GetTile = game => lobby.tileGrid.GetTile(game) };
        // The order of the arguments matters: the notices and the floating buttons read
        // lobby.drawer at once, so the drawer must be made before them.
        Node screen = new("lobby", FillParent, games,
            Ui.Picture("sky", FillParent, "places/river-night"),
            GameTileGrid.MakeNode(registry, games.Open).AssignTo(out lobby.tileGrid),
            TopJackpotsDrawer.MakeNode(games.Open).AssignTo(out lobby.drawer),
            Ui.Group("banner place", FillParent).AssignTo(out lobby.bannerContainer),
            LobbyMenu.MakeNode(lobby.OpenScreen, out lobby.menu),
            LobbyNotices.MakeNode(serverNotices, lobby.drawer.ShowNews, out lobby.notices),
            LobbyTopBar.MakeNode(lobby.OpenScreen, out lobby.topBar),
            FloatingButtons.MakeNode(wheel, lobby.OpenScreen, lobby.drawer.Toggle, out lobby.floatingButtons),
            ChartControl.MakeNode(registry, closed: () => lobby.OpenChart(false)).Hidden().AssignTo(out lobby.chart));
        // Created after the tree, because it needs the finished nodes. The tiles move by 2700,
        // more than the grid's width of 1706.
        lobby.slideOut = new(
            (lobby.topBar.Node, new(0, 170)),
            (lobby.notices.Node, new(0, 220)),
            (lobby.menu.Node, new(0, -160)),
            (lobby.tileGrid.Node, new(-2700, 0)))
        {
            SlidOutChanged = lobby.OnSlidOutChanged,
        };
        lobby.tileJackpots = new(lobby.tileGrid.Tiles);
        return screen.With(lobby.slideOut, new LuckyWheelUpdater(wheel), lobby.tileJackpots, lobby);
    }

    /// <summary>
    /// Null while the lobby is slid out, so callers must expect to have no place for a banner.
    /// </summary>
    public Node? BannerContainer => slideOut.IsSlidOut ? null : bannerContainer;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        // The subscription ends when the lobby is disabled, so enabling it again does not add a
        // second listener.
        Host.Get<ILogin>().LoggedIn.Listen(UntilDisabled, _ => OnLoggedIn());
        // Repeated each time the lobby appears; the call does nothing while an earlier check is
        // still running.
        Host.Get<GameDataStore>().StartDataVersionCheck();
        if (session.loggedIn)
        {
            // Shows the data already in the session at once, without waiting for the profile
            // requested below.
            enterLoggedInLobby();
            this.RequestOwnProfile(OnProfileReceived); // the profile can have changed while another screen was shown
        }
        else
        {
            ShowPlayer();
            tileJackpots.StartSimulation();
        }
    }

    // ---- player

    private void OnLoggedIn()
    {
        enterLoggedInLobby();
        OnProfileReceived(); // called without a request, because the login has just loaded the profile
        GameRegistry games = Host.Get<GameRegistry>();
        // ToArray takes a copy, so the loop does not depend on WindowGames staying unchanged while
        // windows open.
        foreach (GameInfo favourite in games.WindowGames.Where(static game => game.OpensAfterLogin).ToArray())
        {
            games.OpenWindow(favourite.Id);
        }
    }

    private void enterLoggedInLobby()
    {
        ShowPlayer();
        tileJackpots.LoadServerJackpots();
    }

    private void ShowPlayer()
    {
        topBar.ShowPlayer();
        floatingButtons.ShowJackpotButton(session.loggedIn);
    }

    /// <summary>
    /// Reached both from the profile request and directly from a login. The top bar is drawn again
    /// because enterLoggedInLobby has shown it before this point.
    /// </summary>
    private void OnProfileReceived()
    {
        Host.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        topBar.ShowPlayer();
        notices.Load();
        menu.LoadEntries();
    }

    public void RefreshMenuEntries() => menu.LoadRewardsEntry();

    // ---- other screens

    /// <summary>Opens a screen of the portal, or the login if the player is a guest.</summary>
    private void OpenScreen(Door screen)
    {
        if (session.loggedIn)
        {
            Host.Get<ScreenOpener>().Open(screen);
        }
        else
        {
            Host.Get<ILogin>().OpenLogin();
        }
    }

    /// <summary>Opens the ranking, or brings the lobby back after the ranking has closed.</summary>
    public void OpenChart(bool open)
    {
        // If the ranking is already active, it is reopened without another slide. Otherwise its
        // node becomes active only through the callback given to SlideOut. Passing false only
        // slides the lobby back and leaves the ranking's node alone.
        if (open && chart.Node.Active)
        {
            chart.Reopen();
        }
        else if (open)
        {
            slideOut.SlideOut(() => chart.Node.Active = true);
        }
        else
        {
            slideOut.SlideBack();
        }
    }

    /// <summary>
    /// The drawer and the floating buttons are not among the parts that slide, so they are handled
    /// here. The drawer closes in both directions.
    /// </summary>
    private void OnSlidOutChanged(bool isSlidOut)
    {
        drawer.Close();
        floatingButtons.Fade(isSlidOut);
    }

    /// <summary>
    /// The caller's lifetime decides how long the buttons stay hidden, so no matching call to show
    /// them is needed.
    /// </summary>
    public void HideChatAndWheelButtons(Lifetime lifetime) => floatingButtons.HideUntilEndOf(lifetime);
}
