namespace Korval.CardTable.List;

/// <summary>Loads the bets of the game from the server, and shows a picture of a card table for each bet.</summary>
internal sealed class BetList : Component
{
    private bool isLoading;

    public required IReadOnlyList<BetTableTile> Tables { get; init; }
    public required LoadingIndicator LoadingIndicator { get; init; }
    public required RoomEntrance RoomEntrance { get; init; }

    /// <summary>The bets in the server's order; empty until they have been loaded.</summary>
    public IReadOnlyList<BetLevel> betAmounts { get; private set; } = [];

    /// <summary>The bet that is suggested to the player; null if they cannot select any bet.</summary>
    public BetLevel? SuggestedBet { get; private set; }

    /// <summary>Called when the bets have been loaded or the suggested bet has changed.</summary>
    public Action? Changed { get; set; }

    private SessionData Session => Host.Get<SessionData>();
    private CardGameInfo Game => Session.table!.Game;

    // ---- loading

    public void getBetAmtList()
    {
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
        if (Session.table!.ServerPlacesToEnter > 0)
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
        RoomEntrance.LocatePlayerAndEnter(RequestBets, Stop);
    }

    private void LoadBets()
    {
        ShowLoading();
        RoomEntrance.Enter(RequestBets, Stop);
    }

    private void ShowLoading()
    {
        isLoading = true;
        LoadingIndicator.Show(betAmounts.Count == 0);
    }

    private void RequestBets() => this.Send(
        new("LIST_BET_AMT"), reply => Node.Parent!.FadeInContent(() => onBetList(reply)), onFailed: Stop);

    private void Stop()
    {
        isLoading = false;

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

    // ---- suggestion

    /// <summary>Updates the suggested bet, which the button "Chơi nhanh" uses.</summary>
    public void SuggestBet()
    {
        BetLevel[] shownBets = [.. betAmounts.Take(Tables.Count)];
        SuggestedBet = FindInterruptedBet(shownBets) ?? Game.FindOpenBet(Session.chipBalance, betAmounts, shownBets);
        for (int i = 0; i < Tables.Count; i++)
        {
            Tables[i].IsSuggested = i == SuggestedBet?.Index;
        }

        Changed?.Invoke();
    }

    // Returns the bet at which the player was disconnected, or null if they have no match that may still be running. The bet does not have
    // to suit their balance, because their Gold may be in that match.
    private BetLevel? FindInterruptedBet(BetLevel[] shownBets)
    {
        const double MaxMatchMinutes = 5;
        if (Session.LastDisconnectedTable is not { } lastTable)
        {
            return null;
        }

        bool isRecent = (Host.LocalTime - lastTable.DisconnectTime).TotalMinutes < MaxMatchMinutes;
        bool isInThisGame = Session.FindTableNumberToRejoin(Game, lastTable.BetIndex) != null;
        return isRecent && isInThisGame ? shownBets.ElementAtOrDefault(lastTable.BetIndex) : null;
    }
}
