namespace Korval.Games.War;

/// <summary>The result of a spin, as the server sends it.</summary>
internal sealed record WarSpinResult(string Symbols, int WinAmount, string WinningReels, bool IsBigWin, bool IsJackpot)
{
    public static WarSpinResult Read(IncomingMessage message) =>
        new(message.ReadString(), message.ReadInt(), message.ReadString(), message.ReadBool(), message.ReadBool());
}
