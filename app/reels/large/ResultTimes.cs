namespace Korval.Reels;

/// <summary>When a large slot continues after the result of a spin, in seconds since the reels have stopped.</summary>
/// <param name="UnlockSeconds">When the player can start the next spin. A press on the spin button unlocks the controls earlier.</param>
/// <param name="NextSpinSeconds">When autoplay starts the next spin. Never before the controls are unlocked.</param>
public sealed record ResultTimes(double UnlockSeconds, double NextSpinSeconds)
{
    /// <summary>When the bonus game starts, if the spin has won one. The controls stay locked until it ends.</summary>
    public double BonusGameSeconds { get; init; } = 2.2;

    /// <summary>The pause between the unlocking of the controls and the next autoplay spin.</summary>
    public double AutoplayPauseSeconds => Math.Max(0, NextSpinSeconds - UnlockSeconds);
}
