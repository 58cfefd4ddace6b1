using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Drawing cards: the dealer draws after all other players, who draw at the same time.</summary>
internal sealed partial class XiDachController
{
    private bool isClockRunning;
    private int lastActionNumber; // the number of the latest request to draw or stop

    // ---- turns

    /// <summary>
    /// Whether the running clock applies to a player: to the dealer if the server names a slot, otherwise to all other players.
    /// </summary>
    protected override bool HasClock(int slot) => Turns.Slot < 0
        ? slot != OwnerSlot && (isBettingForNextMatch || HasCards(slot) || !rows.Any(row => row.Count > 0))
        : slot == OwnerSlot;

    protected override bool IsOwnTurn => panel.IsOpen || CanDraw();

    protected override void ShowTurn(Turn newTurn)
    {
        if (newTurn is { Slot: >= -1, Seconds: < 0 })
        {
            Turns.Pause();
            return;
        }

        base.ShowTurn(newTurn);
        isClockRunning = newTurn is { Slot: >= -1, Seconds: > 0 };
        ShowActions();
        Queue.Add(UpdateDealerSpotlight);
    }

    // While the dealer draws, a spotlight shows their cards and darkens the rest of the table.
    private void UpdateDealerSpotlight()
    {
        if (!isClockRunning || Turns.Slot < 0 || SeatOf(OwnerSlot) is not { } dealer)
        {
            dealerSpotlight.Hide();
        }
        else if (IsDealer)
        {
            dealerSpotlight.Show(930, 760, 240, 900, 0.66f);
        }
        else
        {
            System.Numerics.Vector2 cardCentre = rows[Seating.SeatOfSlot(OwnerSlot)].Layout(1, 2).Centre;
            dealerSpotlight.Show(cardCentre.X, Host.CanvasHeight - cardCentre.Y, 200, 800, 0.66f);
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
        bool canActNow = !isClockRunning || Turns.Slot == MySlot || (Turns.Slot >= 0) == IsDealer;
        return HasOwnCards && !finishedSlots.Contains(MySlot) && canActNow;
    }

    internal bool CanDraw() => CanStopDrawing() && !points[0].IsFinal;

    /// <summary>Handles the buttons: "hit" draws a card, "stay" stops drawing, "bet" sends the amount in the bet panel.</summary>
    public void stateBtnAct(string action)
    {
        if (action == "bet")
        {
            SendBet();
        }
        else if (action is "hit" or "stay")
        {
            // The buttons stay locked until the drawn card is shown, but at most for MaxWaitSeconds, because the card may never arrive.
            const double MaxWaitSeconds = 5;
            Button pressedButton = action == "hit" ? hitButton : stayButton;
            int actionNumber = ++lastActionNumber;
            buttons.InputLocked = pressedButton.Waiting = true;
            this.Send(new(action.ToUpperInvariant()), onFailed: UnlockIfLatestAction, waitMode: 0);
            if (pressedButton == hitButton)
            {
                UntilDestroyed.After(MaxWaitSeconds, () => Queue.Add(UnlockIfLatestAction));
            }

            void UnlockIfLatestAction()
            {
                if (pressedButton.Waiting && actionNumber == lastActionNumber) // otherwise the player has sent a newer request
                {
                    UnlockButtons();
                }
            }
        }
    }

    private void UnlockButtons()
    {
        buttons.InputLocked = hitButton.Waiting = stayButton.Waiting = false;
        stayButton.LooksDisabled = points[0].IsTooLowToStop;
        ShowActions();
    }

    // Players can bet on the next match while the results of the previous match are still shown.
    protected override void ShowState(TableState state)
    {
        if (state.name == "bet" && Match.HasResults && !isBettingForNextMatch)
        {
            ClearBets();
            isBettingForNextMatch = true;
            Turns.ShowClocks();
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        UnlockButtons();
        if (state.name == "bet")
        {
            showToPanel(true);
        }
        else
        {
            panel.Close();
        }

        if (panel.IsOpen || CanDraw())
        {
            PlaySound("set_turn", SoundChannel.Interface);
        }
    }

    // ---- new cards

    private void onTakeCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int card = message.ReadByte();
        Queue.Add(() => AddCard(slot, card));
    }

    // The message also names a position in the hand, but in this game new cards are always added at the end.
    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort();
        int slot = message.ReadByte();
        foreach (int card in cards)
        {
            Queue.Add(() => AddCard(slot, card));
        }
    }

    private void AddCard(int slot, int card)
    {
        if (!TakesPartInMatch(slot))
        {
            return;
        }

        int seat = Seating.SeatOfSlot(slot);
        CardRow row = rows[seat];
        row.Add(card, deckPosition, turnsFaceUp: true);
        Turns.ShowClocks();
        if (slot == OwnerSlot && isClockRunning && Turns.Slot >= 0)
        {
            UntilDestroyed.Run(RevealSlowly(row.Cards[^1], row.Layout(row.Count - 1, row.Count), GetSuspenseSeconds(points[seat].Total)));
        }
        else
        {
            PlaySound("card_drop", SoundChannel.Interface);
            Queue.Delay(AnimationSeconds.PlayCard);
        }

        if (slot == MySlot)
        {
            Queue.Add(() =>
            {
                UnlockButtons();
                // A player who keeps clicking while waiting for a card does not want another card.
                Host.Input.BlockPresses(hitButton.Node, seconds: 0.4);
            });
        }
    }

    /// <summary>Returns how long a card of the dealer stays hidden: the more points the dealer has, the longer.</summary>
    private static double GetSuspenseSeconds(int dealerPoints) => Math.Clamp(0.05 * (dealerPoints - 11), 0, 0.4);

    // The card flies in face down on a curve, slowly lifts an edge, and then turns over.
    private IEnumerator<Wait> RevealSlowly(Node card, CardPosition targetPosition, double suspenseSeconds)
    {
        const double FlySeconds = 0.5, LandSeconds = 0.2;
        Queue.Delay(FlySeconds + suspenseSeconds + LandSeconds);
        CardRow row = card.Parent!.Get<CardRow>();
        System.Numerics.Vector2 halfway = new(targetPosition.Centre.X, float.Lerp(deckPosition.Centre.Y, targetPosition.Centre.Y, 0.37f));
        CardView view = card.Get<CardView>();

        card.StopTweens();
        card.FlipAngle = 180;
        card.MoveInto(flyingCardLayer, keepCanvasPosition: false);
        card.MoveXTo(halfway.X, FlySeconds).With(Ease.CubicOut);
        card.MoveYTo(halfway.Y, FlySeconds).With(Ease.QuadInOut);
        card.ScaleTo(1.14f * targetPosition.Scale, FlySeconds).With(Ease.CubicOut);
        card.RotateTo(-9, FlySeconds).With(Ease.CubicOut);
        card.FlipTo(132, FlySeconds + suspenseSeconds).With(Ease.QuadIn);
        view.GlowTo(1, FlySeconds);
        PlaySound("card_start", SoundChannel.Interface);
        yield return FlySeconds + suspenseSeconds;

        if (card.Destroyed)
        {
            yield break;
        }

        card.MoveInto(row.Node, keepCanvasPosition: false);
        card.SiblingIndex = row.IsFirstCardInFront ? 0 : int.MaxValue;
        card.FlyTo(targetPosition, LandSeconds);
        card.FlipTo(0, LandSeconds).With(Ease.CubicOut);
        view.GlowTo(0, 2 * LandSeconds);
        PlaySound("card_drop", SoundChannel.Interface);
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        string kind = message.ReadAsciiString();
        string total = message.ReadAsciiString();
        Queue.Add(() =>
        {
            if (TakesPartInMatch(slot))
            {
                CardRow row = rows[Seating.SeatOfSlot(slot)];
                if (row.Codes.Contains(Cards.FaceDownCard))
                {
                    PlaySound("card_drop", SoundChannel.Interface);
                }

                row.Reveal(cards);
                ShowPoints(slot, kind, total);
            }
        });
    }

    // ---- points

    private void ShowPoints(int slot, string kind, string total, bool shouldAnnounce = true)
    {
        if (!TakesPartInMatch(slot))
        {
            return;
        }

        int seat = Seating.SeatOfSlot(slot);
        HandPoints handPoints = points[seat];
        bool wasFinal = handPoints.IsFinal;
        handPoints.Show(kind, total);
        if (slot == MySlot)
        {
            UnlockButtons();
        }

        bool hasBecomeFinal = handPoints.IsFinal && !wasFinal;
        if (!shouldAnnounce || !hasBecomeFinal || (slot != MySlot && slot != OwnerSlot))
        {
            return;
        }

        if (handPoints.IsBust)
        {
            rows[seat].Node.Shake(12, 0.4);
        }
        else if (handPoints.IsSpecial && slot == MySlot)
        {
            banner.Announce(handPoints.KindName);
        }

        PlaySound(handPoints.IsBust ? "missed" : "ready", SoundChannel.Interface);
    }

    private void MarkAsFinished(int slot)
    {
        if (!TakesPartInMatch(slot))
        {
            return;
        }

        finishedSlots.Add(slot);
        if (slot == MySlot)
        {
            UnlockButtons();
        }

        TextTag statusTag = SeatOf(slot)!.StatusTag;
        statusTag.Show("XONG", TagColour.Jade);
        statusTag.Node.Scale = new(5);
        statusTag.Node.ScaleTo(1, 0.7).With(Ease.BounceOut);
        ShowActions();
    }
}
