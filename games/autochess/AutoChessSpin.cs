using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="Pieces">The piece in each cell. If a piece is missing or unknown, its cell keeps the previous piece.</param>
/// <param name="WinningLines">The winning lines, without unknown lines and duplicates.</param>
internal sealed record AutoChessSpin(IReadOnlyList<int> Pieces, IReadOnlyList<LineResult> WinningLines, int WinAmount, bool IsBigWin, bool IsJackpot)
{
    public static AutoChessSpin Read(IncomingMessage reply)
    {
        List<int> pieces = reply.ReadList(static cell => cell.ReadByte() - 1);
        List<LineResult> lines = reply.ReadList(LineResult.Read);
        int winAmount = reply.ReadInt();
        reply.ReadByte();
        return new(pieces, [.. lines.Where(IsKnownLine).DistinctBy(static line => line.Line)], winAmount, IsBigWin: reply.ReadBool(), IsJackpot: reply.ReadBool());
    }

    private static bool IsKnownLine(LineResult line) => line.Line >= 0 && line.Line < AutoChessBoard.Lines.Length && AutoChessBoard.IsKnownPiece(line.Symbol);
}
