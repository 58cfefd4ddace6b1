using Korval.Net;

namespace Korval.Kit;

/// <summary>The three lines of a player's cards at a scripted Chắn table.</summary>
/// <param name="Hand">Those in his hand; none closes them.</param>
/// <param name="Eaten">Pairs, card after card.</param>
/// <param name="Free">Those that he has played or drawn.</param>
public sealed record Lines(int Slot, int[] Hand, int[] Eaten, int[] Free)
{
    public int Closed { get; init; } = 15;
}

/// <summary>What only a Chắn table says.</summary>
public static class ChanScript
{
    private static Action<OutgoingRequest> Board(Lines[] players) => message => message.WriteList(players, static (row, player) =>
    {
        row.WriteByte(player.Slot).WriteByte(3).WriteByte(1);
        if (player.Hand.Length > 0)
        {
            row.WriteByte(-1).WriteByteList(player.Hand);
        }
        else
        {
            row.WriteByte(player.Closed);
        }

        row.WriteByte(2).WriteByte(-1).WriteByteList(player.Eaten).WriteByte(3).WriteByte(-1).WriteByteList(player.Free);
    });

    /// <summary>A match that runs when the client comes.</summary>
    public static void LayLines(this TableScript script, params Lines[] players) => script.OwnBoard = Board(players);

    public static void DealLines(this TableScript script, params Lines[] players) => script.Push("START_MATCH", note =>
    {
        note.WriteByte(0);
        Board(players)(note);
    });

    public static void Spread(this TableScript script, int slot, string title, string othersTitle = "") =>
        script.Push("SPREAD", note => note.WriteByte(slot).WriteByte(1).WriteByte(3).WriteByte(4).WriteString(title).WriteString(othersTitle));

    public static void GameOver(this TableScript script, string reckoning, params (int Slot, long Money)[] results) => script.Push("GAMEOVER", note =>
        note.WriteList(results, static (row, result) => row.WriteByte(result.Slot).WriteByte(result.Money > 0 ? 1 : 4).WriteLong(result.Money)).WriteString(reckoning));
}
