namespace Korval.CardTable.List;

/// <summary>
/// The screen between the lobby and the tables of a card game. The player picks a bet and is led to a table, opens a
/// table of his own, or follows an invitation.
/// </summary>
internal sealed class TableList : Component
{
    /// <summary>How long at least no second bet can be chosen.</summary>
    private const double enterLockSeconds = 2;

    private bool leaving, isInvitationOpen;

    public required BetList Bets { get; init; }
    public required TableEntrance Entrance { get; init; }
    public required CreateTablePanel Panel { get; init; }

    /// <summary>Covers the bets while a table is looked for, with a ring that shows which.</summary>
    public required Node transPanel { get; init; }
    public required Node SearchRing { get; init; }
    public required Label gameNameFull { get; init; }
    public required Button QuickPlayButton { get; init; }
    public required Button CreateTableButton { get; init; }
    public required Button Back { get; init; }
    public required Button Recharge { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private IAppPanels Panels => Host.Get<IAppPanels>();

    protected override void OnCreated()
    {
        Back.Clicked = back;
        QuickPlayButton.Usable = CreateTableButton.Usable = false; // until the bets have come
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

        QuickPlayButton.Clicked = () => RunWithProposedBet(enterTable);
        CreateTableButton.Clicked = () => RunWithProposedBet(_ => Panel.showCreateTablePanels(Bets.betAmounts));
        Panel.CreateButton.Clicked = createTalbe;
        Bets.Changed = UpdateButtons;
        Session.InvitationReceived.Listen(UntilDestroyed, beInvited);
        ShowPendingNotices();
        Bets.getBetAmtList();
        UntilDestroyed.After(0.7, Entrance.PreloadTable); // when the eye has arrived here
    }

    /// <summary>What the table before has left to be told here.</summary>
    private void ShowPendingNotices()
    {
        TableLocation left = Session.table!;
        Session.table = left with { LeftForLackOfGold = false, LeavingMessage = "" };
        Host.Panes.OpenWithoutFocus(() => // he may have been typing there
        {
            if (left.LeftForLackOfGold)
            {
                Panels.OfferRecharge();
            }

            if (left.LeavingMessage.Length > 0)
            {
                Panels.showError(left.LeavingMessage, hasToBeRead: true);
            }
        });
    }

    // ---- to a table

    private bool IsSearching => transPanel.Active;

    // The server closes a bet to whoever has little, and for reasons of its own.
    private bool HasAmpleGoldFor(BetLevel bet)
    {
        const int EnoughAnywhere = 100; // bets
        return Session.chipBalance >= bet.Amount * EnoughAnywhere;
    }

    private void OnBetPressed(BetLevel bet)
    {
        if (bet.IsOpen || bet == Bets.ProposedBet)
        {
            enterTable(bet);
        }
        else
        {
            ShowWhyBetIsClosed(bet);
        }
    }

    private void RunWithProposedBet(Action<BetLevel> action)
    {
        if (Bets.ProposedBet is { } bet)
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
        bool isHisAlone = Bets.ProposedBet != null && !Bets.betAmounts[0].IsOpen; // for want of Gold the lowest would be the last to close
        if (isHisAlone || HasAmpleGoldFor(bet))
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
        if (!IsSearching && !leaving)
        {
            Entrance.enterTable(bet);
            ShowSearch(bet);
        }
    }

    private void createTalbe()
    {
        if (!IsSearching && !leaving)
        {
            Entrance.createTalbe(Panel.SelectedBet, Panel.SeatCount, Panel.SelectedMaxRaiseInBets);
            Panel.CreateButton.Waiting = true;
            ShowSearch(Panel.SelectedBet);
        }
    }

    private void ShowSearch(BetLevel bet)
    {
        UntilDestroyed.Run(ShowSearchProgress(bet.Index < Bets.Tables.Count ? Bets.Tables[bet.Index] : null));

        IEnumerator<Wait> ShowSearchProgress(BetTableTile? table)
        {
            transPanel.Active = true;
            UpdateButtons();
            table?.ShowSearchRing(SearchRing);
            yield return enterLockSeconds;
            yield return Wait.Until(() => !Entrance.IsEntering);
            transPanel.Active = Panel.CreateButton.Waiting = false;
            Bets.ProposeBet();
            table?.ShowSearchRing(null);
        }
    }

    private void UpdateButtons()
    {
        foreach (Button way in (Button[])[QuickPlayButton, CreateTableButton])
        {
            way.Usable = Bets.betAmounts.Count > 0 && !IsSearching;
            way.LooksDisabled = Bets.ProposedBet == null; // a press says why
        }

        Ui.Recolour(Recharge.Node, Bets.ProposedBet == null && Bets.betAmounts.Count > 0 && !Bets.betAmounts.Any(HasAmpleGoldFor) ? ButtonColour.Gold : ButtonColour.Blue); // the only way on
    }

    /// <summary>
    /// Asks the player whether he follows an invitation; one that comes at a bad moment is dropped. The latest counts: a
    /// friend's is not lost behind that of somebody else.
    /// </summary>
    private void beInvited(Invitation invitation)
    {
        // Something else: his answer is to that. And a word that he has yet to read would go with him to the table.
        bool isAsked = Host.Panes.OpenPanes.Count(static open => open.AutoClose == AutoClose.OnScreenChange || open.HasEnterPriority) > (isInvitationOpen ? 1 : 0);
        if (IsSearching || leaving || isAsked || Panel.Popup.Node.Active || invitation.BetIndex < 0 || invitation.BetIndex >= Bets.betAmounts.Count)
        {
            return;
        }

        BetLevel bet = Bets.betAmounts[invitation.BetIndex];
        Panels.showConfirmDialog(
            $"Bạn nhận được một lời mời chơi với\nmức cược <color=gold><b>{AppUtil.FormatThousands(bet.Amount)} Gold.</b></color>\nBạn có muốn tham gia không?",
            "Tham gia",
            () =>
            {
                isInvitationOpen = false;
                if (IsLive && !IsSearching && !leaving)
                {
                    Entrance.acceptInvitation(bet, invitation);
                    ShowSearch(bet);
                }
            },
            "Lời mời",
            onDecline: () => isInvitationOpen = false,
            back: "Từ chối");
        isInvitationOpen = true; // the one before has been declined with that
    }

    // ---- back

    private void back()
    {
        if (leaving)
        {
            return;
        }

        leaving = true;
        for (int steps = Bets.StepsToLobby + (Entrance.IsSeatPending ? 1 : 0); steps > 0; steps--)
        {
            this.Send(ServerPlace.LeaveRequest);
        }

        Entrance.AbandonAttempt();
        Host.Scenes.Load(SceneNames.Lobby);
    }
}
