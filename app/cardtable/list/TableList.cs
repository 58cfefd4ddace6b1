namespace Korval.CardTable.List;

/// <summary>The screen on which the player selects a bet, creates a table or accepts an invitation to one.</summary>
internal sealed class TableList : Component
{
    /// <summary>For at least this time after selecting a bet, the player cannot select another one.</summary>
    private const double enterLockSeconds = 2;

    private enum Phase { SelectingBet, SearchingSeat, Leaving }

    private Phase phase;
    private InvitationPrompt invitationPrompt = null!;

    public required BetList Bets { get; init; }
    public required RoomEntrance RoomEntrance { get; init; }
    public required SeatFinder SeatFinder { get; init; }
    public required CreateTablePanel Panel { get; init; }

    /// <summary>Covers the bets while the client looks for a seat.</summary>
    public required Node transPanel { get; init; }
    public required Node SearchRing { get; init; }
    public required Label gameNameFull { get; init; }
    public required Button QuickPlayButton { get; init; }
    public required Button CreateTableButton { get; init; }
    public required Button Back { get; init; }
    public required Button RechargeButton { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private IAppPanels Panels => Host.Get<IAppPanels>();

    protected override void OnCreated()
    {
        invitationPrompt = new() { CanJoin = () => phase == Phase.SelectingBet, Accepted = AcceptInvitation };
        Node.Add(invitationPrompt);
        Back.Clicked = back;
        QuickPlayButton.Usable = CreateTableButton.Usable = false; // until the bets have been loaded
    }

    protected override void OnStart()
    {
        Host.Sounds.PlayMusic("");
        Host.Get<ICoins>().delCoins();
        if (Session.nickname.Length < 2)
        {
            return; // nobody is logged in
        }

        gameNameFull.Text = Session.table!.Game.LongName.ToUpperInvariant();
        for (int i = 0; i < Bets.Tables.Count; i++)
        {
            int level = i;
            Bets.Tables[i].Node.Get<Button>().Clicked = () => OnBetPressed(Bets.betAmounts[level]);
        }

        QuickPlayButton.Clicked = () => RunWithSuggestedBet(enterTable);
        CreateTableButton.Clicked = () => RunWithSuggestedBet(_ => Panel.showCreateTablePanels(Bets.betAmounts));
        Panel.CreateButton.Clicked = createTalbe;
        Bets.Changed = UpdateButtons;
        Session.InvitationReceived.Listen(UntilDestroyed, beInvited);
        ShowPendingNotices();
        Bets.getBetAmtList();
        UntilDestroyed.After(0.7, SeatFinder.PreloadTable); // after the screen has appeared
    }

    /// <summary>Shows the message from the table that the player has left, and offers to buy Gold if they had too little.</summary>
    private void ShowPendingNotices()
    {
        TableLocation previousTable = Session.table!;
        Session.table = previousTable with { HasLeftForLackOfGold = false, LeavingMessage = "" };
        Host.Panes.OpenWithoutFocus(() => // the player may still be typing the chat message that they began at the table
        {
            if (previousTable.HasLeftForLackOfGold)
            {
                Panels.OfferRecharge();
            }

            if (previousTable.LeavingMessage.Length > 0)
            {
                Panels.showError(previousTable.LeavingMessage, hasToBeRead: true);
            }
        });
    }

    // ---- joining a table

    // Whether the player clearly has enough Gold for this bet. If the bet is locked nevertheless, lack of Gold is not the reason.
    private bool HasAmpleGoldFor(BetLevel bet)
    {
        const int AmpleGoldInBets = 100;
        return Session.chipBalance >= bet.Amount * AmpleGoldInBets;
    }

    private void OnBetPressed(BetLevel bet)
    {
        if (bet.IsOpen || bet == Bets.SuggestedBet)
        {
            enterTable(bet);
        }
        else
        {
            ShowWhyBetIsClosed(bet);
        }
    }

    private void RunWithSuggestedBet(Action<BetLevel> action)
    {
        if (Bets.SuggestedBet is { } bet)
        {
            action(bet);
        }
        else
        {
            ShowWhyBetIsClosed(Bets.betAmounts[0]);
        }
    }

    private void ShowWhyBetIsClosed(BetLevel bet)
    {
        // If lack of Gold were the reason, the lowest bet would be open.
        bool areBetsClosedByServer = Bets.SuggestedBet != null && !Bets.betAmounts[0].IsOpen;
        if (areBetsClosedByServer || HasAmpleGoldFor(bet))
        {
            Panels.showError("Mức cược này đang tạm đóng.");
        }
        else
        {
            Panels.notEnoughChip("");
        }
    }

    private void enterTable(BetLevel bet)
    {
        if (phase == Phase.SelectingBet)
        {
            SeatFinder.enterTable(bet);
            ShowSearch(bet);
        }
    }

    private void createTalbe()
    {
        if (phase == Phase.SelectingBet)
        {
            SeatFinder.createTalbe(Panel.SelectedBet, Panel.SeatCount, Panel.SelectedMaxRaiseInBets);
            Panel.CreateButton.Waiting = true;
            ShowSearch(Panel.SelectedBet);
        }
    }

    private void ShowSearch(BetLevel bet)
    {
        UntilDestroyed.Run(ShowSearchProgress(bet.Index < Bets.Tables.Count ? Bets.Tables[bet.Index] : null));

        IEnumerator<Wait> ShowSearchProgress(BetTableTile? table)
        {
            phase = Phase.SearchingSeat;
            transPanel.Active = true;
            UpdateButtons();
            table?.ShowSearchRing(SearchRing);
            yield return enterLockSeconds;
            yield return Wait.Until(() => !SeatFinder.IsSearching);
            if (phase == Phase.SearchingSeat) // the player can have pressed the back button meanwhile
            {
                phase = Phase.SelectingBet;
            }

            transPanel.Active = false;
            Panel.CreateButton.Waiting = false;
            Bets.SuggestBet();
            table?.ShowSearchRing(null);
        }
    }

    private void UpdateButtons()
    {
        foreach (Button button in (Button[])[QuickPlayButton, CreateTableButton])
        {
            button.Usable = Bets.betAmounts.Count > 0 && phase != Phase.SearchingSeat;
            button.LooksDisabled = Bets.SuggestedBet == null; // the button only looks disabled: a click shows the reason
        }

        // The button for buying Gold is highlighted if that is the only way to play.
        bool needsGold = Bets.SuggestedBet == null && Bets.betAmounts.Count > 0 && !Bets.betAmounts.Any(HasAmpleGoldFor);
        Ui.SetButtonColour(RechargeButton.Node, needsGold ? ButtonColour.Gold : ButtonColour.Blue);
    }

    // While the player is busy, invitations are ignored.
    private void beInvited(Invitation invitation)
    {
        bool isBusy = phase != Phase.SelectingBet || Panel.Popup.Node.Active;
        if (!isBusy && invitation.BetIndex >= 0 && invitation.BetIndex < Bets.betAmounts.Count)
        {
            invitationPrompt.Show(invitation, Bets.betAmounts[invitation.BetIndex]);
        }
    }

    private void AcceptInvitation(BetLevel bet, Invitation invitation)
    {
        SeatFinder.acceptInvitation(bet, invitation);
        ShowSearch(bet);
    }

    // ---- leaving

    private void back()
    {
        if (phase == Phase.Leaving)
        {
            return;
        }

        phase = Phase.Leaving;
        for (int steps = RoomEntrance.PlacesToLeave + (SeatFinder.IsSeatPending ? 1 : 0); steps > 0; steps--)
        {
            this.Send(ServerPlace.LeaveRequest);
        }

        SeatFinder.AbandonAttempt();
        Host.Scenes.Load(SceneNames.Lobby);
    }
}
