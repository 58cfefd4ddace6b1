using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// Visual effects. They are separate from the position, scale and opacity that a screen sets, and do not affect hit testing:
/// a button that is drawn higher while the pointer is over it still reacts at its original position.
/// </summary>
public sealed partial class Node
{
    /// <summary>How far from its position the node is drawn, with y pointing up.</summary>
    public Vector2 DrawOffset { get; set; }

    /// <summary>The factor by which the node is drawn larger. Its centre stays in place.</summary>
    public float Zoom { get; set; } = 1;

    /// <summary>
    /// How transparent the node and its descendants are drawn, in addition to <see cref="Alpha"/>: 0 is opaque, 1 invisible.
    /// </summary>
    public float Transparency { get; set; }

    /// <summary>The opacity with which the node is drawn, including the effects of all ancestors: 0 is invisible.</summary>
    public float EffectiveOpacity => Alpha * (1 - Transparency) * (Zoom == 0 ? 0 : 1) * (Parent?.EffectiveOpacity ?? 1);

    /// <summary>Like <see cref="LocalToParent"/>, but with the zoom and the draw offset.</summary>
    internal Matrix3x2 LocalToParentForDrawing
    {
        get
        {
            Matrix3x2 matrix = LocalToParent;
            if (Zoom != 1)
            {
                matrix = Matrix3x2.CreateScale(Zoom, Size / 2) * matrix;
            }

            matrix.Translation += new Vector2(DrawOffset.X, -DrawOffset.Y);
            return matrix;
        }
    }
}
