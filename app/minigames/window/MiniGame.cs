namespace Korval.MiniGames;

/// <summary>
/// The base class of mini games, in a window or on their own screen. A game requests its current state each time it opens, and
/// handles the reply with the same code as later changes.
/// </summary>
public abstract class MiniGame : Component
{
    /// <summary>The game's id on the server, used in requests, jackpots and histories.</summary>
    public abstract string Key { get; }

    /// <summary>Why the player cannot leave the game now, as a text for the player. Empty if they can.</summary>
    public virtual string CannotLeaveReason => "";

    /// <summary>Requests the current state of the game from the server. Called each time the game opens.</summary>
    protected abstract void JoinGame();

    /// <summary>Whether an event of the server with this code belongs to this game.</summary>
    protected virtual bool IsForThisGame(string code) => code == Key;

    /// <summary>Called when the server allows the player to leave the game or to play again.</summary>
    protected virtual void OnExitAllowed() { }

    protected override void OnEnable()
    {
        Host.Get<SessionData>().GameExitAllowed.Listen(UntilDisabled, key =>
        {
            if (IsForThisGame(key))
            {
                OnExitAllowed();
            }
        });
        JoinGame();
    }

    /// <summary>
    /// Closes the window, or returns to the lobby if the game has its own screen. If the player cannot leave now, shows the reason.
    /// </summary>
    public void Close()
    {
        if (CannotLeaveReason is { Length: > 0 } reason)
        {
            ShowToast(reason);
        }
        else if (Node.TryGet<GameWindow>() is { } window)
        {
            window.Close();
        }
        else
        {
            Host.Scenes.Load(SceneNames.Lobby);
        }
    }

    /// <summary>
    /// Called for each of the last seconds before bets close. Does nothing without a connection, because the player cannot bet then.
    /// </summary>
    protected void PlayCountdownTick(Label secondsLabel)
    {
        const double HalfPulseSeconds = 0.12;
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            PlaySound("sl7_click", SoundChannel.Interface);
            secondsLabel.Node.ZoomTo(1.12f, HalfPulseSeconds).Then(() => secondsLabel.Node.ZoomTo(1, HalfPulseSeconds));
        }
    }

    /// <summary>Shows a short message over the game.</summary>
    public void ShowToast(string text, ToastKind kind = ToastKind.Info)
    {
        if (Node.TryGet<GameWindow>() is { } window)
        {
            window.ShowToast(text, kind);
        }
        else
        {
            Toasts.Show(Host, kind, text);
        }
    }
}
