namespace Korval.Look;

/// <summary>
/// Where a text stands: at a baseline, from x on, round x or up to x. <c>Left(178, 39)</c> counts on the whole canvas,
/// <c>Left(20, 39).Inside</c> in the parent. A text wider than <c>Max</c> shrinks.
/// </summary>
public readonly record struct TextPlace(float X, float Baseline, Align Align, float Max = 0, bool OnCanvas = true)
{
    public static TextPlace Left(float x, float baseline, float max = 0) => new(x, baseline, Align.Left, max);
    public static TextPlace Mid(float x, float baseline, float max = 0) => new(x, baseline, Align.Middle, max);
    public static TextPlace Right(float x, float baseline, float max = 0) => new(x, baseline, Align.Right, max);

    /// <summary>Counts from the parent's corner instead.</summary>
    public TextPlace Inside => this with { OnCanvas = false };
}
