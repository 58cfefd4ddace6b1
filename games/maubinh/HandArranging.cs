using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>How far the player has come with arranging and sending their hand.</summary>
internal enum ArrangeStep { None, Arranging, Arranged, Sent }

/// <summary>
/// The player's hand until it is laid on the table. The player arranges the cards in three rows and sends them. If the time runs out, the
/// hand is sent automatically, unless it is invalid.
/// </summary>
/// <param name="tags">The labels next to the hand, which show that it has been sent.</param>
internal sealed class HandArranging(OwnHand hand, HandTags tags) : Component
{
    public const double AutoSendSecondsBeforeEnd = 5;
    private readonly RowLabel[] rowLabels = new RowLabel[HandRows.Count];
    private InvalidHandMark invalidHandMark = null!;
    private Button sendButton = null!; // waits while the server has not replied to the sent hand
    private Routine? autoSendRoutine;

    /// <summary>Called when the player or the server has changed the step. Not called when the cards are removed.</summary>
    public required Action StepChanged { get; init; }

    public ArrangeStep Step { get; private set; }
    public bool HasCards => hand.Cards.Count > 0;
    public int[] Cards => [.. hand.Cards.Select(card => card.Code)];

    private bool CanSend => Step is ArrangeStep.Arranging or ArrangeStep.Arranged;

    public Node[] MakeNodes() =>
    [
        new("hand", FillParent, hand, this),
        RowLabel.MakeNode("band2", 534, 590).AssignTo(out rowLabels[2]),
        RowLabel.MakeNode("band1", 534, 698).AssignTo(out rowLabels[1]),
        RowLabel.MakeNode("band0", 534, 806).AssignTo(out rowLabels[0]),
        InvalidHandMark.MakeNode().AssignTo(out invalidHandMark),
    ];

    public Node[] MakeButtons(Action rearrange, Action send) =>
    [
        Ui.Button("again", OnCanvas(1250, 578, 190, 66), "Xếp lại", ButtonColour.Blue, rearrange, fontSize: 27)
            .With(new VisibleInStates { Condition = () => Step == ArrangeStep.Arranged })
            .Hidden(),
        Ui.Button("send", OnCanvas(1456, 578, 220, 66), "Gửi bài", clicked: send, fontSize: 27)
            .With(new VisibleInStates { Condition = () => CanSend })
            .Hidden()
            .AssignTo(out sendButton),
    ];

    // ---- cards

    public void Deal(IReadOnlyList<int> cards, bool immediately)
    {
        SetScale(1);
        hand.Deal(cards, immediately);
    }

    private void SetScale(float scale) => hand.Layout = (card, _) => HandLayout.ForOwnHand(scale)[card];

    /// <summary>Removes the cards, because they are laid on the table. A reply that arrives later is ignored.</summary>
    /// <returns>The last position of each card; null for cards that were not in the hand.</returns>
    public CardPosition?[] TakeCards(IReadOnlyList<int> cards)
    {
        Step = ArrangeStep.None; // otherwise OnHandChanged would label the remaining cards
        CardPosition?[] positions = hand.RemoveCards(cards);
        Clear();
        return positions;
    }

    public void Clear()
    {
        Step = ArrangeStep.None;
        sendButton.Waiting = false;
        HideRowLabels();
        hand.Clear();
    }

    // ---- arranging

    /// <summary>Shows the cards large, so that the player can arrange them, or smaller as a finished hand.</summary>
    public void EnterStep(ArrangeStep step)
    {
        Step = step;
        bool isArranging = step == ArrangeStep.Arranging;
        hand.CanRearrange = isArranging && !sendButton.Waiting;
        SetScale(isArranging ? 1.8f : 1.5f);
        if (isArranging)
        {
            tags.HideArrangingStatus();
            ShowRowLabels();
        }
        else
        {
            HideRowLabels();
        }

        if (step == ArrangeStep.Sent)
        {
            tags.ShowArrangingStatus(isDone: true);
        }

        StepChanged();
    }

    /// <summary>Called when the cards or their order have changed.</summary>
    public void OnHandChanged()
    {
        if (Step == ArrangeStep.Arranging)
        {
            PlaySound("card_drop", SoundChannel.Interface);
            ShowRowLabels();
        }
    }

    /// <summary>Shows the name of each row, or marks the hand as invalid if a row beats the row behind it.</summary>
    private void ShowRowLabels()
    {
        HandArrangement arrangement = new(Cards);
        for (int row = 0; row < HandRows.Count; row++)
        {
            rowLabels[row].Show(row, arrangement.IsInvalid ? "Binh lủng" : arrangement[row].name, arrangement.IsInvalid);
        }

        if (arrangement.IsInvalid)
        {
            invalidHandMark.Show(arrangement);
        }
        else
        {
            invalidHandMark.Hide();
        }

        sendButton.LooksDisabled = arrangement.IsInvalid;
    }

    private void HideRowLabels()
    {
        invalidHandMark.Hide();
        Array.ForEach(rowLabels, static label => label.Hide());
    }

    // ---- sending

    /// <summary>Sends the three rows, unless a row beats the row behind it.</summary>
    public void Submit()
    {
        hand.EndDrag(); // the server must get the arrangement that the player sees
        int[] cards = Cards;
        if (new HandArrangement(cards).IsInvalid)
        {
            Host.Get<AppUtil>().ShowMessage("Bài lủng. Vui lòng xếp lại bài");
            invalidHandMark.Pulse();
            return;
        }

        OutgoingRequest request = new OutgoingRequest("SUBMIT").WriteByte(HandRows.Count);
        for (int row = 0; row < HandRows.Count; row++)
        {
            request.WriteByteList(cards.GetRow(row));
        }

        sendButton.Waiting = true;
        hand.CanRearrange = false;
        this.Send(request, _ => EndSending(ArrangeStep.Sent), onFailed: () => EndSending(ArrangeStep.Arranged));
    }

    // A reply is ignored if it belongs to an earlier match or if the hand has been laid on the table meanwhile.
    private void EndSending(ArrangeStep nextStep)
    {
        if (sendButton.Waiting)
        {
            sendButton.Waiting = false;
            EnterStep(nextStep);
        }
    }

    /// <summary>Called when the server has the player's hand. The player may have sent it before returning to the table.</summary>
    public void OnSent()
    {
        sendButton.Waiting = false;
        if (CanSend)
        {
            EnterStep(ArrangeStep.Sent);
        }
    }

    /// <summary>Sends the hand shortly before the time runs out, if the player has not sent it by then.</summary>
    public void ScheduleAutoSend(double remainingSeconds)
    {
        CancelAutoSend();
        autoSendRoutine = UntilDestroyed.After(Math.Max(0, remainingSeconds - AutoSendSecondsBeforeEnd), () =>
        {
            if (CanSend && !sendButton.Waiting)
            {
                // A dragged card changes places only if the hand is invalid, because that may repair the hand.
                hand.EndDrag(isCancelled: !new HandArrangement(Cards).IsInvalid);
                Submit();
            }
        });
    }

    public void CancelAutoSend() => autoSendRoutine?.Stop();
}
