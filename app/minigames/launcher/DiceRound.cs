namespace Korval.MiniGames;

/// <summary>
/// The dice round that the whole house plays, as far as the floating button tells of it. The game that knows the round
/// keeps this up to date.
/// </summary>
public sealed class DiceRound
{
    private double phaseEndTime = double.NegativeInfinity;

    /// <summary>Nobody needs to be told: its own window is open.</summary>
    public bool IsWindowOpen { get; set; }

    /// <summary>Bets are taken.</summary>
    public bool IsBettingOpen { get; private set; }

    /// <summary>The side that has won, until the next round is prepared: 0 big, 1 small.</summary>
    public int? WinningSide { get; private set; }

    /// <summary>Something has changed, not only the time.</summary>
    public Signal<DiceRound> Changed { get; } = new();

    /// <summary>A part of the round has begun and ends at some moment of the host's clock.</summary>
    public void BeginPhase(double end, bool isBettingOpen)
    {
        (phaseEndTime, IsBettingOpen, WinningSide) = (end, isBettingOpen, null);
        Changed.Raise(this);
    }

    public void End(int winningSide)
    {
        (phaseEndTime, IsBettingOpen, WinningSide) = (double.NegativeInfinity, false, winningSide);
        Changed.Raise(this);
    }

    /// <summary>Whole seconds left, as players count them; none while nobody has told.</summary>
    public int? RemainingSecondsAt(double now) => double.IsNegativeInfinity(phaseEndTime) ? null : Math.Max(0, (int)Math.Ceiling(phaseEndTime - now - 1e-6));
}
