namespace Korval.CardTable.List;

/// <summary>
/// The screen between the lobby and the tables of a card game. The player picks a bet and is led to a table, opens a
/// table of his own, or follows an invitation.
/// </summary>
internal sealed class TableList : Component
{
    /// <summary>How long at least no second bet can be chosen.</summary>
    private const double enterLockSeconds = 2;

    private bool leaving, isInvited;

    public required BetList Bets { get; init; }
    public required TableEntrance Entrance { get; init; }
    public required CreatePanel Panel { get; init; }

    /// <summary>Covers the bets while a table is looked for, with a ring that shows which.</summary>
    public required Node transPanel { get; init; }
    public required Node Ring { get; init; }
    public required Label gameNameFull { get; init; }
    public required Button Quick { get; init; }
    public required Button Create { get; init; }
    public required Button Back { get; init; }
    public required Button Recharge { get; init; }

    private SessionData Session => Host.Get<SessionData>();
    private IAppPanels Panels => Host.Get<IAppPanels>();

    protected override void OnCreated()
    {
        Back.Clicked = back;
        Quick.Usable = Create.Usable = false; // until the bets have come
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
            Bets.Tables[i].Node.Get<Button>().Clicked = () => Press(Bets.betAmounts[level]);
        }

        Quick.Clicked = () => WithOpenBet(enterTable);
        Create.Clicked = () => WithOpenBet(_ => Panel.showCreateTablePanels(Bets.betAmounts));
        Panel.Create.Clicked = createTalbe;
        Bets.Changed = ShowUsable;
        Session.Invited.Listen(UntilDestroyed, beInvited);
        ShowNotices();
        Bets.getBetAmtList();
        UntilDestroyed.After(0.7, Entrance.PrepareTable); // when the eye has arrived here
    }

    /// <summary>What the table before has left to be told here.</summary>
    private void ShowNotices()
    {
        TablePlace left = Session.table!;
        Session.table = left with { LackedGold = false, Farewell = "" };
        Host.Panes.OpenUnasked(() => // he may have been typing there
        {
            if (left.LackedGold)
            {
                Panels.OfferRecharge();
            }

            if (left.Farewell.Length > 0)
            {
                Panels.showError(left.Farewell, hasToBeRead: true);
            }
        });
    }

    // ---- to a table

    private bool IsSearching => transPanel.Active;

    // The server closes a bet to whoever has little, and for reasons of its own.
    private bool IsRichFor(BetLevel bet)
    {
        const int EnoughAnywhere = 100; // bets
        return Session.chipBalance >= bet.Amount * EnoughAnywhere;
    }

    private void Press(BetLevel bet)
    {
        if (bet.IsOpen || bet == Bets.Proposed)
        {
            enterTable(bet);
        }
        else
        {
            TellWhyClosed(bet);
        }
    }

    private void WithOpenBet(Action<BetLevel> act)
    {
        if (Bets.Proposed is { } bet)
        {
            act(bet);
        }
        else
        {
            TellWhyClosed(Bets.betAmounts[0]);
        }
    }

    private void TellWhyClosed(BetLevel bet)
    {
        bool isHisAlone = Bets.Proposed != null && !Bets.betAmounts[0].IsOpen; // for want of Gold the lowest would be the last to close
        if (isHisAlone || IsRichFor(bet))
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
            Search(bet);
        }
    }

    private void createTalbe()
    {
        if (!IsSearching && !leaving)
        {
            Entrance.createTalbe(Panel.Chosen, Panel.Seats, Panel.Maximum);
            Panel.Create.Waiting = true;
            Search(Panel.Chosen);
        }
    }

    private void Search(BetLevel bet)
    {
        UntilDestroyed.Run(Steps(bet.Index < Bets.Tables.Count ? Bets.Tables[bet.Index] : null));

        IEnumerator<Wait> Steps(BetTable? table)
        {
            transPanel.Active = true;
            ShowUsable();
            table?.PutRing(Ring);
            yield return enterLockSeconds;
            yield return Wait.Until(() => !Entrance.IsUnderWay);
            transPanel.Active = Panel.Create.Waiting = false;
            Bets.Propose();
            table?.PutRing(null);
        }
    }

    private void ShowUsable()
    {
        foreach (Button way in (Button[])[Quick, Create])
        {
            way.Usable = Bets.betAmounts.Count > 0 && !IsSearching;
            way.LooksOff = Bets.Proposed == null; // a press says why
        }

        Ui.Recolour(Recharge.Node, Bets.Proposed == null && Bets.betAmounts.Count > 0 && !Bets.betAmounts.Any(IsRichFor) ? ButtonColour.Gold : ButtonColour.Blue); // the only way on
    }

    /// <summary>
    /// Asks the player whether he follows an invitation; one that comes at a bad moment is dropped. The latest counts: a
    /// friend's is not lost behind that of somebody else.
    /// </summary>
    private void beInvited(Invitation invitation)
    {
        // Something else: his answer is to that. And a word that he has yet to read would go with him to the table.
        bool isAsked = Host.Panes.All.Count(static open => open.Stays == Stays.WithScreen || open.IsOnlyWay) > (isInvited ? 1 : 0);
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
                isInvited = false;
                if (IsLive && !IsSearching && !leaving)
                {
                    Entrance.acceptInvitation(bet, invitation);
                    Search(bet);
                }
            },
            "Lời mời",
            onDecline: () => isInvited = false,
            back: "Từ chối");
        isInvited = true; // the one before has been declined with that
    }

    // ---- back

    private void back()
    {
        if (leaving)
        {
            return;
        }

        leaving = true;
        for (int steps = Bets.PlacesBehind + (Entrance.SeatAwaited ? 1 : 0); steps > 0; steps--)
        {
            this.Send(ServerPlace.WayOut);
        }

        Entrance.Abandon();
        Host.Scenes.Load(SceneNames.Lobby);
    }
}
