namespace Korval.Boot.Login;

/// <summary>Registers players, logs them in by name or as guests, and says so when one is there.</summary>
public sealed class PlayerLogin : Component, ILogin
{
    private const string Language = "vi-VN";
    private CountryLookup country = null!;
    private Credentials credentials = null!;
    private bool working, solvesCaptcha;

    /// <summary>The page on which a lost password is won back; empty until the server has named it.</summary>
    public string forgetPassURL { get; private set; } = "";

    public Signal<long> LoggedIn { get; } = new();

    private SessionData Session => Host.Get<SessionData>();
    private GameSocket Socket => Host.Get<RequestSender>().Socket;
    private LoginPanel Panel => Host.Get<LoginPanel>();
    private string VersionTag => Host.Get<AppUtil>().Settings.VersionTag;

    protected override void OnCreated()
    {
        country = Node.Get<CountryLookup>();
        credentials = new(Host.Preferences);
        this.Listen("LOGIN_CAPTCHA.SUCCESS", OnWebPageSuccess);
    }

    public void showLogPanel(string mode)
    {
        if (mode is "log" or "reg")
        {
            AskAddresses();
            Panel.Open(register: mode == "reg");
        }
    }

    /// <summary>Asks for what a login or a lost password will need, unless it is known.</summary>
    public void AskAddresses()
    {
        if (Socket.IsConnected)
        {
            country.WhenKnown(static () => { });
        }

        if (Socket.IsConnected && forgetPassURL.Length == 0)
        {
            this.Ask(ForgetPassQuestion, reply => forgetPassURL = reply.ReadString(), quiet: true); // who needs it asks again
        }
    }

    // ---- the ways in

    public void DoLogin(string name, string password, bool remember) => Begin("log", () => this.Send(
        NewLogin("LOGIN_EX")
            .WriteAsciiString(name.ToLowerInvariant())
            .WriteString(password)
            .WriteString(AppUtil.PlatformTag)
            .WriteString(Session.countryCode)
            .WriteByte(1),
        reply =>
        {
            long id = reply.ReadLong();
            credentials.Keep(name, password, remember);
            Session.loginName = name.Trim();
            OnAccepted(id);
        },
        End));

    /// <summary>The new account is logged in at once.</summary>
    public void DoReg(string name, string password) => Begin("log", () => this.Send(
        new OutgoingRequest("REGISTER_ACCOUNT_EX")
            .WriteAsciiString(AppUtil.PlatformTag)
            .WriteAsciiString(name.ToLowerInvariant())
            .WriteAsciiString(password)
            .WriteAsciiString("0")
            .WriteString(credentials.Device),
        _ =>
        {
            credentials.Keep(name, password, remember: true);
            Panel.ShowLogin(); // the account is there: should its login fail, that is what to try again
            working = false;
            DoLogin(name, password, remember: true);
        },
        End));

    public void PlayNow() => Begin("", () => this.Send(
        new OutgoingRequest("LOGIN_NOW.CAPTCHA").WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteString(credentials.Device),
        reply =>
        {
            int code = reply.ReadInt();
            string page = reply.ReadString();
            if (code == 0)
            {
                country.WhenKnown(EnterAsGuest);
                return;
            }

            End(); // goes on when the server says that the page has been solved
            solvesCaptcha = true;
            Host.TryGet<IWebPages>()?.openWebview(page);
        },
        End));

    private void EnterAsGuest() => this.Send(
        NewLogin("LOGIN_NOW")
            .WriteString(credentials.Device)
            .WriteAsciiString("")
            .WriteString("")
            .WriteString(AppUtil.PlatformTag)
            .WriteString(Session.countryCode)
            .WriteByte(1),
        reply => OnAccepted(reply.ReadLong()),
        End);

    /// <summary>Logs in with the player's account on a social network.</summary>
    public void loginFacebook()
    {
        Host.Preferences.Set("clickFB", "true");
        Host.TryGet<ISocialLogin>()?.Ask(token =>
        {
            if (token == null)
            {
                Host.Get<AppUtil>().ShowMessage("Bạn chưa đăng nhập Facebook");
                return;
            }

            Begin("fb", () => this.Send(
                NewLogin("LOGIN_NEW")
                    .WriteString(credentials.Device)
                    .WriteAsciiString("")
                    .WriteString(token)
                    .WriteString(AppUtil.PlatformTag)
                    .WriteString(Session.countryCode)
                    .WriteByte(1),
                reply => OnAccepted(reply.ReadLong()),
                End));
        });
    }

    private OutgoingRequest NewLogin(string command) =>
        new OutgoingRequest(command).WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteByte(0);

    // One at a time; the link may still have to open.
    private void Begin(string type, Action send)
    {
        if (working || Session.loggedIn)
        {
            return;
        }

        Session.loginType = type;
        SetWorking(true);
        UntilDestroyed.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return UntilDestroyed.Run(Socket.Connect());
            if (Socket.IsConnected)
            {
                send();
            }
            else
            {
                End();
            }
        }
    }

    private void End() => SetWorking(false);

    private void SetWorking(bool now)
    {
        working = now;
        Panel.ShowWaiting(now ? Session.loginType : null);
    }

    // ---- the player is known

    private void OnAccepted(long id)
    {
        Session.userId = id;
        this.AskOwnProfile(() => UntilDestroyed.Run(Enter(id)), End);
    }

    private IEnumerator<Wait> Enter(long id)
    {
        Panel.Done();
        if (Host.Scenes.Name == BootScreens.Main)
        {
            yield return Wait.Until(() => !Panel.Node.Active); // its last picture stays while the lobby is built
            Host.Scenes.Load(SceneNames.Lobby);
            yield return Wait.Until(() => Host.Scenes.Name != BootScreens.Main); // so that the lobby hears of the player too
        }

        if (!Socket.IsConnected)
        {
            End(); // lost meanwhile: nobody is there, and the next login tells what there is to tell
            yield break;
        }

        Session.loggedIn = true;
        End();
        LoggedIn.Raise(id);
    }

    // ---- pages of the web

    public void DoAuthen(Component screen, Control pressed) =>
        screen.Ask(new("PHONE.ACTIVE"), reply => Host.TryGet<IWebPages>()?.openWebview(reply.ReadString()), pressed: pressed);

    /// <summary>Offers both ways back to an account: a message from the phone, and a page.</summary>
    public void DoPassLost(string name, Control pressed) => Host.Get<Panels.AppPanels>().ShowChoice(
        "Quên mật khẩu",
        "Bạn muốn lấy lại bằng cách nào?",
        "Tin nhắn",
        () => Host.Get<IAppPanels>().showPhoneMessage(Host.Get<AppUtil>().Settings.AccountPhone, "NE MK " + (name.Length > 0 ? name : "<tên tài khoản>")),
        "Trang web",
        () => showPassLostPanel(pressed));

    private static OutgoingRequest ForgetPassQuestion => new OutgoingRequest("LOST_PWD.URL").WriteString(AppUtil.PlatformTag);

    private void showPassLostPanel(Control pressed)
    {
        if (forgetPassURL.Length > 0)
        {
            OpenPage();
            return;
        }

        pressed.Ask(ForgetPassQuestion, reply =>
        {
            forgetPassURL = reply.ReadString();
            OpenPage();
        }, pressed: pressed);

        void OpenPage()
        {
            solvesCaptcha = false;
            Host.TryGet<IWebPages>()?.openWebview(forgetPassURL, recovery: true);
        }
    }

    private void OnWebPageSuccess(IncomingMessage message)
    {
        if (message.ReadByte() == 0)
        {
            Host.TryGet<IWebPages>()?.closeWebview();
            if (solvesCaptcha) // not a page on which he has won back his password
            {
                solvesCaptcha = false;
                Begin("", () => country.WhenKnown(EnterAsGuest)); // not for one who is logged in already
            }
        }
    }
}
