namespace Korval.Boot.Login;

/// <summary>Registers players, logs them in by name or as guests, and says so when one is there.</summary>
public sealed class PlayerLogin : Component, ILogin
{
    private const string Language = "vi-VN";
    private CountryLookup countryLookup = null!;
    private Credentials credentials = null!;
    private bool isLoggingIn, isSolvingCaptcha;

    /// <summary>The page on which a lost password is won back; empty until the server has named it.</summary>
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
        this.Listen("LOGIN_CAPTCHA.SUCCESS", OnWebPageSuccess);
    }

    public void showLogPanel(string mode)
    {
        if (mode is "log" or "reg")
        {
            RequestLoginData();
            Panel.Open(openRegistration: mode == "reg");
        }
    }

    /// <summary>Asks for what a login or a lost password will need, unless it is known.</summary>
    public void RequestLoginData()
    {
        if (Socket.IsConnected)
        {
            countryLookup.FindCountry(static () => { });
        }

        if (Socket.IsConnected && forgetPassURL.Length == 0)
        {
            this.SendAndWait(ForgetPassRequest, reply => forgetPassURL = reply.ReadString(), hidesErrors: true); // who needs it asks again
        }
    }

    // ---- the ways in

    public void DoLogin(string name, string password, bool remember) => StartLogin("log", () => this.Send(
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
            OnAccepted(id);
        },
        EndLogin));

    /// <summary>The new account is logged in at once.</summary>
    public void DoReg(string name, string password) => StartLogin("log", () => this.Send(
        new OutgoingRequest("REGISTER_ACCOUNT_EX")
            .WriteAsciiString(AppUtil.PlatformTag)
            .WriteAsciiString(name.ToLowerInvariant())
            .WriteAsciiString(password)
            .WriteAsciiString("0")
            .WriteString(credentials.DeviceId),
        _ =>
        {
            credentials.Save(name, password, remember: true);
            Panel.ShowLogin(); // the account is there: should its login fail, that is what to try again
            isLoggingIn = false;
            DoLogin(name, password, remember: true);
        },
        EndLogin));

    public void PlayNow() => StartLogin("", () => this.Send(
        new OutgoingRequest("LOGIN_NOW.CAPTCHA").WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteString(credentials.DeviceId),
        reply =>
        {
            int code = reply.ReadInt();
            string page = reply.ReadString();
            if (code == 0)
            {
                countryLookup.FindCountry(LogInAsGuest);
                return;
            }

            EndLogin(); // goes on when the server says that the page has been solved
            isSolvingCaptcha = true;
            Host.TryGet<IWebPages>()?.openWebview(page);
        },
        EndLogin));

    private void LogInAsGuest() => this.Send(
        CreateLoginRequest("LOGIN_NOW")
            .WriteString(credentials.DeviceId)
            .WriteAsciiString("")
            .WriteString("")
            .WriteString(AppUtil.PlatformTag)
            .WriteString(Session.countryCode)
            .WriteByte(1),
        reply => OnAccepted(reply.ReadLong()),
        EndLogin);

    /// <summary>Logs in with the player's account on a social network.</summary>
    public void loginFacebook()
    {
        Host.Preferences.Set("clickFB", "true");
        Host.TryGet<ISocialLogin>()?.RequestToken(token =>
        {
            if (token == null)
            {
                Host.Get<AppUtil>().ShowMessage("Bạn chưa đăng nhập Facebook");
                return;
            }

            StartLogin("fb", () => this.Send(
                CreateLoginRequest("LOGIN_NEW")
                    .WriteString(credentials.DeviceId)
                    .WriteAsciiString("")
                    .WriteString(token)
                    .WriteString(AppUtil.PlatformTag)
                    .WriteString(Session.countryCode)
                    .WriteByte(1),
                reply => OnAccepted(reply.ReadLong()),
                EndLogin));
        });
    }

    private OutgoingRequest CreateLoginRequest(string command) =>
        new OutgoingRequest(command).WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteByte(0);

    // One at a time; the link may still have to open.
    private void StartLogin(string type, Action send)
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
                send();
            }
            else
            {
                EndLogin();
            }
        }
    }

    private void EndLogin() => SetLoggingIn(false);

    private void SetLoggingIn(bool loggingIn)
    {
        isLoggingIn = loggingIn;
        Panel.ShowWaiting(loggingIn ? Session.loginType : null);
    }

    // ---- the player is known

    private void OnAccepted(long id)
    {
        Session.userId = id;
        this.RequestOwnProfile(() => UntilDestroyed.Run(CompleteLogin(id)), EndLogin);
    }

    private IEnumerator<Wait> CompleteLogin(long id)
    {
        Panel.CloseAfterLogin();
        if (Host.Scenes.CurrentName == BootScreens.StartSceneName)
        {
            yield return Wait.Until(() => !Panel.Node.Active); // its last picture stays while the lobby is built
            Host.Scenes.Load(SceneNames.Lobby);
            yield return Wait.Until(() => Host.Scenes.CurrentName != BootScreens.StartSceneName); // so that the lobby hears of the player too
        }

        if (!Socket.IsConnected)
        {
            EndLogin(); // lost meanwhile: nobody is there, and the next login tells what there is to tell
            yield break;
        }

        Session.loggedIn = true;
        EndLogin();
        LoggedIn.Raise(id);
    }

    // ---- pages of the web

    public void DoAuthen(Component screen, Control pressed) =>
        screen.SendAndWait(new("PHONE.ACTIVE"), reply => Host.TryGet<IWebPages>()?.openWebview(reply.ReadString()), pressed: pressed);

    /// <summary>Offers both ways back to an account: a message from the phone, and a page.</summary>
    public void DoPassLost(string name, Control pressed) => Host.Get<Panels.AppPanels>().ShowChoice(
        "Quên mật khẩu",
        "Bạn muốn lấy lại bằng cách nào?",
        "Tin nhắn",
        () => Host.Get<IAppPanels>().showPhoneMessage(Host.Get<AppUtil>().Settings.AccountSmsNumber, "NE MK " + (name.Length > 0 ? name : "<tên tài khoản>")),
        "Trang web",
        () => showPassLostPanel(pressed));

    private static OutgoingRequest ForgetPassRequest => new OutgoingRequest("LOST_PWD.URL").WriteString(AppUtil.PlatformTag);

    private void showPassLostPanel(Control pressed)
    {
        if (forgetPassURL.Length > 0)
        {
            OpenPage();
            return;
        }

        pressed.SendAndWait(ForgetPassRequest, reply =>
        {
            forgetPassURL = reply.ReadString();
            OpenPage();
        }, pressed: pressed);

        void OpenPage()
        {
            isSolvingCaptcha = false;
            Host.TryGet<IWebPages>()?.openWebview(forgetPassURL, recovery: true);
        }
    }

    private void OnWebPageSuccess(IncomingMessage message)
    {
        if (message.ReadByte() == 0)
        {
            Host.TryGet<IWebPages>()?.closeWebview();
            if (isSolvingCaptcha) // not a page on which he has won back his password
            {
                isSolvingCaptcha = false;
                StartLogin("", () => countryLookup.FindCountry(LogInAsGuest)); // not for one who is logged in already
            }
        }
    }
}
