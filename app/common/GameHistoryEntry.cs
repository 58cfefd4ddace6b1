namespace Korval.Common;

/// <summary>One match or turn in the player's history.</summary>
public sealed record GameHistoryEntry(string TurnId, string TimeStamp, string Game, string BetLevel, string BalanceChange, string Balance)
{
    /// <param name="firstDay">The first day to include. If empty, there is no limit.</param>
    public static OutgoingRequest CreateRequest(string game, int page, string firstDay = "", string lastDay = "") =>
        new OutgoingRequest("MATCH.HISTORY").WriteString(game).WriteByte(page).WriteString(firstDay).WriteString(lastDay);

    public static GameHistoryEntry Read(IncomingMessage message) => new(
        TurnId: message.ReadLong().ToString(),
        TimeStamp: message.ReadString(),
        Game: message.ReadString(),
        BetLevel: message.ReadString(),
        BalanceChange: message.ReadString(),
        Balance: message.ReadString());
}
