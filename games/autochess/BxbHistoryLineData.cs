namespace Korval.Games.AutoChess;

/// <summary>An entry in the player's history of spins.</summary>
internal sealed record BxbHistoryLineData(string TurnId, string TimeStamp, string Stake, string WinAmount, string WinTitle)
{
    public static BxbHistoryLineData Read(IncomingMessage message) =>
        new(message.ReadInt().ToString(), message.ReadString(), message.ReadString(), message.ReadString(), message.ReadString());
}
