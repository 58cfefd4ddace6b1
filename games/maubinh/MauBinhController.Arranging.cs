using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The own hand while it is arranged, and its way to the server.</summary>
internal sealed partial class MauBinhController
{
    private const string FoulLabel = "Binh lủng";
    private const double AutoSendSecondsLeft = 5;
    private const int ArrangeSeconds = 120;
    private HandArrangement arrangement = new([]);
    private Routine? autoSendRoutine;
    private bool isWaitingForClock; // with cards that he has not seen

    internal ArrangeStep Step { get; private set; }

    private int[] OwnCards => [.. hand.Cards.Select(card => card.Code)];

    private static CardLayout GetOwnLayout(float scale) => (card, _) => HandLayout.ForOwnHand(scale)[card];

    /// <summary>True lays the cards out large, to be arranged; false puts them together. They can still be taken up again until they are sent.</summary>
    public void sortDone(bool arranging)
    {
        Step = arranging ? ArrangeStep.Arranging : ArrangeStep.Arranged;
        hand.CanMove = arranging && !send.Waiting;
        hand.Layout = GetOwnLayout(arranging ? 1.8f : 1.5f);
        if (arranging)
        {
            tags[0].HideStatus();
            refreshBandLabels();
        }
        else
        {
            HideBandLabels();
        }

        ShowActions();
    }

    private void HideBandLabels()
    {
        foulMark.Hide();
        foreach (BandLabel name in bandLabels)
        {
            name.Hide();
        }
    }

    private void OnHandChanged()
    {
        if (Step == ArrangeStep.Arranging)
        {
            PlaySound("card_drop", SoundChannel.Interface);
            refreshBandLabels();
        }
    }

    /// <summary>Says what each row is worth, or what is wrong with their order.</summary>
    private void refreshBandLabels()
    {
        arrangement = new(OwnCards);
        bool isFouled = arrangement.FoulBand > 0, isNews = isFouled && bandLabels[0].Text != FoulLabel;
        for (int band = 0; band < HandBands.Count; band++)
        {
            bandLabels[band].Show(band, isFouled ? FoulLabel : arrangement[band].name, isFouled);
            if (isNews)
            {
                bandLabels[band].Shake();
            }
        }

        if (isFouled)
        {
            foulMark.Show(arrangement);
        }
        else
        {
            foulMark.Hide();
        }

        send.LooksDisabled = isFouled;
    }

    /// <summary>Sends the three rows. A fouled hand stays where it is.</summary>
    public void subMidCard()
    {
        hand.EndDrag(); // what goes out is what he sees
        if (arrangement.FoulBand > 0)
        {
            Host.Get<AppUtil>().ShowMessage("Bài lủng. Vui lòng xếp lại bài");
            if (Step != ArrangeStep.Arranging)
            {
                sortDone(arranging: true);
            }

            foulMark.Pulse();
            return;
        }

        int[] cards = OwnCards;
        OutgoingRequest request = new OutgoingRequest("SUBMIT").WriteByte(HandBands.Count);
        for (int band = 0; band < HandBands.Count; band++)
        {
            request.WriteByteList(cards.GetBand(band));
        }

        send.Waiting = true;
        hand.CanMove = false;
        this.Send(request, _ => RunIfWaiting(ShowHandSent), onFailed: () => RunIfWaiting(() =>
        {
            send.Waiting = false;
            sortDone(arranging: false);
        }));

        // Else it was the hand of an earlier match, or has been taken already.
        void RunIfWaiting(Action action)
        {
            if (send.Waiting)
            {
                action();
            }
        }
    }

    private void ShowHandSent()
    {
        send.Waiting = false;
        if (Step is ArrangeStep.Arranging or ArrangeStep.Arranged)
        {
            sortDone(arranging: false);
            tags[0].ShowStatus(done: true);
            Step = ArrangeStep.Sent;
            ShowActions();
        }
    }

    protected override bool HasClock(int slot) => SlotOnTurn == -1 && (slot == MySlot ? hand.Cards.Count > 0 : HandOf(slot) is { IsEmpty: false });

    // Who forgets the time still gets his hand to the server, if its order is right.
    protected override void ShowTurn(Turn next)
    {
        // All arrange at once, whomever the server names, and it tells the seconds that are left. A full ring is the whole time.
        bool isRound = next.Slot != -2 && next.Seconds >= 1;
        base.ShowTurn(isRound ? new(-1, ArrangeSeconds, ArrangeSeconds - next.Seconds) : next);
        if (next.Slot != -2)
        {
            autoSendRoutine?.Stop();
            autoSendRoutine = next.Seconds < 1 ? null : UntilDestroyed.After(Math.Max(0, next.Seconds - AutoSendSecondsLeft), () =>
            {
                if (Step is ArrangeStep.Arranging or ArrangeStep.Arranged && !send.Waiting)
                {
                    hand.EndDrag(isCancelled: arrangement.FoulBand == 0); // nobody has let go; but this card may be the one that mends the hand
                    subMidCard();
                }
            });
        }

        if (isWaitingForClock && isRound && next.Seconds >= AutoSendSecondsLeft)
        {
            isWaitingForClock = false;
            requestTableData();
        }
    }

    private void onSetPlayerAttr(IncomingMessage message)
    {
        PlaySound("ready", SoundChannel.Interface);
        int slot = message.ReadByte();
        string name = message.ReadAsciiString();
        message.ReadAsciiString();
        bool done = message.ReadByte() == -2 && name == "done";
        Queue.Add(() => playerAttUpdate(slot, done));
    }

    private void playerAttUpdate(int slot, bool done)
    {
        if (slot != MySlot || Seating.IsWatching)
        {
            TagsOf(slot)?.ShowStatus(done);
        }
        else if (done)
        {
            ShowHandSent(); // also when he has sent it before he came back
        }
    }
}
