namespace Korval.Reels;

/// <summary>The prize for a number of equal symbols. Symbols are numbered from 0.</summary>
/// <param name="Text">The prize as worded by the server.</param>
public sealed record SlotPrize(int Symbol, int SymbolCount, string Text)
{
    private const string JackpotText = "Nổ hũ";

    public bool IsJackpot => Text == JackpotText;

    public static SlotPrize Read(IncomingMessage reply) => new(reply.ReadByte() - 1, reply.ReadByte(), reply.ReadString());
}
