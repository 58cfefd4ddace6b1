namespace Korval.Games.TienLen;

/// <summary>
/// Finds out who has passed. Some servers do not report a pass: the turn simply moves on. Played cards can also arrive shortly after the
/// next turn has begun, so a player counts as having passed only if no cards arrive meanwhile.
/// </summary>
internal sealed class PassDetector : Component
{
    private const double LatePlaySeconds = 0.3;
    private int? slotYetToAct; // the player on turn, until they act
    private int? slotWithPendingPass;
    private Routine? confirmRoutine;

    /// <summary>Called with the seat number of a player who has passed.</summary>
    public required Action<int> Passed { get; init; }

    /// <param name="slot">The seat number of the player who is on turn now; negative if nobody is.</param>
    public void OnTurnChanged(int slot)
    {
        if (slotYetToAct != null && slotYetToAct != slot)
        {
            ConfirmPendingPass();
            slotWithPendingPass = slotYetToAct;
            confirmRoutine = UntilDestroyed.After(LatePlaySeconds, ConfirmPendingPass);
        }

        slotYetToAct = slot >= 0 ? slot : null;
        CancelPendingPass(slot);
    }

    public void OnCardsPlayed(int slot)
    {
        slotYetToAct = slotYetToAct == slot ? null : slotYetToAct;
        CancelPendingPass(slot);
    }

    public void OnPassReported(int slot)
    {
        ConfirmPendingPass(); // passes are shown in their order
        slotYetToAct = slotYetToAct == slot ? null : slotYetToAct;
        Passed(slot);
    }

    private void ConfirmPendingPass()
    {
        confirmRoutine?.Stop();
        if (slotWithPendingPass is { } slot)
        {
            slotWithPendingPass = null;
            Passed(slot);
        }
    }

    /// <summary>Called when a player has played or is on turn again: an unconfirmed pass of theirs is not shown any more.</summary>
    public void CancelPendingPass(int slot) => slotWithPendingPass = slotWithPendingPass == slot ? null : slotWithPendingPass;

    /// <summary>Called when a match is removed from the table. The first turn of the next match can already have begun.</summary>
    public void CancelPendingPass() => slotWithPendingPass = null;

    /// <summary>Called when a match is over, so that the player on turn does not act any more.</summary>
    public void Stop()
    {
        slotYetToAct = null;
        slotWithPendingPass = null;
    }
}
