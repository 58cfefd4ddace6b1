namespace Korval.Practice;

/// <summary>
/// The server's time, in seconds since its start. It changes only when <see cref="Advance"/> is called, so tests can play hours of
/// game time in a moment and always get the same result.
/// </summary>
public sealed class Clock
{
    private readonly PriorityQueue<Timer, (double Time, long SequenceNumber)> timers = new();
    private long nextSequenceNumber;

    /// <summary>A callback that runs once or repeatedly, or a sequence of steps with pauses between them.</summary>
    public sealed class Timer
    {
        internal Action? Callback { get; set; }

        /// <summary>Whether the timer has run for the last time or has been stopped.</summary>
        public bool IsDone => Callback == null;

        public void Stop() => Callback = null;
    }

    public double Now { get; private set; }

    /// <summary>Runs each callback that is due. Can be replaced, for example to handle errors of the callbacks.</summary>
    public Action<Action> RunCallback { get; set; } = static callback => callback();

    public Timer After(double seconds, Action callback)
    {
        Timer timer = new();
        timer.Callback = () =>
        {
            timer.Stop();
            callback();
        };
        Schedule(timer, seconds);
        return timer;
    }

    /// <summary>Repeats a callback until the timer is stopped, even if the callback throws an exception.</summary>
    public Timer Every(double seconds, Action callback)
    {
        Timer timer = new();
        timer.Callback = () =>
        {
            try
            {
                callback();
            }
            finally
            {
                if (!timer.IsDone)
                {
                    Schedule(timer, seconds);
                }
            }
        };
        Schedule(timer, seconds);
        return timer;
    }

    /// <summary>Runs a sequence of steps. Each yields the seconds until the next one. The first step runs immediately.</summary>
    public Timer RunSteps(IEnumerator<double> steps)
    {
        Timer timer = new();
        timer.Callback = RunNextStep;
        RunNextStep();
        return timer;

        void RunNextStep()
        {
            if (steps.MoveNext())
            {
                if (!timer.IsDone)
                {
                    Schedule(timer, steps.Current);
                }
            }
            else
            {
                timer.Stop();
            }
        }
    }

    private void Schedule(Timer timer, double seconds) => timers.Enqueue(timer, (Now + Math.Max(0, seconds), nextSequenceNumber++));

    public void Advance(double seconds)
    {
        double endTime = Now + seconds;
        while (timers.TryPeek(out Timer? timer, out (double Time, long SequenceNumber) due) && due.Time <= endTime)
        {
            timers.Dequeue();
            Now = Math.Max(Now, due.Time);
            if (timer.Callback is { } callback)
            {
                RunCallback(callback);
            }
        }

        Now = endTime;
    }
}
