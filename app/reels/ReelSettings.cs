using System.Numerics;
using SkiaSharp;

namespace Korval.Reels;

/// <summary>A reel and its position, relative to the upper left corner of the <see cref="ReelSet"/>.</summary>
/// <param name="VisibleArea">The area in which the symbols are visible.</param>
/// <param name="RowCount">The number of symbols that are visible when the reel has stopped.</param>
public sealed record Reel(Box VisibleArea, float SymbolWidth, int RowCount = 1)
{
    /// <summary>The distance from one symbol to the next.</summary>
    public float RowSpacing { get; init; } = VisibleArea.Height / RowCount;

    /// <summary>The full speed of the spinning reel, in units per second.</summary>
    public float Speed { get; init; } = 3000;

    internal Vector2 GetCellCentre(int row) => VisibleArea.Centre + new Vector2(0, (row - (RowCount - 1) / 2f) * RowSpacing);

    internal Box GetCellBox(int row)
    {
        float height = VisibleArea.Height - (RowCount - 1) * RowSpacing;
        return Box.InParent(VisibleArea.X, GetCellCentre(row).Y - height / 2, VisibleArea.Width, height);
    }
}

/// <summary>
/// The reels of a game, their symbols and their timing. Symbols and cells are numbered from 0; cells are counted from top to
/// bottom, reel by reel.
/// </summary>
public sealed record ReelSettings
{
    /// <summary>The reels from left to right.</summary>
    public required Reel[] Reels { get; init; }

    /// <summary>The number of different symbols.</summary>
    public required int SymbolKindCount { get; init; }

    /// <summary>Returns the picture of a symbol, usually an <see cref="ArtDrawing"/>.</summary>
    public required Func<int, Drawing> GetSymbolDrawing { get; init; }

    /// <summary>The height of a symbol divided by its width.</summary>
    public float SymbolHeightRatio { get; init; } = 1;

    /// <summary>The radius of the corners of each reel's visible area.</summary>
    public float CornerRadius { get; init; } = 10;

    // ---- spinning

    /// <summary>When each reel stops, in seconds after the server's reply.</summary>
    public required double[] StopDelaySeconds { get; init; }

    /// <summary>
    /// Whether a big win is still possible with the given symbols of the first reels. If so, the next reel stops later to build
    /// suspense. Never called with the symbols of all reels.
    /// </summary>
    public Func<IReadOnlyList<int>, bool> IsBigWinPossible { get; init; } = static _ => false;

    // ---- winning symbols

    /// <summary>Returns the picture of a winning symbol. If null, winning symbols use their normal picture.</summary>
    public Func<int, Drawing>? GetWinningSymbolDrawing { get; init; }

    /// <summary>How many times larger a winning symbol is drawn.</summary>
    public float WinningSymbolScale { get; init; } = 1.14f;

    /// <summary>The background of a winning cell. It is drawn behind the lines and the symbol.</summary>
    public Drawing? WinningCellBackground { get; init; }

    /// <summary>A star in front of the <see cref="WinningCellBackground"/>. It appears small and grows quickly.</summary>
    public Drawing? WinningCellStar { get; init; }

    /// <summary>The opacity of the symbols that have not won, while winning symbols are highlighted.</summary>
    public float NonWinningSymbolAlpha { get; init; } = 0.82f;

    /// <summary>
    /// Whether winning lines and cell backgrounds are drawn behind all symbols, not only behind the winning ones. Meant for
    /// symbols without a background, between which the lines stay visible.
    /// </summary>
    public bool AreLinesBehindSymbols { get; init; }

    /// <summary>Creates the node that draws a winning line through the given points in the given colour, including its animation.</summary>
    public Func<Vector2[], SKColor, Node> MakeLine { get; init; } = WinLineLook.MakeNode;

    /// <summary>
    /// If set, a winning line ends at its last winning cell. This function then creates the node for the rest of the line, which is
    /// drawn behind the symbols.
    /// </summary>
    public Func<Vector2[], Node>? MakeNonWinningLinePart { get; init; }
}
