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

    /// <summary>A picture that is scaled, rotated or moving. Like a curve, it gets slightly different pixels if partly redrawn.</summary>
    public static readonly ShapeKind Image = new(isCurved: true, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>A picture that covers at least half of the canvas. In a background, slightly different pixels are not noticed.</summary>
    public static readonly ShapeKind Background = new(isCurved: false, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>A picture that is copied pixel by pixel.</summary>
    public static readonly ShapeKind UnscaledImage = new(isCurved: false, nanosecondsPerPixel: 0.3f);

    private static int count;

    private ShapeKind(bool isCurved, float nanosecondsPerPixel, float? rotatedNanosecondsPerPixel = null) => (Id, IsCurved, NanosecondsPerPixel, RotatedNanosecondsPerPixel) = (++count, isCurved, nanosecondsPerPixel, rotatedNanosecondsPerPixel ?? nanosecondsPerPixel);

    public int Id { get; }

    /// <summary>Whether a partly redrawn shape would get slightly different pixels. Such a shape is always redrawn as a whole.</summary>
    public bool IsCurved { get; }

    /// <summary>The estimated time for drawing one pixel without a graphics card.</summary>
    public float NanosecondsPerPixel { get; }

    /// <summary>The estimated time for drawing one pixel of a rotated node without a graphics card.</summary>
    public float RotatedNanosecondsPerPixel { get; }
}
