namespace Korval.Practice;

/// <summary>The pending timers of a match or table. They are stopped together when it ends.</summary>
/// <param name="runCallback">Runs each callback, for example to clean up if it fails.</param>
public sealed class Timers(Clock clock, Action<Action>? runCallback = null)
{
    private readonly List<Clock.Timer> pendingTimers = [];

    public Clock.Timer After(double seconds, Action callback)
    {
        pendingTimers.RemoveAll(pending => pending.IsDone);
        Clock.Timer timer = clock.After(seconds, runCallback == null ? callback : () => runCallback(callback));
        pendingTimers.Add(timer);
        return timer;
    }

    public void Stop()
    {
        pendingTimers.ForEach(timer => timer.Stop());
        pendingTimers.Clear();
    }
}
