namespace Korval.MiniGames;

/// <summary>A turn that the player has played.</summary>
public sealed record HistoryLineData(string TurnId, string TimeStamp, string BetLevel, string AmountChange, string Balance)
{
    public static HistoryLineData Read(IncomingMessage message)
    {
        string turn = message.ReadLong().ToString();
        string time = message.ReadString();
        message.ReadString(); // the game's name, which the row does not show
        return new(turn, time, message.ReadString(), message.ReadString(), message.ReadString());
    }
}
