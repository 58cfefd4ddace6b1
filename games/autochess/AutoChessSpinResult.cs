using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="Symbols">The symbol in each cell. If a symbol is missing or unknown, its cell keeps the previous symbol.</param>
/// <param name="WinningLines">The winning lines, without unknown lines and duplicates.</param>
internal sealed record AutoChessSpinResult(
    IReadOnlyList<int> Symbols, IReadOnlyList<LineResult> WinningLines, int WinAmount, bool IsBigWin, bool IsJackpot)
{
    public static AutoChessSpinResult Read(IncomingMessage reply)
    {
        List<int> symbols = reply.ReadList(static cell => cell.ReadByte() - 1);
        List<LineResult> lines = reply.ReadList(LineResult.Read);
        int winAmount = reply.ReadInt();
        reply.ReadByte();
        return new(
            symbols, [.. lines.Where(IsKnownLine).DistinctBy(static line => line.Line)], winAmount,
            IsBigWin: reply.ReadBool(), IsJackpot: reply.ReadBool());
    }

    private static bool IsKnownLine(LineResult line) =>
        line.Line >= 0 && line.Line < AutoChessBoard.Lines.Length && AutoChessBoard.IsKnownSymbol(line.Symbol);
}
