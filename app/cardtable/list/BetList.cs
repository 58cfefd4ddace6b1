namespace Korval.CardTable.List;

/// <summary>Brings the bets of the game from the server and shows each as a small table.</summary>
internal sealed class BetList : Component
{
    private bool isLoading, isEntering;

    public required IReadOnlyList<BetTableTile> Tables { get; init; }
    public required LoadingIndicator LoadingIndicator { get; init; }

    /// <summary>The bets in the server's order; none until they have arrived.</summary>
    public IReadOnlyList<BetLevel> betAmounts { get; private set; } = [];

    /// <summary>The open bet at which the player's Gold lasts for an evening.</summary>
    public BetLevel? ProposedBet { get; private set; }

    /// <summary>The bets have come, or the proposed one has changed.</summary>
    public Action? Changed { get; set; }

    /// <summary>How many places lie between the player and the lobby; one that he has asked to enter counts.</summary>
    public int StepsToLobby => TableLocation.PlacesFromLobby - Table.PlacesToEnter + (isEntering ? 1 : 0);

    private SessionData Session => Host.Get<SessionData>();
    private TableLocation Table => Session.table!;

    public void getBetAmtList()
    {
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        if (Table.PlacesToEnter > 0)
        {
            FindRouteToBets();
        }
        else
        {
            ContinueToBets();
        }
    }

    private void FindRouteToBets()
    {
        ShowLoading();
        UntilDestroyed.Run(LeaveOtherPlaces());
    }

    private void ShowLoading()
    {
        isLoading = true;
        LoadingIndicator.Show(betAmounts.Count == 0);
    }

    // Only the server knows where he is. A way back that was refused has left him in the game before, from which none leads to
    // this one; who was sent away from a table stands in its room, or outside. A match that runs is never left.
    private IEnumerator<Wait> LeaveOtherPlaces()
    {
        const double IsToldSoon = 2; // if at all
        const int Room = 2; // of its game; a table lies deeper
        List<GameInfo?>? places = null;
        yield return this.SendAndWait(new("GET_CURRENT_PATH"), reply => places = ServerPlace.ReadAll(reply).ConvertAll(GameOf), hidesErrors: true, timeoutSeconds: IsToldSoon);
        if (places != null)
        {
            int outside = places.FindIndex(static place => place != null), depth = outside < 0 ? 0 : places.Count - outside;
            bool isHere = depth > 0 && places[outside]!.ServerKey == Table.Game.ServerKey, plays = false;
            if (depth > Room)
            {
                yield return this.SendAndWait(TableSnapshot.Request, table => plays = TableSnapshot.Read(table) is { IsPlaying: true, MySlot: >= 0 }, hidesErrors: true);
            }

            if (plays && !isHere)
            {
                Host.Get<AppUtil>().ShowMessage($"Ván {places[outside]!.Name} của bạn chưa kết thúc. Hãy vào lại game đó để chơi tiếp.");
                Stop();
                yield break;
            }

            int stays = plays ? depth : isHere ? Math.Min(depth, Room) : 0;
            for (int left = depth - stays; left > 0; left--)
            {
                this.Send(ServerPlace.LeaveRequest);
            }

            Session.table = Table with { PlacesToEnter = Math.Max(0, TableLocation.PlacesFromLobby - stays) };
        }

        ContinueToBets();
    }

    private GameInfo? GameOf(ServerPlace place) => Host.Get<GameRegistry>().Games.FirstOrDefault(game => game.ServerKey == place.Id);

    private void ContinueToBets()
    {
        ShowLoading();
        if (Table.PlacesToEnter > 0)
        {
            string next = Table.PlacesToEnter == TableLocation.PlacesFromLobby ? Table.Game.ServerKey : "0";
            isEntering = true;
            this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(next).WriteString("").WriteByte(0), _ =>
            {
                isEntering = false;
                Session.table = Table with { PlacesToEnter = Table.PlacesToEnter - 1 };
                ContinueToBets();
            }, onFailed: Stop);
        }
        else
        {
            this.Send(new("LIST_BET_AMT"), onBetList, onFailed: Stop);
        }
    }

    private void Stop()
    {
        isLoading = isEntering = false;
        LoadingIndicator.ShowRetry(betAmounts.Count == 0 ? FindRouteToBets : null); // he may have been refused because he is elsewhere
    }

    private void onBetList(IncomingMessage reply)
    {
        int count = reply.ReadByte();
        List<long> amounts = reply.ReadList<long>(count, static message => message.ReadInt());
        List<bool> open = reply.ReadList(count, static message => message.ReadInt() == 1);
        if (count > 0)
        {
            betAmounts = [.. amounts.Select((amount, level) => new BetLevel(level, amount, open[level]))];
        }

        Stop();
        for (int i = 0; i < Tables.Count; i++)
        {
            Tables[i].Node.Active = i < betAmounts.Count;
            if (i < betAmounts.Count)
            {
                Tables[i].Show(betAmounts[i]);
            }
        }

        ProposeBet();
    }

    private void onBalanceChanged(string currency)
    {
        if (currency != "chip" || betAmounts.Count == 0)
        {
            return;
        }

        ProposeBet();
        if (!isLoading && betAmounts.Any(static bet => !bet.IsOpen))
        {
            ContinueToBets(); // more Gold may open a bet
        }
    }

    // Where cards are still played for him he can go back to them, though his Gold may lie in the pot. Later they are not.
    private int? FindDisconnectedTableLevel()
    {
        const double LongestMatch = 5; // minutes
        return Session.LastDisconnectedTable is { } cut && (Host.LocalTime - cut.DisconnectTime).TotalMinutes < LongestMatch && Session.FindDisconnectedTable(Table.Game, cut.BetIndex) != null && cut.BetIndex < Math.Min(betAmounts.Count, Tables.Count)
            ? cut.BetIndex
            : null;
    }

    // The server may have closed the best one for other reasons than his Gold, and all but the one where his cards still lie.
    private int FindOpenLevel()
    {
        int best = BetChoice.FindComfortableLevel(Session.chipBalance, betAmounts);
        BetLevel[] open = [.. betAmounts.Take(Tables.Count).Where(static bet => bet.IsOpen)];
        return open
            .Where(bet => bet.Amount <= Session.chipBalance || open.Length == 1 || Table.Game.SuitableBalanceInBets == 0)
            .OrderBy(bet => Math.Abs(bet.Index - best))
            .Select(static bet => bet.Index)
            .FirstOrDefault(-1);
    }

    /// <summary>Picks the bet that the gold button leads to.</summary>
    public void ProposeBet()
    {
        int level = FindDisconnectedTableLevel() ?? FindOpenLevel();
        ProposedBet = level < 0 ? null : betAmounts[level];
        for (int i = 0; i < Tables.Count; i++)
        {
            Tables[i].IsProposed = i == level;
        }

        Changed?.Invoke();
    }
}
