using System.Numerics;

namespace Korval.Engine;

/// <summary>Starts tweens. A new tween replaces a running one with the same node and id.</summary>
public static class Tweens
{
    // A tween of the position replaces tweens of X and Y. A tween of X or Y replaces a tween of the position only on this axis.
    internal const string PositionId = "position", PositionXId = "x", PositionYId = "y";

    private static Tween Start(Node node, string id, double seconds, Func<Action<float>> createSetter) =>
        node.Host.Tweens.Add(new(node, id, seconds, createSetter));

    /// <summary>Animates a number between two values.</summary>
    public static Tween Animate(this Node owner, string id, float from, float to, double seconds, Action<float> set) =>
        Start(owner, id, seconds, () => t => set(from + (to - from) * t));

    /// <summary>Animates a number. Its start value is read when the tween begins, after the delay.</summary>
    public static Tween Animate(this Node owner, string id, Func<float> from, float to, double seconds, Action<float> set) =>
        Start(owner, id, seconds, () =>
        {
            float start = from();
            return t => set(start + (to - start) * t);
        });

    private static Tween AnimateVector(Node node, string id, Func<Vector2> read, Vector2 to, double seconds, Action<Vector2> set) =>
        Start(node, id, seconds, () =>
        {
            Vector2 start = read();
            return t => set(start + (to - start) * t);
        });

    public static Tween MoveTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, PositionId, () => node.Position, to, seconds, position => node.Position = position);

    public static Tween MoveXTo(this Node node, float to, double seconds) =>
        node.Animate(PositionXId, () => node.X, to, seconds, x => node.X = x);

    public static Tween MoveYTo(this Node node, float to, double seconds) =>
        node.Animate(PositionYId, () => node.Y, to, seconds, y => node.Y = y);

    /// <summary>Moves a node to a point on the canvas, regardless of the position of its parents.</summary>
    public static Tween MoveOnCanvasTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, PositionId, () => node.CanvasPosition, to, seconds, position => node.CanvasPosition = position);

    /// <summary>Moves a node to a position in an arc that rises to the given height above the straight line.</summary>
    public static Tween JumpTo(this Node node, Vector2 to, float height, double seconds) =>
        Start(node, PositionId, seconds, () =>
        {
            Vector2 start = node.Position;
            return t => node.Position = start + (to - start) * t + new Vector2(0, 4 * height * t * (1 - t));
        });

    public static Tween ScaleTo(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, "scale", () => node.Scale, to, seconds, scale => node.Scale = scale);

    public static Tween ScaleTo(this Node node, float to, double seconds) => node.ScaleTo(new Vector2(to), seconds);

    public static Tween FadeTo(this Node node, float alpha, double seconds) =>
        node.Animate("alpha", () => node.Alpha, alpha, seconds, value => node.Alpha = value);

    /// <summary>Fades a node out and then deactivates it.</summary>
    public static Tween FadeOut(this Node node, double seconds) => node.FadeTo(0, seconds).Then(() => node.Active = false);

    /// <summary>Shows a node immediately, even if it is fading out.</summary>
    public static void ShowImmediately(this Node node)
    {
        node.StopTweens("alpha");
        node.Active = true;
        node.Alpha = 1;
    }

    // ---- visual effects

    public static Tween AnimateDrawOffset(this Node node, Vector2 to, double seconds) =>
        AnimateVector(node, "lift", () => node.DrawOffset, to, seconds, offset => node.DrawOffset = offset);

    public static Tween ZoomTo(this Node node, float to, double seconds) =>
        node.Animate("zoom", () => node.Zoom, to, seconds, zoom => node.Zoom = zoom);

    /// <summary>Draws a node at the given zoom and animates it back to its normal size, with a small overshoot.</summary>
    public static Tween ZoomFrom(this Node node, float startZoom, double seconds)
    {
        node.Zoom = startZoom;
        return node.ZoomTo(1, seconds).With(Ease.BackOut);
    }

    /// <summary>
    /// Drops a node onto the screen, as if it fell away from the viewer, with one small bounce. The bounce is a fraction of the
    /// node's normal size. With an ease such as <see cref="Ease.BackOut"/>, the bounce would depend on the initial zoom instead.
    /// </summary>
    public static Tween DropOntoScreen(this Node node, float startZoom, double seconds, float bounce = 0.1f)
    {
        const float LandingProgress = 0.66f;
        float startDistance = 1 / startZoom;
        node.Zoom = startZoom;
        return node.Animate("zoom", 0, 1, seconds, t =>
        {
            if (t < LandingProgress)
            {
                float fallProgress = t / LandingProgress;
                node.Zoom = 1 / (startDistance + (1 - startDistance) * fallProgress * fallProgress);
            }
            else
            {
                float bounceProgress = (t - LandingProgress) / (1 - LandingProgress);
                node.Zoom = 1 + 4 * bounce * bounceProgress * (1 - bounceProgress);
            }
        }).With(Ease.Linear);
    }

    public static Tween AnimateTransparency(this Node node, float to, double seconds) =>
        node.Animate("veil", () => node.Transparency, to, seconds, transparency => node.Transparency = transparency);

    /// <summary>Rotates a node to an angle in the shorter direction.</summary>
    public static Tween RotateTo(this Node node, float degrees, double seconds) =>
        Start(node, "rotation", seconds, () =>
        {
            float start = node.Rotation;
            float difference = MathF.IEEERemainder(degrees - start, 360);
            return t => node.Rotation = start + difference * t;
        });

    /// <summary>Rotates a node by an angle, which can include full turns.</summary>
    public static Tween RotateBy(this Node node, float degrees, double seconds) =>
        Start(node, "rotation", seconds, () =>
        {
            float start = node.Rotation;
            return t => node.Rotation = start + degrees * t;
        });

    /// <summary>Turns a node about its vertical axis, as when a card is turned over.</summary>
    public static Tween FlipTo(this Node node, float degrees, double seconds) =>
        node.Animate("turn", () => node.FlipAngle, degrees, seconds, value => node.FlipAngle = value);

    /// <summary>Shakes the position of a node (or its size, if <paramref name="shakesScale"/> is true) with decreasing strength.</summary>
    public static Tween Shake(this Node node, float strength, double seconds, int vibrations = 10, bool shakesScale = false) =>
        Start(node, shakesScale ? "scale" : PositionId, seconds, () =>
        {
            Vector2 originalValue = shakesScale ? node.Scale : node.Position;
            Random random = node.Host.Random;
            float angle = (float)random.NextDouble() * MathF.Tau;
            int lastVibration = -1;
            return t =>
            {
                int vibration = (int)(t * vibrations);
                if (vibration != lastVibration)
                {
                    lastVibration = vibration;
                    angle += MathF.PI + ((float)random.NextDouble() - 0.5f) * MathF.PI / 2;
                }

                float distance = strength * (1 - t) * MathF.Sin(t * vibrations % 1 * MathF.PI);
                Vector2 shakenValue = originalValue + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * distance;
                if (shakesScale)
                {
                    node.Scale = shakenValue;
                }
                else
                {
                    node.Position = shakenValue;
                }
            };
        }).With(Ease.Linear);

    /// <summary>Cancels the tweens of a node that have the given id, or all if it is null.</summary>
    public static void StopTweens(this Node owner, string? id = null) => owner.HostOrNull?.Tweens.Stop(owner, id);

    /// <summary>Cancels the tweens of a node and its descendants, without calling their end actions.</summary>
    public static void StopTweensInSubtree(this Node node)
    {
        foreach (Tween tween in node.Host.Tweens.FindInSubtree(node).ToArray())
        {
            tween.Cancel();
        }
    }
}
