using SkiaSharp;

namespace Korval.MiniGames;

/// <summary>A column of a <see cref="ListTable{T}"/>.</summary>
/// <param name="Header">The text above the column.</param>
/// <param name="X">The left or right edge of the texts, depending on <paramref name="Align"/>.</param>
/// <param name="Align">The alignment. Numbers are right-aligned.</param>
/// <param name="GetText">Returns the text for a record. The list does not interpret tags in the text.</param>
public sealed record Column<T>(string Header, float X, Align Align, Func<T, string> GetText)
{
    public FontWeight Weight { get; init; } = FontWeight.SemiBold;
    public Func<T, SKColor> GetColour { get; init; } = static _ => Palette.Cream;

    /// <summary>The maximum width of a text. Longer texts are shrunk. If null, only the neighbouring columns limit the width.</summary>
    public float? MaxWidth { get; init; }

    /// <summary>
    /// Whether the column shows the player's balance. The column stays empty until all games have shown their
    /// results, because the balance would reveal them.
    /// </summary>
    public bool IsBalance { get; init; }

    /// <summary>For rows with two lines of text: the font size, and the distance of the text's centre below the centre of the row.</summary>
    public (float Size, float OffsetY)? LineLayout { get; init; }
}
