namespace Korval.Practice;

/// <summary>How often a player may write to others or ask them for something, from whatever link.</summary>
internal sealed class Pace(Clock clock)
{
    private const int Most = 5;
    private const double MostIn = 6;

    private readonly Dictionary<(Account Player, string What), Queue<double>> latest = [];

    /// <summary>Refuses what comes too fast, and notes what does not.</summary>
    /// <param name="what">The player reads it; what is called the same counts together.</param>
    public void Check(Account player, string what)
    {
        if (!latest.TryGetValue((player, what), out Queue<double>? times))
        {
            latest[(player, what)] = times = [];
        }

        while (times.TryPeek(out double time) && time < clock.Now - MostIn)
        {
            times.Dequeue();
        }

        if (times.Count >= Most)
        {
            throw new RefusedException($"Bạn {what} nhanh quá, chờ một chút nhé.");
        }

        times.Enqueue(clock.Now);
    }
}
