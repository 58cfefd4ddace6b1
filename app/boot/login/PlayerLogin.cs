namespace Korval.Boot.Login;

/// <summary>The ways to log in.</summary>
internal enum LoginKind { Account, Guest, SocialNetwork }

/// <summary>Registers players, logs them in with their name or as guests, and announces each login.</summary>
public sealed class PlayerLogin : Component, ILogin
{
    private CountryLookup countryLookup = null!;
    private PasswordRecovery passwordRecovery = null!;
    private Credentials credentials = null!;
    private LoginRequests requests = null!;
    private LoginKind? pendingLogin;
    private bool isSolvingCaptcha;

    /// <summary>The address of the web page for recovering a password; empty until the server has sent it.</summary>
    public string forgetPassURL => passwordRecovery.PageAddress;

    public Signal<long> LoggedIn { get; } = new();

    private SessionData Session => Host.Get<SessionData>();
    private GameSocket Socket => Host.Get<RequestSender>().Socket;
    private LoginPanel Panel => Host.Get<LoginPanel>();

    protected override void OnCreated()
    {
        countryLookup = Node.Get<CountryLookup>();
        passwordRecovery = Node.Get<PasswordRecovery>();
        credentials = new(Host.Preferences);
        requests = new(Host, credentials);
        this.Listen("LOGIN_CAPTCHA.SUCCESS", OnWebPageCompleted);
    }

    public void showLogPanel(string mode)
    {
        if (mode is "log" or "reg")
        {
            RequestLoginData();
            Panel.Open(openRegistration: mode == "reg");
        }
    }

    /// <summary>Requests the data that is needed to log in or to recover a password, unless it is known already.</summary>
    public void RequestLoginData()
    {
        if (Socket.IsConnected)
        {
            countryLookup.FindCountry(static () => { });
            passwordRecovery.Prepare();
        }
    }

    // ---- ways to log in

    public void DoLogin(string name, string password, bool remember) =>
        StartLogin(LoginKind.Account, () => SendAccountLogin(name, password, remember));

    private void SendAccountLogin(string name, string password, bool remember) => this.Send(
        requests.CreateAccountLogin(name, password),
        reply =>
        {
            long id = reply.ReadLong();
            credentials.Save(name, password, remember);
            Session.loginName = name.Trim();
            OnLoginAccepted(id);
        },
        EndLogin);

    /// <summary>Registers a new account, then logs in with it.</summary>
    public void DoReg(string name, string password, bool remember = true) => StartLogin(LoginKind.Account, () => this.Send(
        requests.CreateRegistration(name, password),
        _ =>
        {
            credentials.Save(name, password, remember);
            Panel.ShowLogin(); // the account exists now: if the login fails, the player can try again on the login page
            UntilDestroyed.Run(ConnectAndSend(LoginKind.Account, () => SendAccountLogin(name, password, remember)));
        },
        EndLogin));

    public void PlayNow() => StartLogin(LoginKind.Guest, () => this.Send(
        requests.CreateCaptchaCheck(),
        reply =>
        {
            int code = reply.ReadInt();
            string page = reply.ReadString();
            if (code == 0)
            {
                LogInAsGuest();
                return;
            }

            EndLogin(); // a new login starts when the server reports that the player has solved the captcha
            isSolvingCaptcha = true;
            Host.TryGet<IWebPages>()?.openWebview(page);
        },
        EndLogin));

    private void LogInAsGuest() =>
        countryLookup.FindCountry(() => this.Send(requests.CreateGuestLogin(), reply => OnLoginAccepted(reply.ReadLong()), EndLogin));

    private void OnWebPageCompleted(IncomingMessage message)
    {
        if (message.ReadByte() == 0)
        {
            Host.TryGet<IWebPages>()?.closeWebview();
            if (isSolvingCaptcha) // the server also reports success for a page on which a password was recovered
            {
                isSolvingCaptcha = false;
                StartLogin(LoginKind.Guest, LogInAsGuest); // does nothing if the player has logged in meanwhile
            }
        }
    }

    /// <summary>Logs in with the player's account on a social network.</summary>
    public void loginFacebook()
    {
        Host.Preferences.Set("clickFB", "true");
        Host.TryGet<ISocialLogin>()?.RequestLoginToken(token =>
        {
            if (!IsInScene || !Socket.IsConnected || Session.loggedIn)
            {
                return; // the client has restarted or must restart, or the player has logged in another way meanwhile
            }

            if (token == null)
            {
                Host.Get<AppUtil>().ShowMessage("Bạn chưa đăng nhập Facebook");
                return;
            }

            StartLogin(LoginKind.SocialNetwork, () => this.Send(
                requests.CreateSocialLogin(token), reply => OnLoginAccepted(reply.ReadLong()), EndLogin));
        });
    }

    // ---- the steps of each login

    // Only one login runs at a time.
    private void StartLogin(LoginKind kind, Action sendRequest)
    {
        if (pendingLogin == null && !Session.loggedIn)
        {
            UntilDestroyed.Run(ConnectAndSend(kind, sendRequest));
        }
    }

    private IEnumerator<Wait> ConnectAndSend(LoginKind kind, Action sendRequest)
    {
        Session.loginType = kind switch { LoginKind.Account => "log", LoginKind.SocialNetwork => "fb", _ => "" };
        SetPendingLogin(kind);
        yield return UntilDestroyed.Run(Socket.Connect());
        if (Socket.IsConnected)
        {
            sendRequest();
        }
        else
        {
            EndLogin();
        }
    }

    private void OnLoginAccepted(long playerId)
    {
        Session.userId = playerId;
        this.RequestOwnProfile(() => UntilDestroyed.Run(CompleteLogin(playerId)), EndLogin);
    }

    private IEnumerator<Wait> CompleteLogin(long playerId)
    {
        Panel.CloseAfterLogin();
        if (Host.Scenes.CurrentName == BootScreens.StartSceneName)
        {
            // Otherwise the panel would be in the screenshot that is shown while the lobby loads.
            yield return Wait.Until(() => !Panel.Node.Active);
            Host.Scenes.Load(SceneNames.Lobby);

            // The lobby must exist before the login is announced.
            yield return Wait.Until(() => Host.Scenes.CurrentName != BootScreens.StartSceneName);
        }

        if (!Socket.IsConnected)
        {
            EndLogin(); // the connection has been lost meanwhile, so the player is not logged in
            yield break;
        }

        Session.loggedIn = true;
        EndLogin();
        LoggedIn.Raise(playerId);
        if (Session.loginType.Length == 0 && credentials.IsDeviceIdUnsaved)
        {
            Host.Get<AppUtil>().ShowMessage("Ổ đĩa đầy hoặc không cho ghi, nên tài khoản khách này có thể mất khi bạn đóng Korval. "
                + "Hãy kiểm tra ổ đĩa hoặc đăng ký tài khoản.");
        }
    }

    private void EndLogin() => SetPendingLogin(null);

    private void SetPendingLogin(LoginKind? kind)
    {
        pendingLogin = kind;
        Panel.ShowPendingLogin(kind);
    }

    // ---- web pages

    public void DoAuthen(Component screen, Control pressedControl) => screen.SendAndWait(
        new("PHONE.ACTIVE"),
        reply => Host.TryGet<IWebPages>()?.openWebview(reply.ReadString()),
        pressedControl: pressedControl);

    public void DoPassLost(string name, Control pressedControl) =>
        passwordRecovery.Start(name, pressedControl, onPageOpened: () => isSolvingCaptcha = false); // the page replaces the captcha
}
