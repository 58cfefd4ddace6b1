namespace Korval.Practice;

/// <summary>
/// The server's time. It stands still between two calls of <see cref="Advance"/>, so that a test plays an evening in a
/// blink and always the same way.
/// </summary>
public sealed class Clock
{
    private readonly PriorityQueue<Alarm, (double Time, long Order)> alarms = new();
    private long order;

    /// <summary>A call that is due later, or steps that go on after so many seconds.</summary>
    public sealed class Alarm
    {
        internal Action? Call { get; set; }

        /// <summary>It has been called or stopped.</summary>
        public bool Done => Call == null;

        public void Stop() => Call = null;
    }

    public double Now { get; private set; }

    /// <summary>Runs each call, for whoever has something to do before and after it, or when it fails.</summary>
    public Action<Action> Guard { get; set; } = static call => call();

    public Alarm After(double seconds, Action call)
    {
        Alarm alarm = new();
        alarm.Call = () =>
        {
            alarm.Stop();
            call();
        };
        Set(alarm, seconds);
        return alarm;
    }

    /// <summary>Calls again and again; an error costs one time.</summary>
    public Alarm Every(double seconds, Action call)
    {
        Alarm alarm = new();
        alarm.Call = () =>
        {
            try
            {
                call();
            }
            finally
            {
                if (!alarm.Done)
                {
                    Set(alarm, seconds);
                }
            }
        };
        Set(alarm, seconds);
        return alarm;
    }

    /// <summary>Runs steps that say how many seconds to wait between them. The first runs at once.</summary>
    public Alarm Run(IEnumerator<double> steps)
    {
        Alarm alarm = new();
        alarm.Call = Next;
        Next();
        return alarm;

        void Next()
        {
            if (steps.MoveNext())
            {
                if (!alarm.Done)
                {
                    Set(alarm, steps.Current);
                }
            }
            else
            {
                alarm.Stop();
            }
        }
    }

    private void Set(Alarm alarm, double seconds) => alarms.Enqueue(alarm, (Now + Math.Max(0, seconds), order++));

    public void Advance(double seconds)
    {
        double end = Now + seconds;
        while (alarms.TryPeek(out Alarm? next, out (double Time, long Order) due) && due.Time <= end)
        {
            alarms.Dequeue();
            Now = Math.Max(Now, due.Time);
            if (next.Call is { } call)
            {
                Guard(call);
            }
        }

        Now = end;
    }
}
