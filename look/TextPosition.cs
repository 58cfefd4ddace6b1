namespace Korval.Look;

/// <summary>
/// The position of a line of text. Depending on <see cref="Align"/>, X is the left end, the centre or the right end of the text.
/// Positions are relative to the canvas, or to the parent with <see cref="InParent"/>. A text that is wider than
/// <see cref="MaxWidth"/> shrinks.
/// </summary>
public readonly record struct TextPosition(float X, float Baseline, Align Align, float MaxWidth = 0, bool IsOnCanvas = true)
{
    public static TextPosition Left(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Left, maxWidth);
    public static TextPosition Centre(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Centre, maxWidth);
    public static TextPosition Right(float x, float baseline, float maxWidth = 0) => new(x, baseline, Align.Right, maxWidth);

    /// <summary>The same position, relative to the parent instead of the canvas.</summary>
    public TextPosition InParent => this with { IsOnCanvas = false };
}
