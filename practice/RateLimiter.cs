namespace Korval.Practice;

/// <summary>
/// Limits how often a player can repeat an action that can disturb others, such as a chat message or an invitation. Logging in again does
/// not reset the limit.
/// </summary>
internal sealed class RateLimiter(Clock clock)
{
    private const int MaxActions = 5;
    private const double PeriodSeconds = 6;

    private readonly Dictionary<(Account Player, string ActionName), Queue<double>> recentActionTimes = [];

    /// <summary>Records an action, or refuses it if the player has repeated it too often.</summary>
    /// <param name="actionName">A word for the action in the refusal text. Actions with the same name are counted together.</param>
    public void RecordOrRefuse(Account player, string actionName)
    {
        if (!recentActionTimes.TryGetValue((player, actionName), out Queue<double>? actionTimes))
        {
            recentActionTimes[(player, actionName)] = actionTimes = [];
        }

        while (actionTimes.TryPeek(out double time) && time < clock.Now - PeriodSeconds)
        {
            actionTimes.Dequeue();
        }

        if (actionTimes.Count >= MaxActions)
        {
            throw new RefusedException($"Bạn {actionName} nhanh quá, chờ một chút nhé.");
        }

        actionTimes.Enqueue(clock.Now);
    }
}
