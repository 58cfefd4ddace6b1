using static Korval.Engine.Box;

namespace Korval.Games.GoldRush;

/// <summary>Buffalo and his cart: every find falls into it, and he pushes it on.</summary>
internal sealed class Miner : Component
{
    private const float Push = 16;
    private const int MostPushes = 5;

    // Where the nuggets lie in the cart, from the bottom up; each lies behind those before it.
    private static readonly (float X, float Y, float Size, float Turn)[] heap =
        [(86, 79, 62, 8), (125, 81, 59, -16), (42, 79, 52, -10), (164, 79, 52, 12), (103, 47, 75, -4), (139, 59, 67, -12), (64, 61, 64, 14)];

    private Node loaded = null!;
    private int finds;

    public static Node Make(out Miner miner) => Ui.Group("miner", All, miner = new(),
        Ui.Picture("buffalo", In(94.5f, 539, 223, 310), "heroes/buffalo-push"),
        Ui.Group("cart", InDisc(390, 706, 103),
            Ui.Group("heap", All).As(out miner.loaded),
            Ui.Picture("cart", All, "gold-rush/cart-empty")));

    public void Load()
    {
        if (finds < heap.Length)
        {
            (float x, float y, float size, float turn) = heap[finds];
            Node nugget = Ui.Picture("nugget", InDisc(x, y, size / 2), "gold-rush/nugget");
            loaded.Add(nugget);
            nugget.ToBack();
            (nugget.Rotation, nugget.Lift) = (turn, new(0, 190));
            nugget.LiftTo(default, 0.45).With(Ease.BounceOut);
        }

        if (finds++ < MostPushes)
        {
            Node.MoveXTo(finds * Push, 0.4).With(Ease.QuadInOut, delay: 0.3);
        }
    }
}
