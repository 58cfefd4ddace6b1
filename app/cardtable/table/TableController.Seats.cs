namespace Korval.CardTable;

/// <summary>Who sits where, and the Gold that his plate shows.</summary>
public abstract partial class TableController
{
    private readonly HashSet<int> newcomers = []; // slots that have changed hands in the match: whoever sits there waits for the next one
    private readonly Queue<Action> seatNews = []; // waits until the results have been read

    /// <summary>The seat of a slot, taken or not; none for a slot that this table does not have.</summary>
    protected Seat? SeatOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    /// <summary>Whoever sits there has been in the match from its beginning: hands, clocks and results are not those of a newcomer.</summary>
    protected bool HasBegun(int slot) => SeatOf(slot) != null && !newcomers.Contains(slot);

    /// <summary>He has bet in the match that runs: the server has let him in, though he has come late.</summary>
    protected void LetIn(int slot)
    {
        if (!HasResults && newcomers.Remove(slot))
        {
            ShowWatching();
            ShowClocks();
        }
    }

    /// <summary>A match runs, for whomever: what lies at the seats belongs to their players.</summary>
    protected virtual bool IsUnderWay => isPlaying;

    /// <summary>What lies before the player says that he is in the match. Without it, as after his last card, his state does.</summary>
    protected virtual bool IsDealtIn => HoldsCards || HasStaked;

    /// <summary>Cards that nobody sees need not be told: where no other hand is, all hold as many.</summary>
    protected IReadOnlyList<CardGroup> WithAllHands(IReadOnlyList<CardGroup> board, int cards)
    {
        const int Hand = 1;
        return !isPlaying || board.Any(group => group.Kind == Hand && group.Slot >= 0 && group.Slot != MySlot)
            ? board
            : [.. board, .. Seating.Players.Where(player => player.slotId != MySlot).Select(player => new CardGroup(player.slotId, Hand, cards, null))];
    }

    // He can have got a free seat in the middle of a match.
    private void CheckOwnPart(TableSnapshot table)
    {
        if (IsUnderWay && table is { MySlot: >= 0, CurrentState: 0 or 1 })
        {
            newcomers.Add(MySlot);
            if (IsDealtIn)
            {
                newcomers.Remove(MySlot);
            }

            ShowWatching();
        }
    }

    private void ShowWatching() => watching.Active = Seating.Watching || (IsUnderWay && newcomers.Contains(MySlot));

    private void ShowSeats()
    {
        int places = Place.Seats;
        ShowWatching();
        for (int i = 0; i < seats.Length; i++)
        {
            if (Seating.AtSeat(i) is { } player)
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
    protected void HearOfSeats(bool turnsThem, Action change)
    {
        if (seatNews.Count > 0 || (turnsThem && Unread.Count > 0))
        {
            seatNews.Enqueue(change);
        }
        else
        {
            change();
        }
    }

    /// <summary>Nobody misses anything any more if the seats turn.</summary>
    protected void ResultsAreRead()
    {
        Unread = [];
        while (seatNews.TryDequeue(out Action? change))
        {
            change();
        }
    }

    private void onSlotChanged(IncomingMessage message)
    {
        SeatPlayer player = SeatPlayer.ReadChange(message);
        bool isOwn = player.userName == Session.nickname;
        HearOfSeats(turnsThem: isOwn != (player.slotId == MySlot), () => ChangeSeat(player));
    }

    private void ChangeSeat(SeatPlayer player)
    {
        const double Replaced = 0.1; // by then another one has sat down, if he comes in his place
        int slot = player.slotId;
        bool satDown = player.userName.Length > 0, watched = Seating.Watching;
        bool isNews = Seating.InSlot(slot)?.userName != player.userName; // else something about him has changed
        if (isNews)
        {
            PlaySound(satDown ? "join_table" : "door_close", SoundChannel.Interface);
        }

        Reseat(() =>
        {
            if (isNews)
            {
                Empty(slot); // the next one can sit there already
            }

            if (satDown)
            {
                Seating.Arrive(player);
                Seating.MySlot = player.userName == Session.nickname ? slot : MySlot;
                TellGold(player);
            }
        });
        othersSitHere |= isNews;
        if (isNews && HasResults && !isPlaying && ending == null && Unread.Count == 0)
        {
            ClearTable(); // they have been read, and would be told of somebody else
        }

        if (watched && !Seating.Watching && CurrentState is { } state)
        {
            StateEntered(state); // the others have done so before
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

    private void Empty(int slot)
    {
        if (IsUnderWay || HasResults)
        {
            newcomers.Add(slot); // he and whoever comes after him
        }

        if (Seating.Leave(slot))
        {
            SeatLeft(slot);
            SeatOf(slot)!.Clear();
        }

        Seating.MySlot = slot == MySlot ? -1 : MySlot;
    }

    private void onOwnerChanged(IncomingMessage message)
    {
        int owner = message.ReadByte();
        HearOfSeats(turnsThem: Seating.OwnerSeat != null && owner != OwnerSlot, () => ChangeOwner(owner));
    }

    private void ChangeOwner(int owner)
    {
        int before = OwnerSlot;
        Reseat(() => Seating.OwnerSlot = owner);
        if (kind.OwnerDeals && owner != before && owner == MySlot)
        {
            Host.Get<AppUtil>().ShowMessage("Đến lượt bạn làm cái.");
        }
    }

    // With the own slot, and at some tables with the owner, everybody's place on the screen changes.
    private void Reseat(Action change)
    {
        int[] before = SeatsOfSlots();
        (string Name, Tag.Word Word)[] said = [.. Seating.Players.Select(player => (player.userName, SeatOf(player.slotId)!.Word.Said))];
        change();
        bool moved = !before.SequenceEqual(SeatsOfSlots());
        if (moved)
        {
            StopClocks();
            MoveWords(said);
        }

        ShowSeats();
        ShowActs();
        if (moved)
        {
            if (HasResults && !isPlaying)
            {
                ClearTable(); // what still lies there would be told of somebody else
            }

            SeatsMoved();
        }
    }

    private void MoveWords((string Name, Tag.Word Word)[] said)
    {
        foreach (Seat seat in seats)
        {
            seat.Word.Hide();
            seat.HideChange();
        }

        foreach ((string name, Tag.Word word) in said)
        {
            if (Seating.Named(name) is { } player)
            {
                SeatOf(player.slotId)!.Word.Repeat(word);
            }
        }
    }

    private int[] SeatsOfSlots() => [Seating.Watching ? -1 : 0, .. Enumerable.Range(0, Seating.Count).Select(Seating.SeatOfSlot)];

    /// <summary>A player has gone; his cards may have to go with him.</summary>
    protected virtual void SeatLeft(int slot) { }

    /// <summary>
    /// What lies at the seats has to follow the players. In a match the whole table is asked for again, unless the game knows
    /// a shorter way.
    /// </summary>
    protected virtual void SeatsMoved()
    {
        if (IsUnderWay)
        {
            requestTableData();
        }
    }

    /// <summary>
    /// The lobby has heard of a new balance. The own one comes without a slot and means nobody while watching. It is true at
    /// once, but shown behind all that the table has still to show: it would give the result away.
    /// </summary>
    public virtual void balanceChanged(int slot, long chip, long man) => HearOfSeats(turnsThem: false, () =>
    {
        if (Seating.InSlot(slot < 0 ? MySlot : slot) is { } player)
        {
            player = player with { chips = chip, man = man };
            Seating.Renew(player);
            TellGold(player);
        }
    });

    private void TellGold(SeatPlayer player)
    {
        double now = Host.Now;
        Queue.Add(() =>
        {
            if (SeatOf(player.slotId) is { } seat && seat.Player?.userName == player.userName)
            {
                seat.ShowMoney(player.chips, now);
            }
        });
    }

    private void ShowGold()
    {
        foreach (SeatPlayer player in Seating.Players)
        {
            SeatOf(player.slotId)!.ShowMoney(player.chips, Host.Now);
        }
    }
}
