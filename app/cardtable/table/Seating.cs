namespace Korval.CardTable;

/// <summary>
/// The players at a table, and the seats on the screen at which they appear. The server numbers the places at the table (slots). The
/// local player's slot appears at seat 0, and the others follow in order.
/// </summary>
public sealed class Seating(int count)
{
    private readonly SortedDictionary<int, SeatPlayer> players = [];

    public int Count => count;

    /// <summary>
    /// The local player's slot. It is negative while they only watch, and if the server names a slot that the table does not have.
    /// </summary>
    public int MySlot { get; set => field = value < count ? value : -1; } = -1;
    public int OwnerSlot { get; set; } = -1;
    public bool IsWatching => MySlot < 0;

    /// <summary>
    /// The fixed seat of the table's owner, if there is one. The owner swaps seats with the player who would otherwise sit there.
    /// It does not apply if the local player is the owner.
    /// </summary>
    public int? OwnerSeat { get; init; }

    /// <summary>All seated players, ordered by slot.</summary>
    public IReadOnlyCollection<SeatPlayer> Players => players.Values;

    /// <summary>Returns the seat on the screen for a slot; -1 if there is none.</summary>
    public int SeatOfSlot(int slot)
    {
        int seat = GetSeatInSlotOrder(slot);
        if (OwnerSeat is not { } fixedSeat || OwnerSlot == MySlot || GetSeatInSlotOrder(OwnerSlot) is not (>= 0 and int seatOfOwner))
        {
            return seat;
        }

        return seat == seatOfOwner ? fixedSeat : seat == fixedSeat ? seatOfOwner : seat;
    }

    private int GetSeatInSlotOrder(int slot) => slot < 0 || slot >= count ? -1 : IsWatching ? slot : (slot - MySlot + count) % count;

    /// <summary>Returns the slot that appears at a seat.</summary>
    public int SlotAt(int seat) => Enumerable.Range(0, count).First(slot => SeatOfSlot(slot) == seat);

    public SeatPlayer? FindBySlot(int slot) => players.GetValueOrDefault(slot);
    public SeatPlayer? FindBySeat(int seat) => Players.FirstOrDefault(player => SeatOfSlot(player.slotId) == seat);
    public SeatPlayer? FindByName(string name) => Players.FirstOrDefault(player => player.userName == name);

    public void Clear() => players.Clear();

    /// <summary>Adds a player. A player whose slot the table does not have is ignored.</summary>
    public void AddPlayer(SeatPlayer player)
    {
        if (player.isOwner)
        {
            OwnerSlot = player.slotId;
        }
        else if (OwnerSlot == player.slotId && FindBySlot(player.slotId)?.userName != player.userName)
        {
            OwnerSlot = -1; // the owner has left, and the new player in this slot is not the owner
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
