/*
 * Lines up the shown children in two passes: the first adds up their lengths and, with Fit,
 * resizes the node to match; the second places them.
 */
using System.Numerics;

namespace Korval.Engine;

/// <summary>Children side by side (or one below the other).</summary>
public sealed class Row : Arranger
{
    public bool Downwards { get; set; }

    /// <summary>Where the row stands in a longer node, and the children across it: 0 start, 0.5 middle, 1 end.</summary>
    public float Align { get; set; }
    public float Across { get; set; } = 0.5f;

    protected internal override void Arrange()
    {
        float length = 0, breadth = 0;
        int count = 0;
        foreach (Node child in Shown)
        {
            Vector2 size = child.Size;
            length += Downwards ? size.Y : size.X;
            breadth = Math.Max(breadth, Downwards ? size.X : size.Y);
            count++;
        }

        // Without the lower bound, an empty row would be minus one gap long.
        length += Gap * Math.Max(0, count - 1);
        if (Fit)
        {
            if (Downwards)
            {
                Node.Height = length + 2 * Padding;
            }
            else
            {
                Node.Width = length + 2 * Padding;
            }
        }

        // Read after the resizing, so with Fit no space is left for Align to share out.
        float room = Downwards ? Node.Height : Node.Width;
        // Room 100, padding 10 and length 60 leave 20 free, so an Align of 0.5 starts at 20.
        float at = Padding + Align * (room - 2 * Padding - length);
        float across = Downwards ? Node.Width : Node.Height;
        foreach (Node child in Shown)
        {
            Vector2 size = child.Size;
            if (Downwards)
            {
                // Across shares out the full width, without subtracting Padding.
                Put(child, Across * (across - size.X), at, size);
                at += size.Y + Gap;
            }
            else
            {
                Put(child, at, Across * (across - size.Y), size);
                at += size.X + Gap;
            }
        }
    }
}
