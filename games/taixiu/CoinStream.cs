using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Coins of the side that has lost run round the plate and pile up at the side that has won.</summary>
internal sealed class CoinStream : Component
{
    private const int Count = 19;
    private const double Next = 0.04, Flies = 0.7, Home = 0.45;
    // In two rows, from where the coins come down to both sides.
    private static readonly Vector2[] heaped = [.. Enumerable.Range(0, Count)
        .Select(static coin => coin % 2 == 0 ? new Vector2(14 + coin / 2 * 42, 336) : new Vector2(35 + coin / 2 * 42, 314))
        .OrderBy(static place => Math.Abs(place.X - 296) - place.Y)];

    private static readonly Vector2[] way = [new(776, 296), new(690, 104), new(550, 58), new(410, 104), new(344, 300), new(322, 372)];

    /// <param name="winner">The side to which they run.</param>
    public void Run(int winner)
    {
        Node heap = new("heap", In(winner == Round.Tai ? 26 : 600, 64, 474, 348), new Clip(18));
        Node.Add(heap);
        for (int i = 0; i < Count; i++)
        {
            int number = i;
            Node coin = Make(i, way[0], 38);
            coin.Alpha = 0;
            coin.Animate("way", 0, 1, Flies, share =>
            {
                Vector2 at = Along(way, share);
                (coin.Alpha, coin.Zoom) = (1, 1 + 0.5f * share);
                coin.Box = InDisc(winner == Round.Tai ? at.X : 1100 - at.X, at.Y, 19);
            }).With(Ease.QuadInOut, delay: i * Next).Then(() => Pile(heap, coin, number, winner));
        }
    }

    private static void Pile(Node heap, Node coin, int number, int winner)
    {
        coin.Destroy();
        (float x, float y) = (heaped[number].X, heaped[number].Y);
        Node piled = Ui.Picture("coin", InDisc(winner == Round.Tai ? x : 474 - x, y, 28), number % 3 == 0 ? "effects/coin-2" : "effects/coin-1");
        heap.Add(piled);
        if (y < 336)
        {
            piled.ToBack();
        }

        piled.ZoomFrom(0.6f, 0.12);
    }

    /// <summary>A few coins from one point of the window to another.</summary>
    public void Fly(int count, Vector2 from, Vector2 to)
    {
        for (int i = 0; i < count; i++)
        {
            Node coin = Make(i, from, 38);
            coin.Animate("way", 0, 1, Home, share => coin.Box = InDisc(from.X + (to.X - from.X) * share, from.Y + (to.Y - from.Y) * share, 19))
                .With(Ease.QuadIn, delay: i * Next).Then(coin.Destroy);
        }
    }

    private Node Make(int number, Vector2 at, float size)
    {
        Node coin = Ui.Picture("coin", InDisc(at.X, at.Y, size / 2), $"effects/coin-{number % 4 + 1}");
        coin.TakesHits = false;
        Node.Add(coin);
        return coin;
    }

    // A smooth curve through all points.
    private static Vector2 Along(Vector2[] points, float share)
    {
        float at = share * (points.Length - 1);
        int i = Math.Min((int)at, points.Length - 2);
        float t = at - i;
        Vector2 before = points[Math.Max(0, i - 1)], from = points[i], to = points[i + 1], after = points[Math.Min(points.Length - 1, i + 2)];
        return 0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * t * t + (3 * from - before - 3 * to + after) * t * t * t);
    }

    public void Clear() => Node.DestroyChildren();

    protected override void OnDisable() => Clear();
}
