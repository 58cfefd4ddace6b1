namespace Korval.Lobby;

/// <summary>What the server has said of the lucky wheel: it is asked once a day, however often the lobby opens.</summary>
internal sealed class WheelStatus
{
    public bool IsOpen { get; set; }

    /// <summary>When it was told: each day brings new turns.</summary>
    public DateOnly Day { get; set; }
}

/// <summary>The lobby: for a guest, and for a player with his name, his Gold and all that the server has to tell him.</summary>
internal sealed class LobbyControl : Component, ILobby
{
    private IReadOnlyList<string> honours = [];
    private string headlines = "";
    private SessionData session = null!;
    private Jackpots jackpots = null!;
    private TileShelf shelf = null!;
    private SlidesAway way = null!;
    private Routine? guestTicker;
    private bool hasRewards = true;

    public required LobbyParts Parts { get; init; }
    public required WheelStatus Wheel { get; init; }

    public Node? BannerPlace => way.IsAway ? null : Parts.BannerPlace;

    protected override void OnCreated()
    {
        way = Node.Get<SlidesAway>();
        way.Changed = MakeWay;
    }

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        jackpots = Host.Get<Jackpots>();
        shelf = Parts.Tiles.Get<TileShelf>();
        Host.Get<ILogin>().LoggedIn.Listen(UntilDisabled, _ => OnLoggedIn());
        jackpots.Changed.Listen(UntilDisabled, _ => ShowJackpots());
        session.UnreadChanged.Listen(UntilDisabled, ShowUnread);
        session.LuckySpinsChanged.Listen(UntilDisabled, _ => ShowWheel());
        session.AvatarChanged.Listen(UntilDisabled, picture => Parts.Face.Override = picture);
        Node.Get<GameLauncher>().Progress = (game, share) => shelf.Of(game.Id)!.Progress = share;
        Host.Get<GameData>().StartDataVersionCheck();
        UntilDisabled.Run(FollowWheel());
        ShowPlayer(session.loggedIn);
        if (session.loggedIn)
        {
            enterLoggedInLobby();
            this.AskOwnProfile(OnProfileRead); // much can have changed since he was here last
        }
        else
        {
            guestTicker = UntilDisabled.Run(FakePotTicker());
        }
    }

    protected override void OnUpdate(double seconds)
    {
        Parts.Chat.Active = session.loggedIn && coveringButtons == 0 && Host.TryGet<IChat>() is not { IsOpen: true }; // which has its own way to close
        Parts.Wheel.Active = session.loggedIn && coveringButtons == 0 && Wheel.IsOpen;
    }

    // ---- a guest: jackpots that climb by themselves

    private IEnumerator<Wait> FakePotTicker()
    {
        const int EachSecond = 50;
        Tile[] rich = [.. shelf.Tiles.Where(static tile => tile.Jackpot != null)];
        foreach (Tile tile in rich)
        {
            tile.Jackpot!.Set(tile.Game.GuestJackpot);
        }

        while (true)
        {
            yield return 1;
            foreach (Tile tile in rich)
            {
                tile.Jackpot!.Show(tile.Jackpot.Amount + EachSecond, soon: true);
            }
        }
    }

    // ---- a player

    private void OnLoggedIn()
    {
        ShowPlayer(true);
        enterLoggedInLobby();
        OnProfileRead(); // the login has just asked for it
        GameRegistry games = Host.Get<GameRegistry>();
        foreach (GameInfo favourite in games.Windows.Where(static game => game.GreetsPlayers).ToArray())
        {
            games.Open(favourite.Id);
        }
    }

    private void ShowPlayer(bool loggedIn)
    {
        Parts.Player.Active = loggedIn;
        Parts.Guest.Active = !loggedIn;
        Parts.JackpotButton.Active = loggedIn;
        ShowName();
        ShowUnread(session.unreadMessages);
        ShowWheel();
    }

    private void enterLoggedInLobby()
    {
        guestTicker?.Stop();
        foreach (Tile tile in shelf.Tiles)
        {
            tile.Jackpot?.Set(0); // what guests see is made up: nothing climbs from there
        }

        this.SendAside(new OutgoingRequest("MINIGAME.GET_POT_ALL"), jackpots.Read);
        ShowJackpots();
    }

    private void OnProfileRead()
    {
        Host.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        ShowName();
        ShowFace();

        this.SendAside(new OutgoingRequest("HONOUR"), reply =>
        {
            honours = reply.ReadStringList();
            ShowNotices();
        });
        this.SendAside(new OutgoingRequest("UTIL.GET_HEADLINES"), OnHeadlines);
        this.SendAside(new OutgoingRequest("UTIL.STORE_REVIEW_BYPASS_EX"), reply =>
        {
            session.storeReviewMode = reply.ReadByte() == 1;
            Parts.ShowEntries(session.storeReviewMode, hasRewards);
        });
        CheckButtons();
    }

    public void CheckButtons() => this.SendAside(
        new OutgoingRequest("BONUS_BUTTON.SHOW").WriteString(AppUtil.PlatformTag).WriteString(AppUtil.AppVersion).WriteString(session.countryCode),
        reply => Parts.ShowEntries(session.storeReviewMode, hasRewards = reply.Left != 1 || reply.ReadByte() == 1)); // any other answer hides nothing

    private void ShowFace() =>
        Host.Get<AppUtil>().LoadAvatar(this, Parts.Face, AppUtil.AvatarImageName(session.userId), isLocalPlayer: true);

    private void ShowName()
    {
        (Parts.Name.Tags, Parts.Name.Text) = (false, session.ShownName); // as he wrote it
        Parts.Number.Text = "ID " + session.userId;
    }

    private void OnHeadlines(IncomingMessage reply)
    {
        List<string> texts = reply.ReadList(static text => text.ReadString());
        headlines = string.Join('\t', texts.Where(static text => text.Length > 0));
        headlines = headlines.Length > 0 ? headlines : "Chúc bạn chơi game vui vẻ và gặp nhiều may mắn!";
        ShowNotices();
    }

    // The headlines stay first, whichever answer comes first.
    private void ShowNotices()
    {
        string[] notices = headlines.Length > 0 ? [headlines, .. honours] : [.. honours];
        if (notices.Length > 0)
        {
            Parts.Headlines.OnLoginSuccess(notices);
            Parts.Drawer.Get<TopJackpots>().ShowNews(notices);
        }
    }

    private IEnumerator<Wait> FollowWheel()
    {
        while (true)
        {
            yield return 0.25;
            if (session.loggedIn && Wheel.Day != Today && Host.Get<RequestSender>().Socket.IsConnected)
            {
                yield return this.AskUntilTold(new("MINIGAME.LUCKY_STATUS"), OnLuckyStatus, quiet: true);
            }
        }
    }

    private void OnLuckyStatus(IncomingMessage reply)
    {
        (bool open, int spins) = (reply.ReadByte() == 1, reply.ReadInt());
        (Wheel.IsOpen, Wheel.Day, session.luckySpins) = (open, Today, spins);
    }

    private DateOnly Today => SessionData.DayOfSpins(Host);

    private void ShowWheel() => Parts.Spins.Text = $"QUAY : {session.luckySpins}";

    private void ShowUnread(int unread) => Parts.Unread.Text = unread > 0 ? "1+" : "";

    private void ShowJackpots()
    {
        if (!session.loggedIn)
        {
            return;
        }

        foreach (Tile tile in shelf.Tiles)
        {
            long? amount = jackpots.Find(tile.Game.Key, Jackpots.Bets[^1]);
            tile.KnowsJackpot = amount != null;
            tile.Jackpot?.Show(amount ?? 0);
        }
    }

    // ---- doors

    /// <summary>Opens a screen of the portal, or the login for someone who has none.</summary>
    public void Enter(Door door)
    {
        if (session.loggedIn)
        {
            Host.Get<Doors>().Open(door);
        }
        else
        {
            Host.Get<ILogin>().showLogPanel("log");
        }
    }

    /// <summary>The board of the top players.</summary>
    public void OpenChart(bool open)
    {
        if (open && Parts.Chart.Active)
        {
            Parts.Chart.Get<ChartControl>().Stay();
        }
        else if (open)
        {
            way.MakeWay(() => Parts.Chart.Active = true);
        }
        else
        {
            way.ComeBack();
        }
    }

    // ---- while something else lies over it

    private int coveringButtons;

    public void HideButtons(Lifetime until)
    {
        coveringButtons++;
        until.AtEnd(() => coveringButtons--);
    }

    private void MakeWay(bool leave)
    {
        Parts.Drawer.Get<TopJackpots>().Close();
        Parts.Floating.Active = true;
        Parts.Floating.Locked = leave;
        Parts.Floating.VeilTo(leave ? 1 : 0, Motion.ScreenChange).Then(() => Parts.Floating.Active = !leave);
    }
}
