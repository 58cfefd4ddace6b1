namespace Korval.CardTable;

/// <summary>What tells one card table from another before any card is dealt.</summary>
/// <param name="Scene">Its scene, which is also what the table list knows it by.</param>
/// <param name="Title">Stands before the bet on the sign.</param>
/// <param name="BestHand">The command that names a player's best hand in this game.</param>
public sealed record TableKind(string Scene, string Title, string BestHand);

/// <summary>
/// What all card tables do alike: seats and their players, states and turns, the countdown to a match, leaving, talk. A
/// game adds its cards and bets. Every message is read to its end before anything changes.
/// </summary>
public abstract partial class TableController(TableKind kind, int seatCount) : Component, ICardTable
{
    private Seat[] seats = [];
    private Turn turn = new(-1, 0, 0);
    private double turnBegan;
    private Dictionary<int, TableState> states = [];

    protected TableKind Kind => kind;
    protected SessionData Session => Host.Get<SessionData>();
    protected Seating Seating { get; init; } = new(seatCount);
    protected StartCountdown Countdown { get; private set; } = null!;
    protected Banner Banner { get; private set; } = null!;

    /// <summary>A match runs at the table, with or without this player.</summary>
    public bool isPlaying { get; protected set; }

    public TableState? CurrentState { get; private set; }

    /// <summary>Whose clock runs; below 0 nobody's.</summary>
    protected int SlotOnTurn => turn.Slot;

    public IReadOnlyList<Seat> Seats => seats;

    /// <summary>The own place at the table; below 0 the player only watches.</summary>
    public int MySlot => Seating.MySlot;

    /// <summary>The player still has cards in the match that runs.</summary>
    protected abstract bool HoldsCards { get; }

    /// <summary>Reads what the game adds to the table's data and to the start of a match; the result lays it out.</summary>
    protected abstract Action ReadBoard(IncomingMessage message, bool playing, bool atOnce);

    protected override void OnCreated()
    {
        seats = [.. Enumerable.Range(0, Seating.Count).Select(seat => Node.Get<Seat>("seat" + seat))];
        (Countdown, Banner) = (Node.Get<StartCountdown>("countdown"), Node.Get<Banner>("banner"));
        Host.Get<GameRegistry>().Show(this, UntilDestroyed);
    }

    protected override void OnStart()
    {
        Session.bestHandCommand = kind.BestHand;
        Node.Get<Picture>("room").Name = ChooseRoom();
        Cards.Prepare(Host);
        SetUpButtons();
        ShowBet();

        this.Listen("SLOT_IN_TABLE_CHANGED", onSlotChanged);
        this.Listen("OWNER_CHANGED", onOwnerChanged);
        this.Listen("SET_TURN", message => ShowTurn(Turn.Read(message)));
        this.Listen("ENTER_STATE", onEnterState);
        this.Listen("START_MATCH", onStartMatch);
        this.Listen("KICK_PLAYER", onKickPlayer);
        ListenToGame();
        requestTableData();
    }

    /// <summary>The events that only this game has.</summary>
    protected abstract void ListenToGame();

    /// <summary>The picture behind the table: the player sits down at the colour that he chose in the list.</summary>
    protected virtual string ChooseRoom() => Session.tableLevel switch { < 4 => "places/table-jade", < 8 => "places/table-blue", _ => "places/table-wine" };

    // ---- the whole table

    /// <summary>Asks for all that is to be seen, and again after a refusal: without it there is no table.</summary>
    protected void requestTableData() => this.Send(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString(""), onTableData, lost: () =>
    {
        if (!LeaveIfPutOut() && Host.Get<RequestSender>().Socket.IsConnected)
        {
            UntilDestroyed.After(3, requestTableData);
        }
    });

    private void onTableData(IncomingMessage message)
    {
        TableSnapshot table = TableSnapshot.Read(message);
        Action showBoard = ReadBoard(message, table.Playing, atOnce: true);

        states = table.States;
        isPlaying = table.Playing;
        StopTurn();
        Seating.Clear();
        Seating.MySlot = table.MySlot;
        foreach (SeatPlayer player in table.Players)
        {
            Seating.Arrive(player);
        }

        ShowSeats();
        ShowTurn(table.Turn);
        EnterState(table.CurrentState);
        ClearMatch();
        showBoard();
    }

    private void onStartMatch(IncomingMessage message)
    {
        TableSnapshot.SkipPoints(message);
        Action showBoard = ReadBoard(message, playing: true, atOnce: false);
        isPlaying = true;
        Countdown.Hide();
        ClearMatch();
        showBoard();
    }

    /// <summary>Takes away all that is left of the match before, and stops what was still to clear it.</summary>
    protected abstract void ClearMatch();

    // ---- seats

    /// <summary>The seat of a slot, taken or not; none for a slot that this table does not have.</summary>
    protected Seat? SeatOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? seats[seat] : null;

    private void ShowSeats()
    {
        Node.Find("watching")!.Active = Seating.Watching;
        for (int i = 0; i < seats.Length; i++)
        {
            if (Seating.AtSeat(i) is { } player)
            {
                seats[i].Show(player, isOwn: player.slotId == MySlot);
                seats[i].IsOwner = player.slotId == Seating.OwnerSlot;
            }
            else
            {
                seats[i].Clear();
            }
        }
    }

    private void onSlotChanged(IncomingMessage message)
    {
        SeatPlayer player = SeatPlayer.ReadChange(message);
        bool satDown = player.userName.Length > 0;
        Host.Sounds.Play(satDown ? "join_table" : "door_close", SoundChannel.Interface);
        if (satDown)
        {
            Seating.Arrive(player);
        }
        else if (Seating.Leave(player.slotId))
        {
            SeatLeft(player.slotId);
        }

        if (satDown && player.userName == Session.nickname)
        {
            MoveTo(player.slotId);
        }
        else if (!satDown && player.slotId == MySlot)
        {
            MoveTo(-1);
        }

        ShowSeats();
        if (Seating.Players.Count < 2)
        {
            Countdown.Hide();
        }
    }

    // With the own slot everybody's place on the screen changes.
    private void MoveTo(int mySlot)
    {
        if (mySlot != MySlot)
        {
            Turn now = turn with { Elapsed = turn.Elapsed + (int)(Host.Now - turnBegan) };
            StopTurn();
            Seating.MySlot = mySlot;
            ShowTurn(now);
            ShowActs();
            SeatsMoved();
        }
    }

    /// <summary>A player has gone; his cards may have to go with him.</summary>
    protected virtual void SeatLeft(int slot) { }

    /// <summary>What lies at the seats has to follow the players.</summary>
    protected virtual void SeatsMoved() { }

    private void onOwnerChanged(IncomingMessage message)
    {
        Seating.OwnerSlot = message.ReadByte();
        ShowSeats();
    }

    /// <summary>The lobby has heard of a new balance. The own one comes without a slot and means nobody while watching.</summary>
    public void balanceChanged(int slot, long chip, long man)
    {
        if (Seating.InSlot(slot < 0 ? MySlot : slot) is { } player)
        {
            Seating.Renew(player with { chips = chip, man = man });
            SeatOf(player.slotId)?.ShowMoney(chip);
        }
    }

    // ---- turns and states

    /// <summary>Shows whose turn it is, or counts down to the match.</summary>
    protected virtual void ShowTurn(Turn next)
    {
        if (next.Slot == -2)
        {
            if (next.Seconds < 1)
            {
                Countdown.Stop();
            }
            else
            {
                Countdown.Start(next.Seconds);
            }
        }
        else if (next.Seconds >= 1 && SeatOf(next.Slot) is { } seat)
        {
            StopTurn();
            (turn, turnBegan) = (next, Host.Now);
            seat.StartTurn(next.Seconds, next.Elapsed);
        }
    }

    protected void StopTurn()
    {
        SeatOf(turn.Slot)?.StopTurn();
        turn = new(-1, 0, 0);
    }

    private void onEnterState(IncomingMessage message) => EnterState(message.ReadByte());

    private void EnterState(int id)
    {
        if (!states.TryGetValue(id, out TableState? state))
        {
            return;
        }

        CurrentState = state;
        ShowActs();
        if (!Seating.Watching)
        {
            StateEntered(state);
        }
    }

    // Who only watches has nothing to do.
    private void ShowActs()
    {
        string state = Seating.Watching ? "" : CurrentState?.name ?? "";
        foreach (ShownIn part in Node.All<ShownIn>(hiddenToo: true).ToArray())
        {
            part.Enter(state);
        }
    }

    /// <summary>The player finds himself in a state of the table.</summary>
    protected virtual void StateEntered(TableState state) { }
}
