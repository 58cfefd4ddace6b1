namespace Korval.Games.RedBlack;

/// <summary>The time since an animation began. It stands still while the player cannot see the game.</summary>
internal sealed class AnimationTime
{
    private const double MinSecondsBeforeSkip = 1;
    private double visibleSeconds, startSeconds;
    private bool isSkipped;

    /// <summary>Called in each frame in which the game is visible.</summary>
    public void Advance(double seconds) => visibleSeconds += seconds;

    public void Begin()
    {
        startSeconds = visibleSeconds;
        isSkipped = false;
    }

    public void TrySkip() => isSkipped |= visibleSeconds >= startSeconds + MinSecondsBeforeSkip;

    /// <summary>Waits until this number of seconds after the beginning of the animation.</summary>
    public Wait WaitUntil(double seconds) => Wait.Until(() => isSkipped || visibleSeconds >= startSeconds + seconds);
}
