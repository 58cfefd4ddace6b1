using static Korval.Engine.Box;

namespace Korval.Games.Fruits;

/// <summary>The lightning over and under the small reels: it strikes when a line has won.</summary>
internal sealed class Bolts : Component
{
    private const float Size = 51, Tilt = -12;

    /// <summary>They lie exactly on the dark ones of the window's picture.</summary>
    public static Node Make(out Bolts bolts) => Ui.Group("bolts", All, bolts = new(), Bolt(139, 155), Bolt(139, 513), Bolt(861, 155), Bolt(861, 513)).Hidden();

    private static Node Bolt(float x, float y) => new("bolt", InDisc(x, y, Size / 2), new Picture("fruits/bolt")) { Rotation = Tilt };

    public void Strike()
    {
        Node.Active = true;
        foreach (Node bolt in Node.Children)
        {
            bolt.ZoomFrom(1.6f, 0.25);
            bolt.Veil = 0;
            bolt.VeilTo(0.6f, 0.09).With(loops: 6, backAndForth: true);
        }
    }

    public void Fade() => Node.Active = false;
}
