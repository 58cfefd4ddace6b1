namespace Korval.CardTable;

/// <summary>The players at their seats, and the Gold on their name plates.</summary>
public abstract partial class TableController
{
    // The seat numbers at which the player has changed during the match. The new player waits for the next match.
    private readonly HashSet<int> newcomerSlots = [];

    private readonly Queue<Action> pendingSeatChanges = []; // seat changes that wait until the players have read the results

    /// <summary>
    /// Returns the seat on the screen for a seat number of the server, even if nobody sits there. Null if the table has no such
    /// seat.
    /// </summary>
    protected Seat? SeatOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    /// <summary>
    /// Whether the player with this seat number has taken part in the running match from its beginning. The cards, clocks and
    /// results of the match do not apply to a player who sat down later.
    /// </summary>
    protected bool TakesPartInMatch(int slot) => SeatOf(slot) != null && !newcomerSlots.Contains(slot);

    /// <summary>
    /// Called when a player who sat down late has bet, which means that the server has let them join the running match.
    /// </summary>
    protected void AddToMatch(int slot)
    {
        if (!HasResults && newcomerSlots.Remove(slot))
        {
            UpdateWatchingNotice();
            ShowClocks();
        }
    }

    /// <summary>
    /// Whether a match is running, even if the local player only watches. Some games also return true while cards or bets lie at
    /// the seats.
    /// </summary>
    protected virtual bool IsMatchRunning => isPlaying;

    /// <summary>
    /// Whether the local player's cards or bet show that they take part in the match. A player who has already played all cards is
    /// recognised by the table's state instead.
    /// </summary>
    protected virtual bool IsDealtIn => HasOwnCards || HasPlacedBet;

    /// <summary>
    /// Adds face-down hands for the other players, because the server may leave out hands that nobody can see. All of them
    /// have the same number of cards.
    /// </summary>
    protected IReadOnlyList<CardGroup> AddHiddenHands(IReadOnlyList<CardGroup> board, int cardCount)
    {
        const int HandKind = 1;
        if (!isPlaying || board.Any(group => group.Kind == HandKind && group.Slot >= 0 && group.Slot != MySlot))
        {
            return board;
        }

        IEnumerable<SeatPlayer> otherPlayers = Seating.Players.Where(player => player.slotId != MySlot);
        return [.. board, .. otherPlayers.Select(player => new CardGroup(player.slotId, HandKind, cardCount, null))];
    }

    // Marks the local player as a newcomer if they took a free seat during a running match. Newcomers wait for the next match.
    private void UpdateNewcomerStatus(TableSnapshot table)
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
        int seatCount = Table.Seats;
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
                seats[i].Clear(isFree: Seating.Players.Count < seatCount && Seating.SlotAt(i) < seatCount);
            }
        }

        ShowClocks();
    }

    // The results are shown at the seats of their players. While results are being read, no player may appear at another seat.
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

    /// <summary>Marks the results as read and applies the seat changes that were queued until now.</summary>
    protected void MarkResultsAsRead()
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
        const double ReplacementSeconds = 0.1; // if another player takes the seat, the server reports it within this time
        int slot = player.slotId;
        bool hasSatDown = player.userName.Length > 0;
        bool wasWatching = Seating.IsWatching;
        bool isOtherPlayer = Seating.FindBySlot(slot)?.userName != player.userName; // otherwise only the player's data have changed
        if (isOtherPlayer)
        {
            PlaySound(hasSatDown ? "join_table" : "door_close", SoundChannel.Interface);
        }

        ApplySeatingChange(() =>
        {
            if (isOtherPlayer)
            {
                VacateSlot(slot); // another player may already sit there
            }

            if (hasSatDown)
            {
                Seating.AddPlayer(player);
                Seating.MySlot = player.userName == Session.nickname ? slot : MySlot;
                QueueGoldUpdate(player);
            }
        });
        havePlayersChanged |= isOtherPlayer;
        bool isOldResultShown = HasResults && !isPlaying && matchEndRoutine == null && UnreadResults.Count == 0;
        if (isOtherPlayer && isOldResultShown)
        {
            ClearTable(); // otherwise the old result would appear at the new player's seat
        }

        if (wasWatching && !Seating.IsWatching && CurrentState is { } state)
        {
            OnStateEntered(state); // as a spectator, the player did not enter the current state of the table
        }

        UntilDestroyed.After(ReplacementSeconds, () =>
        {
            if (Seating.Players.Count < 2)
            {
                OnPlayerAlone();
            }
        });
    }

    /// <summary>Called when the player is alone at the table, so that no match can begin.</summary>
    protected virtual void OnPlayerAlone() => countdown.Hide();

    private void VacateSlot(int slot)
    {
        if (IsMatchRunning || HasResults)
        {
            newcomerSlots.Add(slot); // applies to the player who leaves and to everybody who takes the seat during this match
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
        ApplyOrQueueSeatChange(movesSeats: Seating.FixedOwnerSeat != null && owner != OwnerSlot, () => ChangeOwner(owner));
    }

    private void ChangeOwner(int owner)
    {
        int previousOwner = OwnerSlot;
        ApplySeatingChange(() => Seating.OwnerSlot = owner);
        if (kind.IsOwnerBanker && owner != previousOwner && owner == MySlot)
        {
            Host.Get<AppUtil>().ShowMessage("Đến lượt bạn làm cái.");
        }
    }

    // When the local player's seat number changes, all players can appear at other seats. At some tables, a new owner has the same
    // effect.
    private void ApplySeatingChange(Action change)
    {
        int[] previousSeating = GetSeatingState();
        (string Name, TextTag.TagContent Status)[] statusTags =
            [.. Seating.Players.Select(player => (player.userName, SeatOf(player.slotId)!.StatusTag.CurrentContent))];
        change();
        bool haveSeatsMoved = !previousSeating.SequenceEqual(GetSeatingState());
        if (haveSeatsMoved)
        {
            StopClocks();
            MoveStatusTags(statusTags);
        }

        ShowSeats();
        ShowActions();
        if (haveSeatsMoved)
        {
            if (HasResults && !isPlaying)
            {
                ClearTable(); // the remaining results would appear at the seats of other players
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

        foreach ((string name, TextTag.TagContent content) in statusTags)
        {
            if (Seating.FindByName(name) is { } player)
            {
                SeatOf(player.slotId)!.StatusTag.Restore(content);
            }
        }
    }

    private int[] GetSeatingState() => [Seating.IsWatching ? -1 : 0, .. Enumerable.Range(0, Seating.Count).Select(Seating.SeatOfSlot)];

    /// <summary>Called when a player has left. The game removes their cards if necessary.</summary>
    protected virtual void OnPlayerLeft(int slot) { }

    /// <summary>
    /// Called when players appear at other seats, so that their cards and bets have to move, too. During a match the whole table is
    /// requested again, unless the game overrides this method with a quicker way.
    /// </summary>
    protected virtual void OnSeatsMoved()
    {
        if (IsMatchRunning)
        {
            requestTableData();
        }
    }

    /// <summary>
    /// Called when a player's balance has changed. A negative seat number means the local player; this event is ignored while they
    /// only watch. The balance is shown only after all queued card actions, because it could reveal the winner.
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
        double receivedTime = Host.Now;
        Queue.Add(() =>
        {
            if (SeatOf(player.slotId) is { } seat && seat.Player?.userName == player.userName)
            {
                seat.UpdateGold(player.chips, receivedTime);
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
