namespace Korval.Reels;

/// <summary>The server says that a line has won, and with which symbol. Both count from 0.</summary>
public readonly record struct WonLine(int Line, int Symbol)
{
    public static WonLine Read(IncomingMessage row)
    {
        WonLine line = new(row.ReadByte(), row.ReadByte() - 1);
        row.ReadByte(); // how many of the symbol
        return line;
    }
}
