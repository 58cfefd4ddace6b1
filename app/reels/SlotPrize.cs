namespace Korval.Reels;

/// <summary>What so many of a symbol bring; symbols count from 0.</summary>
/// <param name="Text">As the server says it.</param>
public sealed record SlotPrize(int Symbol, int SymbolCount, string Text)
{
    private const string JackpotText = "Nổ hũ";

    public bool IsJackpot => Text == JackpotText;

    public static SlotPrize Read(IncomingMessage answer) => new(answer.ReadByte() - 1, answer.ReadByte(), answer.ReadString());
}
