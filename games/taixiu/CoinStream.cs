/*
 * Animates short-lived coin nodes, either along a curve into a pile on the winning half or
 * straight between two points. Each streamed coin is destroyed on arrival and replaced by a still
 * coin in the pile. All of them are descendants of this component's node, so Clear removes flying
 * and piled coins together.
 */
using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Coins that run from the losing side around the plate to the winning side and pile up there.</summary>
internal sealed class CoinStream : Component
{
    private const int CoinCount = 19;
    private const float CoinRadius = 19;
    /// <summary>
    /// Coin i starts i * 0.04 seconds late, so the last of 19 starts after 0.72 seconds and lands
    /// after 1.42.
    /// </summary>
    private const double IntervalSeconds = 0.04, StreamSeconds = 0.7, FlySeconds = 0.45;
    // The pile has two rows. The first coins lie where the stream ends, the later ones further and further away from there.
    private static readonly Vector2[] pilePositions = [.. Enumerable.Range(0, CoinCount)
        .Select(static coin => coin % 2 == 0 ? new Vector2(14 + coin / 2 * 42, 336) : new Vector2(35 + coin / 2 * 42, 314))
        .OrderBy(static position => Math.Abs(position.X - 296) - position.Y)];

    /// <summary>
    /// Runs from right to left, for a win of Tài; for Xỉu the x values are mirrored.
    /// </summary>
    private static readonly Vector2[] streamPath =
        [new(776, 296), new(690, 104), new(550, 58), new(410, 104), new(344, 300), new(322, 372)];

    public void StreamCoinsToWinner(int winningSide)
    {
        Node pile = new("heap", InParent(winningSide == TaiXiuRound.TaiSide ? 26 : 600, 64, 474, 348), new ClipMask(18));
        Node.Add(pile);
        for (int i = 0; i < CoinCount; i++)
        {
            // The landing callback runs after the loop has ended, so it needs its own copy of i.
            int index = i;
            Node coin = AddCoin(i, streamPath[0]);
            // Hidden until its delay is over, or the waiting coins would lie visibly at the start
            // of the path.
            coin.Alpha = 0;
            coin.Animate("way", 0, 1, StreamSeconds, fraction =>
            {
                Vector2 position = GetPointOnCurve(streamPath, fraction);
                coin.Alpha = 1;
                // Grows the radius from 19 to 28.5, close to the 28 of the pile coin that takes
                // its place.
                coin.Zoom = 1 + 0.5f * fraction;
                float x = winningSide == TaiXiuRound.TaiSide ? position.X : TXControl.Width - position.X;
                coin.Box = AroundPointInParent(x, position.Y, CoinRadius);
            }).With(Ease.QuadInOut, delay: i * IntervalSeconds).Then(() => AddToPile(pile, coin, index, winningSide));
        }
    }

    private static void AddToPile(Node pile, Node coin, int index, int winningSide)
    {
        coin.Destroy();
        // Index 0 is (308, 336), whose sort key 12 - 336 = -324 is the smallest; for Xỉu its x
        // becomes 474 - 308 = 166.
        Vector2 position = pilePositions[index];
        float x = winningSide == TaiXiuRound.TaiSide ? position.X : 474 - position.X;
        string picture = index % 3 == 0 ? "effects/coin-2" : "effects/coin-1";
        Node pileCoin = Ui.Picture("coin", AroundPointInParent(x, position.Y, 28), picture);
        pile.Add(pileCoin);
        // Coins of the upper row, at y 314, go behind the lower row, whatever order they land in.
        if (position.Y < 336)
        {
            pileCoin.SendToBack();
        }

        pileCoin.ZoomFrom(0.6f, 0.12);
    }

    /// <summary>Lets a few coins fly from one point of the window to another.</summary>
    public void FlyCoins(int count, Vector2 from, Vector2 to)
    {
        for (int i = 0; i < count; i++)
        {
            Node coin = AddCoin(i, from);
            coin.Animate("way", 0, 1, FlySeconds, fraction =>
            {
                float x = from.X + (to.X - from.X) * fraction;
                float y = from.Y + (to.Y - from.Y) * fraction;
                coin.Box = AroundPointInParent(x, y, CoinRadius);
            }).With(Ease.QuadIn, delay: i * IntervalSeconds).Then(coin.Destroy);
        }
    }

    private Node AddCoin(int number, Vector2 position)
    {
        Node coin = Ui.Picture("coin", AroundPointInParent(position.X, position.Y, CoinRadius), $"effects/coin-{number % 4 + 1}");
        // Keeps passing coins from catching clicks meant for what lies beneath.
        coin.AcceptsPointer = false;
        Node.Add(coin);
        return coin;
    }

    // Returns a point on a smooth curve through all given points.
    private static Vector2 GetPointOnCurve(Vector2[] points, float fraction)
    {
        // With six points, fraction 0.5 gives 2.5: halfway between points 2 and 3, at about (475,
        // 66).
        float pathPosition = fraction * (points.Length - 1);
        // At fraction 1 the cap keeps i + 1 inside the array; t is then 1, which yields the last
        // point exactly.
        int i = Math.Min((int)pathPosition, points.Length - 2);
        float t = pathPosition - i;
        // The end points stand in for their missing neighbours.
        Vector2 before = points[Math.Max(0, i - 1)];
        Vector2 from = points[i];
        Vector2 to = points[i + 1];
        Vector2 after = points[Math.Min(points.Length - 1, i + 2)];
        Vector2 linearPart = (to - before) * t;
        Vector2 quadraticPart = (2 * before - 5 * from + 4 * to - after) * t * t;
        Vector2 cubicPart = (3 * from - before - 3 * to + after) * t * t * t;
        return 0.5f * (2 * from + linearPart + quadraticPart + cubicPart);
    }

    public void Clear() => Node.DestroyChildren();

    /// <summary>
    /// Leaves no half-finished stream or old pile behind when the node is shown again.
    /// </summary>
    protected override void OnDisable() => Clear();
}
