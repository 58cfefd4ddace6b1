using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>The king comes up behind the edge of a window, a moment after it has opened, and holds on to it.</summary>
internal sealed class Peeking : Component
{
    private const double Waits = 0.2, ComesUp = 0.25;

    private Node king = null!;

    public static Node Make(Box box)
    {
        Peeking peeking = new();
        return new("king", box, new Clip(), peeking, Ui.Picture("picture", All, "journey/king-peeks").As(out peeking.king));
    }

    protected override void OnEnable()
    {
        king.Lift = new(0, -Node.Height);
        king.LiftTo(default, ComesUp).With(Ease.CubicOut, delay: Waits);
    }
}
