namespace Korval.Engine;

/// <summary>All that a canvas can draw or clip, each with what the frame has to know before it is drawn.</summary>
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

    /// <summary>A picture that is scaled, turned or moving: what lies between two pixels is rounded from its left edge on.</summary>
    public static readonly ShapeKind Image = new(isCurved: true, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>The same, so large that it lies behind all others: there nobody sees the rounding.</summary>
    public static readonly ShapeKind Background = new(isCurved: false, nanosecondsPerPixel: 2.5f, rotatedNanosecondsPerPixel: 10);

    /// <summary>A picture pixel for pixel.</summary>
    public static readonly ShapeKind UnscaledImage = new(isCurved: false, nanosecondsPerPixel: 0.3f);

    private static int count;

    private ShapeKind(bool isCurved, float nanosecondsPerPixel, float? rotatedNanosecondsPerPixel = null) => (Id, IsCurved, NanosecondsPerPixel, RotatedNanosecondsPerPixel) = (++count, isCurved, nanosecondsPerPixel, rotatedNanosecondsPerPixel ?? nanosecondsPerPixel);

    public int Id { get; }

    /// <summary>It comes out a little different when it is cut: so it is drawn whole or not at all.</summary>
    public bool IsCurved { get; }

    /// <summary>Nanoseconds for a pixel without a graphics card, roughly.</summary>
    public float NanosecondsPerPixel { get; }

    /// <summary>The same on a node that is turned.</summary>
    public float RotatedNanosecondsPerPixel { get; }
}
