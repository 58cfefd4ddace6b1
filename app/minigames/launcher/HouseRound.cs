namespace Korval.MiniGames;

/// <summary>
/// The dice round that the whole house plays, as far as the floating button tells of it. The game that knows the round
/// keeps this up to date.
/// </summary>
public sealed class HouseRound
{
    private double ends = double.NegativeInfinity;

    /// <summary>Nobody needs to be told: its own window is open.</summary>
    public bool InSight { get; set; }

    /// <summary>Bets are taken.</summary>
    public bool Betting { get; private set; }

    /// <summary>The side that has won, until the next round is prepared: 0 big, 1 small.</summary>
    public int? Winner { get; private set; }

    /// <summary>Something has changed, not only the time.</summary>
    public Signal<HouseRound> Changed { get; } = new();

    /// <summary>A part of the round has begun and ends at some moment of the host's clock.</summary>
    public void Begin(double end, bool betting)
    {
        (ends, Betting, Winner) = (end, betting, null);
        Changed.Raise(this);
    }

    public void End(int winner)
    {
        (ends, Betting, Winner) = (double.NegativeInfinity, false, winner);
        Changed.Raise(this);
    }

    /// <summary>Whole seconds left, as players count them; none while nobody has told.</summary>
    public int? SecondsAt(double now) => double.IsNegativeInfinity(ends) ? null : Math.Max(0, (int)Math.Ceiling(ends - now - 1e-6));
}
