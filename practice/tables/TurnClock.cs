namespace Korval.Practice;

/// <summary>The time limit of a player's turn, and the timer that moves for a player who does not act.</summary>
/// <param name="seconds">The length of the turn.</param>
/// <param name="waitSeconds">How long the server waits for this player. This time is shorter if the player is idle or absent.</param>
internal sealed class TurnClock(Clock clock, double seconds, double waitSeconds)
{
    private const double GraceSeconds = 0.7; // a move sent at the last moment needs time to arrive

    private readonly double endTime = clock.Now + seconds;
    private double waitEndTime = clock.Now + waitSeconds;
    private Clock.Timer? moveTimer;

    /// <summary>How long the server still waits for the player. Negative if the time is up.</summary>
    public double RemainingSeconds => waitEndTime - clock.Now;

    /// <summary>When the server moves for the player, in seconds from now. Requests and reconnecting never extend the turn.</summary>
    public double SecondsUntilTimeout => Math.Max(0, waitEndTime + GraceSeconds - clock.Now);

    /// <summary>Sets the timer that makes the next move, instead of the earlier one.</summary>
    public void SetMoveTimer(Clock.Timer timer)
    {
        moveTimer?.Stop();
        moveTimer = timer;
    }

    public void Stop() => moveTimer?.Stop();

    public void LimitWait(double maxSeconds) => waitEndTime = Math.Min(waitEndTime, clock.Now + maxSeconds);

    /// <summary>Gives a player who is present again the full length of the turn. Returns whether this changes the remaining time.</summary>
    public bool TryRestore()
    {
        bool isShortened = waitEndTime < endTime;
        waitEndTime = Math.Max(waitEndTime, endTime);
        return isShortened;
    }

    /// <summary>Called when the server moves for the player. If the turn continues, clients need time to show this move.</summary>
    public void ExtendToNow() => waitEndTime = Math.Max(waitEndTime, clock.Now);
}
