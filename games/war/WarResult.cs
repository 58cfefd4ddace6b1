namespace Korval.Games.War;

/// <summary>A turn as the server has played it.</summary>
internal sealed record WarResult(string Item, int TotalMoney, string PositionWin, bool BigWin, bool Jackpot)
{
    public static WarResult Read(IncomingMessage message) =>
        new(message.ReadString(), message.ReadInt(), message.ReadString(), message.ReadBool(), message.ReadBool());
}
