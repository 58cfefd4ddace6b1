namespace Korval.Boot.Login;

/// <summary>The panel on which a player logs in or makes an account: in the gate, or over the lobby.</summary>
internal sealed class LoginPanel : Component
{
    private const int ShortestText = 6;

    // Its parts, filled in by the look: those of the login, then those of the new account.
    internal Popup popup = null!;
    internal Label title = null!;
    internal Node log = null!, reg = null!;
    internal TextField name = null!, password = null!;
    internal Toggle remember = null!;
    internal Button enter = null!, playNow = null!, social = null!, forgotten = null!;
    internal TextField newName = null!, newPassword = null!, repeated = null!;
    internal Button register = null!;

    private PlayerLogin Login => Host.Get<PlayerLogin>();

    public void Open(bool register)
    {
        bool atGate = Host.Scenes.Name == BootScreens.Main;
        popup.Scrim.Get<Shade>().Colour = Palette.Ink.Fade(atGate ? 0 : 0.72f);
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
        popup.Closed = Host.Scenes.Name == BootScreens.Main ? () => UntilDestroyed.After(0, () => Host.Scenes.Load(SceneNames.Lobby)) : null; // not before it has been seen to be gone
        popup.Close();
    }

    /// <summary>The player is logged in.</summary>
    public void Done()
    {
        popup.Closed = null;
        popup.Close();
    }

    /// <summary>An answer is awaited: the fields rest, but the way out stays open.</summary>
    /// <param name="loginType">The way in that he has taken; none when the answer has come.</param>
    public void ShowWaiting(string? loginType)
    {
        log.Locked = reg.Locked = loginType != null;
        foreach ((Button button, string type) in ((Button, string)[])[(enter, "log"), (register, "log"), (playNow, ""), (social, "fb")])
        {
            (button.Waiting, button.Usable) = (type == loginType, loginType == null || type == loginType);
        }

        Host.Get<IAppPanels>().showProcessing(loginType != null && !popup.IsOpen);
    }

    // ---- the login

    public void ShowLogin()
    {
        Credentials known = new(Host.Preferences);
        (name.Text, password.Text, remember.Checked) = (known.Name, known.Password, known.Remembers);
        Turn(log, name, "Đăng nhập");
    }

    public void SwitchRemember() => remember.Click();

    public void LogIn()
    {
        if (name.Text.Length == 0)
        {
            Refuse(name, "Vui lòng nhập tên tài khoản");
        }
        else if (password.Text.Length == 0)
        {
            Refuse(password, "Vui lòng nhập mật khẩu");
        }
        else
        {
            Host.Input.SetFocus(password); // the likeliest to need another try
            Login.DoLogin(name.Text, password.Text, remember.Checked);
        }
    }

    private static void Refuse(TextField field, string reason) => field.Node.Get<FieldError>().Show(reason);

    public void PlayNow() => Login.PlayNow();
    public void LogInSocially() => Login.loginFacebook();
    public void RecoverPassword() => Login.DoPassLost(name.Text, forgotten);

    // ---- the new account

    public void ShowRegistration()
    {
        repeated.Text = newPassword.Text = newName.Text = "";
        Turn(reg, newName, "Đăng ký");
    }

    private void Turn(Node page, TextField first, string heading)
    {
        (log.Active, reg.Active) = (page == log, page == reg);
        title.Text = heading;
        Host.Input.SetFocus(first);
    }

    public void Register()
    {
        if (WrongWith(newName.Text, "Tên tài khoản") is { } wrongName)
        {
            Refuse(newName, wrongName);
        }
        else if (WrongWith(newPassword.Text, "Mật khẩu") is { } wrongPassword)
        {
            Refuse(newPassword, wrongPassword);
        }
        else if (WrongWith(repeated.Text, "Mật khẩu") is { } wrongRepeated)
        {
            Refuse(repeated, wrongRepeated);
        }
        else if (repeated.Text != newPassword.Text)
        {
            Refuse(repeated, "Hai mật khẩu không khớp");
        }
        else
        {
            Host.Input.SetFocus(newName); // it may be taken
            Login.DoReg(newName.Text, newPassword.Text);
        }
    }

    // Names and passwords travel without accents: others would never work again.
    private static string? WrongWith(string text, string what) =>
        text.Length == 0 ? what + " không được để trống"
        : text.Length < ShortestText ? $"{what} phải dài tối thiểu {ShortestText} ký tự"
        : !text.All(char.IsAscii) ? what + " không được có dấu tiếng Việt"
        : null;
}
