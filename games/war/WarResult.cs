namespace Korval.Games.War;

/// <summary>The result of a spin, as the server sends it.</summary>
internal sealed record WarResult(string Symbols, int WinAmount, string WinningReels, bool IsBigWin, bool IsJackpot)
{
    public static WarResult Read(IncomingMessage message) =>
        new(message.ReadString(), message.ReadInt(), message.ReadString(), message.ReadBool(), message.ReadBool());
}
