namespace Korval.Look;

/// <summary>Spins its node like a coin, about the vertical axis. The spin slows to a stop, then starts again.</summary>
public sealed class SpinAnimation : Component
{
    private const int TurnsPerLoop = 8;

    protected override void OnEnable()
    {
        Node.FlipAngle = 0;
        Node.FlipTo(-360 * TurnsPerLoop, 5).With(Ease.QuadOut, loops: -1);
    }

    protected override void OnDisable() => Node.StopTweens("turn");
}
