using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>A turn as the server has played it.</summary>
/// <param name="Pieces">For all cells; what is missing or unknown costs its cell alone.</param>
/// <param name="WinningLines">Those that exist, each once.</param>
internal sealed record AutoChessSpin(IReadOnlyList<int> Pieces, IReadOnlyList<LineResult> WinningLines, int WinAmount, bool IsBigWin, bool IsJackpot)
{
    public static AutoChessSpin Read(IncomingMessage answer)
    {
        List<int> pieces = answer.ReadList(static cell => cell.ReadByte() - 1);
        List<LineResult> lines = answer.ReadList(LineResult.Read);
        int won = answer.ReadInt();
        answer.ReadByte();
        return new(pieces, [.. lines.Where(IsKnownLine).DistinctBy(static line => line.Line)], won, IsBigWin: answer.ReadBool(), IsJackpot: answer.ReadBool());
    }

    private static bool IsKnownLine(LineResult line) => line.Line >= 0 && line.Line < AutoChessBoard.Lines.Length && AutoChessBoard.IsKnownPiece(line.Symbol);
}
