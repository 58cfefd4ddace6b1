namespace Korval.CardTable;

/// <summary>The properties in which card tables differ, apart from the cards and bets.</summary>
public sealed record TableKind(CardGameInfo Game)
{
    /// <summary>The cards of the game; null if it has none.</summary>
    public CardDeck? Deck { get; init; } = CardDeck.Standard;

    /// <summary>The widths at which the cards are drawn. If empty, the usual widths of a hand and of played cards apply.</summary>
    public float[] CardWidths { get; init; } = [];

    /// <summary>True if the gong sounds when the match begins, false if it sounds at the end of the countdown.</summary>
    public bool PlaysGongOnMatchStart { get; init; }

    /// <summary>
    /// Whether the table's data contain the seconds until the next match. At other tables those seconds are meaningless, and the
    /// countdown starts only when the server sends an event.
    /// </summary>
    public bool HasCountdownInTableData { get; init; }

    /// <summary>Whether the table's owner is the banker, who plays against everybody else with their own Gold.</summary>
    public bool IsOwnerBanker { get; init; }

    /// <summary>Whether a turn without a duration is ignored. At other tables such a turn stops all clocks.</summary>
    public bool IgnoresUntimedTurns { get; init; }

    /// <summary>
    /// Whether a player has only one action per turn, so that each new clock is for a new action. At other tables the clock
    /// starts again after each action of the same turn.
    /// </summary>
    public bool HasOneActionPerTurn { get; init; }

    /// <summary>The sound for a player who has won Gold in a match.</summary>
    public string WinSound { get; init; } = "phom_win";

    /// <summary>Whether all coins fly to the first winner, even if there are several.</summary>
    public bool CoinsFlyToFirstWinner { get; init; }

    /// <summary>
    /// Whether the results stay on the table until the next match begins or the players change. At other tables they
    /// disappear after a few seconds.
    /// </summary>
    public bool KeepsResultsVisible { get; init; }

    /// <summary>Whether a player without enough Gold for the next match can stay and watch.</summary>
    public bool CanWatchWithoutGold { get; init; }
}

/// <summary>
/// The base of all card tables: seats and players, states and turns, the countdown to a match, leaving and chat. A game adds
/// its cards and bets. Each message is read completely before anything changes, so a truncated message changes nothing.
/// </summary>
public abstract partial class TableController(TableKind kind) : Component, ICardTable
{
    internal const string OwnTurnText = "Đến lượt bạn";

    // The nodes and controls of the table. TableLook assigns them.
    internal readonly Seat[] seats = new Seat[kind.Game.Seats];
    internal Picture room = null!, backArrow = null!;
    internal Node watchingNotice = null!, notice = null!, paymentLayer = null!, coinLayer = null!;
    internal Label tableSignLabel = null!, noticeText = null!;
    internal Badge unreadBadge = null!;
    internal Popup rules = null!;
    internal StartCountdown countdown = null!;
    internal LoadingIndicator loadingIndicator = null!;
    protected internal TableBanner banner = null!;
    protected internal Button back = null!;
    protected internal Node buttons = null!, flyingCardLayer = null!;

    private Turn turn = new(-1, 0, 0);
    private double turnStartTime;
    private Routine? retryRoutine;
    private int matchCount; // counts the matches at this table, to recognise replies that belong to an earlier match

    public CardGameInfo Game => kind.Game;
    protected SessionData Session => Host.Get<SessionData>();
    protected TableLocation Table => Session.table!;
    protected Seating Seating { get; init; } = new(kind.Game.Seats);

    /// <summary>
    /// Everything the server reports about the cards goes through this queue, so that it is shown in the right order.
    /// </summary>
    protected CardActionQueue Queue { get; } = new();

    /// <summary>Whether a match is running at the table, with or without the local player.</summary>
    public bool isPlaying { get; protected set; }

    public bool IsInMatch => (isPlaying && !HasResults && HasGoldAtStake) || HasPlacedBet;

    /// <summary>Whether the player can still win or lose Gold in the running match.</summary>
    protected virtual bool HasGoldAtStake => TakesPartInMatch(MySlot);

    /// <summary>The seat number of the player whose clock is running. Negative if no clock runs or if all players act at once.</summary>
    protected int CurrentTurnSlot => turn.Slot;

    /// <summary>Whether the running clock requires an action of the local player, alone or together with others.</summary>
    protected virtual bool IsOwnTurn => CurrentTurnSlot == MySlot;

    /// <summary>The local player's seat during their turn, otherwise null.</summary>
    internal Seat? OwnSeatDuringTurn => turn.Seconds >= 1 && MySlot >= 0 && IsOwnTurn ? SeatOf(MySlot) : null;

    protected int OwnerSlot => Seating.OwnerSlot;

    public IReadOnlyList<Seat> Seats => seats;

    /// <summary>The local player's seat number on the server; negative if they only watch.</summary>
    public int MySlot => Seating.MySlot;

    /// <summary>Whether the local player still has cards in the running match.</summary>
    protected abstract bool HasOwnCards { get; }

    /// <summary>The same as <see cref="HasOwnCards"/>, for classes that do not derive from this one.</summary>
    internal bool HasOwnHand => HasOwnCards;

    /// <summary>
    /// Reads the game's own part of a message, which contains either the whole table or the start of a match. Returns the action
    /// that shows this part.
    /// </summary>
    protected abstract Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately);

    protected override void OnCreated()
    {
        Node.Add(Queue);
        countdown.IsSilent = kind.PlaysGongOnMatchStart;
        countdown.Deck = Node.Find("deck");
        Host.Get<GameRegistry>().SetCurrentTable(this, UntilDestroyed);
        Session.LastDisconnectedTable = null; // the player is back at that table, or has joined another one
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

    /// <summary>Registers the handlers for the events of this game.</summary>
    protected abstract void ListenToGameEvents();

    /// <summary>Returns the picture behind the table. Its colour depends on the bet.</summary>
    protected virtual string GetRoomPicture() => Table.BetIndex switch
    {
        < 4 => "places/table-jade",
        < 8 => "places/table-blue",
        _ => "places/table-wine",
    };

    // ---- the whole table

    /// <summary>
    /// Requests the whole table. If the request fails, it is repeated until it succeeds; only the first failure shows a message.
    /// </summary>
    protected void requestTableData()
    {
        loadingIndicator.Show(states.Count == 0);
        RequestTable(hidesErrors: false);
    }

    private void RequestTable(bool hidesErrors)
    {
        retryRoutine?.Stop();
        this.Send(TableSnapshot.Request, onTableData, hidesErrors: hidesErrors, onFailed: () =>
        {
            if (!LeaveIfNotAtTable() && Host.Get<RequestSender>().Socket.IsConnected)
            {
                loadingIndicator.ShowRetry(states.Count == 0 ? requestTableData : null);
                retryRoutine = UntilDestroyed.After(3, () => RequestTable(hidesErrors: true));
            }
        });
    }

    private void onTableData(IncomingMessage message)
    {
        TableSnapshot table = TableSnapshot.Read(message);
        Action showBoard = ReadBoard(message, table.IsPlaying, immediately: true);

        // UpdateNewcomerStatus would mistake a player without cards for a newcomer.
        bool wasInMatch = isPlaying && TakesPartInMatch(MySlot) && table.MySlot == MySlot;

        states = table.States;
        FirstStateId = table.FirstStateId;
        isPlaying = table.IsPlaying;
        loadingIndicator.Show(false);
        StopTurn();
        ClearTable();
        pendingSeatChanges.Clear(); // the data that have just arrived are newer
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
            if (!wasInMatch)
            {
                UpdateNewcomerStatus(table);
            }

            if (table.Turn.Slot != Turn.CountdownSlot || kind.HasCountdownInTableData)
            {
                OnTurnReceived(table.Turn);
            }
        }

        EnterState(table.CurrentStateId);
        EndStateAfterOwnTurn();
        if (regQuit && !isPlaying)
        {
            backToTableList(); // the player wanted to leave after the match, which is over
        }
    }

    /// <summary>
    /// Whether to show the cards in the received data. A game returns false if only the result of the match still matters.
    /// </summary>
    protected virtual bool ShouldShowBoard(TableSnapshot table) => true;

    private void onStartMatch(IncomingMessage message)
    {
        TableSnapshot.SkipPoints(message);
        BeginMatch(ReadBoard(message, isMatchRunning: true, immediately: false));
    }

    /// <summary>Starts a match. Games also call this if a match has begun that the server has not announced.</summary>
    protected void BeginMatch(Action showBoard)
    {
        // The server may send the first turn before the start of the match.
        bool wasOwnTurnShown = SeatOf(MySlot)?.StatusTag.Text == OwnTurnText;
        (string? Name, long Money)[] unreadResults =
        [
            .. UnreadResults.Where(result => TakesPartInMatch(result.Slot))
                .Select(result => (Seating.FindBySlot(result.Slot)?.userName, result.Money)),
        ];
        isPlaying = false; // ends the previous match, so that seat changes that have waited for its results can be applied
        MarkResultsAsRead();
        isPlaying = true;
        matchCount++;
        back.Waiting = false; // the player may now have to finish the match, and needs the button to register to leave
        countdown.Hide();
        Host.Get<ICoins>().delCoins();
        ClearTable();
        if (wasOwnTurnShown)
        {
            ShowOwnTurn();
        }

        showBoard();
        missedResultsRoutine = UntilDestroyed.Run(ShowMissedResults(unreadResults));
        ShowClocks();
        ShowActions();
    }

    /// <summary>Removes the previous match from the table and stops everything that still belongs to it.</summary>
    private void ClearTable()
    {
        matchEndRoutine?.Stop();
        queueResultsRoutine?.Stop();
        missedResultsRoutine?.Stop();
        balanceDelayRoutine?.Stop();
        matchEndRoutine = null;
        nextMatchStartTime = null;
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

    /// <summary>Removes what the game has put on the table. Seats, banner and queue have already been cleared.</summary>
    protected abstract void ClearMatch();

    // ---- turns

    private void OnTurnReceived(Turn newTurn)
    {
        if (newTurn.Slot == Turn.CountdownSlot || newTurn.Seconds >= 1 || !kind.IgnoresUntimedTurns)
        {
            bool hadOwnClock = HasOwnClock;
            if (newTurn.Slot == Turn.CountdownSlot)
            {
                nextMatchStartTime = newTurn.Seconds >= 1 ? Host.Now + newTurn.Seconds : null;
            }

            ShowTurn(newTurn);
            EndStateAfterOwnTurn();
            if (HasOwnClock && (!hadOwnClock || kind.HasOneActionPerTurn))
            {
                Host.Input.BlockPresses(buttons); // the player may still be clicking for their previous turn
                ResumeState();
            }
        }
    }

    /// <summary>Shows whose turn it is, or starts the countdown to the next match.</summary>
    protected virtual void ShowTurn(Turn newTurn)
    {
        if (newTurn.Slot != MySlot)
        {
            HideOwnTurn();
        }

        if (newTurn.Slot == Turn.CountdownSlot)
        {
            if (newTurn.Seconds < 1)
            {
                if (countdown.IsRunning)
                {
                    countdown.Hide(); // the match has been called off
                }
            }
            else if (regQuit)
            {
                LeaveBeforeMatch();
            }
            else
            {
                countdown.Start(newTurn.Seconds);
            }
        }
        else
        {
            StopTurn();
            if (newTurn.Seconds >= 1)
            {
                turn = newTurn;
                turnStartTime = Host.Now - newTurn.ElapsedSeconds;
                countdown.Hide(); // this turn may arrive while the countdown is still running
                ShowClocks();
            }
        }
    }

    /// <summary>
    /// Plays a sound and shows at the player's seat that it is their turn. The text stays until somebody else's turn begins or
    /// the player has nothing more to do.
    /// </summary>
    protected void AnnounceOwnTurn()
    {
        PlaySound("set_turn", SoundChannel.Interface);
        ShowOwnTurn();
    }

    private void ShowOwnTurn() => SeatOf(MySlot)?.StatusTag.Show(OwnTurnText, TagColour.Gold);

    protected void HideOwnTurn()
    {
        if (SeatOf(MySlot)?.StatusTag is { Text: OwnTurnText } statusTag)
        {
            statusTag.Hide();
        }
    }

    /// <summary>
    /// Whether the running clock applies to the player with this seat number. Games in which all players act at once override this
    /// method, because the seat number of such a turn is -1.
    /// </summary>
    protected virtual bool HasClock(int slot) => slot == CurrentTurnSlot;

    // When a match has results, the clocks belong to the next match, in which all players take part.
    private bool IsClockRunning(int slot) => turn.Seconds >= 1 && HasClock(slot) && (HasResults || TakesPartInMatch(slot));

    private bool HasOwnClock => !Seating.IsWatching && IsClockRunning(MySlot);

    // Also called when a player sits down or changes seats while clocks are running. Their clock then shows the correct remaining time.
    protected void ShowClocks()
    {
        Seat[] seatsWithClock =
        [
            .. Seating.Players.Where(player => IsClockRunning(player.slotId)).Select(player => SeatOf(player.slotId)!),
        ];
        foreach (Seat seat in seats)
        {
            bool shouldHaveClock = seatsWithClock.Contains(seat);
            if (shouldHaveClock && !seat.HasClock)
            {
                seat.StartTurn(turn.Seconds, Host.Now - turnStartTime, isGlowing: seatsWithClock.Length == 1);
            }
            else if (!shouldHaveClock && seat.HasClock)
            {
                seat.StopTurn();
            }
        }
    }

    /// <summary>Freezes the clocks until the next turn.</summary>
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
