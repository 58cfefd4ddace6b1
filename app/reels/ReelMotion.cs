namespace Korval.Reels;

/// <summary>
/// The way of a reel: a small pull back, the run, and a stop exactly on its symbols from wherever it is, a little past its
/// place and back. It goes by time alone, so a slow frame changes nothing.
/// </summary>
/// <param name="rowCount">How many symbols are in sight.</param>
/// <param name="normalSpeed">Its speed, in symbols a second.</param>
/// <param name="overshoot">In symbols.</param>
internal sealed class ReelMotion(int rowCount, double normalSpeed, double overshoot, Func<int> draw)
{
    private const double PullBackSeconds = 0.14, Back = 0.2, SpeedUpSeconds = 0.16, ReturnSeconds = 0.16;

    private enum Phase { Stopped, Running, Landing, Returning }

    // Symbols are numbered as they come; what has left the window makes room for the next ones.
    private readonly int[] symbols = new int[2 * rowCount + 4];
    private long newestSymbolIndex = -1;

    private Phase phase;
    private long stopPosition = rowCount;
    private double speed, startTime, endTime, landingStartPosition, landingTime;
    private IReadOnlyList<int> previousSymbols = [];
    private IReadOnlyList<int>? result;

    /// <summary>The number of the symbol in the top row; between two symbols, a fraction.</summary>
    public double Position { get; private set; } = rowCount;

    public bool IsStopped => phase == Phase.Stopped;

    /// <summary>It has got to its place, and at most comes back to it.</summary>
    public bool HasLanded => phase is Phase.Stopped or Phase.Returning;

    /// <summary>Too quick for the eye.</summary>
    public bool IsBlurred => phase == Phase.Landing || phase == Phase.Running && Position > stopPosition + 0.5;

    /// <summary>The symbol with a number.</summary>
    public int this[long number]
    {
        get
        {
            while (newestSymbolIndex < number)
            {
                SetSymbol(newestSymbolIndex + 1, draw());
            }

            return symbols[number % symbols.Length];
        }
    }

    private void SetSymbol(long number, int symbol)
    {
        symbols[number % symbols.Length] = symbol;
        newestSymbolIndex = Math.Max(newestSymbolIndex, number);
    }

    /// <summary>What rests in the window, from top to bottom; while it turns, what rested there before.</summary>
    public IReadOnlyList<int> RestingSymbols
    {
        get => HasLanded ? [.. Enumerable.Range(0, rowCount).Select(row => this[stopPosition - row])] : previousSymbols;
        set
        {
            (phase, Position) = (Phase.Stopped, stopPosition);
            for (int row = rowCount - 1; row >= 0; row--)
            {
                SetSymbol(stopPosition - row, value[row]);
            }
        }
    }

    /// <param name="time">A moment of the clock.</param>
    /// <param name="speedFactor">How many times its speed.</param>
    public void Run(double time, double speedFactor = 1) => (previousSymbols, result, phase, startTime, speed) = (RestingSymbols, null, Phase.Running, time, normalSpeed * speedFactor);

    /// <summary>From wherever it is it can land at this moment of the clock.</summary>
    public double EarliestStopTime(double now) => phase == Phase.Running ? Math.Max(now, startTime + PullBackSeconds) + (rowCount + 1 + Back + overshoot) / speed : now;

    /// <summary>Lands at a moment of the clock, or as soon as it can. Without symbols the old ones come back.</summary>
    public void Land(IReadOnlyList<int>? finalSymbols, double time)
    {
        if (phase == Phase.Running)
        {
            (result, landingTime) = (finalSymbols ?? result ?? previousSymbols, time);
        }
    }

    /// <summary>What it would land on is there at once.</summary>
    public void Finish()
    {
        if (!IsStopped)
        {
            RestingSymbols = result ?? previousSymbols;
        }
    }

    public void Update(double now)
    {
        switch (phase)
        {
            case Phase.Running:
                Position = stopPosition + GetDistance(now - startTime);
                if (result != null && now - startTime >= PullBackSeconds)
                {
                    BeginLandingWhenDue(now);
                }

                break;
            case Phase.Landing when now < endTime:
                Position = landingStartPosition + (stopPosition + overshoot - landingStartPosition) * (now - startTime) / (endTime - startTime);
                break;
            case Phase.Landing:
                phase = Phase.Returning;
                goto case Phase.Returning;
            case Phase.Returning:
                double left = Math.Max(0, 1 - (now - endTime) / ReturnSeconds);
                Position = stopPosition + overshoot * left * left;
                phase = left > 0 ? phase : Phase.Stopped;
                break;
        }
    }

    private double GetDistance(double elapsedSeconds)
    {
        if (elapsedSeconds < PullBackSeconds)
        {
            double left = 1 - Math.Max(0, elapsedSeconds) / PullBackSeconds;
            return -Back * (1 - left * left);
        }

        elapsedSeconds -= PullBackSeconds;
        return (elapsedSeconds < SpeedUpSeconds ? speed * elapsedSeconds * elapsedSeconds / (2 * SpeedUpSeconds) : speed * (elapsedSeconds - SpeedUpSeconds / 2)) - Back;
    }

    // The result follows what is in sight. The last stretch takes as long as it has to, so that it ends on the moment.
    private void BeginLandingWhenDue(double now)
    {
        long sighted = (long)Math.Ceiling(Position), next = sighted + rowCount;
        double shortest = (next + overshoot - Position) / speed;
        if (now + shortest < landingTime)
        {
            return;
        }

        _ = this[sighted];
        (phase, landingStartPosition, stopPosition, startTime, endTime) = (Phase.Landing, Position, next, now, Math.Max(now + shortest, landingTime));
        for (int row = rowCount - 1; row >= 0; row--)
        {
            SetSymbol(stopPosition - row, result![row]);
        }
    }
}
