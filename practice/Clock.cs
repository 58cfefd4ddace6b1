namespace Korval.Practice;

/// <summary>
/// The server's time. It stands still between two calls of <see cref="Advance"/>, so that a test plays an evening in a
/// blink and always the same way.
/// </summary>
public sealed class Clock
{
    private readonly PriorityQueue<Timer, (double Time, long Order)> timers = new();
    private long nextOrder;

    /// <summary>A call that is due later, or steps that go on after so many seconds.</summary>
    public sealed class Timer
    {
        internal Action? Call { get; set; }

        /// <summary>It has been called or stopped.</summary>
        public bool IsDone => Call == null;

        public void Stop() => Call = null;
    }

    public double Now { get; private set; }

    /// <summary>Runs each call, for whoever has something to do before and after it, or when it fails.</summary>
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

    /// <summary>Calls again and again; an error costs one time.</summary>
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

    /// <summary>Runs steps that say how many seconds to wait between them. The first runs at once.</summary>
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

    private void Schedule(Timer timer, double seconds) => timers.Enqueue(timer, (Now + Math.Max(0, seconds), nextOrder++));

    public void Advance(double seconds)
    {
        double end = Now + seconds;
        while (timers.TryPeek(out Timer? next, out (double Time, long Order) due) && due.Time <= end)
        {
            timers.Dequeue();
            Now = Math.Max(Now, due.Time);
            if (next.Call is { } call)
            {
                RunCall(call);
            }
        }

        Now = end;
    }
}
