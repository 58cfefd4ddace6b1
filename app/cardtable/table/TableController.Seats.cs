namespace Korval.CardTable;

/// <summary>Who sits where, and the Gold that his plate shows.</summary>
public abstract partial class TableController
{
    /// <summary>The seat of a slot, taken or not; none for a slot that this table does not have.</summary>
    protected Seat? SeatOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    /// <summary>Whoever sits there has been in the match from its beginning: hands and results are not told to a newcomer.</summary>
    protected bool HasBegun(int slot) => SeatOf(slot) != null && !deserted.Contains(slot);

    private void ShowSeats()
    {
        int places = Place.Seats;
        watching.Active = Seating.Watching;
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

    private void onSlotChanged(IncomingMessage message)
    {
        SeatPlayer player = SeatPlayer.ReadChange(message);
        bool satDown = player.userName.Length > 0, watched = Seating.Watching;
        if (Seating.InSlot(player.slotId)?.userName != player.userName) // else something about him has changed
        {
            PlaySound(satDown ? "join_table" : "door_close", SoundChannel.Interface);
        }

        Reseat(() =>
        {
            if (satDown)
            {
                Seating.Arrive(player);
                Seating.MySlot = player.userName == Session.nickname ? player.slotId : MySlot;
                TellGold(player);
                return;
            }

            if (Seating.Leave(player.slotId))
            {
                deserted.Add(player.slotId);
                SeatLeft(player.slotId);
            }

            Seating.MySlot = player.slotId == MySlot ? -1 : MySlot;
        });
        if (watched && !Seating.Watching && CurrentState is { } state)
        {
            StateEntered(state); // the others have done so before
        }

        if (Seating.Players.Count < 2)
        {
            countdown.Hide();
        }
    }

    private void onOwnerChanged(IncomingMessage message)
    {
        int owner = message.ReadByte(), before = OwnerSlot;
        Reseat(() => Seating.OwnerSlot = owner);
        if (OwnerDeals && owner != before && owner == MySlot)
        {
            Host.Get<AppUtil>().ShowMessage("Đến lượt bạn làm cái.");
        }
    }

    /// <summary>The owner plays against all others, with his own Gold.</summary>
    protected virtual bool OwnerDeals => false;

    // With the own slot, and at some tables with the owner, everybody's place on the screen changes.
    private void Reseat(Action change)
    {
        int[] before = SeatsOfSlots();
        change();
        bool moved = !before.SequenceEqual(SeatsOfSlots());
        if (moved)
        {
            StopClocks();
        }

        ShowSeats();
        ShowActs();
        if (moved)
        {
            SeatsMoved();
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
        if (isPlaying)
        {
            requestTableData();
        }
    }

    /// <summary>
    /// The lobby has heard of a new balance. The own one comes without a slot and means nobody while watching. It is true at
    /// once, but shown behind all that the table has still to show: it would give the result away.
    /// </summary>
    public virtual void balanceChanged(int slot, long chip, long man)
    {
        if (Seating.InSlot(slot < 0 ? MySlot : slot) is { } player)
        {
            player = player with { chips = chip, man = man };
            Seating.Renew(player);
            TellGold(player);
        }
    }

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
