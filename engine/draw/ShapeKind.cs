namespace Korval.Engine;

/// <summary>The kinds of shapes that a canvas can draw or clip to, and what drawing them costs.</summary>
internal sealed class ShapeKind
{
    public static readonly ShapeKind Rect = new(isRedrawnAsWhole: false, nanosecondsPerPixel: 1);
    public static readonly ShapeKind RoundRect = new(isRedrawnAsWhole: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Circle = new(isRedrawnAsWhole: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Arc = new(isRedrawnAsWhole: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Path = new(isRedrawnAsWhole: true, nanosecondsPerPixel: 1);
    public static readonly ShapeKind Text = new(isRedrawnAsWhole: false, nanosecondsPerPixel: 5);

    /// <summary>A picture that is scaled, rotated or moving. If only a part of it were redrawn, its pixels would differ slightly.</summary>
    public static readonly ShapeKind Image = new(isRedrawnAsWhole: true, nanosecondsPerPixel: 2.5f, nanosecondsPerRotatedPixel: 10);

    /// <summary>
    /// A picture that covers at least half of the canvas. A part of it can be redrawn, because nobody notices slightly different pixels in
    /// a background.
    /// </summary>
    public static readonly ShapeKind Background = new(isRedrawnAsWhole: false, nanosecondsPerPixel: 2.5f, nanosecondsPerRotatedPixel: 10);

    /// <summary>A picture that is copied pixel by pixel.</summary>
    public static readonly ShapeKind UnscaledImage = new(isRedrawnAsWhole: false, nanosecondsPerPixel: 0.3f);

    private static int count;

    private ShapeKind(bool isRedrawnAsWhole, float nanosecondsPerPixel, float? nanosecondsPerRotatedPixel = null)
    {
        count++;
        Id = count;
        IsRedrawnAsWhole = isRedrawnAsWhole;
        NanosecondsPerPixel = nanosecondsPerPixel;
        NanosecondsPerRotatedPixel = nanosecondsPerRotatedPixel ?? nanosecondsPerPixel;
    }

    public int Id { get; }

    /// <summary>
    /// Whether the shape is always redrawn as a whole. If only a part of a curve were redrawn, its pixels would differ slightly.
    /// </summary>
    public bool IsRedrawnAsWhole { get; }

    /// <summary>The estimated time for drawing one pixel without a graphics card.</summary>
    public float NanosecondsPerPixel { get; }

    /// <summary>The estimated time for drawing one pixel of a rotated node without a graphics card.</summary>
    public float NanosecondsPerRotatedPixel { get; }
}
