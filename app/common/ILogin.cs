namespace Korval.Common;

/// <summary>The login. Screens open it when the player has to log in first.</summary>
public interface ILogin
{
    /// <summary>Opens the panel for the login ("log") or for a new account ("reg").</summary>
    void showLogPanel(string mode);

    /// <summary>Logs in immediately, with the guest account of this device.</summary>
    void PlayNow();

    /// <summary>Opens the web page on which the player verifies their phone number.</summary>
    /// <param name="screen">The screen that sends the request. If it closes before the reply, the page does not open.</param>
    /// <param name="pressedControl">The control that the player pressed. It is disabled until the reply.</param>
    void DoAuthen(Component screen, Control pressedControl);

    /// <summary>Raised with the player's id after each login.</summary>
    Signal<long> LoggedIn { get; }
}

public static class LoginExtensions
{
    public static void OpenLogin(this ILogin login) => login.showLogPanel("log");
    public static void OpenRegistration(this ILogin login) => login.showLogPanel("reg");
}
