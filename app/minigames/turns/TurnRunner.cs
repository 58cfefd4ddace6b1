namespace Korval.MiniGames;

/// <summary>
/// Runs the turns of a game in which one click places the bet and starts the turn: sends the request, shows the result and
/// unlocks the controls, even after an error. The next turn starts by itself only if the player has switched on autoplay.
/// </summary>
public sealed class TurnRunner<T> : Component where T : class
{
    private Routine? turnRoutine, betweenTurnsRoutine, balanceDelayRoutine;
    private bool willStopAutoplay; // whether autoplay ends when the player has seen the current result

    /// <summary>
    /// Creates the request for a turn. Returns null if the turn cannot be played. In that case the function has
    /// already told the player why.
    /// </summary>
    public required Func<OutgoingRequest?> CreateRequest { get; init; }

    /// <summary>Reads the complete reply, before any of it is shown.</summary>
    public required Func<IncomingMessage, T> ReadResult { get; init; }

    /// <summary>Called when a turn starts. Locks the controls and starts the reels.</summary>
    public required Action BeginTurn { get; init; }

    /// <summary>Shows the result: stops the reels, lights the winning lines and counts up the win.</summary>
    public required Func<T, IEnumerator<Wait>> Show { get; init; }

    /// <summary>
    /// Called when a turn ends. Unlocks the controls. The argument is null if the turn was refused or lost, or if the window has
    /// closed. In these cases the function must also stop the reels.
    /// </summary>
    public required Action<T?> EndTurn { get; init; }

    /// <summary>Returns an animation for the time between two turns, for example to show the winning lines one by one.</summary>
    public Func<T, IEnumerator<Wait>>? ShowBetweenTurns { get; init; }

    /// <summary>Returns the pause in seconds before autoplay starts the next turn.</summary>
    public Func<T, double> GetPauseSeconds { get; init; } = static _ => 1;

    /// <summary>Returns whether a result ends autoplay, as a jackpot does. Autoplay is switched off when the player sees the win.</summary>
    public Func<T, bool> ShouldStopAutoplay { get; init; } = static _ => false;

    /// <summary>The delay in seconds between the click and the request. The reels already spin during this time.</summary>
    public double RequestDelaySeconds { get; set; }

    /// <summary>Whether a turn is running.</summary>
    public bool IsBusy { get; private set; }

    /// <summary>
    /// Whether a new turn starts after each turn. The game sets this property to true only when the player clicks, and to false when
    /// the player changes the bet. Errors, jackpots and the closing of the window also set it to false.
    /// </summary>
    public bool IsAutoplayOn
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                AutoplayChanged?.Invoke(value);
                if (value)
                {
                    Start();
                }
            }
        }
    }

    public Action<bool>? AutoplayChanged { get; init; }

    /// <summary>Starts a turn, unless one is running.</summary>
    public void Start()
    {
        if (IsBusy || !IsActive)
        {
            return;
        }

        // A node with locked input is closing: the player would pay for a turn that they cannot see.
        if (Node.InputLocked || CreateRequest() is not { } request)
        {
            IsAutoplayOn = false;
            return;
        }

        turnRoutine?.Stop(); // the routine may still wait for the next automatic turn
        betweenTurnsRoutine?.Stop();
        IsBusy = true;
        balanceDelayRoutine = this.DelayBalance();
        turnRoutine = UntilDisabled.Run(Play(request));
    }

    /// <summary>
    /// Called when the player has seen what the turn has won, so that the balance can rise during the remaining animations. If the
    /// game does not call this method, the balance rises at the end of the turn.
    /// </summary>
    public void MarkResultShown()
    {
        balanceDelayRoutine?.Stop();
        IsAutoplayOn &= !willStopAutoplay;
        willStopAutoplay = false;
    }

    protected override void OnDisable() => IsAutoplayOn = false;

    private IEnumerator<Wait> Play(OutgoingRequest request)
    {
        T? result = null;
        try
        {
            BeginTurn();
            yield return RequestDelaySeconds;
            yield return this.SendAndWait(request, reply => result = ReadResult(reply), isStillWanted: () => GameWindow.IsVisible(this));
            if (result != null)
            {
                willStopAutoplay = ShouldStopAutoplay(result);
                yield return UntilDisabled.Run(Show(result));
            }
        }
        finally
        {
            IsBusy = false;
            MarkResultShown();
            IsAutoplayOn &= result != null;
            EndTurn(result);
        }

        if (result == null)
        {
            yield break;
        }

        if (ShowBetweenTurns != null)
        {
            betweenTurnsRoutine = UntilDisabled.Run(ShowBetweenTurns(result));
        }

        yield return GetPauseSeconds(result);
        while (IsAutoplayOn && !GameWindow.IsVisible(this))
        {
            yield return Wait.NextFrame;
        }

        if (IsAutoplayOn)
        {
            Start();
        }
    }
}
