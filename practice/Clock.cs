namespace Korval.Practice;

/// <summary>
/// The server's time, in seconds since its start. It changes only when <see cref="Advance"/> is called, so tests can play hours of
/// game time in a moment and always get the same result.
/// </summary>
public sealed class Clock
{
    private readonly PriorityQueue<Timer, (double Time, long Order)> timers = new();
    private long nextSequenceNumber;

    /// <summary>A call that runs once or repeatedly, or a sequence of steps with pauses between them.</summary>
    public sealed class Timer
    {
        internal Action? Call { get; set; }

        /// <summary>Whether the timer has run for the last time or has been stopped.</summary>
        public bool IsDone => Call == null;

        public void Stop() => Call = null;
    }

    public double Now { get; private set; }

    /// <summary>Runs each call that is due. Can be replaced, for example to handle errors of the calls.</summary>
    public Action<Action> RunCall { get; set; } = static call => call();

    public Timer After(double seconds, Action call)
    {
        Timer timer = new();
        timer.Call = () =>
        {
            timer.Stop();
            call();
        };
        Schedule(timer, seconds);
        return timer;
    }

    /// <summary>Repeats a call until the timer is stopped, even if the call throws an exception.</summary>
    public Timer Every(double seconds, Action call)
    {
        Timer timer = new();
        timer.Call = () =>
        {
            try
            {
                call();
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
        timer.Call = RunNextStep;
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
        while (timers.TryPeek(out Timer? timer, out (double Time, long Order) due) && due.Time <= endTime)
        {
            timers.Dequeue();
            Now = Math.Max(Now, due.Time);
            if (timer.Call is { } call)
            {
                RunCall(call);
            }
        }

        Now = endTime;
    }
}
