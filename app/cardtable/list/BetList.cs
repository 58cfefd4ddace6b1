namespace Korval.CardTable.List;

/// <summary>Brings the bets of the game from the server and shows each as a small table.</summary>
internal sealed class BetList : Component
{
    private bool loading, entering;

    public required IReadOnlyList<BetTable> Tables { get; init; }
    public required Node Loading { get; init; }
    public required Node Failed { get; init; }
    public required Button Again { get; init; }

    /// <summary>The bets in the server's order; none until they have arrived.</summary>
    public IReadOnlyList<BetLevel> betAmounts { get; private set; } = [];

    /// <summary>The open bet at which the player's Gold lasts for an evening.</summary>
    public BetLevel? Proposed { get; private set; }

    /// <summary>The bets have come, or the proposed one has changed.</summary>
    public Action? Changed { get; set; }

    /// <summary>So many places lie between the player and the lobby; one that he has asked to enter counts.</summary>
    public int PlacesBehind => TablePlace.FromLobby - Place.PlacesAhead + (entering ? 1 : 0);

    private SessionData Session => Host.Get<SessionData>();
    private TablePlace Place => Session.table!;

    public void getBetAmtList()
    {
        Again.Clicked = Load;
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        Load();
    }

    private void Load()
    {
        loading = true;
        Loading.Active = betAmounts.Count == 0;
        Failed.Active = false;
        if (Place.PlacesAhead == TablePlace.FromLobby)
        {
            UntilDestroyed.Run(LeaveOldGame());
        }
        else
        {
            GoOn();
        }
    }

    // A way back that was refused has left him in the game before, from which none leads to this one; or he is in this one
    // already, and only the answer was lost. A match that runs there is never left.
    private IEnumerator<Wait> LeaveOldGame()
    {
        const double IsToldSoon = 2; // if at all
        const int Table = 3; // behind its game and room
        List<GameInfo?> places = [];
        yield return this.Ask(new("GET_CURRENT_PATH"), reply => places = reply.ReadList(reply.ReadByte(), ReadGame), quiet: true, within: IsToldSoon);
        int outside = places.FindIndex(static place => place != null), steps = outside < 0 ? 0 : places.Count - outside;
        bool plays = false;
        if (steps >= Table)
        {
            yield return this.Ask(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString(""), table => plays = TableSnapshot.Read(table) is { Playing: true, MySlot: >= 0 }, quiet: true);
        }

        if (!plays)
        {
            for (; steps > 0; steps--)
            {
                this.Send(new OutgoingRequest("ENTER_PARENT_PLACE").WriteString("").WriteByte(0));
            }
        }
        else if (places[outside]!.Key == Place.Game.Key)
        {
            Session.table = Place with { PlacesAhead = 0 };
        }
        else
        {
            Host.Get<AppUtil>().ShowMessage($"Ván {places[outside]!.Name} của bạn chưa kết thúc.");
            Stop();
            yield break;
        }

        GoOn();
    }

    private GameInfo? ReadGame(IncomingMessage place)
    {
        place.ReadAsciiString();
        string id = place.ReadAsciiString();
        place.ReadString();
        return Host.Get<GameRegistry>().Games.FirstOrDefault(game => game.Key == id);
    }

    // After a refusal the way goes on from where he is.
    private void GoOn()
    {
        if (Place.PlacesAhead > 0)
        {
            string next = Place.PlacesAhead == TablePlace.FromLobby ? Place.Game.Key : "0";
            entering = true;
            this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(next).WriteString("").WriteByte(0), _ =>
            {
                entering = false;
                Session.table = Place with { PlacesAhead = Place.PlacesAhead - 1 };
                Load();
            }, lost: Stop);
        }
        else
        {
            this.Send(new("LIST_BET_AMT"), onBetList, lost: Stop);
        }
    }

    private void Stop()
    {
        loading = entering = Loading.Active = false;
        Failed.Active = betAmounts.Count == 0;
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
            Load(); // more Gold may open a bet
        }
    }

    // Where cards are still played for him he can go back to them, though his Gold may lie in the pot.
    private int? LevelOfCut() => Session.CutFrom is { } cut && cut == new TableCut(Session.nickname, Place.Game.Key, cut.Level) && cut.Level < Math.Min(betAmounts.Count, Tables.Count)
        ? cut.Level
        : null;

    // The server may have closed the best one for other reasons than his Gold.
    private int OpenLevel()
    {
        int best = BetChoice.EveningLevel(Session.chipBalance, betAmounts);
        return betAmounts.Take(Tables.Count)
            .Where(bet => bet.IsOpen && bet.Amount <= Session.chipBalance)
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
