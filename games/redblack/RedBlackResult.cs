namespace Korval.Games.RedBlack;

/// <summary>What an egg has brought.</summary>
internal sealed record RedBlackResult(int GoldBonus, string Colour)
{
    /// <summary>The last one of a round.</summary>
    public bool IsBlack => Colour == "BLACK";

    public static RedBlackResult Read(IncomingMessage message)
    {
        RedBlackResult egg = new(message.ReadInt(), message.ReadString());
        message.ReadBool(); // whether nothing is paid, which the game knows
        return egg;
    }
}
