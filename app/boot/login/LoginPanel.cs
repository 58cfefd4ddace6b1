namespace Korval.Boot.Login;

/// <summary>The panel on which a player logs in or makes an account: in the gate, or over the lobby.</summary>
internal sealed class LoginPanel : Component
{
    private const int ShortestText = 6;
    private Popup popup = null!;
    private Node log = null!, reg = null!;

    private PlayerLogin Login => Host.Get<PlayerLogin>();

    protected override void OnCreated()
    {
        popup = Node.Get<Popup>();
        (log, reg) = (Node.Find("log")!, Node.Find("reg")!);
    }

    public void Open(bool register)
    {
        bool atGate = Host.Scenes.Name == BootScreens.Main;
        Node.Get<Shade>("scrim").Colour = Palette.Ink.Fade(atGate ? 0 : 0.72f);
        if (register)
        {
            ShowRegistration();
        }
        else
        {
            ShowLogin();
        }

        popup.Open();
    }

    /// <summary>At the gate it leads on into the lobby, as a guest.</summary>
    public void Close()
    {
        popup.Closed = Host.Scenes.Name == BootScreens.Main ? () => Host.Scenes.Load(SceneNames.Lobby) : null;
        popup.Close();
    }

    /// <summary>The player is logged in.</summary>
    public void Done()
    {
        popup.Closed = null;
        popup.Close();
    }

    /// <summary>An answer is awaited: the fields rest, but the way out stays open.</summary>
    public void ShowWaiting(bool waiting)
    {
        foreach (Node page in (ReadOnlySpan<Node>)[log, reg])
        {
            page.Locked = waiting;
            page.Get<Button>("enter").Waiting = waiting;
        }

        log.Get<Button>("play now").Usable = !waiting;

        Host.Get<IAppPanels>().showProcessing(waiting && !popup.IsOpen);
    }

    // ---- the login

    public void ShowLogin()
    {
        Credentials known = new(Host.Preferences);
        log.Get<TextField>("name").Text = known.Name;
        log.Get<TextField>("password").Text = known.Password;
        log.Get<Toggle>("remember").Checked = known.Remembers;
        Turn(log, "Đăng nhập");
    }

    public void SwitchRemember() => log.Get<Toggle>("remember").Click();

    public void LogIn()
    {
        string name = log.Get<TextField>("name").Text, password = log.Get<TextField>("password").Text;
        if (name.Length == 0)
        {
            log.Get<FieldError>("name").Show("Nhập tên đăng nhập");
        }
        else if (password.Length == 0)
        {
            log.Get<FieldError>("password").Show("Nhập mật khẩu");
        }
        else
        {
            Host.Input.SetFocus(log.Get<TextField>("password")); // the likeliest to need another try
            Login.DoLogin(name, password, log.Get<Toggle>("remember").Checked);
        }
    }

    public void PlayNow() => Login.PlayNow();
    public void LogInSocially() => Login.loginFacebook();
    public void RecoverPassword() => Login.DoPassLost(log.Get<TextField>("name").Text, log.Get<Button>("forgotten"));

    // ---- the new account

    public void ShowRegistration()
    {
        foreach (string field in (ReadOnlySpan<string>)["repeated", "password", "name"])
        {
            reg.Get<TextField>(field).Text = "";
        }

        Turn(reg, "Đăng ký");
    }

    private void Turn(Node page, string title)
    {
        (log.Active, reg.Active) = (page == log, page == reg);
        Node.Get<Label>("plaque/title").Text = title;
        Host.Input.SetFocus(page.Get<TextField>("name"));
    }

    public void Register()
    {
        string name = reg.Get<TextField>("name").Text, password = reg.Get<TextField>("password").Text, repeated = reg.Get<TextField>("repeated").Text;
        if (WrongWith(name, "Tên tài khoản") is { } wrongName)
        {
            reg.Get<FieldError>("name").Show(wrongName);
        }
        else if (WrongWith(password, "Mật khẩu") is { } wrongPassword)
        {
            reg.Get<FieldError>("password").Show(wrongPassword);
        }
        else if (WrongWith(repeated, "Mật khẩu") is { } wrongRepeated)
        {
            reg.Get<FieldError>("repeated").Show(wrongRepeated);
        }
        else if (repeated != password)
        {
            reg.Get<FieldError>("repeated").Show("Hai mật khẩu không giống nhau");
        }
        else
        {
            Host.Input.SetFocus(reg.Get<TextField>("name")); // it may be taken
            Login.DoReg(name, password);
        }
    }

    // Names and passwords travel without accents: others would never work again.
    private static string? WrongWith(string text, string what) =>
        text.Length == 0 ? what + " không được để trống"
        : text.Length < ShortestText ? $"{what} phải dài tối thiểu {ShortestText} ký tự"
        : !text.All(char.IsAscii) ? what + " chỉ gồm chữ không dấu và số"
        : null;
}
