namespace Korval.Practice;

/// <summary>The pending timers of a match or table. They are stopped together when it ends.</summary>
/// <param name="runCall">Runs each call, for example to clean up if it fails.</param>
public sealed class Timers(Clock clock, Action<Action>? runCall = null)
{
    private readonly List<Clock.Timer> pendingTimers = [];

    public Clock.Timer After(double seconds, Action call)
    {
        pendingTimers.RemoveAll(pending => pending.IsDone);
        Clock.Timer timer = clock.After(seconds, runCall == null ? call : () => runCall(call));
        pendingTimers.Add(timer);
        return timer;
    }

    public void Stop()
    {
        pendingTimers.ForEach(timer => timer.Stop());
        pendingTimers.Clear();
    }
}
