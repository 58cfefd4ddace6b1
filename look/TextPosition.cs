namespace Korval.Look;

/// <summary>
/// Where a text stands: at a baseline, from x on, round x or up to x. <c>Left(178, 39)</c> counts on the whole canvas,
/// <c>Left(20, 39).Inside</c> in the parent. A text wider than <c>Max</c> shrinks.
/// </summary>
public readonly record struct TextPosition(float X, float Baseline, Align Align, float MaxWidth = 0, bool IsOnCanvas = true)
{
    public static TextPosition Left(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Left, maxWidth);
    public static TextPosition Centre(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Centre, maxWidth);
    public static TextPosition Right(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Right, maxWidth);

    /// <summary>Counts from the parent's corner instead.</summary>
    public TextPosition InParent => this with { IsOnCanvas = false };
}
