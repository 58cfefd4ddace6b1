namespace Korval.Practice;

/// <summary>Calls that are due later and that end with what they belong to: a match, a table.</summary>
/// <param name="runCall">Runs each call, for whoever has something to put right when one fails.</param>
public sealed class Timers(Clock clock, Action<Action>? runCall = null)
{
    private readonly List<Clock.Timer> pendingTimers = [];

    public Clock.Timer After(double seconds, Action call)
    {
        pendingTimers.RemoveAll(alarm => alarm.IsDone);
        Clock.Timer timer = clock.After(seconds, runCall == null ? call : () => runCall(call));
        pendingTimers.Add(timer);
        return timer;
    }

    public void Stop()
    {
        pendingTimers.ForEach(alarm => alarm.Stop());
        pendingTimers.Clear();
    }
}
