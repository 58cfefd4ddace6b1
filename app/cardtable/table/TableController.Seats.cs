namespace Korval.CardTable;

/// <summary>Who sits where, and the Gold that his plate shows.</summary>
public abstract partial class TableController
{
    private readonly HashSet<int> newcomerSlots = []; // slots that have changed hands in the match: whoever sits there waits for the next one
    private readonly Queue<Action> pendingSeatChanges = []; // waits until the results have been read

    /// <summary>The seat of a slot, taken or not; none for a slot that this table does not have.</summary>
    protected Seat? SeatOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    /// <summary>Whoever sits there has been in the match from its beginning: hands, clocks and results are not those of a newcomer.</summary>
    protected bool TakesPartInMatch(int slot) => SeatOf(slot) != null && !newcomerSlots.Contains(slot);

    /// <summary>He has bet in the match that runs: the server has let him in, though he has come late.</summary>
    protected void AddToMatch(int slot)
    {
        if (!HasResults && newcomerSlots.Remove(slot))
        {
            UpdateWatchingNotice();
            ShowClocks();
        }
    }

    /// <summary>A match runs, for whomever: what lies at the seats belongs to their players.</summary>
    protected virtual bool IsMatchRunning => isPlaying;

    /// <summary>What lies before the player says that he is in the match. Without it, as after his last card, his state does.</summary>
    protected virtual bool IsDealtIn => HoldsCards || HasStaked;

    /// <summary>Cards that nobody sees need not be told: where no other hand is, all hold as many.</summary>
    protected IReadOnlyList<CardGroup> AddHiddenHands(IReadOnlyList<CardGroup> board, int cards)
    {
        const int Hand = 1;
        return !isPlaying || board.Any(group => group.Kind == Hand && group.Slot >= 0 && group.Slot != MySlot)
            ? board
            : [.. board, .. Seating.Players.Where(player => player.slotId != MySlot).Select(player => new CardGroup(player.slotId, Hand, cards, null))];
    }

    // He can have got a free seat in the middle of a match.
    private void CheckIfNewcomer(TableSnapshot table)
    {
        if (IsMatchRunning && table is { MySlot: >= 0, CurrentStateId: 0 or 1 })
        {
            newcomerSlots.Add(MySlot);
            if (IsDealtIn)
            {
                newcomerSlots.Remove(MySlot);
            }

            UpdateWatchingNotice();
        }
    }

    private void UpdateWatchingNotice() => watchingNotice.Active = Seating.IsWatching || (IsMatchRunning && newcomerSlots.Contains(MySlot));

    private void ShowSeats()
    {
        int places = Table.Seats;
        UpdateWatchingNotice();
        for (int i = 0; i < seats.Length; i++)
        {
            if (Seating.FindBySeat(i) is { } player)
            {
                seats[i].Show(player, isOwn: player.slotId == MySlot);
                seats[i].IsOwner = player.slotId == Seating.OwnerSlot;
            }
            else
            {
                seats[i].Clear(isFree: Seating.Players.Count < places && Seating.SlotAt(i) < places);
            }
        }

        ShowClocks();
    }

    // Results lie at the seats of those whom they are about: as long as they are read all stay where they are seen.
    protected void ApplyOrQueueSeatChange(bool movesSeats, Action change)
    {
        if (pendingSeatChanges.Count > 0 || (movesSeats && UnreadResults.Count > 0))
        {
            pendingSeatChanges.Enqueue(change);
        }
        else
        {
            change();
        }
    }

    /// <summary>Nobody misses anything any more if the seats turn.</summary>
    protected void EndResultReading()
    {
        UnreadResults = [];
        while (pendingSeatChanges.TryDequeue(out Action? change))
        {
            change();
        }
    }

    private void onSlotChanged(IncomingMessage message)
    {
        SeatPlayer player = SeatPlayer.ReadChange(message);
        bool isOwn = player.userName == Session.nickname;
        ApplyOrQueueSeatChange(movesSeats: isOwn != (player.slotId == MySlot), () => ChangeSeat(player));
    }

    private void ChangeSeat(SeatPlayer player)
    {
        const double Replaced = 0.1; // by then another one has sat down, if he comes in his place
        int slot = player.slotId;
        bool satDown = player.userName.Length > 0, watched = Seating.IsWatching;
        bool isNews = Seating.FindBySlot(slot)?.userName != player.userName; // else something about him has changed
        if (isNews)
        {
            PlaySound(satDown ? "join_table" : "door_close", SoundChannel.Interface);
        }

        Reseat(() =>
        {
            if (isNews)
            {
                EmptySlot(slot); // the next one can sit there already
            }

            if (satDown)
            {
                Seating.AddPlayer(player);
                Seating.MySlot = player.userName == Session.nickname ? slot : MySlot;
                QueueGoldUpdate(player);
            }
        });
        havePlayersChanged |= isNews;
        if (isNews && HasResults && !isPlaying && endRoutine == null && UnreadResults.Count == 0)
        {
            ClearTable(); // they have been read, and would be told of somebody else
        }

        if (watched && !Seating.IsWatching && CurrentState is { } state)
        {
            OnStateEntered(state); // the others have done so before
        }

        UntilDestroyed.After(Replaced, () =>
        {
            if (Seating.Players.Count < 2)
            {
                WaitForPlayers();
            }
        });
    }

    /// <summary>Nobody else is here: no match begins.</summary>
    protected virtual void WaitForPlayers() => countdown.Hide();

    private void EmptySlot(int slot)
    {
        if (IsMatchRunning || HasResults)
        {
            newcomerSlots.Add(slot); // he and whoever comes after him
        }

        if (Seating.RemovePlayer(slot))
        {
            OnPlayerLeft(slot);
            SeatOf(slot)!.Clear();
        }

        Seating.MySlot = slot == MySlot ? -1 : MySlot;
    }

    private void onOwnerChanged(IncomingMessage message)
    {
        int owner = message.ReadByte();
        ApplyOrQueueSeatChange(movesSeats: Seating.OwnerSeat != null && owner != OwnerSlot, () => ChangeOwner(owner));
    }

    private void ChangeOwner(int owner)
    {
        int before = OwnerSlot;
        Reseat(() => Seating.OwnerSlot = owner);
        if (kind.IsOwnerBanker && owner != before && owner == MySlot)
        {
            Host.Get<AppUtil>().ShowMessage("Đến lượt bạn làm cái.");
        }
    }

    // With the own slot, and at some tables with the owner, everybody's place on the screen changes.
    private void Reseat(Action change)
    {
        int[] before = GetSeatingState();
        (string Name, TextTag.TagContent Status)[] said = [.. Seating.Players.Select(player => (player.userName, SeatOf(player.slotId)!.StatusTag.CurrentContent))];
        change();
        bool moved = !before.SequenceEqual(GetSeatingState());
        if (moved)
        {
            StopClocks();
            MoveStatusTags(said);
        }

        ShowSeats();
        ShowActions();
        if (moved)
        {
            if (HasResults && !isPlaying)
            {
                ClearTable(); // what still lies there would be told of somebody else
            }

            OnSeatsMoved();
        }
    }

    private void MoveStatusTags((string Name, TextTag.TagContent Status)[] statusTags)
    {
        foreach (Seat seat in seats)
        {
            seat.StatusTag.Hide();
            seat.HideGoldChange();
        }

        foreach ((string name, TextTag.TagContent word) in statusTags)
        {
            if (Seating.FindByName(name) is { } player)
            {
                SeatOf(player.slotId)!.StatusTag.Restore(word);
            }
        }
    }

    private int[] GetSeatingState() => [Seating.IsWatching ? -1 : 0, .. Enumerable.Range(0, Seating.Count).Select(Seating.SeatOfSlot)];

    /// <summary>A player has gone; his cards may have to go with him.</summary>
    protected virtual void OnPlayerLeft(int slot) { }

    /// <summary>
    /// What lies at the seats has to follow the players. In a match the whole table is asked for again, unless the game knows
    /// a shorter way.
    /// </summary>
    protected virtual void OnSeatsMoved()
    {
        if (IsMatchRunning)
        {
            requestTableData();
        }
    }

    /// <summary>
    /// The lobby has heard of a new balance. The own one comes without a slot and means nobody while watching. It is true at
    /// once, but shown behind all that the table has still to show: it would give the result away.
    /// </summary>
    public virtual void balanceChanged(int slot, long chip, long man) => ApplyOrQueueSeatChange(movesSeats: false, () =>
    {
        if (Seating.FindBySlot(slot < 0 ? MySlot : slot) is { } player)
        {
            player = player with { chips = chip, man = man };
            Seating.UpdatePlayer(player);
            QueueGoldUpdate(player);
        }
    });

    private void QueueGoldUpdate(SeatPlayer player)
    {
        double now = Host.Now;
        Queue.Add(() =>
        {
            if (SeatOf(player.slotId) is { } seat && seat.Player?.userName == player.userName)
            {
                seat.UpdateGold(player.chips, now);
            }
        });
    }

    private void ShowGold()
    {
        foreach (SeatPlayer player in Seating.Players)
        {
            SeatOf(player.slotId)!.UpdateGold(player.chips, Host.Now);
        }
    }
}
