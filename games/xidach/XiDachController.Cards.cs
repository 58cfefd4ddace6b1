using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Drawing cards: first all players at once, then the dealer, whom everybody watches.</summary>
internal sealed partial class XiDachController
{
    private bool clockRuns;
    private int acts; // asked for

    // ---- whose turn it is

    /// <summary>The clock is that of all who play against the dealer, or his alone, whatever slot it names.</summary>
    protected override bool HasClock(int slot) =>
        SlotOnTurn < 0 ? slot != OwnerSlot && (betsAreNew || HasCards(slot) || !rows.Any(row => row.Count > 0)) : slot == OwnerSlot;

    protected override bool IsOnTurn => panel.IsOpen || MayDraw();

    protected override void ShowTurn(Turn next)
    {
        if (next is { Slot: >= -1, Seconds: < 0 })
        {
            HoldClocks();
            return;
        }

        base.ShowTurn(next);
        clockRuns = next is { Slot: >= -1, Seconds: > 0 };
        ShowActs();
        Queue.Add(ShowDealerLight);
    }

    // While the dealer draws nothing else is to be seen.
    private void ShowDealerLight()
    {
        if (!clockRuns || SlotOnTurn < 0 || SeatOf(OwnerSlot) is not { } dealer)
        {
            dealerLight.Hide();
        }
        else if (IsDealer)
        {
            dealerLight.Show(930, 760, 240, 900, 0.66f);
        }
        else
        {
            System.Numerics.Vector2 row = rows[Seating.SeatOfSlot(OwnerSlot)].Places(1, 2).Middle;
            dealerLight.Show(row.X, Host.CanvasHeight - row.Y, 200, 800, 0.66f);
        }
    }

    // ---- what the player may do

    /// <summary>On "bet" the panel opens by itself.</summary>
    protected override bool HasActs(TableState state) => state.name == "bet" || base.HasActs(state);

    /// <summary>
    /// The player may stop; a server that does not do it for him waits for it even when there is nothing left to draw. A clock
    /// says who is on turn, the dealer, all others or one of them; without one all are.
    /// </summary>
    internal bool MayStay() => HoldsCards && !done.Contains(MySlot) && (!clockRuns || SlotOnTurn == MySlot || (SlotOnTurn >= 0) == IsDealer);

    /// <summary>He may also take a card.</summary>
    internal bool MayDraw() => MayStay() && !points[0].IsFull;

    /// <summary>"hit" takes one more card, "stay" is content, "bet" sends what the bet panel shows.</summary>
    public void stateBtnAct(string act)
    {
        if (act == "bet")
        {
            SendBet();
        }
        else if (act is "hit" or "stay")
        {
            // The next card is not asked for before this one has been seen; but it may never come.
            const double Longest = 5;
            Button pressed = act == "hit" ? hit : stay;
            int number = ++acts;
            buttons.Locked = pressed.Waiting = true;
            this.Send(new(act.ToUpperInvariant()), lost: LetGo, waitMode: 0);
            if (pressed == hit)
            {
                UntilDestroyed.After(Longest, () => Queue.Add(LetGo));
            }

            void LetGo()
            {
                if (pressed.Waiting && number == acts) // else he has done something else since
                {
                    LetAct();
                }
            }
        }
    }

    private void LetAct()
    {
        buttons.Locked = hit.Waiting = stay.Waiting = false;
        stay.LooksOff = points[0].IsShort;
        ShowActs();
    }

    // The next bets can be made while the last results are still read.
    protected override void ShowState(TableState state)
    {
        if (state.name == "bet" && HasResults && !betsAreNew)
        {
            ClearBets();
            betsAreNew = true;
            ShowClocks();
        }
    }

    protected override void StateEntered(TableState state)
    {
        LetAct();
        if (state.name == "bet")
        {
            showToPanel(true);
        }
        else
        {
            panel.Close();
        }

        if (panel.IsOpen || MayDraw())
        {
            PlaySound("set_turn", SoundChannel.Interface);
        }
    }

    // ---- the cards

    private void onTakeCard(IncomingMessage message)
    {
        int slot = message.ReadByte(), card = message.ReadByte();
        Queue.Add(() => Take(slot, card));
    }

    // Other games name a place in the hand; here a card always joins its end.
    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort();
        int slot = message.ReadByte();
        foreach (int card in cards)
        {
            Queue.Add(() => Take(slot, card));
        }
    }

    private void Take(int slot, int card)
    {
        if (!HasBegun(slot))
        {
            return;
        }

        int seat = Seating.SeatOfSlot(slot);
        CardRow row = rows[seat];
        row.Add(card, deck, turnOver: true);
        ShowClocks();
        if (slot == OwnerSlot && clockRuns && SlotOnTurn >= 0)
        {
            UntilDestroyed.Run(TurnSlowly(row.Cards[^1], row.Places(row.Count - 1, row.Count), HeldBreath(points[seat].Total)));
        }
        else
        {
            PlaySound("card_drop", SoundChannel.Interface);
            Queue.Hold(Motion.PlayCard);
        }

        if (slot == MySlot)
        {
            Queue.Add(() =>
            {
                LetAct();
                Host.Input.HoldOff(hit.Node, seconds: 0.4); // who has pressed on while he waited for this card wants no other
            });
        }
    }

    /// <summary>The more points there are, the longer it takes.</summary>
    private static double HeldBreath(int total) => Math.Clamp(0.05 * (total - 11), 0, 0.4);

    // It comes closed in a bow, lifts its edge more and more, and only then shows its face.
    private IEnumerator<Wait> TurnSlowly(Node card, CardPlace place, double held)
    {
        const double Flies = 0.5, Lands = 0.2;
        Queue.Hold(Flies + held + Lands);
        CardRow row = card.Parent!.Get<CardRow>();
        System.Numerics.Vector2 halfway = new(place.Middle.X, float.Lerp(deck.Middle.Y, place.Middle.Y, 0.37f));
        CardView view = card.Get<CardView>();

        card.StopTweens();
        card.Turn = 180;
        card.MoveInto(air, keepOnScreen: false);
        card.MoveXTo(halfway.X, Flies).With(Ease.CubicOut);
        card.MoveYTo(halfway.Y, Flies).With(Ease.QuadInOut);
        card.ScaleTo(1.14f * place.Scale, Flies).With(Ease.CubicOut);
        card.RotateTo(-9, Flies).With(Ease.CubicOut);
        card.TurnTo(132, Flies + held).With(Ease.QuadIn);
        view.GlowTo(1, Flies);
        PlaySound("card_start", SoundChannel.Interface);
        yield return Flies + held;

        if (card.Destroyed)
        {
            yield break;
        }

        card.MoveInto(row.Node, keepOnScreen: false);
        card.Index = row.Behind ? 0 : int.MaxValue;
        card.FlyTo(place, Lands);
        card.TurnTo(0, Lands).With(Ease.CubicOut);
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
            if (HasBegun(slot))
            {
                CardRow row = rows[Seating.SeatOfSlot(slot)];
                if (row.Codes.Contains(Cards.Hidden))
                {
                    PlaySound("card_drop", SoundChannel.Interface);
                }

                row.Reveal(cards);
                ShowPoints(slot, kind, total);
            }
        });
    }

    // ---- what they are worth

    private void ShowPoints(int slot, string kind, string total, bool announces = true)
    {
        if (!HasBegun(slot))
        {
            return;
        }

        int seat = Seating.SeatOfSlot(slot);
        HandPoints hand = points[seat];
        bool wasFull = hand.IsFull;
        hand.Show(kind, total);
        if (slot == MySlot)
        {
            LetAct();
        }

        if (!announces || wasFull || !hand.IsFull || (slot != MySlot && slot != OwnerSlot))
        {
            return;
        }

        if (hand.IsOver)
        {
            rows[seat].Node.Shake(12, 0.4);
        }
        else if (hand.IsSpecial && slot == MySlot)
        {
            banner.Call(hand.Text);
        }

        PlaySound(hand.IsOver ? "missed" : "ready", SoundChannel.Interface);
    }

    private void ShowDone(int slot)
    {
        if (!HasBegun(slot))
        {
            return;
        }

        done.Add(slot);
        if (slot == MySlot)
        {
            LetAct();
        }

        Tag word = SeatOf(slot)!.Word;
        word.Show("XONG", TagColour.Jade);
        word.Node.Scale = new(5);
        word.Node.ScaleTo(1, 0.7).With(Ease.BounceOut);
        ShowActs();
    }
}
