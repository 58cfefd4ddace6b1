namespace Korval.Games.AutoChess;

/// <summary>A turn that the player has played.</summary>
internal sealed record BxbHistoryLineData(string TurnId, string TimeStamp, string Stake, string WinAmount, string WinLabel)
{
    public static BxbHistoryLineData Read(IncomingMessage message) =>
        new(message.ReadInt().ToString(), message.ReadString(), message.ReadString(), message.ReadString(), message.ReadString());
}
