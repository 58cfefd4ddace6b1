namespace Korval.CardTable;

/// <summary>What has changed because a player came, left or moved, or because the table has a new owner.</summary>
/// <param name="HaveSeatsMoved">Whether players now appear at other seats.</param>
/// <param name="HasNewPlayer">Whether a seat belongs to another player than before, or has become free.</param>
/// <param name="HasSatDown">Whether the local player only watched before and now has a seat.</param>
public readonly record struct SeatingChange(bool HaveSeatsMoved, bool HasNewPlayer, bool HasSatDown);

/// <summary>Shows the players of a table and their Gold at the seats on the screen.</summary>
public sealed class TablePlayers(Seating seating, IReadOnlyList<Seat> seats, CardActionQueue queue) : Component
{
    internal Seating Seating => seating;
    internal IReadOnlyList<Seat> Seats => seats;

    /// <summary>Called with a seat number that becomes free or gets another player, even if nobody has sat there.</summary>
    public required Action<int> SlotVacated { get; init; }

    /// <summary>Called with the seat number of a player who has left.</summary>
    public required Action<int> PlayerLeft { get; init; }

    public required Action<SeatingChange> Changed { get; init; }

    /// <summary>Returns the seat on the screen for a seat number, even if it is free; null if there is no such seat.</summary>
    public Seat? SeatOf(int slot) => seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    /// <summary>Returns the seat of the player with this name; null if they do not sit at the table.</summary>
    public Seat? SeatOf(string name) => seating.FindByName(name) is { } player ? SeatOf(player.slotId) : null;

    internal void Load(TableSnapshot table)
    {
        seating.EnterTable(table.MySlot, table.Players);
        Show();
        ShowGold();
    }

    private void Show()
    {
        int seatCount = Host.Get<SessionData>().table!.Seats;
        for (int i = 0; i < seats.Count; i++)
        {
            if (seating.FindBySeat(i) is { } player)
            {
                seats[i].Show(player, isOwn: player.slotId == seating.MySlot);
                seats[i].IsOwner = player.slotId == seating.OwnerSlot;
            }
            else
            {
                seats[i].Clear(isFree: seating.Players.Count < seatCount && seating.SlotAt(i) < seatCount);
            }
        }
    }

    // ---- players who come and leave

    /// <summary>Seats a player or updates their data. If the player's name is empty, their seat becomes free.</summary>
    internal void ChangePlayer(SeatPlayer player)
    {
        int slot = player.slotId;
        bool hasPlayer = player.userName.Length > 0;
        bool isOtherPlayer = seating.FindBySlot(slot)?.userName != player.userName; // otherwise only the player's data have changed
        if (isOtherPlayer)
        {
            PlaySound(hasPlayer ? "join_table" : "door_close", SoundChannel.Interface);
        }

        ChangeSeating(isOtherPlayer, () =>
        {
            if (isOtherPlayer)
            {
                VacateSlot(slot); // another player may already sit there
            }

            if (hasPlayer)
            {
                seating.AddPlayer(player);
                if (player.userName == Host.Get<SessionData>().nickname)
                {
                    seating.SeatLocalPlayer(slot);
                }

                QueueGoldUpdate(player);
            }
        });
    }

    internal void ChangeOwner(int slot) => ChangeSeating(hasNewPlayer: false, () => seating.ChangeOwner(slot));

    private void VacateSlot(int slot)
    {
        SlotVacated(slot);
        if (seating.RemovePlayer(slot))
        {
            PlayerLeft(slot);
            SeatOf(slot)!.Clear();
        }

        if (slot == seating.MySlot)
        {
            seating.UnseatLocalPlayer();
        }
    }

    // When the local player's seat number changes, all players can appear at other seats. At some tables, a new owner has the same
    // effect.
    private void ChangeSeating(bool hasNewPlayer, Action change)
    {
        bool wasWatching = seating.IsWatching;
        int[] previousPositions = GetPositions();
        (string Name, TextTag.TagContent Status)[] statusTags =
            [.. seating.Players.Select(player => (player.userName, SeatOf(player.slotId)!.StatusTag.CurrentContent))];
        change();
        bool haveSeatsMoved = !previousPositions.SequenceEqual(GetPositions());
        if (haveSeatsMoved)
        {
            MoveStatusTags(statusTags);
        }

        Show();
        Changed(new(haveSeatsMoved, hasNewPlayer, HasSatDown: wasWatching && !seating.IsWatching));
    }

    private int[] GetPositions() => [seating.IsWatching ? -1 : 0, .. Enumerable.Range(0, seating.Count).Select(seating.SeatOfSlot)];

    private void MoveStatusTags((string Name, TextTag.TagContent Status)[] statusTags)
    {
        foreach (Seat seat in seats)
        {
            seat.StatusTag.Hide();
            seat.HideGoldChange();
        }

        foreach ((string name, TextTag.TagContent status) in statusTags)
        {
            SeatOf(name)?.StatusTag.Restore(status);
        }
    }

    // ---- Gold

    /// <summary>Updates the balance of the player with this seat number, if there is one.</summary>
    internal void ChangeBalance(int slot, long chips, long man)
    {
        if (seating.FindBySlot(slot) is { } player)
        {
            player = player with { chips = chips, man = man };
            seating.UpdatePlayer(player);
            QueueGoldUpdate(player);
        }
    }

    // The Gold is shown only after all queued card actions, because it could reveal the winner.
    private void QueueGoldUpdate(SeatPlayer player)
    {
        double receivedTime = Host.Now;
        queue.Add(() =>
        {
            if (SeatOf(player.slotId) is { } seat && seat.Player?.userName == player.userName)
            {
                seat.UpdateGold(player.chips, receivedTime);
            }
        });
    }

    /// <summary>Shows the latest balances without waiting for queued card actions.</summary>
    internal void ShowGold()
    {
        foreach (SeatPlayer player in seating.Players)
        {
            SeatOf(player.slotId)!.UpdateGold(player.chips, Host.Now);
        }
    }

    /// <summary>Announces the local player's prize, so that the balance shows it without waiting for the results of other games.</summary>
    public void ExpectPrize(IReadOnlyList<MatchResult> results)
    {
        if (results.FirstOrDefault(result => result.Slot == seating.MySlot) is { Money: > 0 } ownResult)
        {
            Host.Get<MoneyManager>().ExpectPrize(ownResult.Money);
        }
    }

    /// <summary>The same as <see cref="ExpectPrize"/> for a returned bet of the player with this seat number.</summary>
    public void ExpectStakeReturn(int slot, long gold)
    {
        if (slot == seating.MySlot && gold > 0)
        {
            Host.Get<MoneyManager>().ExpectPrize(gold, isReturnedStake: true);
        }
    }
}
