namespace Korval.Lobby;

/// <summary>The state of the lucky wheel. The lobby requests it once a day, and stores it here while other screens are shown.</summary>
internal sealed class LuckyWheelStatus
{
    public bool IsAvailable { get; set; }

    /// <summary>The day on which the state was received. The player gets new spins every day.</summary>
    public DateOnly ReceivedDay { get; set; }
}

/// <summary>Controls the lobby, both for guests and for players who are logged in.</summary>
internal sealed class LobbyControl : Component, ILobby
{
    private IReadOnlyList<string> bigWinNotices = [];
    private string headlines = "";
    private SessionData session = null!;
    private Jackpots jackpots = null!;
    private GameTileGrid tileGrid = null!;
    private ScreenSlideOut slideOut = null!;
    private Routine? guestJackpotsRoutine;
    private bool hasRewards = true;

    public required LobbyParts Parts { get; init; }
    public required LuckyWheelStatus Wheel { get; init; }

    public Node? BannerContainer => slideOut.IsSlidOut ? null : Parts.BannerContainer;

    protected override void OnCreated()
    {
        slideOut = Node.Get<ScreenSlideOut>();
        slideOut.SlidOutChanged = SetFloatingButtonsHidden;
    }

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        jackpots = Host.Get<Jackpots>();
        tileGrid = Parts.Tiles.Get<GameTileGrid>();
        Host.Get<ILogin>().LoggedIn.Listen(UntilDisabled, _ => OnLoggedIn());
        jackpots.Changed.Listen(UntilDisabled, _ => ShowJackpots());
        session.UnreadMessagesChanged.Listen(UntilDisabled, ShowUnreadBadge);
        session.LuckySpinsChanged.Listen(UntilDisabled, _ => ShowSpinCount());
        session.AvatarChanged.Listen(UntilDisabled, picture => Parts.Avatar.NameOverride = picture);
        Node.Get<GameLauncher>().DownloadProgressChanged = (game, progress) => tileGrid.FindTile(game.Id)!.DownloadProgress = progress;
        Host.Get<GameDataStore>().StartDataVersionCheck();
        UntilDisabled.Run(UpdateWheelStatus());
        UpdatePlayerInfo(session.loggedIn);
        if (session.loggedIn)
        {
            enterLoggedInLobby();
            this.RequestOwnProfile(OnProfileReceived); // the profile can have changed while another screen was shown
        }
        else
        {
            guestJackpotsRoutine = UntilDisabled.Run(SimulateGuestJackpots());
        }
    }

    protected override void OnUpdate(double seconds)
    {
        // The open chat has its own close button, so the floating button is hidden.
        Parts.ChatButton.Active = session.loggedIn && buttonHidingPanelCount == 0 && Host.TryGet<IChat>() is not { IsOpen: true };
        Parts.WheelButton.Active = session.loggedIn && buttonHidingPanelCount == 0 && Wheel.IsAvailable;
    }

    // ---- simulated jackpots for guests

    private IEnumerator<Wait> SimulateGuestJackpots()
    {
        const int IncreasePerSecond = 50;
        GameTile[] jackpotTiles = [.. tileGrid.Tiles.Where(static tile => tile.Jackpot != null)];
        foreach (GameTile tile in jackpotTiles)
        {
            tile.Jackpot!.ShowImmediately(tile.Game.GuestJackpot);
        }

        while (true)
        {
            yield return 1;
            foreach (GameTile tile in jackpotTiles)
            {
                tile.Jackpot!.Show(tile.Jackpot.Amount + IncreasePerSecond, startsSoon: true);
            }
        }
    }

    // ---- player

    private void OnLoggedIn()
    {
        UpdatePlayerInfo(true);
        enterLoggedInLobby();
        OnProfileReceived(); // called without a request, because the login has just loaded the profile
        GameRegistry games = Host.Get<GameRegistry>();
        foreach (GameInfo favourite in games.WindowGames.Where(static game => game.OpensAfterLogin).ToArray())
        {
            games.OpenWindow(favourite.Id);
        }
    }

    private void UpdatePlayerInfo(bool loggedIn)
    {
        Parts.PlayerContent.Active = loggedIn;
        Parts.GuestContent.Active = !loggedIn;
        Parts.JackpotButton.Active = loggedIn;
        ShowName();
        ShowUnreadBadge(session.unreadMessages);
        ShowSpinCount();
    }

    private void enterLoggedInLobby()
    {
        guestJackpotsRoutine?.Stop();
        foreach (GameTile tile in tileGrid.Tiles)
        {
            tile.Jackpot?.ShowImmediately(0); // removes the simulated jackpots, so that the real ones do not count up from them
        }

        this.SendInBackground(new OutgoingRequest("MINIGAME.GET_POT_ALL"), jackpots.Read);
        ShowJackpots();
    }

    private void OnProfileReceived()
    {
        Host.Get<MoneyManager>().OnLoginUpdateCurrCoin();
        ShowName();
        ShowAvatar();

        this.SendInBackground(new OutgoingRequest("HONOUR"), reply =>
        {
            bigWinNotices = reply.ReadStringList();
            ShowNotices();
        });
        this.SendInBackground(new OutgoingRequest("UTIL.GET_HEADLINES"), OnHeadlinesReceived);
        this.SendInBackground(new OutgoingRequest("UTIL.STORE_REVIEW_BYPASS_EX"), reply =>
        {
            session.storeReviewMode = reply.ReadByte() == 1;
            Parts.ShowMenuEntries(session.storeReviewMode, hasRewards);
        });
        RefreshMenuEntries();
    }

    public void RefreshMenuEntries()
    {
        OutgoingRequest request = new OutgoingRequest("BONUS_BUTTON.SHOW")
            .WriteString(AppUtil.PlatformTag)
            .WriteString(AppUtil.AppVersion)
            .WriteString(session.countryCode);
        this.SendInBackground(request, reply =>
        {
            // If the reply has an unexpected length, the rewards entry stays visible.
            hasRewards = reply.RemainingBytes != 1 || reply.ReadByte() == 1;
            Parts.ShowMenuEntries(session.storeReviewMode, hasRewards);
        });
    }

    private void ShowAvatar() =>
        Host.Get<AppUtil>().LoadAvatar(this, Parts.Avatar, AppUtil.AvatarImageName(session.userId), isLocalPlayer: true);

    private void ShowName()
    {
        Parts.PlayerName.UsesMarkup = false; // shows tags in the name as text
        Parts.PlayerName.Text = session.ShownName;
        Parts.PlayerId.Text = "ID " + session.userId;
    }

    private void OnHeadlinesReceived(IncomingMessage reply)
    {
        List<string> texts = reply.ReadList(static text => text.ReadString());
        headlines = string.Join('\t', texts.Where(static text => text.Length > 0));
        headlines = headlines.Length > 0 ? headlines : "Chúc bạn chơi game vui vẻ và gặp nhiều may mắn!";
        ShowNotices();
    }

    // The headlines come first, whichever reply arrives first.
    private void ShowNotices()
    {
        string[] notices = headlines.Length > 0 ? [headlines, .. bigWinNotices] : [.. bigWinNotices];
        if (notices.Length > 0)
        {
            Parts.Headlines.OnLoginSuccess(notices);
            Parts.JackpotDrawer.Get<TopJackpotsDrawer>().ShowNews(notices);
        }
    }

    private IEnumerator<Wait> UpdateWheelStatus()
    {
        while (true)
        {
            yield return 0.25;
            if (session.loggedIn && Wheel.ReceivedDay != Today && Host.Get<RequestSender>().Socket.IsConnected)
            {
                yield return this.SendWithRetry(new("MINIGAME.LUCKY_STATUS"), OnWheelStatusReceived, hidesErrors: true);
            }
        }
    }

    private void OnWheelStatusReceived(IncomingMessage reply)
    {
        bool isAvailable = reply.ReadByte() == 1;
        int spins = reply.ReadInt();
        Wheel.IsAvailable = isAvailable;
        Wheel.ReceivedDay = Today;
        session.luckySpins = spins;
    }

    private DateOnly Today => SessionData.GetLuckySpinDay(Host);

    private void ShowSpinCount() => Parts.SpinCount.Text = $"QUAY : {session.luckySpins}";

    private void ShowUnreadBadge(int count) => Parts.UnreadBadge.Text = count > 0 ? "1+" : "";

    private void ShowJackpots()
    {
        if (!session.loggedIn)
        {
            return;
        }

        foreach (GameTile tile in tileGrid.Tiles)
        {
            long? amount = jackpots.Find(tile.Game.ServerKey, Jackpots.Bets[^1]);
            tile.IsJackpotKnown = amount != null;
            tile.Jackpot?.Show(amount ?? 0);
        }
    }

    // ---- other screens

    /// <summary>Opens a screen of the portal, or the login if the player is a guest.</summary>
    public void OpenScreen(Door screen)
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
        if (open && Parts.TopPlayersChart.Active)
        {
            Parts.TopPlayersChart.Get<ChartControl>().Reopen();
        }
        else if (open)
        {
            slideOut.SlideOut(() => Parts.TopPlayersChart.Active = true);
        }
        else
        {
            slideOut.SlideBack();
        }
    }

    // ---- hidden buttons

    private int buttonHidingPanelCount;

    public void HideRoundButtons(Lifetime lifetime)
    {
        buttonHidingPanelCount++;
        lifetime.AtEnd(() => buttonHidingPanelCount--);
    }

    private void SetFloatingButtonsHidden(bool isHidden)
    {
        Parts.JackpotDrawer.Get<TopJackpotsDrawer>().Close();
        Parts.FloatingButtons.Active = true;
        Parts.FloatingButtons.InputLocked = isHidden;
        Parts.FloatingButtons.AnimateTransparency(isHidden ? 1 : 0, AnimationSeconds.ChangeScreen)
            .Then(() => Parts.FloatingButtons.Active = !isHidden);
    }
}
