namespace Korval.Look;

/// <summary>Turns its node about the upright axis without end: each time it sets out fast and comes to rest.</summary>
public sealed class Spinning : Component
{
    private const int Turns = 8;

    protected override void OnEnable()
    {
        Node.Turn = 0;
        Node.TurnTo(-360 * Turns, 5).With(Ease.QuadOut, loops: -1);
    }

    protected override void OnDisable() => Node.StopTweens("turn");
}
