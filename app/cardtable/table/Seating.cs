namespace Korval.CardTable;

/// <summary>
/// The players at a table, and where they appear on the screen. A slot is a seat number of the server, a seat is a position on the
/// screen. The local player appears at seat 0, and the others follow in the order of their slots.
/// </summary>
public sealed class Seating(int count)
{
    private readonly SortedDictionary<int, SeatPlayer> players = [];

    public int Count => count;

    /// <summary>The local player's seat number on the server. Negative if they only watch or if the table has no such seat.</summary>
    public int MySlot { get; set => field = value < count ? value : -1; } = -1;
    public int OwnerSlot { get; set; } = -1;
    public bool IsWatching => MySlot < 0;

    /// <summary>Whether the table belongs to the local player.</summary>
    public bool IsOwner => !IsWatching && OwnerSlot == MySlot;

    /// <summary>
    /// The seat on the screen for the table's owner; null if the owner has no fixed seat. The owner swaps seats with the player who would
    /// otherwise appear there. If the local player is the owner, they stay at seat 0 instead.
    /// </summary>
    public int? FixedOwnerSeat { get; init; }

    /// <summary>All seated players, ordered by their seat numbers on the server.</summary>
    public IReadOnlyCollection<SeatPlayer> Players => players.Values;

    /// <summary>Returns the seat on the screen for a seat number of the server; -1 if there is none.</summary>
    public int SeatOfSlot(int slot)
    {
        int seat = GetSeatBeforeOwnerSwap(slot);
        if (FixedOwnerSeat is not { } fixedSeat || OwnerSlot == MySlot || GetSeatBeforeOwnerSwap(OwnerSlot) is not (>= 0 and int seatOfOwner))
        {
            return seat;
        }

        if (seat == seatOfOwner)
        {
            return fixedSeat;
        }

        return seat == fixedSeat ? seatOfOwner : seat;
    }

    private int GetSeatBeforeOwnerSwap(int slot)
    {
        if (slot < 0 || slot >= count)
        {
            return -1;
        }

        return IsWatching ? slot : (slot - MySlot + count) % count;
    }

    /// <summary>Returns the server's number for a seat on the screen.</summary>
    public int SlotAt(int seat) => Enumerable.Range(0, count).First(slot => SeatOfSlot(slot) == seat);

    public SeatPlayer? FindBySlot(int slot) => players.GetValueOrDefault(slot);
    public SeatPlayer? FindBySeat(int seat) => Players.FirstOrDefault(player => SeatOfSlot(player.slotId) == seat);
    public SeatPlayer? FindByName(string name) => Players.FirstOrDefault(player => player.userName == name);

    public void Clear() => players.Clear();

    /// <summary>Adds a player. If the table does not have the player's seat number, the player is ignored.</summary>
    public void AddPlayer(SeatPlayer player)
    {
        if (player.isOwner)
        {
            OwnerSlot = player.slotId;
        }
        else if (OwnerSlot == player.slotId && FindBySlot(player.slotId)?.userName != player.userName)
        {
            OwnerSlot = -1; // the owner has left, and the new player at this seat is not the owner
        }

        if (player.slotId >= 0 && player.slotId < count)
        {
            players[player.slotId] = player;
        }
    }

    /// <summary>Stores changed data of a seated player.</summary>
    public void UpdatePlayer(SeatPlayer player) => players[player.slotId] = player;

    public bool RemovePlayer(int slot) => players.Remove(slot);
}
