namespace Korval.Boot.Login;

/// <summary>The panel on which players log in or register. It opens on the start screen or over the lobby.</summary>
internal sealed class LoginPanel : Component
{
    private const int MinCredentialLength = 6;

    // Set by LoginLook: the parts of the login page, then those of the registration page.
    internal Popup popup = null!;
    internal Label title = null!;
    internal Node loginPage = null!, registrationPage = null!;
    internal TextField name = null!, password = null!;
    internal Toggle rememberPasswordSwitch = null!;
    internal Button loginButton = null!, playNowButton = null!, socialLoginButton = null!, forgotPasswordButton = null!;
    internal TextField registrationName = null!, registrationPassword = null!, repeatedPassword = null!;
    internal Button registerButton = null!;

    /// <summary>Called with the name and the password, and with whether to remember the password.</summary>
    public required Action<string, string, bool> LoginRequested { get; init; }

    /// <summary>Called with the name and the password of the new account, and with whether to remember the password.</summary>
    public required Action<string, string, bool> RegistrationRequested { get; init; }
    public required Action GuestLoginRequested { get; init; }
    public required Action SocialLoginRequested { get; init; }

    /// <summary>Called with the name that the player has typed, and the button that they have clicked.</summary>
    public required Action<string, Control> PasswordRecoveryRequested { get; init; }

    public void Open(bool openRegistration)
    {
        bool isOnStartScreen = Host.Scenes.CurrentName == BootScreens.StartSceneName;
        popup.Scrim.Get<ColourFill>().Colour = Palette.Ink.Fade(isOnStartScreen ? 0 : 0.72f);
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

    /// <summary>Closes the panel. On the start screen, the player then enters the lobby without being logged in.</summary>
    public void Close()
    {
        // Waits a frame, so that the panel disappears before the lobby is loaded.
        popup.Closed = Host.Scenes.CurrentName == BootScreens.StartSceneName
            ? () => UntilDestroyed.After(0, () => Host.Scenes.Load(SceneNames.Lobby))
            : null;
        popup.Close();
    }

    /// <summary>Closes the panel without loading the lobby, because <see cref="PlayerLogin"/> loads it.</summary>
    public void CloseAfterLogin()
    {
        popup.Closed = null;
        popup.Close();
    }

    /// <summary>Locks the input fields while a login is pending. The panel can still be closed.</summary>
    /// <param name="pendingLogin">Null if no login is pending.</param>
    public void ShowPendingLogin(LoginKind? pendingLogin)
    {
        loginPage.InputLocked = registrationPage.InputLocked = pendingLogin != null;
        (Button, LoginKind)[] buttons =
        [
            (loginButton, LoginKind.Account),
            (registerButton, LoginKind.Account),
            (playNowButton, LoginKind.Guest),
            (socialLoginButton, LoginKind.SocialNetwork),
        ];
        foreach ((Button button, LoginKind kind) in buttons)
        {
            button.Waiting = kind == pendingLogin;
            button.Usable = pendingLogin == null || kind == pendingLogin;
        }

        Host.Get<IAppPanels>().showProcessing(pendingLogin != null && !popup.IsOpen);
    }

    // ---- login page

    public void ShowLogin()
    {
        Credentials credentials = new(Host.Preferences);
        name.Text = credentials.Name;
        password.Text = credentials.GetPassword();
        rememberPasswordSwitch.Checked = credentials.RemembersPassword;
        ShowPage(loginPage, name, "Đăng nhập");
        name.Select(0, name.Text.Length); // another player can type their own name immediately
    }

    public void ToggleRememberPassword() => rememberPasswordSwitch.Click();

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
            Host.Input.SetFocus(password); // if the login fails, the password is the most likely reason
            LoginRequested(name.Text, password.Text, rememberPasswordSwitch.Checked);
        }
    }

    private static void ShowError(TextField field, string reason) => field.Node.Get<FieldErrorMessage>().Show(reason);

    public void RecoverPassword() => PasswordRecoveryRequested(name.Text, forgotPasswordButton);

    // ---- registration page

    public void ShowRegistration()
    {
        repeatedPassword.Text = registrationPassword.Text = registrationName.Text = "";
        ShowPage(registrationPage, registrationName, "Đăng ký");
    }

    private void ShowPage(Node page, TextField firstField, string heading)
    {
        loginPage.Active = page == loginPage;
        registrationPage.Active = page == registrationPage;
        title.Text = heading;
        Host.Input.SetFocus(firstField);
    }

    public void Register()
    {
        if (FindError(registrationName.Text, "Tên tài khoản") is { } nameError)
        {
            ShowError(registrationName, nameError);
        }
        else if (FindError(registrationPassword.Text, "Mật khẩu") is { } passwordError)
        {
            ShowError(registrationPassword, passwordError);
        }
        else if (FindError(repeatedPassword.Text, "Mật khẩu") is { } repeatedPasswordError)
        {
            ShowError(repeatedPassword, repeatedPasswordError);
        }
        else if (repeatedPassword.Text != registrationPassword.Text)
        {
            ShowError(repeatedPassword, "Hai mật khẩu không khớp");
        }
        else
        {
            Host.Input.SetFocus(registrationName); // if the registration fails, the most likely reason is that the name is taken
            RegistrationRequested(registrationName.Text, registrationPassword.Text, rememberPasswordSwitch.Checked);
        }
    }

    // The registration sends both as ASCII, so an account with accents in either of them could never log in.
    private static string? FindError(string text, string fieldName) => text switch
    {
        "" => fieldName + " không được để trống",
        { Length: < MinCredentialLength } => $"{fieldName} phải dài tối thiểu {MinCredentialLength} ký tự",
        _ when !text.All(char.IsAscii) => fieldName + " không được có dấu tiếng Việt",
        _ => null,
    };
}
