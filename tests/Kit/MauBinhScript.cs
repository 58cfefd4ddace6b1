using Korval.Net;

namespace Korval.Kit;

/// <summary>One player's side of a scripted comparison: for each row its name and what it brings.</summary>
public sealed record Side(int Slot, string Title, params (string Name, int Point)[] Rows)
{
    public int Extra { get; init; }
}

/// <summary>What only a Mậu Binh table says. Hands are thirteen cards from the back row on.</summary>
public static class MauBinhScript
{
    public static Held[] Rows(int slot, IReadOnlyList<int> hand) =>
        [new(slot, 1, [.. hand.Take(5)]), new(slot, 2, [.. hand.Skip(5).Take(5)]), new(slot, 3, [.. hand.Skip(10)])];

    public static Held[] Closed(int slot) => [new(slot, 1) { Count = 5 }, new(slot, 2) { Count = 5 }, new(slot, 3) { Count = 3 }];

    public static void Done(this TableScript table, int slot) => table.Attribute(slot, "done", -2);

    public static void ShowHand(this TableScript table, int slot, IReadOnlyList<int> hand, string special = "") =>
        table.Push("SHOW_PLAYER_CARD", note => note.WriteByte(slot).WriteByteList([.. hand]).WriteAsciiString(special).WriteShort(0));

    /// <summary>All comparisons in one group, two sides after each other.</summary>
    public static void Drop(this TableScript table, params Side[] sides) => table.Push("DROP", note => WriteGroup(note.WriteByte(1), sides));

    private static void WriteGroup(OutgoingRequest note, Side[] sides) => note.WriteList(sides, static (row, side) =>
    {
        row.WriteByte(side.Slot).WriteAsciiString(side.Title).WriteAsciiString("").WriteByte(side.Extra).WriteByte(side.Rows.Length);
        for (int band = 0; band < side.Rows.Length; band++)
        {
            row.WriteByte(band + 1).WriteString(side.Rows[band].Name).WriteByte(side.Rows[band].Point);
        }
    });
}
