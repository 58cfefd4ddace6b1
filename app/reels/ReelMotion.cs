namespace Korval.Reels;

/// <summary>
/// Calculates the position of a reel. The reel is first pulled back a little, then runs, moves slightly past its final symbols
/// and returns to them. The position depends only on the time, so slow frames do not affect it.
/// </summary>
/// <param name="rowCount">The number of visible symbols.</param>
/// <param name="normalSpeed">The speed of the running reel, in symbols per second.</param>
/// <param name="overshoot">How far the reel moves past its final symbols before it returns, in symbols.</param>
/// <param name="pickSymbol">Returns a random symbol, to be shown while the reel runs.</param>
internal sealed class ReelMotion(int rowCount, double normalSpeed, double overshoot, Func<int> pickSymbol)
{
    private const double PullBackSeconds = 0.14, PullBackDistance = 0.2, SpeedUpSeconds = 0.16, ReturnSeconds = 0.16;

    private enum Phase { Stopped, Running, Landing, Returning }

    // The latest symbols of the reel, as a ring buffer. Strip indexes number the symbols in the order in which they appear on the reel.
    private readonly int[] symbols = new int[2 * rowCount + 4];
    private long newestStripIndex = -1;

    private Phase phase;
    private long stopPosition = rowCount;
    private double speed, phaseStartTime, landingEndTime, landingStartPosition, requestedLandingTime;
    private IReadOnlyList<int> previousSymbols = [];
    private IReadOnlyList<int>? result;

    /// <summary>The strip index of the symbol in the top row. Not a whole number while the reel is between two symbols.</summary>
    public double Position { get; private set; } = rowCount;

    public bool IsStopped => phase == Phase.Stopped;

    /// <summary>Whether the reel has reached its final symbols. It may still be returning from the overshoot.</summary>
    public bool HasLanded => phase is Phase.Stopped or Phase.Returning;

    /// <summary>Whether the reel moves so fast that its symbols are drawn blurred.</summary>
    public bool IsBlurred => phase == Phase.Landing || phase == Phase.Running && Position > stopPosition + 0.5;

    /// <summary>The symbol at a strip index. Symbols that do not exist yet are picked at random.</summary>
    public int this[long stripIndex]
    {
        get
        {
            while (newestStripIndex < stripIndex)
            {
                SetSymbol(newestStripIndex + 1, pickSymbol());
            }

            return symbols[stripIndex % symbols.Length];
        }
    }

    private void SetSymbol(long stripIndex, int symbol)
    {
        symbols[stripIndex % symbols.Length] = symbol;
        newestStripIndex = Math.Max(newestStripIndex, stripIndex);
    }

    /// <summary>
    /// The symbols that the stopped reel shows, from top to bottom. While the reel runs, these are the symbols from before the
    /// spin. Setting this property stops the reel immediately.
    /// </summary>
    public IReadOnlyList<int> StoppedSymbols
    {
        get => HasLanded ? [.. Enumerable.Range(0, rowCount).Select(row => this[stopPosition - row])] : previousSymbols;
        set
        {
            phase = Phase.Stopped;
            Position = stopPosition;
            for (int row = rowCount - 1; row >= 0; row--)
            {
                SetSymbol(stopPosition - row, value[row]);
            }
        }
    }

    /// <summary>Starts to spin the reel.</summary>
    /// <param name="speedFactor">Multiplies the normal speed.</param>
    public void Start(double time, double speedFactor)
    {
        previousSymbols = StoppedSymbols;
        result = null;
        phase = Phase.Running;
        phaseStartTime = time;
        speed = normalSpeed * speedFactor;
    }

    /// <summary>Returns the earliest time at which the reel can land.</summary>
    public double GetEarliestStopTime(double now)
    {
        if (phase != Phase.Running)
        {
            return now;
        }

        double distance = rowCount + 1 + PullBackDistance + overshoot;
        return Math.Max(now, phaseStartTime + PullBackSeconds) + distance / speed;
    }

    /// <summary>Makes the reel land on its final symbols at the given time, or as soon as possible after that time.</summary>
    /// <param name="finalSymbols">
    /// If null, the reel lands on the symbols from an earlier call. Without an earlier call, the symbols from before the spin return.
    /// </param>
    public void Land(IReadOnlyList<int>? finalSymbols, double time)
    {
        if (phase == Phase.Running)
        {
            result = finalSymbols ?? result ?? previousSymbols;
            requestedLandingTime = time;
        }
    }

    /// <summary>Stops the reel immediately on its final symbols. If they are unknown, the symbols from before the spin return.</summary>
    public void StopImmediately()
    {
        if (!IsStopped)
        {
            StoppedSymbols = result ?? previousSymbols;
        }
    }

    public void Update(double now)
    {
        switch (phase)
        {
            case Phase.Running:
                Position = stopPosition + GetDistance(now - phaseStartTime);
                if (result != null && now - phaseStartTime >= PullBackSeconds)
                {
                    BeginLandingWhenDue(now);
                }

                break;
            case Phase.Landing when now < landingEndTime:
                double landingDistance = stopPosition + overshoot - landingStartPosition;
                double landingSeconds = landingEndTime - phaseStartTime;
                Position = landingStartPosition + landingDistance * (now - phaseStartTime) / landingSeconds;
                break;
            case Phase.Landing:
                phase = Phase.Returning;
                goto case Phase.Returning;
            case Phase.Returning:
                double remainingFraction = Math.Max(0, 1 - (now - landingEndTime) / ReturnSeconds);
                Position = stopPosition + overshoot * remainingFraction * remainingFraction;
                phase = remainingFraction > 0 ? phase : Phase.Stopped;
                break;
        }
    }

    private double GetDistance(double elapsedSeconds)
    {
        if (elapsedSeconds < PullBackSeconds)
        {
            double remainingFraction = 1 - Math.Max(0, elapsedSeconds) / PullBackSeconds;
            return -PullBackDistance * (1 - remainingFraction * remainingFraction);
        }

        elapsedSeconds -= PullBackSeconds;
        double runDistance = elapsedSeconds < SpeedUpSeconds
            ? speed * elapsedSeconds * elapsedSeconds / (2 * SpeedUpSeconds)
            : speed * (elapsedSeconds - SpeedUpSeconds / 2);
        return runDistance - PullBackDistance;
    }

    // Puts the final symbols directly after the visible symbols and starts to land on them. Does nothing while the reel would land
    // too early.
    private void BeginLandingWhenDue(double now)
    {
        long newestVisibleStripIndex = (long)Math.Ceiling(Position);
        long nextStopPosition = newestVisibleStripIndex + rowCount;
        double minLandingSeconds = (nextStopPosition + overshoot - Position) / speed;
        if (now + minLandingSeconds < requestedLandingTime)
        {
            return;
        }

        // The indexer picks all symbols up to this strip index that do not exist yet.
        _ = this[newestVisibleStripIndex];
        phase = Phase.Landing;
        landingStartPosition = Position;
        stopPosition = nextStopPosition;
        phaseStartTime = now;
        landingEndTime = Math.Max(now + minLandingSeconds, requestedLandingTime);
        for (int row = rowCount - 1; row >= 0; row--)
        {
            SetSymbol(stopPosition - row, result![row]);
        }
    }
}
