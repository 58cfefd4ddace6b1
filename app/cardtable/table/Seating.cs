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
    public int MySlot { get; private set; } = -1;
    public int OwnerSlot { get; private set; } = -1;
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

    /// <summary>Replaces all players with those of the table that the local player has entered.</summary>
    /// <param name="mySlot">The local player's seat number; negative if they only watch.</param>
    internal void EnterTable(int mySlot, IEnumerable<SeatPlayer> seatedPlayers)
    {
        players.Clear();
        SeatLocalPlayer(mySlot);
        foreach (SeatPlayer player in seatedPlayers)
        {
            AddPlayer(player);
        }
    }

    /// <summary>Called when the local player has got a seat. If the table does not have this seat, they only watch.</summary>
    internal void SeatLocalPlayer(int slot) => MySlot = slot < count ? slot : -1;

    /// <summary>Called when the local player has lost their seat and only watches from now on.</summary>
    internal void UnseatLocalPlayer() => MySlot = -1;

    internal void ChangeOwner(int slot) => OwnerSlot = slot;

    /// <summary>Adds a player. If the table does not have the player's seat number, the player is ignored.</summary>
    internal void AddPlayer(SeatPlayer player)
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
    internal void UpdatePlayer(SeatPlayer player) => players[player.slotId] = player;

    internal bool RemovePlayer(int slot) => players.Remove(slot);
}
