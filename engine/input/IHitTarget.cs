using System.Numerics;

namespace Korval.Engine;

/// <summary>A component that a pointer can hit.</summary>
public interface IHitTarget
{
    /// <summary>How far outside the node it can still be pressed.</summary>
    float HitMargin => 0;

    /// <summary>For shapes that do not fill their box. The point counts from the node's top left corner, y down.</summary>
    bool IsHit(Vector2 point) => true;
}
