namespace Korval.CardTable.List;

/// <summary>Loads the bets of the game from the server, and shows a picture of a card table for each bet.</summary>
internal sealed class BetList : Component
{
    private bool isLoading, isEnteringPlace;

    public required IReadOnlyList<BetTableTile> Tables { get; init; }
    public required LoadingIndicator LoadingIndicator { get; init; }

    /// <summary>The bets in the server's order; empty until they have been loaded.</summary>
    public IReadOnlyList<BetLevel> betAmounts { get; private set; } = [];

    /// <summary>The bet that is suggested to the player; null if they cannot select any bet.</summary>
    public BetLevel? SuggestedBet { get; private set; }

    /// <summary>Called when the bets have been loaded or the suggested bet has changed.</summary>
    public Action? Changed { get; set; }

    /// <summary>
    /// The number of places on the server (game, room) that the player has to leave to reach the lobby. It includes a place that
    /// they are just entering.
    /// </summary>
    public int ServerPlacesToLeave => TableLocation.ServerPlacesToEnterFromLobby - Table.ServerPlacesToEnter + (isEnteringPlace ? 1 : 0);

    private SessionData Session => Host.Get<SessionData>();
    private TableLocation Table => Session.table!;

    public void getBetAmtList()
    {
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        if (Table.ServerPlacesToEnter > 0)
        {
            LocatePlayerAndLoadBets();
        }
        else
        {
            LoadBets();
        }
    }

    // The client may not know where on the server the player is, for example after the server has removed them from a table.
    private void LocatePlayerAndLoadBets()
    {
        ShowLoading();
        UntilDestroyed.Run(LeaveOtherGames());
    }

    private void ShowLoading()
    {
        isLoading = true;
        LoadingIndicator.Show(betAmounts.Count == 0);
    }

    // Asks the server where the player is, and leaves other games, from which the bets of this game cannot be loaded. A player who
    // takes part in a running match stays in it.
    private IEnumerator<Wait> LeaveOtherGames()
    {
        const double PathTimeoutSeconds = 2; // the server may not reply at all
        const int RoomDepth = 2; // the depth in a room of a game; at a table it is 3
        List<GameInfo?>? places = null;
        yield return this.SendAndWait(
            new("GET_CURRENT_PATH"),
            reply => places = ServerPlace.ReadAll(reply).ConvertAll(FindGame),
            hidesErrors: true,
            timeoutSeconds: PathTimeoutSeconds);
        if (places != null)
        {
            int gameIndex = places.FindIndex(static place => place != null);
            int depth = gameIndex < 0 ? 0 : places.Count - gameIndex;
            bool isInThisGame = depth > 0 && places[gameIndex]!.ServerKey == Table.Game.ServerKey;
            bool isPlaying = false;
            if (depth > RoomDepth)
            {
                yield return this.SendAndWait(
                    TableSnapshot.Request,
                    table => isPlaying = TableSnapshot.Read(table) is { IsPlaying: true, MySlot: >= 0 },
                    hidesErrors: true);
            }

            if (isPlaying && !isInThisGame)
            {
                Host.Get<AppUtil>().ShowMessage($"Ván {places[gameIndex]!.Name} của bạn chưa kết thúc. Hãy vào lại game đó để chơi tiếp.");
                Stop();
                yield break;
            }

            int keptDepth = 0;
            if (isPlaying)
            {
                keptDepth = depth;
            }
            else if (isInThisGame)
            {
                keptDepth = Math.Min(depth, RoomDepth);
            }

            for (int leaveCount = depth - keptDepth; leaveCount > 0; leaveCount--)
            {
                this.Send(ServerPlace.LeaveRequest);
            }

            Session.table = Table with { ServerPlacesToEnter = Math.Max(0, TableLocation.ServerPlacesToEnterFromLobby - keptDepth) };
        }

        LoadBets();
    }

    private GameInfo? FindGame(ServerPlace place) => Host.Get<GameRegistry>().Games.FirstOrDefault(game => game.ServerKey == place.Id);

    // Enters the game and its room, if the player is not there yet, then requests the bets.
    private void LoadBets()
    {
        ShowLoading();
        if (Table.ServerPlacesToEnter > 0)
        {
            string placeId = Table.ServerPlacesToEnter == TableLocation.ServerPlacesToEnterFromLobby ? Table.Game.ServerKey : "0";
            isEnteringPlace = true;
            this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(placeId).WriteString("").WriteByte(0), _ =>
            {
                isEnteringPlace = false;
                Session.table = Table with { ServerPlacesToEnter = Table.ServerPlacesToEnter - 1 };
                LoadBets();
            }, onFailed: Stop);
        }
        else
        {
            this.Send(new("LIST_BET_AMT"), onBetList, onFailed: Stop);
        }
    }

    private void Stop()
    {
        isLoading = isEnteringPlace = false;

        // A retry first asks the server where the player is, because the request may have been refused for a wrong place.
        LoadingIndicator.ShowRetry(betAmounts.Count == 0 ? LocatePlayerAndLoadBets : null);
    }

    private void onBetList(IncomingMessage reply)
    {
        int count = reply.ReadByte();
        List<long> amounts = reply.ReadList<long>(count, static message => message.ReadInt());
        List<bool> isOpen = reply.ReadList(count, static message => message.ReadInt() == 1);
        if (count > 0)
        {
            betAmounts = [.. amounts.Select((amount, level) => new BetLevel(level, amount, isOpen[level]))];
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

        SuggestBet();
    }

    private void onBalanceChanged(string currency)
    {
        if (currency != "chip" || betAmounts.Count == 0)
        {
            return;
        }

        SuggestBet();
        if (!isLoading && betAmounts.Any(static bet => !bet.IsOpen))
        {
            LoadBets(); // with more Gold, the server may open further bets
        }
    }

    // Returns the index of the bet at which the player was disconnected, or null if they have no match that may still be running. The
    // bet does not have to suit their balance, because their Gold may be in that match.
    private int? FindInterruptedMatchLevel()
    {
        const double MaxMatchMinutes = 5;
        if (Session.LastDisconnectedTable is not { } lastTable)
        {
            return null;
        }

        bool isRecent = (Host.LocalTime - lastTable.DisconnectTime).TotalMinutes < MaxMatchMinutes;
        bool isInThisGame = Session.FindTableNumberToRejoin(Table.Game, lastTable.BetIndex) != null;
        bool isBetOffered = lastTable.BetIndex < Math.Min(betAmounts.Count, Tables.Count);
        return isRecent && isInThisGame && isBetOffered ? lastTable.BetIndex : null;
    }

    // Returns the index of the available bet that is closest to the suitable bet, or -1 if no bet is available. If the server
    // offers only one bet, the player's match may still be running there, so this bet may exceed their balance.
    private int FindOpenLevel()
    {
        int suitableLevel = BetChoice.FindLevelForManyMatches(Session.chipBalance, betAmounts);
        BetLevel[] openBets = [.. betAmounts.Take(Tables.Count).Where(static bet => bet.IsOpen)];
        return openBets
            .Where(bet => bet.Amount <= Session.chipBalance || openBets.Length == 1 || Table.Game.RecommendedBalanceInBets == 0)
            .OrderBy(bet => Math.Abs(bet.Index - suitableLevel))
            .Select(static bet => bet.Index)
            .FirstOrDefault(-1);
    }

    /// <summary>Updates the suggested bet, which the button "Chơi nhanh" uses.</summary>
    public void SuggestBet()
    {
        int level = FindInterruptedMatchLevel() ?? FindOpenLevel();
        SuggestedBet = level < 0 ? null : betAmounts[level];
        for (int i = 0; i < Tables.Count; i++)
        {
            Tables[i].IsSuggested = i == level;
        }

        Changed?.Invoke();
    }
}
