using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

/// <summary>The hammer that hangs over the egg under the pointer and breaks it.</summary>
internal sealed class Hammer : Component
{
    private const float IdleAngle = -8, StrikeAngle = 50;
    private const double StrikeSeconds = 0.09, LiftSeconds = 0.16;

    public static Node MakeNode()
    {
        Node hammer = new("hammer", AroundPointInParent(162, 330, 65), new Hammer(), new Picture("egg/hammer"))
        {
            Pivot = new(0.25f, 0.2f),
            Rotation = IdleAngle,
            AcceptsPointer = false,
        };
        return hammer.Hidden();
    }

    /// <summary>Shows the hammer above an egg. The egg's centre is relative to the window's top left corner.</summary>
    public void ShowAboveEgg(Vector2 eggCentre)
    {
        Node.Active = true;
        Node.Box = AroundPointInParent(eggCentre.X + 88, eggCentre.Y - 96, 65);
    }

    /// <summary>Swings the hammer down. The routine ends when the hammer hits the egg.</summary>
    public IEnumerator<Wait> Strike()
    {
        yield return Node.RotateTo(StrikeAngle, StrikeSeconds).With(Ease.QuadIn);
        Node.RotateTo(IdleAngle, LiftSeconds);
    }
}
