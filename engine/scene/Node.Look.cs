using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// What looks and popups add for the eye. Place, scale and opacity belong to the screen; what can be pressed follows
/// them alone, so that nothing runs away from the mouse that makes it rise.
/// </summary>
public sealed partial class Node
{
    /// <summary>It is seen so far from its place, y upward.</summary>
    public Vector2 DrawOffset { get; set; }

    /// <summary>It is seen so much larger, round its middle.</summary>
    public float Zoom { get; set; } = 1;

    /// <summary>From 0 to 1: so much of its opacity is taken away, also from all below it.</summary>
    public float Transparency { get; set; }

    /// <summary>What is seen of it, after its own and all its parents' opacity and veils: 0 is nothing.</summary>
    public float Visibility => Alpha * (1 - Transparency) * (Zoom == 0 ? 0 : 1) * (Parent?.Visibility ?? 1);

    /// <summary>As <see cref="ToParent"/>, for drawing.</summary>
    internal Matrix3x2 ToParentForDrawing
    {
        get
        {
            Matrix3x2 there = ToParent;
            if (Zoom != 1)
            {
                there = Matrix3x2.CreateScale(Zoom, Size / 2) * there;
            }

            there.Translation += new Vector2(DrawOffset.X, -DrawOffset.Y);
            return there;
        }
    }
}
