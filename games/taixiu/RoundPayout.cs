using Korval.MiniGames;

namespace Korval.Games.TaiXiu;

/// <summary>Shows what a round pays, and hides it until the dice are visible. The server can pay earlier.</summary>
internal sealed class RoundPayout(MiniGame game, TaiXiuRound round, DiceArea diceArea, NoticeBar notice)
{
    // These routines hide a win in the balance on screen: from the end of betting until the dice arrive, and then until they are visible.
    private Routine? earlyBalanceDelayRoutine, balanceDelayRoutine;

    /// <summary>A win or loss that the player has not seen yet.</summary>
    private long? unseenNetWin;

    public void OnPhaseBegan()
    {
        balanceDelayRoutine?.Stop();
        if (round.Phase == RoundPhase.BetsClosed)
        {
            DelayBalanceUntilDiceArrive(startDelaySeconds: 0);
        }
        else if (round is { HasResult: true, HasConfirmedOrPendingBets: true })
        {
            balanceDelayRoutine = game.DelayBalance();
        }
    }

    /// <summary>Called when the server has returned a part of a bet. The balance shows this Gold before the delay begins again.</summary>
    public void OnRefund() => DelayBalanceUntilDiceArrive(startDelaySeconds: 2 * MoneyManager.MaxResultDelaySeconds);

    private void DelayBalanceUntilDiceArrive(double startDelaySeconds)
    {
        earlyBalanceDelayRoutine?.Stop();
        earlyBalanceDelayRoutine = round.HasConfirmedOrPendingBets
            ? game.DelayBalanceUntil(() => !round.AreDicePending && balanceDelayRoutine is null or { Done: true }, startDelaySeconds)
            : null;
    }

    public void OnResultShown()
    {
        game.EndBalanceDelaySoon(balanceDelayRoutine);
        ShowNetWin();
    }

    public void OnRoundOver() => balanceDelayRoutine?.Stop();

    /// <summary>Called when the server has sent the win or loss. This can happen before the dice are visible, or in the next round.</summary>
    public void OnNetWinReceived()
    {
        if (round.Phase is RoundPhase.Preparation or RoundPhase.Bet)
        {
            unseenNetWin = round.NetWin;
            ShowNetWinOfPreviousRound();
        }
        else
        {
            ShowNetWin();
        }
    }

    private void ShowNetWin()
    {
        const double ShownSeconds = 3;
        if (round.NetWin is not { } netWin)
        {
            return;
        }

        // If the window was opened too late to receive the dice, the win or loss is shown immediately.
        bool hasDice = round.Dice != null || round.Phase == RoundPhase.BetsClosed;
        unseenNetWin = hasDice && !diceArea.AreDiceVisible ? netWin : null;
        if (hasDice && !diceArea.IsResultShown)
        {
            return;
        }

        balanceDelayRoutine?.Stop();
        if (netWin > 0)
        {
            notice.ShowWin(netWin, ShownSeconds);
        }
        else
        {
            notice.Show($"<size=30><color=#B9C4F2>- {AppUtil.FormatGrouped(-netWin)}</color></size>", pictureName: null, ShownSeconds);
        }
    }

    /// <summary>Shows the win or loss of the previous round if the player has not seen it.</summary>
    public void ShowNetWinOfPreviousRound()
    {
        if (unseenNetWin is { } netWin && round.Phase is RoundPhase.Preparation or RoundPhase.Bet)
        {
            unseenNetWin = null;
            game.ShowToast($"Phiên trước: {netWin:+#,0;-#,0;0} Gold");
        }
    }
}
