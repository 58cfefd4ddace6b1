namespace Korval.Engine;

/// <summary>The kinds of shapes that a canvas can draw or clip to, and what drawing them costs.</summary>
internal sealed class ShapeKind
{
    public static readonly ShapeKind Rect = new(isCurved: false, nanosecondsPerPixel: 1);
    public static readonly ShapeKind RoundRect = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Circle = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Pie = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Arc = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Line = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Path = new(isCurved: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Text = new(isCurved: false, nanosecondsPerPixel: 5);

    /// <summary>A picture that is scaled, rotated or moving. Its rounding errors depend on where its left edge is cut.</summary>
    public static readonly ShapeKind Image = new(isCurved: true, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>A picture as large as most of the canvas. It lies behind everything else, so its rounding errors are invisible.</summary>
    public static readonly ShapeKind Background = new(isCurved: false, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>A picture that is copied pixel by pixel.</summary>
    public static readonly ShapeKind UnscaledImage = new(isCurved: false, nanosecondsPerPixel: 0.3f);

    private static int count;

    private ShapeKind(bool isCurved, float nanosecondsPerPixel, float? rotatedNanosecondsPerPixel = null) => (Id, IsCurved, NanosecondsPerPixel, RotatedNanosecondsPerPixel) = (++count, isCurved, nanosecondsPerPixel, rotatedNanosecondsPerPixel ?? nanosecondsPerPixel);

    public int Id { get; }

    /// <summary>Whether redrawing only a part of the shape would leave slightly different pixels. It is always redrawn whole.</summary>
    public bool IsCurved { get; }

    /// <summary>An estimate for drawing without a graphics card.</summary>
    public float NanosecondsPerPixel { get; }

    /// <summary>The estimate for a node that is rotated.</summary>
    public float RotatedNanosecondsPerPixel { get; }
}
