namespace Korval.MiniGames;

/// <summary>
/// A small game, in its window or on a screen of its own. At each opening it asks how things stand, and what comes then
/// goes through the same code as later changes.
/// </summary>
public abstract class MiniGame : Component
{
    /// <summary>The name that the server knows it by: in its requests, jackpots and histories.</summary>
    public abstract string Key { get; }

    /// <summary>Why the player cannot leave at present; empty while he can.</summary>
    public virtual string CannotLeaveReason => "";

    /// <summary>Asks the server how the game stands; at each opening.</summary>
    protected abstract void Join();

    /// <summary>A notice of the server's with this code is meant for this game.</summary>
    protected virtual bool IsForThisGame(string code) => code == Key;

    /// <summary>The server has told this game that the player may go, or play again.</summary>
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
        Join();
    }

    /// <summary>Closes its window, or leads back to the lobby. While that is not possible the player is told why.</summary>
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

    /// <summary>One of the last seconds in which a bet can be laid. Nobody can lay any once the link is lost.</summary>
    protected void PlayCountdownTick(Label seconds)
    {
        const double Half = 0.12;
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            PlaySound("sl7_click", SoundChannel.Interface);
            seconds.Node.ZoomTo(1.12f, Half).Then(() => seconds.Node.ZoomTo(1, Half));
        }
    }

    /// <summary>A short word in the middle of the game.</summary>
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
