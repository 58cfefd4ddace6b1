namespace Korval.Practice;

/// <summary>How often a player may write to others or ask them for something, from whatever link.</summary>
internal sealed class RateLimiter(Clock clock)
{
    private const int MaxCalls = 5;
    private const double PeriodSeconds = 6;

    private readonly Dictionary<(Account Player, string ActionName), Queue<double>> recentCalls = [];

    /// <summary>Refuses what comes too fast, and notes what does not.</summary>
    /// <param name="actionName">The player reads it; what is called the same counts together.</param>
    public void Check(Account player, string actionName)
    {
        if (!recentCalls.TryGetValue((player, actionName), out Queue<double>? times))
        {
            recentCalls[(player, actionName)] = times = [];
        }

        while (times.TryPeek(out double time) && time < clock.Now - PeriodSeconds)
        {
            times.Dequeue();
        }

        if (times.Count >= MaxCalls)
        {
            throw new RefusedException($"Bạn {actionName} nhanh quá, chờ một chút nhé.");
        }

        times.Enqueue(clock.Now);
    }
}
