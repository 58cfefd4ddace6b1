using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>Shows what the player has won, and hides it until the dice are visible. The server can pay earlier or later.</summary>
internal sealed class RoundPayout(MiniGame game, FeastRound round, BetField[] betFields)
{
    /// <summary>What the player does not know yet about the round.</summary>
    private enum PendingOutcome { None, Loss, WinOrLoss }

    private readonly Random random = new(5);
    private PendingOutcome pendingOutcome;
    private bool areDiceVisible;

    /// <summary>Hides a win in the balance on screen until the player has seen the result.</summary>
    private Routine? balanceDelayRoutine;

    /// <summary>Gold that the player has won but not seen yet.</summary>
    private long? unseenPrizeTotal;

    public bool IsOutcomePending => pendingOutcome != PendingOutcome.None;

    /// <summary>Whether betting has closed and the player has not seen the dice yet.</summary>
    public bool AreDiceHidden => !areDiceVisible && (round.Phase is RoundPhase.Shaking or RoundPhase.Result || IsOutcomePending);

    /// <summary>Called when the player opens the window. Earlier prizes are no longer reported.</summary>
    public void ForgetUnseenPrizes() => unseenPrizeTotal = null;

    public void OnPhaseBegan()
    {
        balanceDelayRoutine?.Stop();
        areDiceVisible = false;
        pendingOutcome = PendingOutcome.None;
        if (!round.Bets.HasConfirmedOrPendingBets)
        {
            return;
        }

        if (round.Phase == RoundPhase.Shaking)
        {
            // The server can pay before it sends the dice.
            game.DelayBalanceUntil(() => !round.AreDicePending && balanceDelayRoutine is null or { Done: true });
        }
        else if (round.Phase == RoundPhase.Result)
        {
            bool hasLost = round.Dice?.All(face => face >= 0 && round.Bets.GetSentBet(face) == 0) == true;
            pendingOutcome = hasLost ? PendingOutcome.Loss : PendingOutcome.WinOrLoss;
            balanceDelayRoutine = game.DelayBalance();
        }
    }

    public void OnDiceShown()
    {
        areDiceVisible = true;
        if (pendingOutcome == PendingOutcome.Loss)
        {
            PlayOutcomeSound(hasWon: false); // the sound plays now, because the server may send nothing after a loss
        }

        game.EndBalanceDelaySoon(balanceDelayRoutine);
        ShowPrizes();
    }

    private void PlayOutcomeSound(bool hasWon)
    {
        if (IsOutcomePending)
        {
            pendingOutcome = PendingOutcome.None;
            game.PlaySound(hasWon ? "win" : "lost");
        }
    }

    public void OnPrizesReceived()
    {
        unseenPrizeTotal = round.Prizes?.Sum(static prize => prize.Gold);
        ShowPrizes();
        ShowPrizesOfPreviousRound();
    }

    // Called when the prizes arrive, and again when the dice have been shown, because either can happen first.
    private void ShowPrizes()
    {
        if (round.Prizes is not { } prizes || !areDiceVisible)
        {
            return;
        }

        unseenPrizeTotal = null;
        balanceDelayRoutine?.Stop();
        PlayOutcomeSound(hasWon: prizes.Count > 0);
        foreach ((int face, long gold) in prizes)
        {
            betFields[face].ShowPrize(gold, random);
        }
    }

    /// <summary>Shows the prizes of the previous round if the player has not seen them.</summary>
    public void ShowPrizesOfPreviousRound()
    {
        if (unseenPrizeTotal is > 0 and var gold && round.Phase == RoundPhase.Bet)
        {
            unseenPrizeTotal = null;
            game.ShowToast($"Phiên trước: +{gold:N0} Gold");
        }
    }
}
