using static Korval.Engine.Box;

namespace Korval.Games.GoldRush;

/// <summary>
/// A buffalo with a mine cart. Each nugget that the player finds falls into the cart, and the buffalo pushes the cart forward.
/// </summary>
internal sealed class Miner : Component
{
    private const float PushDistance = 16;
    private const int MaxPushes = 5;

    // The positions of the nuggets in the cart, from bottom to top. Each nugget is drawn behind the previous ones.
    private static readonly (float X, float Y, float Size, float Rotation)[] nuggetLayouts =
    [
        (86, 79, 62, 8), (125, 81, 59, -16), (42, 79, 52, -10), (164, 79, 52, 12),
        (103, 47, 75, -4), (139, 59, 67, -12), (64, 61, 64, 14),
    ];

    private Node nuggets = null!;
    private int nuggetCount;

    public static Node MakeNode(out Miner miner) => Ui.Group("miner", FillParent, new Miner().AssignTo(out miner),
        Ui.Picture("buffalo", InParent(94.5f, 539, 223, 310), "heroes/buffalo-push"),
        Ui.Group("cart", AroundPointInParent(390, 706, 103),
            Ui.Group("heap", FillParent).AssignTo(out miner.nuggets),
            Ui.Picture("cart", FillParent, "gold-rush/cart-empty")));

    public void AddNugget()
    {
        if (nuggetCount < nuggetLayouts.Length)
        {
            (float x, float y, float size, float rotation) = nuggetLayouts[nuggetCount];
            Node nugget = Ui.Picture("nugget", AroundPointInParent(x, y, size / 2), "gold-rush/nugget");
            nuggets.Add(nugget);
            nugget.SendToBack();
            nugget.Rotation = rotation;
            nugget.DrawOffset = new(0, 190);
            nugget.AnimateDrawOffset(default, 0.45).With(Ease.BounceOut);
        }

        nuggetCount++;
        if (nuggetCount <= MaxPushes)
        {
            Node.MoveXTo(nuggetCount * PushDistance, 0.4).With(Ease.QuadInOut, delay: 0.3);
        }
    }
}
