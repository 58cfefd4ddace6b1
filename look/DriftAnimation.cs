using System.Numerics;

namespace Korval.Look;

/// <summary>Moves its node at a steady speed.</summary>
public sealed class DriftAnimation(Vector2 speed) : Component
{
    /// <summary>In units a second; none holds it.</summary>
    public Vector2 Speed { get; set; } = speed;

    protected override void OnUpdate(double seconds) => Node.Position += Speed * (float)seconds;
}
