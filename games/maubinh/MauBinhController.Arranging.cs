using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>Arranging the player's hand and sending it to the server.</summary>
internal sealed partial class MauBinhController
{
    private const string InvalidHandText = "Binh lủng";
    private const double AutoSendSecondsBeforeEnd = 5;
    private const int ArrangeSeconds = 120;
    private HandArrangement arrangement = new([]);
    private Routine? autoSendRoutine;
    private bool isWaitingForClockStart; // true if the table data must be requested again when the clock starts

    internal ArrangeStep Step { get; private set; }

    private int[] OwnCards => [.. hand.Cards.Select(card => card.Code)];

    private static CardLayout GetOwnHandLayout(float scale) => (card, _) => HandLayout.ForOwnHand(scale)[card];

    /// <summary>
    /// Shows the cards large, so that the player can arrange them, or smaller as a finished hand. Until the hand is sent, the
    /// player can switch between both.
    /// </summary>
    public void sortDone(bool isArranging)
    {
        Step = isArranging ? ArrangeStep.Arranging : ArrangeStep.Arranged;
        hand.CanRearrange = isArranging && !send.Waiting;
        hand.Layout = GetOwnHandLayout(isArranging ? 1.8f : 1.5f);
        if (isArranging)
        {
            tags[0].HideArrangingStatus();
            refreshBandLabels();
        }
        else
        {
            HideRowLabels();
        }

        ShowActions();
    }

    private void HideRowLabels()
    {
        invalidHandMark.Hide();
        foreach (RowLabel label in rowLabels)
        {
            label.Hide();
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

    /// <summary>Shows the name of each row, or marks the hand as invalid if a row beats the row behind it.</summary>
    private void refreshBandLabels()
    {
        arrangement = new(OwnCards);
        bool isInvalid = arrangement.FirstInvalidRow > 0;
        bool hasJustBecomeInvalid = isInvalid && rowLabels[0].Text != InvalidHandText;
        for (int row = 0; row < HandRows.Count; row++)
        {
            rowLabels[row].Show(row, isInvalid ? InvalidHandText : arrangement[row].name, isInvalid);
            if (hasJustBecomeInvalid)
            {
                rowLabels[row].Shake();
            }
        }

        if (isInvalid)
        {
            invalidHandMark.Show(arrangement);
        }
        else
        {
            invalidHandMark.Hide();
        }

        send.LooksDisabled = isInvalid;
    }

    /// <summary>Sends the three rows, unless a row beats the row behind it.</summary>
    public void subMidCard()
    {
        hand.EndDrag(); // the server must get the arrangement that the player sees
        if (arrangement.FirstInvalidRow > 0)
        {
            Host.Get<AppUtil>().ShowMessage("Bài lủng. Vui lòng xếp lại bài");
            if (Step != ArrangeStep.Arranging)
            {
                sortDone(isArranging: true);
            }

            invalidHandMark.Pulse();
            return;
        }

        int[] cards = OwnCards;
        OutgoingRequest request = new OutgoingRequest("SUBMIT").WriteByte(HandRows.Count);
        for (int row = 0; row < HandRows.Count; row++)
        {
            request.WriteByteList(cards.GetRow(row));
        }

        send.Waiting = true;
        hand.CanRearrange = false;
        this.Send(request, _ => RunIfReplyPending(ShowHandSent), onFailed: () => RunIfReplyPending(() =>
        {
            send.Waiting = false;
            sortDone(isArranging: false);
        }));

        // A reply is ignored if it belongs to an earlier match or if the hand has been laid on the table meanwhile.
        void RunIfReplyPending(Action action)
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
            sortDone(isArranging: false);
            tags[0].ShowArrangingStatus(isDone: true);
            Step = ArrangeStep.Sent;
            ShowActions();
        }
    }

    protected override bool HasClock(int slot) =>
        Turns.Slot == -1 && (slot == MySlot ? hand.Cards.Count > 0 : HandOf(slot) is { IsEmpty: false });

    // If the player runs out of time, the hand is sent automatically, unless it is invalid.
    protected override void ShowTurn(Turn newTurn)
    {
        // All players arrange at the same time, whichever slot the server names. The server sends only the remaining seconds. The elapsed
        // seconds are calculated, so that the clock shows the right part of the two minutes.
        bool isArrangingTime = newTurn.Slot != Turn.CountdownSlot && newTurn.Seconds >= 1;
        base.ShowTurn(isArrangingTime ? new(-1, ArrangeSeconds, ArrangeSeconds - newTurn.Seconds) : newTurn);
        if (newTurn.Slot != Turn.CountdownSlot)
        {
            autoSendRoutine?.Stop();
            autoSendRoutine = newTurn.Seconds < 1 ? null : UntilDestroyed.After(Math.Max(0, newTurn.Seconds - AutoSendSecondsBeforeEnd), () =>
            {
                if (Step is ArrangeStep.Arranging or ArrangeStep.Arranged && !send.Waiting)
                {
                    // A dragged card changes places only if the hand is invalid, because that may repair the hand.
                    hand.EndDrag(isCancelled: arrangement.FirstInvalidRow == 0);
                    subMidCard();
                }
            });
        }

        if (isWaitingForClockStart && isArrangingTime && newTurn.Seconds >= AutoSendSecondsBeforeEnd)
        {
            isWaitingForClockStart = false;
            requestTableData();
        }
    }

    private void onSetPlayerAttr(IncomingMessage message)
    {
        PlaySound("ready", SoundChannel.Interface);
        int slot = message.ReadByte();
        string name = message.ReadAsciiString();
        message.ReadAsciiString();
        bool isDone = message.ReadByte() == -2 && name == "done";
        Queue.Add(() => playerAttUpdate(slot, isDone));
    }

    private void playerAttUpdate(int slot, bool isDone)
    {
        if (slot != MySlot || Seating.IsWatching)
        {
            TagsOf(slot)?.ShowArrangingStatus(isDone);
        }
        else if (isDone)
        {
            ShowHandSent(); // the player may have sent the hand before returning to the table
        }
    }
}
