using System.Numerics;

namespace Korval.Engine;

/// <summary>Arranges children in a row or, if <see cref="IsVertical"/> is set, in a column.</summary>
public sealed class StackLayout : LayoutComponent
{
    public bool IsVertical { get; set; }

    /// <summary>Where the row lies if the node is longer than the row: 0 is the start, 0.5 the centre, 1 the end.</summary>
    public float Align { get; set; }

    /// <summary>
    /// The vertical alignment of each child in a row, or the horizontal alignment in a column: 0 is the top or left, 0.5 the centre,
    /// 1 the bottom or right.
    /// </summary>
    public float CrossAlign { get; set; } = 0.5f;

    protected internal override void ArrangeChildren()
    {
        float length = 0, maxCrossSize = 0;
        int count = 0;
        foreach (Node child in ActiveChildren)
        {
            Vector2 size = child.Size;
            length += IsVertical ? size.Y : size.X;
            maxCrossSize = Math.Max(maxCrossSize, IsVertical ? size.X : size.Y);
            count++;
        }

        length += Gap * Math.Max(0, count - 1);
        if (AutoSize)
        {
            if (IsVertical)
            {
                Node.Height = length + 2 * Padding;
            }
            else
            {
                Node.Width = length + 2 * Padding;
            }
        }

        float availableLength = IsVertical ? Node.Height : Node.Width;
        float position = Padding + Align * (availableLength - 2 * Padding - length);
        float crossSize = IsVertical ? Node.Width : Node.Height;
        foreach (Node child in ActiveChildren)
        {
            Vector2 size = child.Size;
            if (IsVertical)
            {
                PlaceChild(child, CrossAlign * (crossSize - size.X), position, size);
                position += size.Y + Gap;
            }
            else
            {
                PlaceChild(child, position, CrossAlign * (crossSize - size.Y), size);
                position += size.X + Gap;
            }
        }
    }
}
