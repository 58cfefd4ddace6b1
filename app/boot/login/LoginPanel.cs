namespace Korval.Boot.Login;

/// <summary>The panel on which a player logs in or makes an account: in the gate, or over the lobby.</summary>
internal sealed class LoginPanel : Component
{
    private const int MinTextLength = 6;

    // Its parts, filled in by the look: those of the login, then those of the new account.
    internal Popup popup = null!;
    internal Label title = null!;
    internal Node log = null!, registrationPage = null!;
    internal TextField name = null!, password = null!;
    internal Toggle rememberPassword = null!;
    internal Button loginButton = null!, playNow = null!, socialLogin = null!, forgotPasswordButton = null!;
    internal TextField newName = null!, newPassword = null!, repeatedPassword = null!;
    internal Button register = null!;

    private PlayerLogin Login => Host.Get<PlayerLogin>();

    public void Open(bool openRegistration)
    {
        bool atGate = Host.Scenes.CurrentName == BootScreens.StartSceneName;
        popup.Scrim.Get<ColourFill>().Colour = Palette.Ink.Fade(atGate ? 0 : 0.72f);
        if (openRegistration)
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
        popup.Closed = Host.Scenes.CurrentName == BootScreens.StartSceneName ? () => UntilDestroyed.After(0, () => Host.Scenes.Load(SceneNames.Lobby)) : null; // not before it has been seen to be gone
        popup.Close();
    }

    /// <summary>The player is logged in.</summary>
    public void CloseAfterLogin()
    {
        popup.Closed = null;
        popup.Close();
    }

    /// <summary>An answer is awaited: the fields rest, but the way out stays open.</summary>
    /// <param name="loginType">The way in that he has taken; none when the answer has come.</param>
    public void ShowWaiting(string? loginType)
    {
        log.InputLocked = registrationPage.InputLocked = loginType != null;
        foreach ((Button button, string type) in ((Button, string)[])[(loginButton, "log"), (register, "log"), (playNow, ""), (socialLogin, "fb")])
        {
            (button.Waiting, button.Usable) = (type == loginType, loginType == null || type == loginType);
        }

        Host.Get<IAppPanels>().showProcessing(loginType != null && !popup.IsOpen);
    }

    // ---- the login

    public void ShowLogin()
    {
        Credentials known = new(Host.Preferences);
        (name.Text, password.Text, rememberPassword.Checked) = (known.Name, known.Password, known.RemembersPassword);
        ShowPage(log, name, "Đăng nhập");
    }

    public void ToggleRememberPassword() => rememberPassword.Click();

    public void LogIn()
    {
        if (name.Text.Length == 0)
        {
            ShowError(name, "Vui lòng nhập tên tài khoản");
        }
        else if (password.Text.Length == 0)
        {
            ShowError(password, "Vui lòng nhập mật khẩu");
        }
        else
        {
            Host.Input.SetFocus(password); // the likeliest to need another try
            Login.DoLogin(name.Text, password.Text, rememberPassword.Checked);
        }
    }

    private static void ShowError(TextField field, string reason) => field.Node.Get<FieldError>().Show(reason);

    public void PlayNow() => Login.PlayNow();
    public void LogInSocially() => Login.loginFacebook();
    public void RecoverPassword() => Login.DoPassLost(name.Text, forgotPasswordButton);

    // ---- the new account

    public void ShowRegistration()
    {
        repeatedPassword.Text = newPassword.Text = newName.Text = "";
        ShowPage(registrationPage, newName, "Đăng ký");
    }

    private void ShowPage(Node page, TextField first, string heading)
    {
        (log.Active, registrationPage.Active) = (page == log, page == registrationPage);
        title.Text = heading;
        Host.Input.SetFocus(first);
    }

    public void Register()
    {
        if (FindError(newName.Text, "Tên tài khoản") is { } wrongName)
        {
            ShowError(newName, wrongName);
        }
        else if (FindError(newPassword.Text, "Mật khẩu") is { } wrongPassword)
        {
            ShowError(newPassword, wrongPassword);
        }
        else if (FindError(repeatedPassword.Text, "Mật khẩu") is { } wrongRepeated)
        {
            ShowError(repeatedPassword, wrongRepeated);
        }
        else if (repeatedPassword.Text != newPassword.Text)
        {
            ShowError(repeatedPassword, "Hai mật khẩu không khớp");
        }
        else
        {
            Host.Input.SetFocus(newName); // it may be taken
            Login.DoReg(newName.Text, newPassword.Text);
        }
    }

    // Names and passwords travel without accents: others would never work again.
    private static string? FindError(string text, string fieldName) =>
        text.Length == 0 ? fieldName + " không được để trống"
        : text.Length < MinTextLength ? $"{fieldName} phải dài tối thiểu {MinTextLength} ký tự"
        : !text.All(char.IsAscii) ? fieldName + " không được có dấu tiếng Việt"
        : null;
}
