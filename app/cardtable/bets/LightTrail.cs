using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>The trail of light behind flying money. It gets wider towards the money, and fades soon after it has landed.</summary>
internal sealed class LightTrail : Component
{
    private const double FadeSeconds = 0.2;
    private readonly List<Vector2> points = [];
    private double lastMoveTime;

    public required Node FollowedNode { get; init; }

    /// <summary>The width of the trail where it meets the money.</summary>
    public required float Width { get; init; }

    private float InitialAlpha { get; init; } = 1;

    /// <summary>Adds a trail of light to a series of flying coins. The trail follows the first coin.</summary>
    /// <param name="layer">The node to which the trail is added, behind its other children.</param>
    public static void AddBehindCoins(Node layer, Vector2 from, Vector2 to)
    {
        const double CoinFlySeconds = 0.5;
        Node firstCoin = new("first coin");
        Node trail = new("trail", Box.FillParent, new LightTrail { FollowedNode = firstCoin, Width = 30, InitialAlpha = 0.35f }, firstCoin);
        layer.Add(trail);
        trail.SendToBack();
        firstCoin.CanvasPosition = from;
        firstCoin.MoveOnCanvasTo(to, CoinFlySeconds).With(Ease.CubicOut);
    }

    protected override void OnUpdate(double seconds)
    {
        if (!FollowedNode.IsInScene)
        {
            Node.DestroyLater();
            return;
        }

        Vector2 position = FollowedNode.CanvasPosition;
        position = new(position.X, Host.CanvasHeight - position.Y);
        if (points.Count == 0 || Vector2.Distance(points[^1], position) > 1)
        {
            points.Add(position);
            lastMoveTime = Host.Now;
        }

        Node.Alpha = InitialAlpha * (1 - (float)((Host.Now - lastMoveTime) / FadeSeconds));
        if (Node.Alpha <= 0)
        {
            Node.DestroyLater();
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (points.Count > 1)
        {
            DrawBand(painter, Width, Palette.Gold1.Fade(0.62f * alpha));
            DrawBand(painter, Width / 2, Palette.Gold1.Fade(0.8f * alpha));
            DrawBand(painter, Width / 5, SKColors.White.Fade(alpha));
        }
    }

    private void DrawBand(Painter painter, float width, SKColor colour)
    {
        using SKPathBuilder builder = new();
        builder.MoveTo(points[0].X, points[0].Y);
        for (int i = 1; i < points.Count; i++)
        {
            AddEdgePoint(i, 1);
        }

        for (int i = points.Count - 1; i > 0; i--)
        {
            AddEdgePoint(i, -1);
        }

        builder.Close();
        using SKPath path = builder.Detach();
        Paint paint = painter.NewPaint;
        paint.Color = colour;
        painter.Canvas.DrawPath(path, paint);

        void AddEdgePoint(int pointIndex, int side)
        {
            Vector2 direction = Vector2.Normalize(points[pointIndex] - points[pointIndex - 1]);
            Vector2 edge = points[pointIndex] + new Vector2(-direction.Y, direction.X) * side * width / 2 * pointIndex / (points.Count - 1);
            builder.LineTo(edge.X, edge.Y);
        }
    }
}
