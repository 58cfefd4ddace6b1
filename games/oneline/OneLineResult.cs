namespace Korval.Games.OneLine;

/// <summary>A turn as the server has played it.</summary>
internal sealed record OneLineResult(string Item, int TotalMoney, string PositionWin, bool BigWin, bool Jackpot)
{
    public static OneLineResult Read(IncomingMessage message) =>
        new(message.ReadString(), message.ReadInt(), message.ReadString(), message.ReadBool(), message.ReadBool());
}
