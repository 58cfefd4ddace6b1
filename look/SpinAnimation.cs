namespace Korval.Look;

/// <summary>Turns its node about the upright axis without end: each time it sets out fast and comes to rest.</summary>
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
