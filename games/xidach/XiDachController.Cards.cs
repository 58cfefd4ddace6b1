using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Drawing cards: first all players at once, then the dealer, whom everybody watches.</summary>
internal sealed partial class XiDachController
{
    private bool isClockRunning;
    private int lastActionNumber; // asked for

    // ---- whose turn it is

    /// <summary>The clock is that of all who play against the dealer, or his alone, whatever slot it names.</summary>
    protected override bool HasClock(int slot) =>
        SlotOnTurn < 0 ? slot != OwnerSlot && (isBettingForNextMatch || HasCards(slot) || !rows.Any(row => row.Count > 0)) : slot == OwnerSlot;

    protected override bool IsOnTurn => panel.IsOpen || CanDraw();

    protected override void ShowTurn(Turn next)
    {
        if (next is { Slot: >= -1, Seconds: < 0 })
        {
            PauseClocks();
            return;
        }

        base.ShowTurn(next);
        isClockRunning = next is { Slot: >= -1, Seconds: > 0 };
        ShowActions();
        Queue.Add(ShowDealerLight);
    }

    // While the dealer draws nothing else is to be seen.
    private void ShowDealerLight()
    {
        if (!isClockRunning || SlotOnTurn < 0 || SeatOf(OwnerSlot) is not { } dealer)
        {
            dealerLight.Hide();
        }
        else if (IsDealer)
        {
            dealerLight.Show(930, 760, 240, 900, 0.66f);
        }
        else
        {
            System.Numerics.Vector2 row = rows[Seating.SeatOfSlot(OwnerSlot)].Layout(1, 2).Centre;
            dealerLight.Show(row.X, Host.CanvasHeight - row.Y, 200, 800, 0.66f);
        }
    }

    // ---- what the player may do

    /// <summary>On "bet" the panel opens by itself.</summary>
    protected override bool HasActions(TableState state) => state.name == "bet" || base.HasActions(state);

    /// <summary>
    /// The player may stop; a server that does not do it for him waits for it even when there is nothing left to draw. A clock
    /// says who is on turn, the dealer, all others or one of them; without one all are.
    /// </summary>
    internal bool CanStay() => HoldsCards && !finishedSlots.Contains(MySlot) && (!isClockRunning || SlotOnTurn == MySlot || (SlotOnTurn >= 0) == IsDealer);

    /// <summary>He may also take a card.</summary>
    internal bool CanDraw() => CanStay() && !points[0].IsFinal;

    /// <summary>"hit" takes one more card, "stay" is content, "bet" sends what the bet panel shows.</summary>
    public void stateBtnAct(string action)
    {
        if (action == "bet")
        {
            SendBet();
        }
        else if (action is "hit" or "stay")
        {
            // The next card is not asked for before this one has been seen; but it may never come.
            const double Longest = 5;
            Button pressed = action == "hit" ? hit : stay;
            int number = ++lastActionNumber;
            buttons.InputLocked = pressed.Waiting = true;
            this.Send(new(action.ToUpperInvariant()), onFailed: UnlockIfCurrent, waitMode: 0);
            if (pressed == hit)
            {
                UntilDestroyed.After(Longest, () => Queue.Add(UnlockIfCurrent));
            }

            void UnlockIfCurrent()
            {
                if (pressed.Waiting && number == lastActionNumber) // else he has done something else since
                {
                    UnlockButtons();
                }
            }
        }
    }

    private void UnlockButtons()
    {
        buttons.InputLocked = hit.Waiting = stay.Waiting = false;
        stay.LooksDisabled = points[0].IsTooLow;
        ShowActions();
    }

    // The next bets can be made while the last results are still read.
    protected override void ShowState(TableState state)
    {
        if (state.name == "bet" && HasResults && !isBettingForNextMatch)
        {
            ClearBets();
            isBettingForNextMatch = true;
            ShowClocks();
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

    // ---- the cards

    private void onTakeCard(IncomingMessage message)
    {
        int slot = message.ReadByte(), card = message.ReadByte();
        Queue.Add(() => AddCard(slot, card));
    }

    // Other games name a place in the hand; here a card always joins its end.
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
        row.Add(card, deckPosition, turnOver: true);
        ShowClocks();
        if (slot == OwnerSlot && isClockRunning && SlotOnTurn >= 0)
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
                Host.Input.BlockPresses(hit.Node, seconds: 0.4); // who has pressed on while he waited for this card wants no other
            });
        }
    }

    /// <summary>The more points there are, the longer it takes.</summary>
    private static double GetSuspenseSeconds(int total) => Math.Clamp(0.05 * (total - 11), 0, 0.4);

    // It comes closed in a bow, lifts its edge more and more, and only then shows its face.
    private IEnumerator<Wait> RevealSlowly(Node card, CardPosition targetPosition, double suspenseSeconds)
    {
        const double Flies = 0.5, Lands = 0.2;
        Queue.Delay(Flies + suspenseSeconds + Lands);
        CardRow row = card.Parent!.Get<CardRow>();
        System.Numerics.Vector2 halfway = new(targetPosition.Centre.X, float.Lerp(deckPosition.Centre.Y, targetPosition.Centre.Y, 0.37f));
        CardView view = card.Get<CardView>();

        card.StopTweens();
        card.FlipAngle = 180;
        card.MoveInto(flyingCardLayer, keepOnScreen: false);
        card.MoveXTo(halfway.X, Flies).With(Ease.CubicOut);
        card.MoveYTo(halfway.Y, Flies).With(Ease.QuadInOut);
        card.ScaleTo(1.14f * targetPosition.Scale, Flies).With(Ease.CubicOut);
        card.RotateTo(-9, Flies).With(Ease.CubicOut);
        card.FlipTo(132, Flies + suspenseSeconds).With(Ease.QuadIn);
        view.GlowTo(1, Flies);
        PlaySound("card_start", SoundChannel.Interface);
        yield return Flies + suspenseSeconds;

        if (card.Destroyed)
        {
            yield break;
        }

        card.MoveInto(row.Node, keepOnScreen: false);
        card.Index = row.IsFirstInFront ? 0 : int.MaxValue;
        card.FlyTo(targetPosition, Lands);
        card.FlipTo(0, Lands).With(Ease.CubicOut);
        view.GlowTo(0, 2 * Lands);
        PlaySound("card_drop", SoundChannel.Interface);
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        string kind = message.ReadAsciiString(), total = message.ReadAsciiString();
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

    // ---- what they are worth

    private void ShowPoints(int slot, string kind, string total, bool shouldAnnounce = true)
    {
        if (!TakesPartInMatch(slot))
        {
            return;
        }

        int seat = Seating.SeatOfSlot(slot);
        HandPoints hand = points[seat];
        bool wasFull = hand.IsFinal;
        hand.Show(kind, total);
        if (slot == MySlot)
        {
            UnlockButtons();
        }

        if (!shouldAnnounce || wasFull || !hand.IsFinal || (slot != MySlot && slot != OwnerSlot))
        {
            return;
        }

        if (hand.IsBust)
        {
            rows[seat].Node.Shake(12, 0.4);
        }
        else if (hand.IsSpecial && slot == MySlot)
        {
            banner.Announce(hand.Text);
        }

        PlaySound(hand.IsBust ? "missed" : "ready", SoundChannel.Interface);
    }

    private void ShowFinished(int slot)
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

        TextTag word = SeatOf(slot)!.StatusTag;
        word.Show("XONG", TagColour.Jade);
        word.Node.Scale = new(5);
        word.Node.ScaleTo(1, 0.7).With(Ease.BounceOut);
        ShowActions();
    }
}
