using System.Numerics;

namespace Korval.Look;

/// <summary>Moves its node at a constant speed.</summary>
public sealed class DriftAnimation(Vector2 speed) : Component
{
    /// <summary>In units per second.</summary>
    public Vector2 Speed { get; set; } = speed;

    protected override void OnUpdate(double seconds) => Node.Position += Speed * (float)seconds;
}
