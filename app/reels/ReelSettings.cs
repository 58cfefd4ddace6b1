using System.Numerics;
using SkiaSharp;

namespace Korval.Reels;

/// <summary>A reel: the window through which its symbols are seen. Places count from the corner of the set.</summary>
/// <param name="Window">Cuts off what runs.</param>
/// <param name="SymbolWidth">The width of a symbol.</param>
/// <param name="RowCount">How many symbols are in sight while it rests.</param>
public sealed record Reel(Box Window, float SymbolWidth, int RowCount = 1)
{
    /// <summary>From one symbol to the next.</summary>
    public float RowSpacing { get; init; } = Window.Height / RowCount;

    /// <summary>Units in a second while it runs.</summary>
    public float Speed { get; init; } = 3000;

    internal Vector2 GetCellCentre(int row) => Window.Centre + new Vector2(0, (row - (RowCount - 1) / 2f) * RowSpacing);

    internal Box GetCellBox(int row)
    {
        float height = Window.Height - (RowCount - 1) * RowSpacing;
        return Box.InParent(Window.X, GetCellCentre(row).Y - height / 2, Window.Width, height);
    }
}

/// <summary>
/// What turns in a game, and how. Symbols count from 0, cells too: down the first reel, then down the second.
/// </summary>
public sealed record ReelSettings
{
    /// <summary>From left to right.</summary>
    public required Reel[] Reels { get; init; }

    /// <summary>How many different symbols there are.</summary>
    public required int SymbolKindCount { get; init; }

    /// <summary>A symbol's picture: mostly an <see cref="ArtDrawing"/>.</summary>
    public required Func<int, Drawing> SymbolDrawing { get; init; }

    /// <summary>The height of a symbol as a share of its width.</summary>
    public float SymbolHeightRatio { get; init; } = 1;

    /// <summary>Of the windows' corners.</summary>
    public float CornerRadius { get; init; } = 10;

    // ---- while they turn

    /// <summary>When each reel rests, in seconds from the answer.</summary>
    public required double[] StopSeconds { get; init; }

    /// <summary>
    /// Whether the great win is still possible with what rests up to now, the symbols of the first cells; then the next
    /// reel lets the player wait. It is asked with more cells each time, never with all.
    /// </summary>
    public Func<IReadOnlyList<int>, bool> IsBigWinPossible { get; init; } = static _ => false;

    // ---- when some of them have won

    /// <summary>A winning symbol's picture, if it has one of its own.</summary>
    public Func<int, Drawing>? WinningSymbolDrawing { get; init; }

    /// <summary>A winning symbol is so many times as large.</summary>
    public float WinningSymbolScale { get; init; } = 1.14f;

    /// <summary>What lies in a winning cell, under the lines and the symbols.</summary>
    public Drawing? WinningCellBackground { get; init; }

    /// <summary>Pops up on that ground.</summary>
    public Drawing? WinningCellStar { get; init; }

    /// <summary>What is still seen of the others.</summary>
    public float OtherSymbolsAlpha { get; init; } = 0.82f;

    /// <summary>Lines and gold lie under all symbols, not only under those that have won: where no paper runs along with them.</summary>
    public bool AreLinesBehindSymbols { get; init; }

    /// <summary>Draws a winning line through its points, in its colour. The node moves by itself from the moment it is there.</summary>
    public Func<Vector2[], SKColor, Node> Line { get; init; } = WinLineLook.Make;

    /// <summary>The line ends in its last winning cell, and this leads on behind the symbols.</summary>
    public Func<Vector2[], Node>? MakeLineRemainder { get; init; }
}
