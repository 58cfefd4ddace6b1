namespace Korval.CardTable;

/// <summary>
/// Who sits where. The server numbers places by slots; on the screen the own one comes first and the others follow in
/// their order. Everything follows from the slots, so that nobody keeps an old seat when the own slot changes.
/// </summary>
public sealed class Seating(int count)
{
    private readonly SortedDictionary<int, SeatPlayer> players = [];

    public int Count => count;

    /// <summary>Below 0 the player only watches and has no seat of his own; so he does with one that the table does not have.</summary>
    public int MySlot { get; set => field = value < count ? value : -1; } = -1;
    public int OwnerSlot { get; set; } = -1;
    public bool IsWatching => MySlot < 0;

    /// <summary>Where the owner sits unless it is the player himself: he changes seats with whoever would sit there.</summary>
    public int? OwnerSeat { get; init; }

    /// <summary>Those who sit, by slots.</summary>
    public IReadOnlyCollection<SeatPlayer> Players => players.Values;

    /// <summary>The seat on the screen that belongs to a slot; -1 when there is none.</summary>
    public int SeatOfSlot(int slot)
    {
        int seat = GetSeatInSlotOrder(slot);
        if (OwnerSeat is not { } fixedSeat || OwnerSlot == MySlot || GetSeatInSlotOrder(OwnerSlot) is not (>= 0 and int owners))
        {
            return seat;
        }

        return seat == owners ? fixedSeat : seat == fixedSeat ? owners : seat;
    }

    private int GetSeatInSlotOrder(int slot) => slot < 0 || slot >= count ? -1 : IsWatching ? slot : (slot - MySlot + count) % count;

    /// <summary>The slot whose player sits there.</summary>
    public int SlotAt(int seat) => Enumerable.Range(0, count).First(slot => SeatOfSlot(slot) == seat);

    public SeatPlayer? FindBySlot(int slot) => players.GetValueOrDefault(slot);
    public SeatPlayer? FindBySeat(int seat) => Players.FirstOrDefault(player => SeatOfSlot(player.slotId) == seat);
    public SeatPlayer? FindByName(string name) => Players.FirstOrDefault(player => player.userName == name);

    public void Clear() => players.Clear();

    /// <summary>Seats a player in his slot; one that the table does not have seats nobody.</summary>
    public void AddPlayer(SeatPlayer player)
    {
        if (player.isOwner)
        {
            OwnerSlot = player.slotId;
        }
        else if (OwnerSlot == player.slotId && FindBySlot(player.slotId)?.userName != player.userName)
        {
            OwnerSlot = -1; // the crown does not come with the seat of the last owner; who is told of again keeps his
        }

        if (player.slotId >= 0 && player.slotId < count)
        {
            players[player.slotId] = player;
        }
    }

    /// <summary>Something about a player who sits here has changed.</summary>
    public void UpdatePlayer(SeatPlayer player) => players[player.slotId] = player;

    public bool RemovePlayer(int slot) => players.Remove(slot);
}
