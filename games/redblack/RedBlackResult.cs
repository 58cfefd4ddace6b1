namespace Korval.Games.RedBlack;

/// <summary>The content of an opened egg.</summary>
internal sealed record RedBlackResult(int WinAmount, string Colour)
{
    /// <summary>Whether the egg is black and ends the game.</summary>
    public bool IsBlack => Colour == "BLACK";

    public static RedBlackResult Read(IncomingMessage message)
    {
        RedBlackResult result = new(message.ReadInt(), message.ReadString());
        message.ReadBool(); // unused: whether this is a trial game
        return result;
    }
}
