using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>A band of light behind money that flies: pointed where it set out, and gone soon after it has landed.</summary>
internal sealed class LightTrail : Component
{
    private const double Stays = 0.2;
    private readonly List<Vector2> way = [];
    private double restsSince;

    public required Node Follows { get; init; }

    /// <summary>At the money's end.</summary>
    public required float Width { get; init; }

    public float Strength { get; init; } = 1;

    /// <summary>For coins that fly one after the other: the light goes with the first of them.</summary>
    /// <param name="layer">Behind all that is in it.</param>
    /// <param name="from">On the canvas.</param>
    /// <param name="to">The same.</param>
    public static void Lead(Node layer, Vector2 from, Vector2 to)
    {
        const double CoinFlies = 0.5;
        Node first = new("first coin");
        Node trail = new("trail", Box.All, new LightTrail { Follows = first, Width = 30, Strength = 0.35f }, first);
        layer.Add(trail);
        trail.ToBack();
        first.CanvasPosition = from;
        first.MoveOnCanvasTo(to, CoinFlies).With(Ease.CubicOut);
    }

    protected override void OnUpdate(double seconds)
    {
        if (!Follows.IsLive)
        {
            Node.DestroyLater();
            return;
        }

        Vector2 at = Follows.CanvasPosition;
        at = new(at.X, Host.CanvasHeight - at.Y);
        if (way.Count == 0 || Vector2.Distance(way[^1], at) > 1)
        {
            way.Add(at);
            restsSince = Host.Now;
        }

        Node.Alpha = Strength * (1 - (float)((Host.Now - restsSince) / Stays));
        if (Node.Alpha <= 0)
        {
            Node.DestroyLater();
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (way.Count > 1)
        {
            Band(painter, Width, Palette.Gold1.Fade(0.62f * alpha));
            Band(painter, Width / 2, Palette.Gold1.Fade(0.8f * alpha));
            Band(painter, Width / 5, SKColors.White.Fade(alpha));
        }
    }

    private void Band(Painter painter, float width, SKColor colour)
    {
        using SKPathBuilder builder = new();
        builder.MoveTo(way[0].X, way[0].Y);
        for (int i = 1; i < way.Count; i++)
        {
            Edge(i, 1);
        }

        for (int i = way.Count - 1; i > 0; i--)
        {
            Edge(i, -1);
        }

        builder.Close();
        using SKPath path = builder.Detach();
        Paint paint = painter.Paint;
        paint.Color = colour;
        painter.Canvas.DrawPath(path, paint);

        void Edge(int point, int side)
        {
            Vector2 along = Vector2.Normalize(way[point] - way[point - 1]);
            Vector2 at = way[point] + new Vector2(-along.Y, along.X) * side * width / 2 * point / (way.Count - 1);
            builder.LineTo(at.X, at.Y);
        }
    }
}
