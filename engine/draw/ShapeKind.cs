namespace Korval.Engine;

/// <summary>All that a canvas can draw or clip, each with what the frame has to know before it is drawn.</summary>
internal sealed class ShapeKind
{
    public static readonly ShapeKind Rect = new(curved: false, cost: 1);
    public static readonly ShapeKind RoundRect = new(curved: true, cost: 1);
    public static readonly ShapeKind Circle = new(curved: true, cost: 1);
    public static readonly ShapeKind Pie = new(curved: true, cost: 1);
    public static readonly ShapeKind Arc = new(curved: true, cost: 1);
    public static readonly ShapeKind Line = new(curved: true, cost: 1);
    public static readonly ShapeKind Path = new(curved: true, cost: 1);
    public static readonly ShapeKind Text = new(curved: false, cost: 5);

    /// <summary>A picture that is scaled, turned or moving: what lies between two pixels is rounded from its left edge on.</summary>
    public static readonly ShapeKind Image = new(curved: true, cost: 2.5f, turned: 10);

    /// <summary>The same, so large that it lies behind all others: there nobody sees the rounding.</summary>
    public static readonly ShapeKind Background = new(curved: false, cost: 2.5f, turned: 10);

    /// <summary>A picture pixel for pixel.</summary>
    public static readonly ShapeKind Pixels = new(curved: false, cost: 0.3f);

    private static int count;

    private ShapeKind(bool curved, float cost, float? turned = null) => (Number, IsCurved, Cost, CostTurned) = (++count, curved, cost, turned ?? cost);

    public int Number { get; }

    /// <summary>It comes out a little different when it is cut: so it is drawn whole or not at all.</summary>
    public bool IsCurved { get; }

    /// <summary>Nanoseconds for a pixel without a graphics card, roughly.</summary>
    public float Cost { get; }

    /// <summary>The same on a node that is turned.</summary>
    public float CostTurned { get; }
}
