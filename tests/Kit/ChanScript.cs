using Korval.Net;

namespace Korval.Kit;

/// <summary>A player's cards at a scripted Chắn table.</summary>
/// <param name="HandCards">The cards in the player's hand. If empty, the hand is face-down.</param>
/// <param name="EatenCards">Pairs: each card that the player has eaten (taken from another player), and the own card that matches it.</param>
/// <param name="PlayedOrDrawnCards">Face-up cards that the player has played from the hand or drawn from the deck.</param>
public sealed record ChanPlayer(int Slot, int[] HandCards, int[] EatenCards, int[] PlayedOrDrawnCards)
{
    /// <summary>Number of cards in a face-down hand.</summary>
    public int FaceDownCardCount { get; init; } = 15;
}

/// <summary>Sends the server events that only Chắn tables have.</summary>
public static class ChanScript
{
    private static Action<OutgoingRequest> CreateBoardWriter(ChanPlayer[] players) => message => message.WriteList(players, static (row, player) =>
    {
        row.WriteByte(player.Slot).WriteByte(3).WriteByte(1);
        if (player.HandCards.Length > 0)
        {
            row.WriteByte(-1).WriteByteList(player.HandCards);
        }
        else
        {
            row.WriteByte(player.FaceDownCardCount);
        }

        row.WriteByte(2).WriteByte(-1).WriteByteList(player.EatenCards).WriteByte(3).WriteByte(-1).WriteByteList(player.PlayedOrDrawnCards);
    });

    /// <summary>Prepares a running match. Must be called before the client opens the table.</summary>
    public static void PrepareRunningChanMatch(this TableScript script, params ChanPlayer[] players) => script.BoardWriter = CreateBoardWriter(players);

    public static void StartChanMatch(this TableScript script, params ChanPlayer[] players) => script.SendEvent("START_MATCH", message =>
    {
        message.WriteByte(0);
        CreateBoardWriter(players)(message);
    });

    public static void AnnounceWinningCall(this TableScript script, int slot, string callTitle) =>
        script.SendEvent("SPREAD", message => message.WriteByte(slot).WriteByte(1).WriteByte(3).WriteByte(4).WriteString(callTitle).WriteString(""));

    public static void EndMatch(this TableScript script, string scoreText, params (int Slot, long Money)[] results) => script.SendEvent("GAMEOVER", message =>
        message.WriteList(results, static (row, result) => row.WriteByte(result.Slot).WriteByte(result.Money > 0 ? 1 : 4).WriteLong(result.Money)).WriteString(scoreText));
}
