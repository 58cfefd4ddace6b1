using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Lets players and bots join and leave a card table. When enough of them have a seat, a countdown begins, then
/// <see cref="CardTable"/> plays a match. After a pause for the results, the next countdown begins.
/// </summary>
internal sealed class TableHost
{
    // Waiting: for more players, or for a client that shows the table. Pause: clients show the results.
    private enum Phase { Waiting, Countdown, Match, Pause }

    private readonly TableSeats seats;
    private readonly Timers tableTimers, phaseTimers;
    private readonly InvitedGuests invitedGuests;
    private readonly HashSet<(Account Owner, Account Player)> kickedPlayers = [];

    /// <summary>
    /// Runs for a few seconds after a player has created the table. Meanwhile, bots leave the last seat free, so that the creator can
    /// invite a friend.
    /// </summary>
    private readonly Clock.Timer? lastSeatReservationTimer;
    private Clock.Timer? botArrivalTimer;

    private Phase phase;
    private double phaseEndTime;
    private bool isShownByAnyClient;

    public TableHost(CardTable table)
    {
        const double ReserveLastSeatSeconds = 8;
        Table = table;
        seats = table.Seats;
        tableTimers = new(Server.Clock);
        phaseTimers = new(Server.Clock, table.CancelMatchOnError);
        invitedGuests = new(tableTimers, PrepareNextMatch);
        lastSeatReservationTimer = Settings.Creator == null ? null : tableTimers.After(ReserveLastSeatSeconds, PrepareNextMatch);
        table.MatchEnded += Pause;
        table.BotWantedDuringMatch += AddOrReplaceBot;
    }

    /// <summary>Called when everybody has left.</summary>
    public event Action? Closed;

    public CardTable Table { get; }
    public TableSettings Settings => Table.Settings;
    private PracticeServer Server => Settings.Server;
    private CardGame Game => Settings.Game;

    // ---- joining and leaving

    /// <summary>Throws a <see cref="RefusedException"/> if the table has no seat for another player.</summary>
    /// <param name="guest">The player who wants to join. Null for a bot, which needs a free seat: bots leave only for people.</param>
    public void RefuseIfFull(Session? guest)
    {
        bool hasSeat = seats.HasSeatForPlayer && (guest != null || seats.HasFreeSeat);
        if (!hasSeat && (guest == null || !seats.Sessions.Contains(guest)))
        {
            throw new RefusedException("Bàn đã đủ người.");
        }
    }

    /// <summary>
    /// Lets a player join the table. They return to their own seat if they left it during a match, or take a new seat. While a
    /// match is running, new players watch.
    /// </summary>
    public void Join(Session session)
    {
        if (seats.Sessions.Contains(session))
        {
            return;
        }

        invitedGuests.Remove(session.Player);
        if (seats.Find(session.Player) is { } ownSeat)
        {
            ownSeat.Connect(session);
            Table.OnPlayerReturned(ownSeat);
            return;
        }

        bool canSitDown = phase != Phase.Match || (Server.Options.UsesUnusualTableBehaviour && seats.HasFreeSeat);
        if (!canSitDown || !seats.TrySitDown(session))
        {
            seats.AddSpectator(session);
        }
    }

    /// <summary>Replies with the data of the whole table. Clients request them when they open the table.</summary>
    public void SendTableData(Session session)
    {
        Table.SendTableData(session);
        if (phase == Phase.Countdown)
        {
            session.SendEvent("SET_TURN", WriteCountdown);
        }

        isShownByAnyClient = true;
        PrepareNextMatch();
    }

    /// <summary>Removes a player who leaves or loses the connection. During a match, the server plays their hand to the end.</summary>
    /// <param name="isReplacedByBot">Whether a bot immediately takes the seat if the countdown would be cancelled otherwise.</param>
    public void Leave(Session session, bool isDisconnected = false, bool isReplacedByBot = true)
    {
        seats.RemoveSpectator(session);
        if (seats.Find(session) is { } seat)
        {
            seat.Disconnect(isDisconnected);
            if (seat.IsPlaying)
            {
                Table.OnPlayerLeft(seat);
            }
            else
            {
                seats.Vacate(seat);
            }
        }

        if (seats.All(static other => other.IsBot) && seats.Spectators.Count == 0)
        {
            Close();
            return;
        }

        if (isReplacedByBot && phase == Phase.Countdown && seats.Count() < Game.MinPlayers)
        {
            seats.AddBot();
        }

        PrepareNextMatch();
    }

    private void Close()
    {
        tableTimers.Stop();
        phaseTimers.Stop();
        Table.Close();
        foreach (Seat seat in seats.ToArray())
        {
            seats.Vacate(seat);
        }

        Closed?.Invoke();
    }

    /// <summary>Removes a player from the table and from its room, and shows them the reason.</summary>
    private void RemovePlayer(Session session, string text)
    {
        SendRemoval(session, text);
        session.LocationPath = Settings.GamePath;
        Leave(session, isReplacedByBot: false);
    }

    /// <summary>Notifies a client that its player has been removed from the table.</summary>
    public static void SendRemoval(Session session, string text) =>
        session.SendEvent("KICK_PLAYER", message => message.WriteByte(2).WriteString(text));

    /// <summary>Whether the current owner has removed this player and has not invited them again.</summary>
    public bool WasKicked(Account player) => seats.Owner is { } owner && kickedPlayers.Contains((owner.Player, player));

    /// <summary>Handles the owner's request to remove another player.</summary>
    public void Kick(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        if (seats.Owner is not { } owner || owner.Session != session)
        {
            throw new RefusedException("Chỉ chủ bàn mới được mời người khác ra khỏi bàn.");
        }

        Seat? seat = seats.FirstOrDefault(seat => seat.Player.Name == name && seat != owner);
        Session? target = seat?.Session ?? seats.Spectators.FirstOrDefault(spectator => spectator.Player.Name == name);
        if (seat is { IsPlaying: true })
        {
            throw new RefusedException("Ván đang diễn ra, chưa thể mời ai ra khỏi bàn.");
        }

        session.Reply("KICK_PLAYER");
        if (target != null)
        {
            kickedPlayers.Add((session.Player, target.Player));
            RemovePlayer(target, "Bạn đã bị chủ bàn mời ra khỏi bàn.");
        }
        else if (seat != null)
        {
            seats.Vacate(seat);
            PrepareNextMatch();
        }
    }

    // ---- bots and invited people

    private bool IsWaitingForGuests => invitedGuests.AreExpected && seats.HasSeatForPlayer;
    private bool IsLastSeatReserved => lastSeatReservationTimer is { IsDone: false } && seats.Count() == seats.Capacity - 1;
    private bool CanAddBot => seats.HasFreeSeat && !IsWaitingForGuests && !IsLastSeatReserved;

    /// <summary>Seats bots at a new table before its first player arrives.</summary>
    public void AddInitialBots()
    {
        for (int count = Server.Random.Next(1, seats.Capacity); count > 0; count--)
        {
            seats.AddBot();
        }
    }

    /// <summary>If a seat is free, lets a bot sit down after a few seconds, unless a match has begun by then.</summary>
    private void ScheduleBotArrival()
    {
        if (botArrivalTimer is not { IsDone: false } && seats.HasFreeSeat)
        {
            botArrivalTimer = tableTimers.After(1 + 4 * Server.Random.NextDouble(), () =>
            {
                if (phase != Phase.Match && CanAddBot)
                {
                    seats.AddBot();
                    PrepareNextMatch();
                }
            });
        }
    }

    private void AddOrReplaceBot()
    {
        if (CanAddBot)
        {
            seats.AddBot();
        }
        else
        {
            ReplaceBot();
        }
    }

    // Replaces one bot by another if the table is full.
    private void ReplaceBot()
    {
        if (!seats.HasFreeSeat && seats.LastOrDefault(seat => seat.IsBot && (phase != Phase.Match || seat != seats.Owner)) is { } bot)
        {
            seats.Vacate(bot, isAnnounced: false);
            seats.AddBot();
        }
    }

    /// <summary>
    /// Called when a player invites a bot. Bots can then also take the last free seat, which a new table first keeps for a friend.
    /// </summary>
    public void OnBotInvited()
    {
        lastSeatReservationTimer?.Stop();
        ScheduleBotArrival();
    }

    /// <summary>Called when a player invites another person. The next match waits for them.</summary>
    public void OnGuestInvited(Account guest, Account inviter)
    {
        kickedPlayers.Remove((inviter, guest));
        if (invitedGuests.TryAdd(guest))
        {
            PrepareNextMatch();
        }
    }

    // ---- from one match to the next

    /// <summary>The countdown is shorter if all seats are taken.</summary>
    private int CountdownSeconds => seats.HasFreeSeat ? 6 : 4;

    private void EnterPhase(Phase newPhase, double seconds = 0, Action? onEnd = null)
    {
        phase = newPhase;
        phaseEndTime = Server.Clock.Now + seconds;
        phaseTimers.Stop();
        if (onEnd != null)
        {
            phaseTimers.After(seconds, onEnd);
        }
    }

    /// <summary>
    /// Gives seats to spectators and bots, and starts or cancels the countdown. Does nothing while a match or its results are shown.
    /// </summary>
    private void PrepareNextMatch()
    {
        if (phase is Phase.Match or Phase.Pause)
        {
            return;
        }

        seats.SeatSpectators();
        ScheduleBotArrival();
        bool canBegin = isShownByAnyClient && seats.Count() >= Game.MinPlayers && !IsWaitingForGuests;
        if (canBegin && phase == Phase.Waiting)
        {
            EnterPhase(Phase.Countdown, CountdownSeconds, BeginMatch);
            seats.Broadcast("SET_TURN", WriteCountdown);
        }
        else if (!canBegin && phase == Phase.Countdown)
        {
            EnterPhase(Phase.Waiting);
            seats.Broadcast("SET_TURN", WriteCountdown);
        }
    }

    private void WriteCountdown(OutgoingRequest message)
    {
        int remainingSeconds = (int)Math.Round(phaseEndTime - Server.Clock.Now);
        message.WriteTurn(TableMessages.CountdownSlot, phase == Phase.Countdown ? Math.Max(1, remainingSeconds) : 0);
    }

    private void BeginMatch()
    {
        EnterPhase(Phase.Match);
        RemovePlayersShortOfGold(); // a player can have lost Gold in a game window during the countdown
        if (seats.Count() < Game.MinPlayers)
        {
            WaitForNextMatch();
            return;
        }

        Table.SelectOwner();
        invitedGuests.Clear();
        Table.BeginMatch();
    }

    private void Pause()
    {
        EnterPhase(Phase.Pause, Game.PauseSeconds, EndPause);
        if (Server.Options.UsesUnusualTableBehaviour)
        {
            int totalSeconds = (int)Game.PauseSeconds + CountdownSeconds;
            seats.Broadcast("SET_TURN", message => message.WriteTurn(TableMessages.CountdownSlot, totalSeconds));
            phaseTimers.After(Game.PauseSeconds * Server.Random.NextDouble(), ReplaceBot);
        }
    }

    // Removes absent players, idle players and players without enough Gold. Some bots leave at random.
    private void EndPause()
    {
        foreach (Seat seat in seats.Where(seat => seat.IsAbsent || (seat.IsBot && Server.Random.Next(9) == 0)).ToArray())
        {
            seats.Vacate(seat);
        }

        RemoveIdlePlayers();
        RemovePlayersShortOfGold();
        if (seats.Owner != null)
        {
            Table.SelectOwner();
        }

        WaitForNextMatch();
    }

    private void WaitForNextMatch()
    {
        EnterPhase(Phase.Waiting);
        if (seats.Sessions.Any())
        {
            PrepareNextMatch();
        }
        else
        {
            Close();
        }
    }

    // Removes players who have made no move for several matches in a row, even if their clients are still connected.
    private void RemoveIdlePlayers()
    {
        foreach (Seat seat in seats.ToArray())
        {
            seat.Activity.EndMatch();
            if (seat.Activity.HasIdledTooLong)
            {
                RemovePlayer(seat.Session!, "Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn.");
            }
        }
    }

    private void RemovePlayersShortOfGold()
    {
        IEnumerable<Seat> payingSeats = seats.Where(seat => seat.IsBot || Game.MinBalanceInBets > 0);
        foreach (Seat seat in payingSeats.Where(seat => Server.Cashier.GetFreeGold(seat.Player) < Settings.Bet).ToArray())
        {
            if (seat.Session != null)
            {
                RemovePlayer(seat.Session, "Bạn không đủ Gold để chơi tiếp ở bàn này.");
            }
            else
            {
                seats.Vacate(seat);
            }
        }
    }
}
