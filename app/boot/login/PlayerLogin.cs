namespace Korval.Boot.Login;

/// <summary>Registers players, logs them in with their name or as guests, and announces each login.</summary>
public sealed class PlayerLogin : Component, ILogin
{
    private const string Language = "vi-VN";
    private CountryLookup countryLookup = null!;
    private Credentials credentials = null!;
    private bool isLoggingIn, isSolvingCaptcha;

    /// <summary>The address of the web page for recovering a password; empty until the server has sent it.</summary>
    public string forgetPassURL { get; private set; } = "";

    public Signal<long> LoggedIn { get; } = new();

    private SessionData Session => Host.Get<SessionData>();
    private GameSocket Socket => Host.Get<RequestSender>().Socket;
    private LoginPanel Panel => Host.Get<LoginPanel>();
    private string VersionTag => Host.Get<AppUtil>().Settings.VersionTag;

    protected override void OnCreated()
    {
        countryLookup = Node.Get<CountryLookup>();
        credentials = new(Host.Preferences);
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
        }

        if (Socket.IsConnected && forgetPassURL.Length == 0)
        {
            // Errors are hidden because the address is requested again when the player needs it.
            this.SendAndWait(PasswordRecoveryPageRequest, reply => forgetPassURL = reply.ReadString(), hidesErrors: true);
        }
    }

    // ---- ways to log in

    public void DoLogin(string name, string password, bool remember) => StartLoginAttempt("log", () => this.Send(
        CreateLoginRequest("LOGIN_EX")
            .WriteAsciiString(name.ToLowerInvariant())
            .WriteString(password)
            .WriteString(AppUtil.PlatformTag)
            .WriteString(Session.countryCode)
            .WriteByte(1),
        reply =>
        {
            long id = reply.ReadLong();
            credentials.Save(name, password, remember);
            Session.loginName = name.Trim();
            OnLoginAccepted(id);
        },
        EndLoginAttempt));

    /// <summary>Registers a new account, then logs in with it.</summary>
    public void DoReg(string name, string password) => StartLoginAttempt("log", () => this.Send(
        new OutgoingRequest("REGISTER_ACCOUNT_EX")
            .WriteAsciiString(AppUtil.PlatformTag)
            .WriteAsciiString(name.ToLowerInvariant())
            .WriteAsciiString(password)
            .WriteAsciiString("0")
            .WriteString(credentials.GetOrCreateDeviceId()),
        _ =>
        {
            credentials.Save(name, password, remembersPassword: true);
            Panel.ShowLogin(); // the account exists now: if the login fails, the player can try again on the login page
            isLoggingIn = false;
            DoLogin(name, password, remember: true);
        },
        EndLoginAttempt));

    public void PlayNow() => StartLoginAttempt("", () => this.Send(
        new OutgoingRequest("LOGIN_NOW.CAPTCHA")
            .WriteAsciiString(VersionTag).WriteAsciiString(Language)
            .WriteString(credentials.GetOrCreateDeviceId()),
        reply =>
        {
            int code = reply.ReadInt();
            string page = reply.ReadString();
            if (code == 0)
            {
                countryLookup.FindCountry(LogInAsGuest);
                return;
            }

            EndLoginAttempt(); // this attempt ends here; a new one starts when the server reports that the player has solved the captcha
            isSolvingCaptcha = true;
            Host.TryGet<IWebPages>()?.openWebview(page);
        },
        EndLoginAttempt));

    private void LogInAsGuest() => this.Send(
        CreateLoginRequest("LOGIN_NOW")
            .WriteString(credentials.GetOrCreateDeviceId())
            .WriteAsciiString("")
            .WriteString("")
            .WriteString(AppUtil.PlatformTag)
            .WriteString(Session.countryCode)
            .WriteByte(1),
        reply => OnLoginAccepted(reply.ReadLong()),
        EndLoginAttempt);

    /// <summary>Logs in with the player's account on a social network.</summary>
    public void loginFacebook()
    {
        Host.Preferences.Set("clickFB", "true");
        Host.TryGet<ISocialLogin>()?.RequestLoginToken(token =>
        {
            if (token == null)
            {
                Host.Get<AppUtil>().ShowMessage("Bạn chưa đăng nhập Facebook");
                return;
            }

            StartLoginAttempt("fb", () => this.Send(
                CreateLoginRequest("LOGIN_NEW")
                    .WriteString(credentials.GetOrCreateDeviceId())
                    .WriteAsciiString("")
                    .WriteString(token)
                    .WriteString(AppUtil.PlatformTag)
                    .WriteString(Session.countryCode)
                    .WriteByte(1),
                reply => OnLoginAccepted(reply.ReadLong()),
                EndLoginAttempt));
        });
    }

    private OutgoingRequest CreateLoginRequest(string command) =>
        new OutgoingRequest(command).WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteByte(0);

    // Only one login runs at a time. The client connects first if it has no connection.
    private void StartLoginAttempt(string type, Action sendRequest)
    {
        if (isLoggingIn || Session.loggedIn)
        {
            return;
        }

        Session.loginType = type;
        SetLoggingIn(true);
        UntilDestroyed.Run(ConnectAndSend());

        IEnumerator<Wait> ConnectAndSend()
        {
            yield return UntilDestroyed.Run(Socket.Connect());
            if (Socket.IsConnected)
            {
                sendRequest();
            }
            else
            {
                EndLoginAttempt();
            }
        }
    }

    private void EndLoginAttempt() => SetLoggingIn(false);

    private void SetLoggingIn(bool loggingIn)
    {
        isLoggingIn = loggingIn;
        Panel.ShowPendingLogin(loggingIn ? Session.loginType : null);
    }

    // ---- after the login

    private void OnLoginAccepted(long playerId)
    {
        Session.userId = playerId;
        this.RequestOwnProfile(() => UntilDestroyed.Run(CompleteLogin(playerId)), EndLoginAttempt);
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
            EndLoginAttempt(); // the connection has been lost meanwhile, so the player is not logged in
            yield break;
        }

        Session.loggedIn = true;
        EndLoginAttempt();
        LoggedIn.Raise(playerId);
    }

    // ---- web pages

    public void DoAuthen(Component screen, Control pressedControl) => screen.SendAndWait(
        new("PHONE.ACTIVE"),
        reply => Host.TryGet<IWebPages>()?.openWebview(reply.ReadString()),
        pressedControl: pressedControl);

    /// <summary>Offers two ways to recover a password: a text message from the player's phone, or a web page.</summary>
    public void DoPassLost(string name, Control pressedControl) => Host.Get<Panels.AppPanels>().ShowChoice(
        "Quên mật khẩu",
        "Bạn muốn lấy lại bằng cách nào?",
        "Tin nhắn",
        () => Host.Get<IAppPanels>().ShowSmsDialog(
            Host.Get<AppUtil>().Settings.AccountSmsNumber, "NE MK " + (name.Length > 0 ? name : "<tên tài khoản>")),
        "Trang web",
        () => showPassLostPanel(pressedControl));

    private static OutgoingRequest PasswordRecoveryPageRequest => new OutgoingRequest("LOST_PWD.URL").WriteString(AppUtil.PlatformTag);

    private void showPassLostPanel(Control pressedControl)
    {
        if (forgetPassURL.Length > 0)
        {
            OpenPasswordRecoveryPage();
            return;
        }

        pressedControl.SendAndWait(PasswordRecoveryPageRequest, reply =>
        {
            forgetPassURL = reply.ReadString();
            OpenPasswordRecoveryPage();
        }, pressedControl: pressedControl);

        void OpenPasswordRecoveryPage()
        {
            isSolvingCaptcha = false;
            Host.TryGet<IWebPages>()?.openWebview(forgetPassURL, recovery: true);
        }
    }

    private void OnWebPageCompleted(IncomingMessage message)
    {
        if (message.ReadByte() == 0)
        {
            Host.TryGet<IWebPages>()?.closeWebview();
            if (isSolvingCaptcha) // the server also reports success for a page on which a password was recovered
            {
                isSolvingCaptcha = false;
                StartLoginAttempt("", () => countryLookup.FindCountry(LogInAsGuest)); // does nothing if the player has logged in meanwhile
            }
        }
    }
}
