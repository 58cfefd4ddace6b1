namespace Korval.Practice;

/// <summary>
/// The server's time, in seconds since its start. It changes only when <see cref="Advance"/> is called, so tests can play hours of
/// game time in a moment and always get the same result.
/// </summary>
public sealed class Clock
{
    private readonly PriorityQueue<Timer, (double Time, long SequenceNumber)> timers = new();
    private long nextSequenceNumber;

    /// <summary>A callback that runs once.</summary>
    public sealed class Timer(Action callback)
    {
        internal Action? Callback { get; private set; } = callback;

        /// <summary>Whether the callback has been called or the timer has been stopped.</summary>
        public bool IsDone => Callback == null;

        public void Stop() => Callback = null;
    }

    public double Now { get; private set; }

    /// <summary>Runs each callback that is due. Can be replaced, for example to handle errors of the callbacks.</summary>
    public Action<Action> RunCallback { get; set; } = static callback => callback();

    public Timer After(double seconds, Action callback)
    {
        Timer timer = new(callback);
        timers.Enqueue(timer, (Now + Math.Max(0, seconds), nextSequenceNumber++));
        return timer;
    }

    /// <summary>Repeats a callback for ever, even if it throws an exception.</summary>
    public void Every(double seconds, Action callback) => After(seconds, () =>
    {
        try
        {
            callback();
        }
        finally
        {
            Every(seconds, callback);
        }
    });

    /// <summary>Runs a sequence of steps. Each yields the seconds until the next one. The first step runs immediately.</summary>
    public void RunSteps(IEnumerator<double> steps)
    {
        if (steps.MoveNext())
        {
            After(steps.Current, () => RunSteps(steps));
        }
    }

    public void Advance(double seconds)
    {
        double endTime = Now + seconds;
        while (timers.TryPeek(out Timer? timer, out (double Time, long SequenceNumber) due) && due.Time <= endTime)
        {
            timers.Dequeue();
            Now = Math.Max(Now, due.Time);
            if (timer.Callback is { } callback)
            {
                timer.Stop();
                RunCallback(callback);
            }
        }

        Now = endTime;
    }
}
