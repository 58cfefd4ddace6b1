namespace Korval.Reels;

/// <summary>Draws lines over the reels of a large slot and lights up their numbers next to the reels.</summary>
internal sealed class LineDisplay(ReelSet reels, LineMarks marks, LineColours colours)
{
    /// <summary>Shows winning lines and highlights the symbols that have won.</summary>
    public void ShowWins(IReadOnlyList<LineResult> wins)
    {
        IReadOnlyList<int> symbols = reels.Symbols;
        reels.ShowLines([.. wins.Select(win =>
        {
            int[] winningCells = [.. PayLines.CellsByLine[win.Line].Where(cell => symbols[cell] == win.Symbol)];
            return colours.MakeWinLine(win.Line) with { WinningCells = winningCells };
        })]);
        marks.WinningLines = [.. wins.Select(static win => win.Line)];
    }

    /// <summary>Shows a line that has not won.</summary>
    public void Show(int line)
    {
        reels.ShowLines([colours.MakeWinLine(line) with { WinningCells = [] }]);
        marks.WinningLines = [line];
    }

    public void Hide()
    {
        reels.HighlightCells(null);
        marks.WinningLines = [];
    }
}
