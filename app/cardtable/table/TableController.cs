namespace Korval.CardTable;

/// <summary>What tells one card table from another before any card is dealt.</summary>
public sealed record TableKind(CardGameInfo Game)
{
    /// <summary>Its cards; none at a table without any.</summary>
    public CardDeck? Deck { get; init; } = CardDeck.Standard;

    /// <summary>The widths in which they are seen, where they are not those of a hand and a play.</summary>
    public float[] CardWidths { get; init; } = [];

    /// <summary>The gong sounds when the match begins, not at the end of the countdown.</summary>
    public bool PlaysGongOnMatchStart { get; init; }

    /// <summary>The table's data tell the seconds until the next match. Elsewhere only an event does, and these mean nothing.</summary>
    public bool HasCountdownInData { get; init; }

    /// <summary>The owner plays against all others, with his own Gold.</summary>
    public bool IsOwnerBanker { get; init; }

    /// <summary>A turn without any time means nothing: the clock that runs goes on. Elsewhere it ends all clocks.</summary>
    public bool IgnoresUntimedTurns { get; init; }

    /// <summary>Each clock of a player is that of another act. Elsewhere he can do several things on his turn, and it starts again for each.</summary>
    public bool HasOneActionPerTurn { get; init; }

    /// <summary>What the player hears when the match has brought him money.</summary>
    public string WinSound { get; init; } = "phom_win";

    /// <summary>All coins fly to the first winner, whoever else has won.</summary>
    public bool CoinsFlyToFirstWinner { get; init; }

    /// <summary>The results stay until the next match, or until other players sit at the table; else it is clear before.</summary>
    public bool KeepsResults { get; init; }

    /// <summary>Who cannot pay the next hand may stay and watch.</summary>
    public bool CanWatchWithoutGold { get; init; }
}

/// <summary>
/// What all card tables do alike: seats and their players, states and turns, the countdown to a match, leaving, talk. A
/// game adds its cards and bets. Every message is read to its end before anything changes.
/// </summary>
public abstract partial class TableController(TableKind kind) : Component, ICardTable
{
    internal const string OwnTurnText = "Đến lượt bạn";

    // Its parts, filled in by the look that all tables share.
    internal readonly Seat[] seats = new Seat[kind.Game.Seats];
    internal Picture room = null!, backArrow = null!;
    internal Node watchingNotice = null!, notice = null!, paymentLayer = null!, coinLayer = null!;
    internal Label signLabel = null!, noticeText = null!;
    internal Badge unreadBadge = null!;
    internal Popup rules = null!;
    internal StartCountdown countdown = null!;
    internal LoadingIndicator loadingIndicator = null!;
    protected internal Banner banner = null!;
    protected internal Button back = null!;
    protected internal Node buttons = null!, flyingCardLayer = null!;

    private Turn turn = new(-1, 0, 0);
    private double turnStartTime;
    private Routine? retryRoutine;
    private int matchCount; // begun at this table: what was asked for in one means nothing in the next

    public CardGameInfo Game => kind.Game;
    protected SessionData Session => Host.Get<SessionData>();
    protected TableLocation Table => Session.table!;
    protected Seating Seating { get; init; } = new(kind.Game.Seats);

    /// <summary>Whatever the server tells of the cards goes through it, so that nothing overtakes anything.</summary>
    protected CardActionQueue Queue { get; } = new();

    /// <summary>A match runs at the table, with or without this player.</summary>
    public bool isPlaying { get; protected set; }

    public bool IsInMatch => (isPlaying && !HasResults && CanWinOrLose) || HasStaked;

    /// <summary>He has a part in the match that runs, which he can still win or lose by.</summary>
    protected virtual bool CanWinOrLose => TakesPartInMatch(MySlot);

    /// <summary>Whose clock runs; below 0 that of nobody or of all.</summary>
    protected int SlotOnTurn => turn.Slot;

    /// <summary>The clock that runs wants something from the player. It can be his alone, or that of several.</summary>
    protected virtual bool IsOnTurn => SlotOnTurn == MySlot;

    /// <summary>The own seat while the player is on turn.</summary>
    internal Seat? SeatOnTurn => turn.Seconds >= 1 && MySlot >= 0 && IsOnTurn ? SeatOf(MySlot) : null;

    protected int OwnerSlot => Seating.OwnerSlot;

    public IReadOnlyList<Seat> Seats => seats;

    /// <summary>The own place at the table; below 0 the player only watches.</summary>
    public int MySlot => Seating.MySlot;

    /// <summary>The player still has cards in the match that runs.</summary>
    protected abstract bool HoldsCards { get; }

    internal bool HasHand => HoldsCards;

    /// <summary>Reads what the game adds to the table's data and to the start of a match; the result lays it out.</summary>
    protected abstract Action ReadBoard(IncomingMessage message, bool playing, bool immediately);

    protected override void OnCreated()
    {
        Node.Add(Queue);
        countdown.IsSilent = kind.PlaysGongOnMatchStart;
        countdown.Deck = Node.Find("deck");
        Host.Get<GameRegistry>().Show(this, UntilDestroyed);
        Session.LastDisconnectedTable = null; // he is back, or has gone on to another table
    }

    protected override void OnStart()
    {
        room.Name = GetRoomPicture();
        kind.Deck?.PreparePictures(Host, kind.CardWidths);
        SetUpButtons();
        ShowBet();

        this.Listen("SLOT_IN_TABLE_CHANGED", onSlotChanged);
        this.Listen("OWNER_CHANGED", onOwnerChanged);
        this.Listen("SET_TURN", message => OnTurnReceived(Turn.Read(message)));
        this.Listen("ENTER_STATE", onEnterState);
        this.Listen("START_MATCH", onStartMatch);
        this.Listen("KICK_PLAYER", onKickPlayer);
        ListenToGameEvents();
        this.RefreshAfterResume(requestTableData);
        requestTableData();
    }

    /// <summary>The events that only this game has.</summary>
    protected abstract void ListenToGameEvents();

    /// <summary>The picture behind the table: the player sits down at the colour that he chose in the list.</summary>
    protected virtual string GetRoomPicture() => Table.BetIndex switch { < 4 => "places/table-jade", < 8 => "places/table-blue", _ => "places/table-wine" };

    // ---- the whole table

    /// <summary>Asks for all that is to be seen, and again after a refusal, which is told once: without it there is no table.</summary>
    protected void requestTableData()
    {
        loadingIndicator.Show(states.Count == 0);
        RequestTable(quiet: false);
    }

    private void RequestTable(bool quiet)
    {
        retryRoutine?.Stop();
        this.Send(TableSnapshot.Request, onTableData, hidesErrors: quiet, onFailed: () =>
        {
            if (!LeaveIfNotAtTable() && Host.Get<RequestSender>().Socket.IsConnected)
            {
                loadingIndicator.ShowRetry(states.Count == 0 ? requestTableData : null);
                retryRoutine = UntilDestroyed.After(3, () => RequestTable(quiet: true));
            }
        });
    }

    private void onTableData(IncomingMessage message)
    {
        TableSnapshot table = TableSnapshot.Read(message);
        Action showBoard = ReadBoard(message, table.IsPlaying, immediately: true);
        bool hasBegun = isPlaying && TakesPartInMatch(MySlot) && table.MySlot == MySlot; // a match of which he may have nothing left to show

        (states, FirstStateId) = (table.States, table.FirstStateId);
        isPlaying = table.IsPlaying;
        loadingIndicator.Show(false);
        StopTurn();
        ClearTable();
        pendingSeatChanges.Clear(); // these are newer
        Seating.Clear();
        Seating.MySlot = table.MySlot;
        foreach (SeatPlayer player in table.Players)
        {
            Seating.AddPlayer(player);
        }

        ShowSeats();
        ShowGold();
        if (ShouldShowBoard(table))
        {
            showBoard();
            if (!hasBegun)
            {
                CheckIfNewcomer(table);
            }

            if (table.Turn.Slot != -2 || kind.HasCountdownInData)
            {
                OnTurnReceived(table.Turn);
            }
        }

        EnterState(table.CurrentStateId);
        EndStateOfPastTurn();
        if (regQuit && !isPlaying)
        {
            backToTableList(); // the match has ended for him, whatever was still to be seen of it
        }
    }

    /// <summary>Who comes when the cards no longer matter only sees what comes of them.</summary>
    protected virtual bool ShouldShowBoard(TableSnapshot table) => true;

    private void onStartMatch(IncomingMessage message)
    {
        TableSnapshot.SkipPoints(message);
        BeginMatch(ReadBoard(message, playing: true, immediately: false));
    }

    /// <summary>A match begins, whether the server says so or not.</summary>
    protected void BeginMatch(Action showBoard)
    {
        bool isCalled = SeatOf(MySlot)?.StatusTag.Text == OwnTurnText; // the first turn can be told before the match
        (string? Name, long Money)[] unread = [.. UnreadResults.Where(result => TakesPartInMatch(result.Slot)).Select(result => (Seating.FindBySlot(result.Slot)?.userName, result.Money))];
        isPlaying = false; // the last one: now the seats can turn
        EndResultReading();
        isPlaying = true;
        matchCount++;
        back.Waiting = false; // the match may keep him: then he can sign up to leave
        countdown.Hide();
        Host.Get<ICoins>().delCoins();
        ClearTable();
        if (isCalled)
        {
            ShowOwnTurn();
        }

        showBoard();
        missedResultsRoutine = UntilDestroyed.Run(ShowMissedResults(unread));
        ShowClocks();
        ShowActions();
    }

    /// <summary>Nothing is left of the match before, nor anything that was still to happen in it.</summary>
    private void ClearTable()
    {
        endRoutine?.Stop();
        last?.Stop();
        missedResultsRoutine?.Stop();
        balanceDelayRoutine?.Stop();
        (endRoutine, nextMatchStartTime) = (null, null);
        UnreadResults = [];
        HasResults = false;
        newcomerSlots.Clear();
        UpdateWatchingNotice();
        Queue.Clear();
        banner.Hide();
        foreach (Seat seat in seats)
        {
            seat.HideResult();
        }

        ShowGold();
        ClearMatch();
    }

    /// <summary>Takes away what the game has laid on the table; seats, banner and queue are clear already.</summary>
    protected abstract void ClearMatch();

    // ---- turns

    private void OnTurnReceived(Turn next)
    {
        if (next.Slot == -2 || next.Seconds >= 1 || !kind.IgnoresUntimedTurns)
        {
            bool ran = HasOwnClock;
            nextMatchStartTime = next.Slot != -2 ? nextMatchStartTime : next.Seconds >= 1 ? Host.Now + next.Seconds : null;
            ShowTurn(next);
            EndStateOfPastTurn();
            if (HasOwnClock && (!ran || kind.HasOneActionPerTurn))
            {
                Host.Input.BlockPresses(buttons); // what he still presses is meant for his last turn
                ResumeState();
            }
        }
    }

    /// <summary>Shows whose turn it is, or counts down to the match.</summary>
    protected virtual void ShowTurn(Turn next)
    {
        if (next.Slot != MySlot)
        {
            HideOwnTurn();
        }

        if (next.Slot == -2)
        {
            if (next.Seconds < 1)
            {
                if (countdown.IsRunning)
                {
                    countdown.Hide(); // the match is called off
                }
            }
            else if (regQuit)
            {
                LeaveBeforeMatch();
            }
            else
            {
                countdown.Start(next.Seconds);
            }
        }
        else
        {
            StopTurn();
            if (next.Seconds >= 1)
            {
                (turn, turnStartTime) = (next, Host.Now - next.ElapsedSeconds);
                countdown.Hide(); // it was told late, or this turn early
                ShowClocks();
            }
        }
    }

    /// <summary>The player hears that it is his turn, and reads it at his seat until another one's begins or he has nothing more to do.</summary>
    protected void AnnounceOwnTurn()
    {
        PlaySound("set_turn", SoundChannel.Interface);
        ShowOwnTurn();
    }

    private void ShowOwnTurn() => SeatOf(MySlot)?.StatusTag.Show(OwnTurnText, TagColour.Gold);

    protected void HideOwnTurn()
    {
        if (SeatOf(MySlot)?.StatusTag is { Text: OwnTurnText } word)
        {
            word.Hide();
        }
    }

    /// <summary>Whether the clock that runs is a player's too. Where all act at once, -1 is everybody's.</summary>
    protected virtual bool HasClock(int slot) => slot == SlotOnTurn;

    // Once there are results the clocks are those of the next match, and everybody is in that.
    private bool IsClockRunning(int slot) => turn.Seconds >= 1 && HasClock(slot) && (HasResults || TakesPartInMatch(slot));

    private bool HasOwnClock => !Seating.IsWatching && IsClockRunning(MySlot);

    // Who sits down while clocks run, or changes his seat, finds his own where it stands by then.
    protected void ShowClocks()
    {
        Seat[] running = [.. Seating.Players.Where(player => IsClockRunning(player.slotId)).Select(player => SeatOf(player.slotId)!)];
        foreach (Seat seat in seats)
        {
            bool runs = running.Contains(seat);
            if (runs && !seat.HasClock)
            {
                seat.StartTurn(turn.Seconds, Host.Now - turnStartTime, isGlowing: running.Length == 1);
            }
            else if (!runs && seat.HasClock)
            {
                seat.StopTurn();
            }
        }
    }

    /// <summary>The time that is shown stands still until the next turn.</summary>
    protected void PauseClocks()
    {
        foreach (Seat seat in seats)
        {
            seat.PauseTurn();
        }
    }

    private void StopClocks()
    {
        foreach (Seat seat in seats)
        {
            seat.StopTurn();
        }
    }

    protected void StopTurn()
    {
        StopClocks();
        turn = new(-1, 0, 0);
    }
}
