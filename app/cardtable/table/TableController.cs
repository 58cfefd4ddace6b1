namespace Korval.CardTable;

/// <summary>
/// The base of all card tables. It receives what the server reports about players, matches, turns and states, and passes it on to the parts
/// of the table. A game adds its cards and bets by overriding the members below. Each message is read completely before anything changes,
/// so a truncated message changes nothing.
/// </summary>
public abstract class TableController(TableKind kind) : Component, ICardTable
{
    // The nodes and controls of the table. TableLook assigns them.
    internal readonly Seat[] seats = new Seat[kind.Game.Seats];
    internal Picture room = null!;
    internal Node watchingNotice = null!, paymentLayer = null!, coinLayer = null!;
    internal Label tableSignLabel = null!;
    internal Badge unreadBadge = null!;
    internal Popup rules = null!;
    internal LoadingIndicator loadingIndicator = null!;
    internal SlidingNotice leaveNotice = null!;
    protected internal TableBanner banner = null!;
    protected internal StartCountdown countdown = null!;
    protected internal Button back = null!;
    protected internal Node buttons = null!, flyingCardLayer = null!;

    /// <summary>The volume of sounds for wins of other players, from 0 to 1.</summary>
    protected const float OtherPlayersVolume = 0.5f;

    // The parts of the table.
    private readonly TableStates states = new();
    private MatchEnd matchEnd = null!;
    private PlayerProfiles profiles = null!;
    protected Match Match { get; } = new();
    protected Seating Seating { get; } = new(kind.Game.Seats) { FixedOwnerSeat = kind.FixedOwnerSeat };
    protected TablePlayers Players { get; private set; } = null!;
    protected TurnDisplay Turns { get; private set; } = null!;
    protected ActionSender Actions { get; private set; } = null!;
    protected TableExit Exit { get; private set; } = null!;

    /// <summary>Everything the server reports about the cards goes through this queue, so that it is shown in the right order.</summary>
    protected CardActionQueue Queue { get; } = new();

    private Routine? retryRoutine;

    public CardGameInfo Game => kind.Game;
    protected SessionData Session => Host.Get<SessionData>();
    protected TableLocation Table => Session.table!;
    public IReadOnlyList<Seat> Seats => seats;

    /// <summary>The local player's seat number on the server; negative if they only watch.</summary>
    public int MySlot => Seating.MySlot;
    protected int OwnerSlot => Seating.OwnerSlot;

    // ---- what a game defines: its cards

    /// <summary>Registers the handlers for the events of this game.</summary>
    protected abstract void ListenToGameEvents();

    /// <summary>Reads the game's part of the table's data or of the start of a match. Returns the action that shows it.</summary>
    protected abstract Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately);

    /// <summary>Whether to show the cards in the received data. False if newer data or the result will follow soon.</summary>
    protected virtual bool ShouldShowBoard(TableSnapshot table) => true;

    /// <summary>Removes what the game has put on the table. Seats, banner and queue have already been cleared.</summary>
    protected abstract void ClearMatch();

    /// <summary>Called when a player has left. The game removes their cards if necessary.</summary>
    protected virtual void OnPlayerLeft(int slot) { }

    /// <summary>Called when players appear at other seats. Their cards and bets must move, too; by default the table is reloaded.</summary>
    protected virtual void OnSeatsMoved()
    {
        if (IsMatchRunning)
        {
            requestTableData();
        }
    }

    /// <summary>Returns the text, colour and sound for a player's result.</summary>
    protected virtual ResultLook GetResultLook(MatchResult result) => result.Money switch
    {
        > 0 => new("Thắng", TagColour.Gold, kind.WinSound),
        < 0 => new("Thua", TagColour.Red, "lost"),
        _ => new("Hòa", TagColour.Soft, "lost"),
    };

    // ---- the match, and the local player's part in it

    /// <summary>Whether a match is running, with or without the local player. It ends when its results have been shown.</summary>
    public bool isPlaying => Match.IsPlaying;

    /// <summary>Whether new players have to wait: during a match and, in some games, while cards or bets lie at the seats.</summary>
    protected virtual bool IsMatchRunning => isPlaying;

    /// <summary>Whether the local player still has cards or, at tables with bets, has joined the match.</summary>
    protected internal abstract bool HasOwnCards { get; }

    /// <summary>Whether the player has already bet Gold on a match that has not begun.</summary>
    protected virtual bool HasPlacedBet => false;

    /// <summary>Whether the cards or bets in the table's data show that the player is not a newcomer.</summary>
    protected virtual bool IsDealtIn => HasOwnCards || HasPlacedBet;

    /// <summary>Whether the player can still win or lose Gold, even if they have already played all their cards.</summary>
    public virtual bool IsInMatch => (Match.IsUndecided && TakesPartInMatch(MySlot)) || HasPlacedBet;

    /// <summary>Whether the player cannot leave now, because they have cards or a bet, and an opponent.</summary>
    protected bool MustFinishMatch => ((isPlaying && HasOwnCards) || HasPlacedBet) && Seating.Players.Count >= 2;

    /// <summary>Whether a player takes part in the match. Its cards and results do not apply to players who sat down later.</summary>
    protected bool TakesPartInMatch(int slot) => SeatOf(slot) != null && !Match.IsNewcomer(slot);

    // ---- what a game defines: turns and states

    /// <summary>Whether the running clock requires an action of the local player, alone or together with others.</summary>
    protected virtual bool IsOwnTurn => Turns.Slot == MySlot;

    /// <summary>Whether the running clock applies to this player. If all players act at once, the seat number of the turn is -1.</summary>
    protected virtual bool HasClock(int slot) => slot == Turns.Slot;

    /// <summary>Whether the player has something to do in a state.</summary>
    protected virtual bool HasActions(TableState state) =>
        Node.FindAll<VisibleInStates>(includeHidden: true).Any(part => part.IsForState(state.name));

    /// <summary>Shows a new state at the table. Also called for spectators.</summary>
    protected virtual void ShowState(TableState state) { }

    /// <summary>Called when a seated player has entered a state.</summary>
    protected virtual void OnStateEntered(TableState state) { }

    /// <summary>Called when the player is alone at the table, so that no match can begin.</summary>
    protected virtual void OnPlayerAlone() => countdown.Hide();

    // ---- opening the table

    protected override void OnCreated()
    {
        Players = new(Seating, seats, Queue) { SlotVacated = OnSlotVacated, PlayerLeft = OnPlayerLeft, Changed = OnSeatingChanged };
        Turns = new(Players, Match, HasClock);
        Actions = new(Match);
        Exit = new(Match, back, arrow: back.Node.Find("icon")!, leaveNotice)
        {
            IsInMatch = () => IsInMatch,
            MustFinishMatch = () => MustFinishMatch,
            Refused = OnLeaveRefused,
            StaysForNextMatch = ShowRemainingCountdown,
        };
        matchEnd = new(kind, Match, Exit, coinLayer) { ResultsExpired = RemoveResults };
        profiles = new(Players, kind.CanOwnerRemovePlayers);
        Node.Add(Queue, Players, Turns, Actions, Exit, profiles);
        paymentLayer.Add(matchEnd);
        countdown.IsSilent = kind.PlaysGongOnMatchStart;
        countdown.Deck = Node.Find("deck");
        Host.Get<GameRegistry>().SetCurrentTable(this, UntilDestroyed);
        Session.LastDisconnectedTable = null; // the player is back at that table, or has joined another one
    }

    protected override void OnStart()
    {
        room.Name = kind.RoomPicture ?? Table.BetIndex switch
        {
            < 4 => "places/table-jade",
            < 8 => "places/table-blue",
            _ => "places/table-wine",
        };
        kind.Deck?.PreparePictures(Host, kind.CardWidths);
        for (int i = 0; i < seats.Length; i++)
        {
            int seat = i;
            seats[seat].Pressed = () => showPlayerInfo(seat);
        }

        ShowUnreadCount(Session.unreadPrivateMessages);
        Session.UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
        tableSignLabel.Text = Table.Bet > 0 ? $"{Game.TableSignText} - {AppUtil.FormatThousands(Table.Bet)} Gold" : Game.TableSignText;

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

    /// <summary>Requests the whole table, and repeats this until it succeeds. Only the first failure shows a message.</summary>
    protected void requestTableData()
    {
        loadingIndicator.Show(!states.AreLoaded);
        RequestTable(hidesErrors: false);
    }

    private void RequestTable(bool hidesErrors)
    {
        retryRoutine?.Stop();
        this.Send(TableSnapshot.Request, ShowTable, hidesErrors: hidesErrors, onFailed: () =>
        {
            if (!Exit.LeaveIfNotAtTable() && Host.Get<RequestSender>().Socket.IsConnected)
            {
                loadingIndicator.ShowRetry(states.AreLoaded ? null : requestTableData);
                retryRoutine = UntilDestroyed.After(3, () => RequestTable(hidesErrors: true));
            }
        });
    }

    private void ShowTable(IncomingMessage message)
    {
        if (states.AreLoaded)
        {
            onTableData(message); // most of the table is visible already, and stays so
        }
        else
        {
            Node.FadeInContent(() => onTableData(message));
        }
    }

    private void onTableData(IncomingMessage message)
    {
        TableSnapshot table = TableSnapshot.Read(message);
        Action showBoard = ReadBoard(message, table.IsPlaying, immediately: true);

        // UpdateNewcomerStatus would mistake a player without cards for a newcomer.
        bool wasInMatch = isPlaying && TakesPartInMatch(MySlot) && table.MySlot == MySlot;

        states.Load(table);
        loadingIndicator.Show(false);
        Turns.Stop();
        ClearTable(() => Match.Load(table.IsPlaying));
        Players.Load(table);
        UpdateWatchingNotice();
        if (ShouldShowBoard(table))
        {
            showBoard();
            if (!wasInMatch)
            {
                UpdateNewcomerStatus(table);
            }

            if (!table.Turn.IsCountdown || kind.HasCountdownInTableData)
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

    // Marks the local player as a newcomer if they took a free seat during a running match. Newcomers wait for the next match. Players who
    // have already played all their cards are in another state.
    private void UpdateNewcomerStatus(TableSnapshot table)
    {
        if (IsMatchRunning && !IsDealtIn && table is { MySlot: >= 0, CurrentStateId: 0 or 1 })
        {
            Match.AddNewcomer(MySlot);
            UpdateWatchingNotice();
        }
    }

    // ---- start and end of a match

    /// <summary>Called when a player who sat down late has bet, which means that the server lets them join the match.</summary>
    protected void AddToMatch(int slot)
    {
        if (!Match.HasResults && Match.AcceptNewcomer(slot))
        {
            UpdateWatchingNotice();
            Turns.ShowClocks();
        }
    }

    private void onStartMatch(IncomingMessage message)
    {
        TableSnapshot.SkipPoints(message);
        BeginMatch(ReadBoard(message, isMatchRunning: true, immediately: false));
    }

    /// <summary>Starts a match. Games also call this if a match has begun that the server has not announced.</summary>
    protected void BeginMatch(Action showBoard)
    {
        // The server may send the first turn before the start of the match.
        bool wasOwnTurnShown = Turns.IsOwnTurnShown;
        (string? Name, long Money)[] missedResults =
        [
            .. Match.UnreadResults.Where(result => TakesPartInMatch(result.Slot))
                .Select(result => (SeatOf(result.Slot)!.Player?.userName, result.Money)),
        ];
        Match.End();
        Match.MarkResultsAsRead(); // players take their new seats before the cards are dealt
        Exit.OnMatchBegun();
        countdown.Hide();
        Host.Get<ICoins>().delCoins();
        ClearTable(Match.Begin);
        if (wasOwnTurnShown)
        {
            Turns.ShowOwnTurn();
        }

        showBoard();
        matchEnd.ShowMissedResults(missedResults, Players);
        Turns.ShowClocks();
        ShowActions();
    }

    private void RemoveResults() => ClearTable(Match.RemoveResults);

    // Resets the match, removes the previous one from the table, and stops everything that still belongs to it.
    private void ClearTable(Action resetMatch)
    {
        resetMatch();
        matchEnd.Stop();
        UpdateWatchingNotice();
        Queue.Clear();
        banner.Hide();
        foreach (Seat seat in seats)
        {
            seat.HideResult();
        }

        Players.ShowGold();
        ClearMatch();
    }

    /// <summary>Records the results of a match and queues the action that shows them and calls <see cref="EndMatch"/>.</summary>
    protected void AddResults(IReadOnlyList<MatchResult> results, Action show)
    {
        Match.AddResults(results);
        Turns.Stop(); // the clock of the next match can start before these results are shown, so the clock of this match must stop now
        Turns.HideOwnTurn();
        EndState();
        matchEnd.Prepare(seats, () => Queue.Add(show));
        Players.ExpectPrize(results);
    }

    /// <summary>
    /// Shows what each player has won or lost. Afterwards the local player leaves if they have registered to. Otherwise the table is
    /// cleared after five seconds or, at some tables, when the next match begins.
    /// </summary>
    /// <param name="handComparisonSeconds">How long the game shows the players' hands before the results.</param>
    protected void EndMatch(IReadOnlyList<MatchResult> results, double handComparisonSeconds = 0)
    {
        SeatResult[] seatResults =
        [
            .. results.Where(result => TakesPartInMatch(result.Slot))
                .Select(result => new SeatResult(SeatOf(result.Slot)!, result, GetResultLook(result), IsOwn: result.Slot == MySlot)),
        ];
        matchEnd.Show(seatResults, handComparisonSeconds);
    }

    // ---- turns

    /// <summary>The local player's seat during their turn, otherwise null.</summary>
    internal Seat? OwnSeatDuringTurn => Turns.IsClockRunning && IsOwnTurn ? SeatOf(MySlot) : null;

    private void OnTurnReceived(Turn newTurn)
    {
        if (newTurn is { IsCountdown: false, Seconds: < 1 } && kind.IgnoresUntimedTurns)
        {
            return;
        }

        bool hadOwnClock = Turns.HasOwnClock;
        if (newTurn.IsCountdown)
        {
            Match.AnnounceNext(newTurn.Seconds >= 1 ? Host.Now + newTurn.Seconds : null);
        }

        ShowTurn(newTurn);
        EndStateAfterOwnTurn();
        if (Turns.HasOwnClock && (!hadOwnClock || kind.HasOneActionPerTurn))
        {
            Host.Input.BlockPresses(buttons); // the player may still be clicking for their previous turn
            if (states.Resume() && HasActions(CurrentState!))
            {
                ShowCurrentState();
            }
        }
    }

    /// <summary>Shows whose turn it is, or starts the countdown to the next match.</summary>
    protected virtual void ShowTurn(Turn newTurn)
    {
        if (newTurn.Slot != MySlot)
        {
            Turns.HideOwnTurn();
        }

        if (!newTurn.IsCountdown)
        {
            Turns.Stop();
            if (newTurn.Seconds >= 1)
            {
                Turns.Start(newTurn);
                countdown.Hide(); // this turn may arrive while the countdown is still running
            }
        }
        else if (newTurn.Seconds < 1)
        {
            countdown.Cancel();
        }
        else if (regQuit)
        {
            Exit.LeaveBeforeMatch();
        }
        else
        {
            countdown.Start(newTurn.Seconds);
        }
    }

    private void ShowRemainingCountdown()
    {
        if (Match.NextStartTime is { } startTime && Seating.Players.Count >= 2 && !countdown.IsRunning)
        {
            ShowTurn(new(Turn.CountdownSlot, (int)Math.Round(startTime - Host.Now), 0));
        }
    }

    // ---- states, which define what the player can do

    public TableState? CurrentState => states.Current;

    /// <summary>The id of the state in which the server starts each match.</summary>
    protected int FirstStateId => states.FirstId;

    private void onEnterState(IncomingMessage message) => EnterState(message.ReadByte());

    /// <summary>Enters a state from the server, or one that follows from another event. In state 0 the player waits.</summary>
    protected void EnterState(int id)
    {
        if (states.Enter(id, Turns.HasOwnClock))
        {
            if (HasActions(CurrentState!) && Match.AcceptNewcomer(MySlot))
            {
                Turns.ShowClocks(); // the server lets the player join this match after all
            }

            ShowCurrentState();
        }
    }

    // The player cannot act until their next turn, even if the server does not send a new state.
    private void EndState()
    {
        states.End();
        ShowCurrentState();
    }

    // In games with one action per turn, the player can no longer act once another player's clock is running.
    private void EndStateAfterOwnTurn()
    {
        bool isOtherPlayersTurn = Turns.Slot >= 0 && Turns.Slot != MySlot;
        if (kind.HasOneActionPerTurn && isOtherPlayersTurn && CurrentState is { } state && HasActions(state))
        {
            EndState();
        }
    }

    private void ShowCurrentState()
    {
        if (CurrentState is { } state)
        {
            Actions.EnableButtons();
            ShowActions();
            ShowState(state);
            if (!Seating.IsWatching)
            {
                OnStateEntered(state);
            }
        }
    }

    /// <summary>
    /// Shows the buttons and panels for the player's current actions. A spectator sees none of them. A game calls this method when
    /// one of its own conditions (<see cref="VisibleInStates.Condition"/>) has changed.
    /// </summary>
    protected void ShowActions()
    {
        UpdateWatchingNotice(); // the notice must not appear together with the buttons
        string state = Seating.IsWatching ? "" : CurrentState?.name ?? "";
        foreach (VisibleInStates part in Node.FindAll<VisibleInStates>(includeHidden: true).ToArray())
        {
            part.ApplyState(state);
        }
    }

    private void UpdateWatchingNotice() => watchingNotice.Active = Seating.IsWatching || (IsMatchRunning && Match.IsNewcomer(MySlot));

    // ---- players

    /// <summary>Returns the seat on the screen for a seat number, even if it is free; null if there is no such seat.</summary>
    protected Seat? SeatOf(int slot) => Players.SeatOf(slot);

    private void onSlotChanged(IncomingMessage message)
    {
        const double ReplacementSeconds = 0.1; // if another player takes the seat, the server reports it within this time
        SeatPlayer player = SeatPlayer.ReadChange(message);
        bool isOwn = player.userName == Session.nickname;
        Match.ApplySeatChange(movesSeats: isOwn != (player.slotId == MySlot), () =>
        {
            Players.ChangePlayer(player);
            UntilDestroyed.After(ReplacementSeconds, () =>
            {
                if (Seating.Players.Count < 2)
                {
                    OnPlayerAlone();
                }
            });
        });
    }

    private void onOwnerChanged(IncomingMessage message)
    {
        int owner = message.ReadByte();
        Match.ApplySeatChange(movesSeats: Seating.FixedOwnerSeat != null && owner != OwnerSlot, () =>
        {
            bool isNewOwner = owner != OwnerSlot;
            Players.ChangeOwner(owner);
            if (kind.Game.IsOwnerBanker && isNewOwner && owner == MySlot)
            {
                Host.Get<AppUtil>().ShowMessage("Đến lượt bạn làm cái, đền người thắng bằng Gold của bạn.");
            }
        });
    }

    // The player who leaves and everybody who takes the seat during this match do not take part in it.
    private void OnSlotVacated(int slot)
    {
        if (IsMatchRunning || Match.HasResults)
        {
            Match.AddNewcomer(slot);
        }
    }

    private void OnSeatingChanged(SeatingChange change)
    {
        if (change.HaveSeatsMoved)
        {
            Turns.HideClocks();
        }

        Turns.ShowClocks();
        ShowActions();
        if (change.HaveSeatsMoved)
        {
            if (Match.IsOver)
            {
                RemoveResults(); // they would appear at the seats of other players
            }

            OnSeatsMoved();
        }

        if (change.HasNewPlayer)
        {
            Match.OnPlayersChanged();
            if (Match.AreResultsOutdated)
            {
                RemoveResults(); // the result of the previous player would appear at the new player's seat
            }
        }

        if (change.HasSatDown && CurrentState is { } state)
        {
            OnStateEntered(state); // as a spectator, the player did not enter the current state of the table
        }
    }

    /// <summary>Called when a balance has changed. A negative seat number means the local player, if they have a seat.</summary>
    public virtual void balanceChanged(int slot, long chip, long man) =>
        Match.ApplySeatChange(movesSeats: false, () => Players.ChangeBalance(slot < 0 ? MySlot : slot, chip, man));

    // ---- leaving

    /// <summary>Whether the player leaves when the match ends, because they have registered to or have to.</summary>
    public bool regQuit => Exit.IsRegistered;

    /// <summary>Called when the player clicks the back button: leaves now, or toggles leaving after a match they must finish.</summary>
    public void showNoti() => Exit.LeaveOrToggleRegistration(HasPlacedBet);

    /// <inheritdoc cref="TableExit.Leave"/>
    public void backToTableList() => Exit.Leave();

    public void HandleNotEnoughGold() => Exit.OnNotEnoughGold(canStay: kind.CanWatchWithoutGold);

    private void OnLeaveRefused()
    {
        if (!states.AreLoaded)
        {
            Exit.LeaveWithoutRequest(); // the table has never been loaded, so the player cannot continue there
        }
        else if (Host.Get<RequestSender>().Socket is { IsConnected: true, LastRefusal: "" })
        {
            requestTableData(); // without a reply, only the table's data show whether the player still has a seat
        }
    }

    private void onKickPlayer(IncomingMessage message)
    {
        const int RemovedStatus = 2, MessageOnlyStatus = -1;
        int status = message.ReadByte();
        string text = message.ReadString();
        if (status == RemovedStatus)
        {
            Host.Log.Info($"The server has removed the player from table {Table.ServerPath}: {text}");
            Exit.LeaveWithoutRequest(text);
        }
        else if (status == MessageOnlyStatus)
        {
            Host.Get<AppUtil>().ShowMessage(text);
        }
    }

    // ---- chat, profiles and corner buttons

    /// <summary>Shows a chat message or an emoticon at the sender's seat. Senders without a seat at this table are ignored.</summary>
    public void showChatPanels(string sender, string text, string emoticon)
    {
        Seat? seat = Players.SeatOf(sender);
        if (emoticon.Length > 0)
        {
            seat?.ShowEmoticon(emoticon);
        }
        else
        {
            seat?.ShowChatMessage(text);
        }
    }

    /// <inheritdoc cref="PlayerProfiles.Open"/>
    public void showPlayerInfo(int seat) => profiles.Open(seat);

    public void showChatBox() => Host.Get<IChat>().openChatBox(ChatChannel.Table);
    public void showSettingPanel() => Host.Get<ScreenOpener>().Open(Door.Settings);

    /// <summary>Opens or closes the window with the rules of the game.</summary>
    public void showHelpPanel(bool show)
    {
        if (show)
        {
            rules.Open();
        }
        else
        {
            rules.Close();
        }
    }

    private void ShowUnreadCount(int messageCount) =>
        unreadBadge.Text = messageCount.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
