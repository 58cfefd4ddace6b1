using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// The Xì Dách table, at which all players bet against the owner, who is the dealer. They all draw cards at the same time, and the dealer
/// draws after them. The table sends the player's actions and shows what the server reports; only the server knows the rules.
/// </summary>
/// <param name="areas">The cards and bets of the players, indexed by seat.</param>
internal sealed class XiDachController(PlayerArea[] areas) : TableController(new(XiDachGame.Info))
{
    private const int TieGrade = 10, WinGrade = 11;

    // Assigned by XiDachLook.
    internal BetPanel panel = null!;
    internal Spotlight resultSpotlight = null!, dealerSpotlight = null!;
    internal Label hintLabel = null!;

    internal readonly DrawButtons drawButtons = new();
    private readonly DealerPayments payments = new();
    private int lastBet = 1; // a multiple of the table's bet
    private bool isClockRunning; // for bets or cards; the countdown to a match does not count
    private bool isBettingForNextMatch; // while the results of the last match are still shown

    // Null for a seat number that the table does not have. A spectator has no area.
    private PlayerArea? AreaOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? areas[seat] : null;
    private PlayerArea? OwnArea => AreaOf(MySlot);
    private PlayerArea? DealerArea => AreaOf(OwnerSlot);
    private bool IsDealer => Seating.IsOwner;

    protected override bool HasOwnCards => OwnArea?.Cards.Count > 0;
    public override bool IsInMatch => (Match.IsUndecided && HasOwnCards) || HasPlacedBet;

    /// <summary>Whether the bets on the table belong to a match that has no results yet.</summary>
    private bool AreBetsOpen => isBettingForNextMatch || !Match.HasResults;

    /// <summary>Whether the player can lose Gold: after placing a bet or, as the dealer, while the clock runs for bets or cards.</summary>
    protected override bool HasPlacedBet => AreBetsOpen && (IsDealer ? isClockRunning : OwnArea?.Bet.Amount > 0);

    protected override bool IsMatchRunning => isPlaying || areas.Any(static area => area.Bet.Amount > 0);

    protected override void ListenToGameEvents()
    {
        Node.Add(payments);
        buttons.Add(drawButtons);
        panel.Sent = _ => stateBtnAct("bet");
        this.Listen("TAKE_CARD", onTakeCard);
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
    }

    // ---- hands and bets at the start of a match

    private sealed record PlayerHand(int Slot, List<int> Cards, ReportedHand? Value, bool HasFinished)
    {
        public static PlayerHand Read(IncomingMessage message) => new(
            Slot: message.ReadByte(),
            Cards: message.ReadByteList(),
            Value: ReportedHand.Read(message),
            HasFinished: message.ReadAsciiString() == "done");
    }

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        List<PlayerHand> hands = isMatchRunning ? message.ReadList(PlayerHand.Read) : [];
        List<(int Slot, int Amount)> placedBets = isMatchRunning ? message.ReadList(static row => (row.ReadByte(), row.ReadInt())) : [];
        return () =>
        {
            isBettingForNextMatch = false;
            ClearBets();
            foreach ((int slot, int amount) in placedBets)
            {
                AreaOf(slot)?.Bet.Show(amount);
            }

            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            foreach (PlayerHand hand in hands)
            {
                LayOutHand(hand, immediately);
            }
        };
    }

    private void LayOutHand(PlayerHand hand, bool immediately)
    {
        Queue.Delay(AreaOf(hand.Slot)?.Deal(hand.Cards, immediately) ?? 0);
        QueueChange(hand.Slot, area =>
        {
            ShowHand(area, hand.Value, shouldAnnounce: !immediately);
            if (hand.HasFinished)
            {
                FinishDrawing(area, hand.Slot);
            }
        });
    }

    protected override void ClearMatch()
    {
        resultSpotlight.Hide();
        dealerSpotlight.Hide();
        Array.ForEach(areas, static area => area.ClearHand());
        if (!isBettingForNextMatch)
        {
            ClearBets();
        }

        UnlockButtons();
    }

    private void ClearBets()
    {
        payments.Stop();
        panel.Close();
        Array.ForEach(areas, static area => area.ClearBet());
    }

    protected override void OnPlayerLeft(int slot)
    {
        AreaOf(slot)?.ClearHand();
        AreaOf(slot)?.ClearBet();
    }

    // ---- turns

    /// <summary>Whether it is the dealer's turn. The server then names a slot, otherwise all other players can act.</summary>
    private bool IsDealersTurn => isClockRunning && Turns.Slot >= 0;

    protected override bool HasClock(int slot) => Turns.Slot >= 0 ? slot == OwnerSlot : slot != OwnerSlot && CanBetOrDraw(slot);

    private bool CanBetOrDraw(int slot) =>
        isBettingForNextMatch || AreaOf(slot)?.Cards.Count > 0 || areas.All(static area => area.Cards.Count == 0);

    protected override bool IsOwnTurn => panel.IsOpen || CanDraw();

    protected override void ShowTurn(Turn newTurn)
    {
        if (newTurn is { IsCountdown: false, Seconds: < 0 })
        {
            Turns.Pause();
            return;
        }

        base.ShowTurn(newTurn);
        isClockRunning = newTurn is { IsCountdown: false, Seconds: > 0 };
        ShowActions();
        Queue.Add(UpdateDealerSpotlight);
    }

    // While the dealer draws, a spotlight shows their cards and darkens the rest of the table.
    private void UpdateDealerSpotlight()
    {
        if (!IsDealersTurn || DealerArea is not { } dealerArea)
        {
            dealerSpotlight.Hide();
        }
        else if (IsDealer)
        {
            dealerSpotlight.Show(930, 760, 240, 900, 0.66f);
        }
        else
        {
            Vector2 cardCentre = dealerArea.Cards.Layout(1, 2).Centre;
            dealerSpotlight.Show(cardCentre.X, Host.CanvasHeight - cardCentre.Y, 200, 800, 0.66f);
        }
    }

    // Players can bet on the next match while the results of the previous match are still shown.
    protected override void ShowState(TableState state)
    {
        if (state.name == "bet" && Match.HasResults && !isBettingForNextMatch)
        {
            isBettingForNextMatch = true;
            ClearBets();
            Turns.ShowClocks();
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        UnlockButtons();
        showToPanel(state.name == "bet");
        if (IsOwnTurn)
        {
            PlaySound("set_turn", SoundChannel.Interface);
        }
    }

    // ---- the player's actions

    /// <summary>Whether the player can act in a state. "bet" has no buttons, but opens the bet panel.</summary>
    protected override bool HasActions(TableState state) => state.name == "bet" || base.HasActions(state);

    /// <summary>
    /// Whether the player can stop drawing. Some servers wait until the player stops, even if no further card can improve the hand.
    /// A running clock determines who can act: the dealer, all others or one of them. Without a clock, everybody can.
    /// </summary>
    internal bool CanStopDrawing()
    {
        bool canActNow = !isClockRunning || Turns.Slot == MySlot || IsDealersTurn == IsDealer;
        return canActNow && !Match.HasResults && OwnArea is { Cards.Count: > 0, HasFinished: false };
    }

    internal bool CanDraw() => CanStopDrawing() && OwnArea?.Hand is not { IsFinal: true };

    /// <summary>Handles the buttons: "hit" draws a card, "stay" stops drawing, "bet" sends the amount in the bet panel.</summary>
    public void stateBtnAct(string action)
    {
        if (action == "bet")
        {
            SendBet();
        }
        else
        {
            drawButtons.Send(action, Queue, onFailed: UnlockButtons);
        }
    }

    private void UnlockButtons()
    {
        drawButtons.Unlock(canStay: OwnArea?.Hand?.Kind != HandKind.TooLow);
        ShowActions();
    }

    private void SendBet()
    {
        lastBet = (int)(panel.Amount / Math.Max(1, Table.Bet));
        this.Send(new OutgoingRequest("BET").WriteShort(lastBet), onFailed: () =>
        {
            if (!panel.IsOpen) // otherwise the player is already choosing their next bet
            {
                showToPanel(CurrentState?.name == "bet");
            }
        }, waitMode: 0);
    }

    /// <summary>Opens the bet panel if the player can bet; otherwise, or if <paramref name="show"/> is false, closes it.</summary>
    public void showToPanel(bool show)
    {
        const int DefaultLimit = 50;
        long limit = Math.Min(Table.MaxBetMultiplier > 0 ? Table.MaxBetMultiplier : DefaultLimit, short.MaxValue);
        long maxUnits = Table.Bet == 0 ? 0 : Math.Min(limit, Session.chipBalance / Table.Bet);
        if (show && !IsDealer && maxUnits > 0 && OwnArea is { Bet.Amount: 0 })
        {
            panel.Open(Table.Bet, maxUnits * Table.Bet, Table.Bet, lastBet * Table.Bet);
        }
        else
        {
            panel.Close();
        }
    }

    /// <summary>Shows why the player has to wait. Returns false if there is nothing to explain.</summary>
    internal bool UpdateHint()
    {
        hintLabel.Text = IsDealer ? "Bạn là nhà cái, chờ mọi người đặt cược" : "Bạn chưa đặt cược, chờ ván sau để chơi";
        bool isWaiting = AreBetsOpen && (IsDealer ? isClockRunning : isPlaying && OwnArea is { Bet.Amount: 0 });
        return isWaiting && !HasOwnCards && TakesPartInMatch(MySlot) && !HasActions(CurrentState!);
    }

    // ---- cards

    // Queues a change of a player's hand. Nothing is shown for players who do not take part in the match.
    private void QueueChange(int slot, Action<PlayerArea> change) => Queue.Add(() =>
    {
        if (TakesPartInMatch(slot))
        {
            change(AreaOf(slot)!);
        }
    });

    private void onTakeCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int card = message.ReadByte();
        QueueDraw(slot, card);
    }

    // The message also names a position in the hand, but in this game new cards are always added at the end.
    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort();
        int slot = message.ReadByte();
        foreach (int card in cards)
        {
            QueueDraw(slot, card);
        }
    }

    // The server also draws for players who are late. A click before they see this card was not meant to draw another one.
    private void QueueDraw(int slot, int card)
    {
        if (slot == MySlot)
        {
            drawButtons.Lock();
        }

        QueueChange(slot, area => DrawCard(area, card));
    }

    private void DrawCard(PlayerArea area, int card)
    {
        bool isSlow = area == DealerArea && IsDealersTurn;
        Queue.Delay(isSlow ? area.DrawSlowly(card, flyingCardLayer) : area.Draw(card));
        Turns.ShowClocks();
        if (area == OwnArea)
        {
            Queue.Add(() =>
            {
                UnlockButtons();
                drawButtons.PreventAccidentalHit();
            });
        }
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> codes = message.ReadByteList();
        ReportedHand? hand = ReportedHand.Read(message);
        QueueChange(slot, area =>
        {
            area.Reveal(codes);
            ShowHand(area, hand);
        });
    }

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string key = message.ReadAsciiString();
        string value = message.ReadAsciiString();
        if (slot == MySlot)
        {
            panel.Close();
        }

        switch (key)
        {
            case "bet":
                ShowBet(slot, int.TryParse(value, out int amount) ? amount : 0);
                break;
            case "done":
                QueueChange(slot, area => FinishDrawing(area, slot));
                break;
            default:
                QueueChange(slot, area => ShowHand(area, ReportedHand.Parse(key, value)));
                break;
        }
    }

    private void ShowHand(PlayerArea area, ReportedHand? hand, bool shouldAnnounce = true)
    {
        bool isOwn = area == OwnArea;
        bool wasFinal = area.Hand is { IsFinal: true };
        area.SetHand(hand);
        if (isOwn)
        {
            UnlockButtons();
        }

        bool concernsPlayer = isOwn || area == DealerArea;
        if (hand is { IsFinal: true } && !wasFinal && shouldAnnounce && concernsPlayer)
        {
            AnnounceFinalHand(area, hand, isOwn);
        }
    }

    private void AnnounceFinalHand(PlayerArea area, ReportedHand hand, bool isOwn)
    {
        bool isBust = hand.Kind == HandKind.Bust;
        if (isBust)
        {
            area.Cards.Node.Shake(12, 0.4);
        }
        else if (isOwn && hand.IsSpecial)
        {
            banner.Announce(hand.Name);
        }

        PlaySound(isBust ? "missed" : "ready", SoundChannel.Interface);
    }

    private void FinishDrawing(PlayerArea area, int slot)
    {
        area.FinishDrawing(SeatOf(slot)!.StatusTag);
        if (area == OwnArea)
        {
            UnlockButtons();
        }
    }

    // ---- bets, payments and results

    private void ShowBet(int slot, int amount)
    {
        if (amount > 0 && AreaOf(slot) is { } area)
        {
            AddToMatch(slot);
            PlaySound("bet", SoundChannel.Interface);
            area.Bet.Show(amount, from: SeatOf(slot)!.Centre);
            if (area == OwnArea)
            {
                ShowActions(); // the server may have placed the bet for the player
            }
        }
    }

    private void onDivideChip(IncomingMessage message)
    {
        int dealerSlot = message.ReadByte();
        List<(int Slot, int Gold)> changes = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        changes.RemoveAll(change => AreaOf(change.Slot) == null);
        Queue.Add(() =>
        {
            if (AreaOf(dealerSlot) is { } dealer && !isBettingForNextMatch)
            {
                payments.Show(dealer.Bet, [.. changes.Select(change => (AreaOf(change.Slot)!.Bet, change.Gold))]);
            }
        });
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        isClockRunning = false;
        if (OwnArea is { } ownArea && results.Exists(result => result.Slot == MySlot && result.Money == 0))
        {
            Players.ExpectStakeReturn(MySlot, ownArea.Bet.Amount);
        }

        AddResults(results, () =>
        {
            dealerSpotlight.Hide();
            if (results.Count > 0)
            {
                resultSpotlight.Show(853, 500, 420, 1100, 0.5f);
            }

            foreach (MatchResult result in results.Where(result => TakesPartInMatch(result.Slot)))
            {
                PlayerArea area = AreaOf(result.Slot)!;
                if (area == OwnArea && result.Money > 0)
                {
                    area.HighlightWin();
                }
                else
                {
                    area.Cards.RemoveHighlight(shadesCards: result.Money <= 0);
                }
            }

            EndMatch(results);
        });
    }

    protected override ResultLook GetResultLook(MatchResult result) => result.Grade switch
    {
        WinGrade => new("Thắng", TagColour.Gold, "phom_win"),
        TieGrade => new("Hòa", TagColour.Soft, "lost"),
        _ => new("Thua", TagColour.Red, "lost"),
    };
}
