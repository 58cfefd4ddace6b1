using System.Numerics;

namespace Korval.Engine;

/// <summary>Children side by side (or one below the other).</summary>
public sealed class StackLayout : Arranger
{
    public bool IsVertical { get; set; }

    /// <summary>Where the row stands in a longer node, and the children across it: 0 start, 0.5 middle, 1 end.</summary>
    public float Align { get; set; }
    public float CrossAlign { get; set; } = 0.5f;

    protected internal override void Arrange()
    {
        float length = 0, breadth = 0;
        int count = 0;
        foreach (Node child in ActiveChildren)
        {
            Vector2 size = child.Size;
            length += IsVertical ? size.Y : size.X;
            breadth = Math.Max(breadth, IsVertical ? size.X : size.Y);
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

        float room = IsVertical ? Node.Height : Node.Width;
        float at = Padding + Align * (room - 2 * Padding - length);
        float across = IsVertical ? Node.Width : Node.Height;
        foreach (Node child in ActiveChildren)
        {
            Vector2 size = child.Size;
            if (IsVertical)
            {
                PlaceChild(child, CrossAlign * (across - size.X), at, size);
                at += size.Y + Gap;
            }
            else
            {
                PlaceChild(child, at, CrossAlign * (across - size.Y), size);
                at += size.X + Gap;
            }
        }
    }
}
