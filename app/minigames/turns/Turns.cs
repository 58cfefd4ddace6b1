namespace Korval.MiniGames;

/// <summary>
/// The turns of a game in which one press plays and pays at once: asks, shows, and gives the controls back, whatever
/// happens on the way. Only what the player has switched on begins another turn by itself.
/// </summary>
public sealed class Turns<T> : Component where T : class
{
    private Routine? turn, lingering, untold;
    private bool ends; // the automatic play, when the player sees why

    /// <summary>The turn as a request; none when it cannot be played, which the player has been told.</summary>
    public required Func<OutgoingRequest?> Request { get; init; }

    /// <summary>Reads the whole answer before anything of it is shown.</summary>
    public required Func<IncomingMessage, T> Read { get; init; }

    /// <summary>Locks the controls and sets the reels turning.</summary>
    public required Action Begin { get; init; }

    /// <summary>Reels rest, lines light up, the win counts up.</summary>
    public required Func<T, IEnumerator<Wait>> Show { get; init; }

    /// <summary>
    /// Gives the controls back. None: the turn was refused or lost, or its window has closed, and the reels have to rest.
    /// </summary>
    public required Action<T?> End { get; init; }

    /// <summary>What goes on after the end until the next turn begins, such as the lines one by one.</summary>
    public Func<T, IEnumerator<Wait>>? Linger { get; init; }

    /// <summary>Seconds before the next turn that begins by itself.</summary>
    public Func<T, double> Pause { get; init; } = static _ => 1;

    /// <summary>After this turn none begins by itself: a jackpot. The player sees that together with what he has won.</summary>
    public Func<T, bool> Stops { get; init; } = static _ => false;

    /// <summary>Seconds from the press to the request, while the reels already turn.</summary>
    public double AskAfter { get; set; }

    /// <summary>A turn is being played.</summary>
    public bool Busy { get; private set; }

    /// <summary>
    /// The player wants one turn after the other. Switch it on only when he presses; a refusal, a jackpot and the closing
    /// of the window switch it off. Another stake has to as well.
    /// </summary>
    public bool Automatic
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                AutomaticChanged?.Invoke(value);
                if (value)
                {
                    Start();
                }
            }
        }
    }

    public Action<bool>? AutomaticChanged { get; set; }

    /// <summary>Plays a turn, unless one is being played.</summary>
    public void Start()
    {
        if (Busy || !IsOn)
        {
            return;
        }

        // Locked: its window is on its way out, and nobody would see the turn that he pays for.
        if (Node.Locked || Request() is not { } request)
        {
            Automatic = false;
            return;
        }

        turn?.Stop(); // it may be in its last pause
        lingering?.Stop();
        Busy = true;
        untold = this.HoldGold();
        turn = UntilDisabled.Run(Play(request));
    }

    /// <summary>The player sees what the turn has won, and what else there is to show does not hold it back. Its end says so by itself.</summary>
    public void Told()
    {
        untold?.Stop();
        Automatic &= !ends;
        ends = false;
    }

    protected override void OnDisable() => Automatic = false;

    private IEnumerator<Wait> Play(OutgoingRequest request)
    {
        T? result = null;
        try
        {
            Begin();
            yield return AskAfter;
            yield return this.Ask(request, answer => result = Read(answer), wanted: () => GameWindow.IsSeen(this));
            if (result != null)
            {
                ends = Stops(result);
                yield return UntilDisabled.Run(Show(result));
            }
        }
        finally
        {
            Busy = false;
            Told();
            Automatic &= result != null;
            End(result);
        }

        if (result == null)
        {
            yield break;
        }

        if (Linger != null)
        {
            lingering = UntilDisabled.Run(Linger(result));
        }

        yield return Pause(result);
        while (Automatic && !GameWindow.IsSeen(this))
        {
            yield return Wait.NextFrame;
        }

        if (Automatic)
        {
            Start();
        }
    }
}
