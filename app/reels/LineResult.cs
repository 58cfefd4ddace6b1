namespace Korval.Reels;

/// <summary>A winning line and the symbol that has won on it. Both are numbered from 0.</summary>
public readonly record struct LineResult(int Line, int Symbol)
{
    public static LineResult Read(IncomingMessage message)
    {
        LineResult line = new(message.ReadByte(), message.ReadByte() - 1);
        message.ReadByte(); // skips the number of matching symbols, which is not needed
        return line;
    }
}
