using System.Numerics;

namespace Korval.Engine;

/// <summary>A component that can be hit by a pointer.</summary>
public interface IHitTarget
{
    /// <summary>How far outside the node's rectangle a press still hits the component.</summary>
    float HitMargin => 0;

    /// <summary>
    /// Whether a point hits the component, for shapes that do not fill the node's rectangle. The point is relative to the node's
    /// top left corner, with y pointing down.
    /// </summary>
    bool IsHit(Vector2 point) => true;
}
