namespace Korval.Look;

/// <summary>Rotates its node about the vertical axis in an endless loop. Each loop begins fast and slows to a stop.</summary>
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
