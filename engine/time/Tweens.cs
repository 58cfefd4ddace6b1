using System.Numerics;

namespace Korval.Engine;

/// <summary>Movements of nodes. A new one replaces the old one of the same node and id.</summary>
public static class Tweens
{
    // A place and its two axes: who moves the one takes it from who moved the other.
    internal const string PositionId = "position", PositionXId = "x", PositionYId = "y";

    private static Tween Start(Node node, string id, double seconds, Func<Action<float>> createSetter) =>
        node.Host.Tweens.Add(new(node, id, seconds, createSetter));

    /// <summary>Any number through a setter.</summary>
    public static Tween Animate(this Node owner, string id, float from, float to, double seconds, Action<float> set) =>
        Start(owner, id, seconds, () => t => set(from + (to - from) * t));

    /// <summary>Any value that is read when the tween begins.</summary>
    public static Tween Animate(this Node owner, string id, Func<float> from, float to, double seconds, Action<float> set) =>
        Start(owner, id, seconds, () =>
        {
            float first = from();
            return t => set(first + (to - first) * t);
        });

    private static Tween AnimateVector(Node node, string id, Func<Vector2> read, Vector2 to, double seconds, Action<Vector2> set) =>
        Start(node, id, seconds, () =>
        {
            Vector2 first = read();
            return t => set(first + (to - first) * t);
        });

    public static Tween MoveTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, PositionId, () => node.Position, to, seconds, at => node.Position = at);

    public static Tween MoveXTo(this Node node, float to, double seconds) =>
        node.Animate(PositionXId, () => node.X, to, seconds, x => node.X = x);

    public static Tween MoveYTo(this Node node, float to, double seconds) =>
        node.Animate(PositionYId, () => node.Y, to, seconds, y => node.Y = y);

    /// <summary>To a point of the canvas, wherever the parents stand.</summary>
    public static Tween MoveOnCanvasTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, PositionId, () => node.CanvasPosition, to, seconds, at => node.CanvasPosition = at);

    /// <summary>To a position in one arc, so high above the straight way.</summary>
    public static Tween JumpTo(this Node node, Vector2 to, float height, double seconds) =>
        Start(node, PositionId, seconds, () =>
        {
            Vector2 first = node.Position;
            return t => node.Position = first + (to - first) * t + new Vector2(0, 4 * height * t * (1 - t));
        });

    public static Tween ScaleTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, "scale", () => node.Scale, to, seconds, scale => node.Scale = scale);

    public static Tween ScaleTo(this Node node, float to, double seconds) => node.ScaleTo(new Vector2(to), seconds);

    public static Tween FadeTo(this Node node, float alpha, double seconds) =>
        node.Animate("alpha", () => node.Alpha, alpha, seconds, value => node.Alpha = value);

    /// <summary>Out of sight, where it no longer counts.</summary>
    public static Tween FadeOut(this Node node, double seconds) => node.FadeTo(0, seconds).Then(() => node.Active = false);

    /// <summary>It is there at once, also while it was fading away.</summary>
    public static void ShowImmediately(this Node node)
    {
        node.StopTweens("alpha");
        (node.Active, node.Alpha) = (true, 1);
    }

    // ---- for looks: see Node.Lift

    public static Tween OffsetTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, "lift", () => node.DrawOffset, to, seconds, lift => node.DrawOffset = lift);

    public static Tween ZoomTo(this Node node, float to, double seconds) =>
        node.Animate("zoom", () => node.Zoom, to, seconds, zoom => node.Zoom = zoom);

    /// <summary>Comes from another size to its own, with a small jump.</summary>
    public static Tween ZoomFrom(this Node node, float zoom, double seconds)
    {
        node.Zoom = zoom;
        return node.ZoomTo(1, seconds).With(Ease.BackOut);
    }

    /// <summary>
    /// Falls away from the player's eye onto its place, and springs back a little: by the same share however large it was,
    /// where an ease would take a share of the whole way.
    /// </summary>
    public static Tween DropFromZoom(this Node node, float zoom, double seconds, float bounce = 0.1f)
    {
        const float Lands = 0.66f;
        float near = 1 / zoom;
        node.Zoom = zoom;
        return node.Animate("zoom", 0, 1, seconds, t =>
        {
            float fallen = t / Lands, sprung = (t - Lands) / (1 - Lands);
            node.Zoom = t < Lands ? 1 / (near + (1 - near) * fallen * fallen) : 1 + 4 * bounce * sprung * (1 - sprung);
        }).With(Ease.Linear);
    }

    public static Tween TransparencyTo(this Node node, float to, double seconds) =>
        node.Animate("veil", () => node.Transparency, to, seconds, veil => node.Transparency = veil);

    /// <summary>To an angle, by the shortest way.</summary>
    public static Tween RotateTo(this Node node, float degrees, double seconds) =>
        Start(node, "rotation", seconds, () =>
        {
            float first = node.Rotation;
            float way = MathF.IEEERemainder(degrees - first, 360);
            return t => node.Rotation = first + way * t;
        });

    /// <summary>By so many degrees, full turns included.</summary>
    public static Tween RotateBy(this Node node, float degrees, double seconds) =>
        Start(node, "rotation", seconds, () =>
        {
            float first = node.Rotation;
            return t => node.Rotation = first + degrees * t;
        });

    /// <summary>About the upright axis, as a card turns over.</summary>
    public static Tween FlipTo(this Node node, float degrees, double seconds) =>
        node.Animate("turn", () => node.FlipAngle, degrees, seconds, value => node.FlipAngle = value);

    /// <summary>Shakes the place (or, with <paramref name="scale"/>, the size) and fades out.</summary>
    public static Tween Shake(this Node node, float strength, double seconds, int vibrations = 10, bool scale = false) =>
        Start(node, scale ? "scale" : PositionId, seconds, () =>
        {
            Vector2 rest = scale ? node.Scale : node.Position;
            Random random = node.Host.Random;
            float angle = (float)random.NextDouble() * MathF.Tau;
            int beat = -1;
            return t =>
            {
                int now = (int)(t * vibrations);
                if (now != beat)
                {
                    beat = now;
                    angle += MathF.PI + ((float)random.NextDouble() - 0.5f) * MathF.PI / 2;
                }

                float reach = strength * (1 - t) * MathF.Sin(t * vibrations % 1 * MathF.PI);
                Vector2 at = rest + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * reach;
                if (scale)
                {
                    node.Scale = at;
                }
                else
                {
                    node.Position = at;
                }
            };
        }).With(Ease.Linear);

    public static void StopTweens(this Node owner, string? id = null) => owner.HostOrNull?.Tweens.Stop(owner, id);

    /// <summary>Stops the tweens of a node and of all below it, without their end calls.</summary>
    public static void StopTweensInSubtree(this Node node)
    {
        foreach (Tween tween in node.Host.Tweens.FindInSubtree(node).ToArray())
        {
            tween.Cancel();
        }
    }
}
