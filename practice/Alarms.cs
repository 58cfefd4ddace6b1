namespace Korval.Practice;

/// <summary>Calls that are due later and that end with what they belong to: a match, a table.</summary>
/// <param name="guard">Runs each call, for whoever has something to put right when one fails.</param>
public sealed class Alarms(Clock clock, Action<Action>? guard = null)
{
    private readonly List<Clock.Alarm> pending = [];

    public Clock.Alarm After(double seconds, Action call)
    {
        pending.RemoveAll(alarm => alarm.Done);
        Clock.Alarm alarm = clock.After(seconds, guard == null ? call : () => guard(call));
        pending.Add(alarm);
        return alarm;
    }

    public void Stop()
    {
        pending.ForEach(alarm => alarm.Stop());
        pending.Clear();
    }
}
