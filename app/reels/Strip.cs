namespace Korval.Reels;

/// <summary>
/// The way of a reel: a small pull back, the run, and a stop exactly on its symbols from wherever it is, a little past its
/// place and back. It goes by time alone, so a slow frame changes nothing.
/// </summary>
/// <param name="rows">How many symbols are in sight.</param>
/// <param name="usual">Its speed, in symbols a second.</param>
/// <param name="past">In symbols.</param>
internal sealed class Strip(int rows, double usual, double past, Func<int> draw)
{
    private const double PullsBack = 0.14, Back = 0.2, SpeedsUp = 0.16, ComesBack = 0.16;

    private enum Phase { Rests, Runs, Lands, ComesBack }

    // Symbols are numbered as they come; what has left the window makes room for the next ones.
    private readonly int[] symbols = new int[2 * rows + 4];
    private long newest = -1;

    private Phase phase;
    private long place = rows;
    private double speed, begun, ends, landsFrom, landsAt;
    private IReadOnlyList<int> before = [];
    private IReadOnlyList<int>? result;

    /// <summary>The number of the symbol in the top row; between two symbols, a fraction.</summary>
    public double At { get; private set; } = rows;

    public bool IsAtRest => phase == Phase.Rests;

    /// <summary>It has got to its place, and at most comes back to it.</summary>
    public bool HasLanded => phase is Phase.Rests or Phase.ComesBack;

    /// <summary>Too quick for the eye.</summary>
    public bool Blurs => phase == Phase.Lands || phase == Phase.Runs && At > place + 0.5;

    /// <summary>The symbol with a number.</summary>
    public int this[long number]
    {
        get
        {
            while (newest < number)
            {
                Put(newest + 1, draw());
            }

            return symbols[number % symbols.Length];
        }
    }

    private void Put(long number, int symbol)
    {
        symbols[number % symbols.Length] = symbol;
        newest = Math.Max(newest, number);
    }

    /// <summary>What rests in the window, from top to bottom; while it turns, what rested there before.</summary>
    public IReadOnlyList<int> Shown
    {
        get => HasLanded ? [.. Enumerable.Range(0, rows).Select(row => this[place - row])] : before;
        set
        {
            (phase, At) = (Phase.Rests, place);
            for (int row = rows - 1; row >= 0; row--)
            {
                Put(place - row, value[row]);
            }
        }
    }

    /// <param name="at">A moment of the clock.</param>
    /// <param name="pace">How many times its speed.</param>
    public void Run(double at, double pace = 1) => (before, result, phase, begun, speed) = (Shown, null, Phase.Runs, at, usual * pace);

    /// <summary>From wherever it is it can land at this moment of the clock.</summary>
    public double Soonest(double now) => phase == Phase.Runs ? Math.Max(now, begun + PullsBack) + (rows + 1 + Back + past) / speed : now;

    /// <summary>Lands at a moment of the clock, or as soon as it can. Without symbols the old ones come back.</summary>
    public void Land(IReadOnlyList<int>? on, double at)
    {
        if (phase == Phase.Runs)
        {
            (result, landsAt) = (on ?? result ?? before, at);
        }
    }

    /// <summary>What it would land on is there at once.</summary>
    public void Finish()
    {
        if (!IsAtRest)
        {
            Shown = result ?? before;
        }
    }

    public void Step(double now)
    {
        switch (phase)
        {
            case Phase.Runs:
                At = place + Way(now - begun);
                if (result != null && now - begun >= PullsBack)
                {
                    LandInTime(now);
                }

                break;
            case Phase.Lands when now < ends:
                At = landsFrom + (place + past - landsFrom) * (now - begun) / (ends - begun);
                break;
            case Phase.Lands:
                phase = Phase.ComesBack;
                goto case Phase.ComesBack;
            case Phase.ComesBack:
                double left = Math.Max(0, 1 - (now - ends) / ComesBack);
                At = place + past * left * left;
                phase = left > 0 ? phase : Phase.Rests;
                break;
        }
    }

    private double Way(double passed)
    {
        if (passed < PullsBack)
        {
            double left = 1 - Math.Max(0, passed) / PullsBack;
            return -Back * (1 - left * left);
        }

        passed -= PullsBack;
        return (passed < SpeedsUp ? speed * passed * passed / (2 * SpeedsUp) : speed * (passed - SpeedsUp / 2)) - Back;
    }

    // The result follows what is in sight. The last stretch takes as long as it has to, so that it ends on the moment.
    private void LandInTime(double now)
    {
        long sighted = (long)Math.Ceiling(At), next = sighted + rows;
        double shortest = (next + past - At) / speed;
        if (now + shortest < landsAt)
        {
            return;
        }

        _ = this[sighted];
        (phase, landsFrom, place, begun, ends) = (Phase.Lands, At, next, now, Math.Max(now + shortest, landsAt));
        for (int row = rows - 1; row >= 0; row--)
        {
            Put(place - row, result![row]);
        }
    }
}
