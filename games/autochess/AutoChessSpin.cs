using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>A turn as the server has played it.</summary>
/// <param name="Pieces">For all cells; what is missing or unknown costs its cell alone.</param>
/// <param name="Lines">Those that exist, each once.</param>
internal sealed record AutoChessSpin(IReadOnlyList<int> Pieces, IReadOnlyList<WonLine> Lines, int Won, bool Big, bool Jackpot)
{
    public static AutoChessSpin Read(IncomingMessage answer)
    {
        List<int> pieces = answer.ReadList(static cell => cell.ReadByte() - 1);
        List<WonLine> lines = answer.ReadList(WonLine.Read);
        int won = answer.ReadInt();
        answer.ReadByte();
        return new(pieces, [.. lines.Where(Exists).DistinctBy(static line => line.Line)], won, Big: answer.ReadBool(), Jackpot: answer.ReadBool());
    }

    private static bool Exists(WonLine line) => line.Line >= 0 && line.Line < AutoChessBoard.Lines.Length && AutoChessBoard.Has(line.Symbol);
}
