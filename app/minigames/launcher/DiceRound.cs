namespace Korval.MiniGames;

/// <summary>
/// The current dice round, in which all players can take part. The dice game updates this object, and the floating button shows
/// the remaining time and the result.
/// </summary>
public sealed class DiceRound
{
    private double phaseEndTime = double.NegativeInfinity;

    /// <summary>Whether the window of the dice game is open. In that case, the floating button shows nothing about the round.</summary>
    public bool IsWindowOpen { get; set; }

    /// <summary>Whether players can bet now.</summary>
    public bool IsBettingOpen { get; private set; }

    /// <summary>The side that has won. Null as soon as the next round begins.</summary>
    public DiceSide? WinningSide { get; private set; }

    /// <summary>Called when a phase of the round begins.</summary>
    /// <param name="endTime">When the phase ends, on the host's clock.</param>
    public void BeginPhase(double endTime, bool isBettingOpen)
    {
        phaseEndTime = endTime;
        IsBettingOpen = isBettingOpen;
        WinningSide = null;
    }

    public void End(DiceSide winningSide)
    {
        phaseEndTime = double.NegativeInfinity;
        IsBettingOpen = false;
        WinningSide = winningSide;
    }

    /// <summary>Returns the remaining time of the phase, rounded up to whole seconds, or null if it is unknown.</summary>
    public int? GetRemainingSeconds(double now) =>
        double.IsNegativeInfinity(phaseEndTime) ? null : Math.Max(0, (int)Math.Ceiling(phaseEndTime - now - 1e-6));
}
