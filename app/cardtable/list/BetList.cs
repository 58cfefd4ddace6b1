namespace Korval.CardTable.List;

/// <summary>Brings the bets of the game from the server and shows each as a small table.</summary>
internal sealed class BetList : Component
{
    private bool loading, entering;

    public required IReadOnlyList<BetTable> Tables { get; init; }
    public required Waiting Waiting { get; init; }

    /// <summary>The bets in the server's order; none until they have arrived.</summary>
    public IReadOnlyList<BetLevel> betAmounts { get; private set; } = [];

    /// <summary>The open bet at which the player's Gold lasts for an evening.</summary>
    public BetLevel? Proposed { get; private set; }

    /// <summary>The bets have come, or the proposed one has changed.</summary>
    public Action? Changed { get; set; }

    /// <summary>How many places lie between the player and the lobby; one that he has asked to enter counts.</summary>
    public int PlacesBehind => TablePlace.FromLobby - Place.PlacesAhead + (entering ? 1 : 0);

    private SessionData Session => Host.Get<SessionData>();
    private TablePlace Place => Session.table!;

    public void getBetAmtList()
    {
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        if (Place.PlacesAhead > 0)
        {
            FindWay();
        }
        else
        {
            GoOn();
        }
    }

    private void FindWay()
    {
        ShowWaiting();
        UntilDestroyed.Run(AskWhere());
    }

    private void ShowWaiting()
    {
        loading = true;
        Waiting.Show(betAmounts.Count == 0);
    }

    // Only the server knows where he is. A way back that was refused has left him in the game before, from which none leads to
    // this one; who was sent away from a table stands in its room, or outside. A match that runs is never left.
    private IEnumerator<Wait> AskWhere()
    {
        const double IsToldSoon = 2; // if at all
        const int Room = 2; // of its game; a table lies deeper
        List<GameInfo?>? places = null;
        yield return this.Ask(new("GET_CURRENT_PATH"), reply => places = ServerPlace.ReadAll(reply).ConvertAll(GameOf), quiet: true, within: IsToldSoon);
        if (places != null)
        {
            int outside = places.FindIndex(static place => place != null), depth = outside < 0 ? 0 : places.Count - outside;
            bool isHere = depth > 0 && places[outside]!.Key == Place.Game.Key, plays = false;
            if (depth > Room)
            {
                yield return this.Ask(TableSnapshot.Question, table => plays = TableSnapshot.Read(table) is { Playing: true, MySlot: >= 0 }, quiet: true);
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
                this.Send(ServerPlace.WayOut);
            }

            Session.table = Place with { PlacesAhead = Math.Max(0, TablePlace.FromLobby - stays) };
        }

        GoOn();
    }

    private GameInfo? GameOf(ServerPlace place) => Host.Get<GameRegistry>().Games.FirstOrDefault(game => game.Key == place.Id);

    private void GoOn()
    {
        ShowWaiting();
        if (Place.PlacesAhead > 0)
        {
            string next = Place.PlacesAhead == TablePlace.FromLobby ? Place.Game.Key : "0";
            entering = true;
            this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(next).WriteString("").WriteByte(0), _ =>
            {
                entering = false;
                Session.table = Place with { PlacesAhead = Place.PlacesAhead - 1 };
                GoOn();
            }, lost: Stop);
        }
        else
        {
            this.Send(new("LIST_BET_AMT"), onBetList, lost: Stop);
        }
    }

    private void Stop()
    {
        loading = entering = false;
        Waiting.Offer(betAmounts.Count == 0 ? FindWay : null); // he may have been refused because he is elsewhere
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

        Propose();
    }

    private void onBalanceChanged(string currency)
    {
        if (currency != "chip" || betAmounts.Count == 0)
        {
            return;
        }

        Propose();
        if (!loading && betAmounts.Any(static bet => !bet.IsOpen))
        {
            GoOn(); // more Gold may open a bet
        }
    }

    // Where cards are still played for him he can go back to them, though his Gold may lie in the pot. Later they are not.
    private int? LevelOfCut()
    {
        const double LongestMatch = 5; // minutes
        return Session.CutFrom is { } cut && (Host.Today - cut.At).TotalMinutes < LongestMatch && Session.TableOfCut(Place.Game, cut.Level) != null && cut.Level < Math.Min(betAmounts.Count, Tables.Count)
            ? cut.Level
            : null;
    }

    // The server may have closed the best one for other reasons than his Gold, and all but the one where his cards still lie.
    private int OpenLevel()
    {
        int best = BetChoice.EveningLevel(Session.chipBalance, betAmounts);
        BetLevel[] open = [.. betAmounts.Take(Tables.Count).Where(static bet => bet.IsOpen)];
        return open
            .Where(bet => bet.Amount <= Session.chipBalance || open.Length == 1 || Place.Game.Reserve == 0)
            .OrderBy(bet => Math.Abs(bet.Index - best))
            .Select(static bet => bet.Index)
            .FirstOrDefault(-1);
    }

    /// <summary>Picks the bet that the gold button leads to.</summary>
    public void Propose()
    {
        int level = LevelOfCut() ?? OpenLevel();
        Proposed = level < 0 ? null : betAmounts[level];
        for (int i = 0; i < Tables.Count; i++)
        {
            Tables[i].IsProposed = i == level;
        }

        Changed?.Invoke();
    }
}
