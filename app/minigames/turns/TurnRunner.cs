namespace Korval.MiniGames;

/// <summary>
/// The turns of a game in which one press plays and pays at once: asks, shows, and gives the controls back, whatever
/// happens on the way. Only what the player has switched on begins another turn by itself.
/// </summary>
public sealed class TurnRunner<T> : Component where T : class
{
    private Routine? turnRoutine, betweenTurnsRoutine, balanceDelayRoutine;
    private bool stopsAutoplay; // the automatic play, when the player sees why

    /// <summary>The turn as a request; none when it cannot be played, which the player has been told.</summary>
    public required Func<OutgoingRequest?> Request { get; init; }

    /// <summary>Reads the whole answer before anything of it is shown.</summary>
    public required Func<IncomingMessage, T> Read { get; init; }

    /// <summary>Locks the controls and sets the reels turning.</summary>
    public required Action BeginTurn { get; init; }

    /// <summary>Reels rest, lines light up, the win counts up.</summary>
    public required Func<T, IEnumerator<Wait>> Show { get; init; }

    /// <summary>
    /// Gives the controls back. None: the turn was refused or lost, or its window has closed, and the reels have to rest.
    /// </summary>
    public required Action<T?> EndTurn { get; init; }

    /// <summary>What goes on after the end until the next turn begins, such as the lines one by one.</summary>
    public Func<T, IEnumerator<Wait>>? ShowBetweenTurns { get; init; }

    /// <summary>Seconds before the next turn that begins by itself.</summary>
    public Func<T, double> PauseSeconds { get; init; } = static _ => 1;

    /// <summary>After this turn none begins by itself: a jackpot. The player sees that together with what he has won.</summary>
    public Func<T, bool> StopsAutoplay { get; init; } = static _ => false;

    /// <summary>Seconds from the press to the request, while the reels already turn.</summary>
    public double RequestDelaySeconds { get; set; }

    /// <summary>A turn is being played.</summary>
    public bool IsBusy { get; private set; }

    /// <summary>
    /// The player wants one turn after the other. Switch it on only when he presses; a refusal, a jackpot and the closing
    /// of the window switch it off. Another stake has to as well.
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

    public Action<bool>? AutoplayChanged { get; set; }

    /// <summary>Plays a turn, unless one is being played.</summary>
    public void Start()
    {
        if (IsBusy || !IsActive)
        {
            return;
        }

        // Locked: its window is on its way out, and nobody would see the turn that he pays for.
        if (Node.InputLocked || Request() is not { } request)
        {
            IsAutoplayOn = false;
            return;
        }

        turnRoutine?.Stop(); // it may be in its last pause
        betweenTurnsRoutine?.Stop();
        IsBusy = true;
        balanceDelayRoutine = this.DelayBalance();
        turnRoutine = UntilDisabled.Run(Play(request));
    }

    /// <summary>The player sees what the turn has won, and what else there is to show does not hold it back. Its end says so by itself.</summary>
    public void MarkResultShown()
    {
        balanceDelayRoutine?.Stop();
        IsAutoplayOn &= !stopsAutoplay;
        stopsAutoplay = false;
    }

    protected override void OnDisable() => IsAutoplayOn = false;

    private IEnumerator<Wait> Play(OutgoingRequest request)
    {
        T? result = null;
        try
        {
            BeginTurn();
            yield return RequestDelaySeconds;
            yield return this.SendAndWait(request, answer => result = Read(answer), isStillWanted: () => GameWindow.IsVisible(this));
            if (result != null)
            {
                stopsAutoplay = StopsAutoplay(result);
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

        yield return PauseSeconds(result);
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
