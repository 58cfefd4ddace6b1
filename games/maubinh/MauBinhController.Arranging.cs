using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The own hand while it is arranged, and its way to the server.</summary>
internal sealed partial class MauBinhController
{
    private const string Fouled = "Binh lủng";
    private const double InTime = 5;
    private const int WholeTime = 120;
    private Arrangement order = new([]);
    private Routine? finishing;
    private bool awaitsClock; // with cards that he has not seen

    internal ArrangeStep Step { get; private set; }

    private int[] OwnCards => [.. hand.Cards.Select(card => card.Code)];

    private static CardPlaces OwnPlaces(float scale) => (card, _) => HandPlace.Own(scale)[card];

    /// <summary>True lays the cards out large, to be arranged; false puts them together. They can still be taken up again until they are sent.</summary>
    public void sortDone(bool arranging)
    {
        Step = arranging ? ArrangeStep.Arranging : ArrangeStep.Arranged;
        hand.CanMove = arranging && !send.Waiting;
        hand.Places = OwnPlaces(arranging ? 1.8f : 1.5f);
        if (arranging)
        {
            tags[0].HideStatus();
            refreshBandLabels();
        }
        else
        {
            HideRows();
        }

        ShowActs();
    }

    private void HideRows()
    {
        foul.Hide();
        foreach (RowName name in names)
        {
            name.Hide();
        }
    }

    private void OnSwap()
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
        order = new(OwnCards);
        bool isFouled = order.Fouled > 0, isNews = isFouled && names[0].Text != Fouled;
        for (int band = 0; band < Bands.Count; band++)
        {
            names[band].Show(band, isFouled ? Fouled : order[band].name, isFouled);
            if (isNews)
            {
                names[band].Refuse();
            }
        }

        if (isFouled)
        {
            foul.Show(order);
        }
        else
        {
            foul.Hide();
        }

        send.LooksOff = isFouled;
    }

    /// <summary>Sends the three rows. A fouled hand stays where it is.</summary>
    public void subMidCard()
    {
        hand.EndDrag(); // what goes out is what he sees
        if (order.Fouled > 0)
        {
            Host.Get<AppUtil>().ShowMessage("Bài lủng. Vui lòng xếp lại bài");
            if (Step != ArrangeStep.Arranging)
            {
                sortDone(arranging: true);
            }

            foul.Beat();
            return;
        }

        int[] cards = OwnCards;
        OutgoingRequest request = new OutgoingRequest("SUBMIT").WriteByte(Bands.Count);
        for (int band = 0; band < Bands.Count; band++)
        {
            request.WriteByteList(cards.Band(band));
        }

        send.Waiting = true;
        hand.CanMove = false;
        this.Send(request, _ => IfWaiting(ShowSent), lost: () => IfWaiting(() =>
        {
            send.Waiting = false;
            sortDone(arranging: false);
        }));

        // Else it was the hand of an earlier match, or has been taken already.
        void IfWaiting(Action settle)
        {
            if (send.Waiting)
            {
                settle();
            }
        }
    }

    private void ShowSent()
    {
        send.Waiting = false;
        if (Step is ArrangeStep.Arranging or ArrangeStep.Arranged)
        {
            sortDone(arranging: false);
            tags[0].ShowStatus(done: true);
            Step = ArrangeStep.Sent;
            ShowActs();
        }
    }

    protected override bool HasClock(int slot) => SlotOnTurn == -1 && (slot == MySlot ? hand.Cards.Count > 0 : HandOf(slot) is { IsEmpty: false });

    // Who forgets the time still gets his hand to the server, if its order is right.
    protected override void ShowTurn(Turn next)
    {
        // All arrange at once, whomever the server names, and it tells the seconds that are left. A full ring is the whole time.
        bool isRound = next.Slot != -2 && next.Seconds >= 1;
        base.ShowTurn(isRound ? new(-1, WholeTime, WholeTime - next.Seconds) : next);
        if (next.Slot != -2)
        {
            finishing?.Stop();
            finishing = next.Seconds < 1 ? null : UntilDestroyed.After(Math.Max(0, next.Seconds - InTime), () =>
            {
                if (Step is ArrangeStep.Arranging or ArrangeStep.Arranged && !send.Waiting)
                {
                    hand.EndDrag(goesBack: order.Fouled == 0); // nobody has let go; but this card may be the one that mends the hand
                    subMidCard();
                }
            });
        }

        if (awaitsClock && isRound && next.Seconds >= InTime)
        {
            awaitsClock = false;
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
        if (slot != MySlot || Seating.Watching)
        {
            TagsOf(slot)?.ShowStatus(done);
        }
        else if (done)
        {
            ShowSent(); // also when he has sent it before he came back
        }
    }
}
