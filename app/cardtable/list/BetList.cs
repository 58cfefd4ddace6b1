namespace Korval.CardTable.List;

/// <summary>Brings the bets of the game from the server and shows each as a small table.</summary>
internal sealed class BetList : Component
{
    private const int WayFromLobby = 2;

    // Still to be entered on the way to the bets; after a refusal the way goes on from there.
    private readonly Queue<string> places = [];
    private bool loading;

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

    private SessionData Session => Host.Get<SessionData>();

    public void getBetAmtList()
    {
        Again.Clicked = Load;
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        string from = Session.previousScene;
        if (from == "Lobby")
        {
            places.Enqueue(Session.cardGame!.Key);
        }

        // A table that removed the player has left him at the game, not in a zone.
        if (from == "Lobby" || (Session.cardGame!.RemovesFromRoom && from.EndsWith('K')))
        {
            places.Enqueue("0");
        }

        Load();
    }

    // A way back that was refused has left him in the game before, from which none leads to this one; or he is in this one
    // already, and only the answer was lost.
    private void LeaveOldGame(Action then) => this.Send(new("GET_CURRENT_PATH"), reply =>
    {
        foreach (string _ in reply.ReadList(reply.ReadByte(), static place => (place.ReadAsciiString(), Id: place.ReadAsciiString(), place.ReadString()).Id).Where(static id => id != "Lobby"))
        {
            this.Send(new OutgoingRequest("ENTER_PARENT_PLACE").WriteString("").WriteByte(0));
        }

        then();
    }, lost: then);

    private void Load()
    {
        loading = true;
        Loading.Active = betAmounts.Count == 0;
        Failed.Active = false;
        if (places.Count == WayFromLobby)
        {
            LeaveOldGame(GoOn);
        }
        else
        {
            GoOn();
        }
    }

    private void GoOn()
    {
        if (places.TryPeek(out string? place))
        {
            this.Send(new OutgoingRequest("ENTER_CHILD_PLACE").WriteAsciiString(place).WriteString("").WriteByte(0), _ =>
            {
                places.Dequeue();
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
        loading = Loading.Active = false;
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
    private int? LevelOfCut() => Session.CutFrom is { } cut && cut == new TableCut(Session.nickname, Session.cardGame!.Key, cut.Level) && cut.Level < Math.Min(betAmounts.Count, Tables.Count)
        ? cut.Level
        : null;

    private int OpenLevel()
    {
        int level = BetChoice.EveningLevel(Session.chipBalance, betAmounts);
        while (level >= 0 && (!betAmounts[level].IsOpen || level >= Tables.Count))
        {
            level--;
        }

        return level;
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
