using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

/// <summary>It hangs over the egg that the player points at, and strikes.</summary>
internal sealed class Hammer : Component
{
    private const float Rest = -8, Struck = 50;
    private const double Strikes = 0.09, Lifts = 0.16;

    public static Node Make() => new Node("hammer", InDisc(162, 330, 65), new Hammer(), new Picture("egg/hammer")) { Pivot = new(0.25f, 0.2f), Rotation = Rest, TakesHits = false }.Hidden();

    /// <summary>Beside an egg, whose middle is given from the window's corner.</summary>
    public void HangAt(Vector2 egg)
    {
        Node.Active = true;
        Node.Box = InDisc(egg.X + 88, egg.Y - 96, 65);
    }

    /// <summary>Ends when it has hit.</summary>
    public IEnumerator<Wait> Strike()
    {
        yield return Node.RotateTo(Struck, Strikes).With(Ease.QuadIn);
        Node.RotateTo(Rest, Lifts);
    }
}
