namespace Korval.Reels;

/// <summary>The server says that a line has won, and with which symbol. Both count from 0.</summary>
public readonly record struct LineResult(int Line, int Symbol)
{
    public static LineResult Read(IncomingMessage row)
    {
        LineResult line = new(row.ReadByte(), row.ReadByte() - 1);
        row.ReadByte(); // how many of the symbol
        return line;
    }
}
