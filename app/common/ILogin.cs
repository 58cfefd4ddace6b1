namespace Korval.Common;

/// <summary>The way in. Whoever needs a player and finds none opens it.</summary>
public interface ILogin
{
    /// <summary>Opens the panel for the login ("log") or for a new account ("reg").</summary>
    void showLogPanel(string mode);

    /// <summary>Enters at once, as a guest of this device.</summary>
    void PlayNow();

    /// <summary>Opens the page on which the player proves his phone number, unless he has left the screen by then.</summary>
    /// <param name="screen">Where he has asked for it.</param>
    /// <param name="pressed">Waits meanwhile.</param>
    void DoAuthen(Component screen, Control pressed);

    /// <summary>A player has just logged in; the session holds his number.</summary>
    Signal<long> LoggedIn { get; }
}
