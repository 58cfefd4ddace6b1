using Korval.Net;

namespace Korval.Kit;

/// <summary>One of two compared hands: the name of each row, and the points that the row wins or loses.</summary>
/// <param name="SweepKey">"win3band" or "lost3band" if the hand wins or loses all three rows, otherwise empty.</param>
public sealed record ComparedHand(int Slot, string SweepKey, params (string Name, int Points)[] Rows)
{
    /// <summary>Additional points for a hand that wins all three rows; negative if it loses them all.</summary>
    public int SweepBonus { get; init; }
}

/// <summary>Sends the server events that only Mậu Binh tables have. A hand is a list of thirteen cards: back, middle and front row.</summary>
public static class MauBinhScript
{
    public static ScriptedCardGroup[] CreateFaceUpRows(int slot, IReadOnlyList<int> hand) =>
        [new(slot, 1, [.. hand.Take(5)]), new(slot, 2, [.. hand.Skip(5).Take(5)]), new(slot, 3, [.. hand.Skip(10)])];

    public static ScriptedCardGroup[] CreateFaceDownRows(int slot) => [new(slot, 1) { Count = 5 }, new(slot, 2) { Count = 5 }, new(slot, 3) { Count = 3 }];

    public static void FinishArranging(this TableScript table, int slot) => table.SetAttribute(slot, "done", -2);

    public static void ShowHand(this TableScript table, int slot, IReadOnlyList<int> hand, string specialHandName = "") =>
        table.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList([.. hand]).WriteAsciiString(specialHandName).WriteShort(0));

    /// <summary>Sends the comparisons of all hands. The first two hands are compared with each other, then the next two, and so on.</summary>
    public static void SendComparisons(this TableScript table, params ComparedHand[] hands) => table.SendEvent("DROP", message => WriteComparedHands(message.WriteByte(1), hands));

    private static void WriteComparedHands(OutgoingRequest message, ComparedHand[] hands) => message.WriteList(hands, static (row, hand) =>
    {
        row.WriteByte(hand.Slot).WriteAsciiString(hand.SweepKey).WriteAsciiString("").WriteByte(hand.SweepBonus).WriteByte(hand.Rows.Length);
        for (int rowIndex = 0; rowIndex < hand.Rows.Length; rowIndex++)
        {
            row.WriteByte(rowIndex + 1).WriteString(hand.Rows[rowIndex].Name).WriteByte(hand.Rows[rowIndex].Points);
        }
    });
}
