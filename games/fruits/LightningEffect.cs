using static Korval.Engine.Box;

namespace Korval.Games.Fruits;

/// <summary>The lightning bolts above and below the small reels, which light up when a line has won.</summary>
internal sealed class LightningEffect : Component
{
    private const float BoltSize = 51, BoltAngle = -12;

    /// <summary>Creates the bolts, which exactly cover the dark bolts in the window's picture.</summary>
    public static Node MakeNode(out LightningEffect effect) => Ui.Group("bolts", FillParent,
        new LightningEffect().AssignTo(out effect),
        MakeBolt(139, 155),
        MakeBolt(139, 513),
        MakeBolt(861, 155),
        MakeBolt(861, 513)).Hidden();

    private static Node MakeBolt(float x, float y) =>
        new("bolt", AroundPointInParent(x, y, BoltSize / 2), new Picture("fruits/bolt")) { Rotation = BoltAngle };

    public void Strike()
    {
        Node.Active = true;
        foreach (Node bolt in Node.Children)
        {
            bolt.ZoomFrom(1.6f, 0.25);
            bolt.Transparency = 0;
            bolt.AnimateTransparency(0.6f, 0.09).With(loops: 6, backAndForth: true);
        }
    }

    public void Hide() => Node.Active = false;
}
