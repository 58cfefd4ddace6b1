using Korval.Look;

namespace Korval.Common;

/// <summary>Hides new Gold while a game has not shown its result, and shows the player's balance.</summary>
public static class BalanceExtensions
{
    /// <summary>
    /// Hides new Gold until the returned routine is stopped or the game is disabled. Called when a game requests a result or begins to show
    /// a result.
    /// </summary>
    /// <param name="game">The game that shows the result.</param>
    /// <param name="isMatchResult">True for the match at the player's card table. The player's seat there shows the
    /// Gold without this delay.</param>
    public static Routine DelayBalance(this Component game, bool isMatchResult = false) =>
        game.UntilDisabled.Run(game.Host.Get<MoneyManager>().DelayBalanceIncreases(game.Node, isMatchResult));

    /// <summary>
    /// Ends a balance delay after a few seconds. Called when the player has seen who won, but the server has not paid the prize
    /// yet. If the server never pays, Gold from other sources must not stay hidden.
    /// </summary>
    public static void EndBalanceDelaySoon(this Component game, Routine? balanceDelay)
    {
        const double MaxPaymentDelaySeconds = 4;
        game.UntilDisabled.After(MaxPaymentDelaySeconds, () => balanceDelay?.Stop());
    }

    /// <summary>
    /// Hides new Gold until a result has been shown. Called when players can no longer bet, because the server can pay before it reports
    /// the result.
    /// </summary>
    /// <param name="game">The component of the game.</param>
    /// <param name="isResultShown">Returns true if the player has seen the result, or if there is no result to show.</param>
    /// <param name="startDelaySeconds">The delay begins after this number of seconds. Gold that arrives earlier is shown immediately.</param>
    public static Routine DelayBalanceUntil(this Component game, Func<bool> isResultShown, double startDelaySeconds = 0)
    {
        return game.UntilDisabled.Run(DelayUntilShown());

        IEnumerator<Wait> DelayUntilShown()
        {
            yield return startDelaySeconds;
            using Routine balanceDelay = game.DelayBalance();
            yield return Wait.Until(isResultShown);
        }
    }

    /// <summary>
    /// Waits until the player has seen the results that are pending at the time of the call, and then runs an action. Used for
    /// information that would reveal a result, such as the player's history.
    /// </summary>
    /// <param name="container">If set, only games inside this node count.</param>
    public static void RunAfterPendingResults(this Component screen, Action action, Node? container = null)
    {
        MoneyManager money = screen.Host.Get<MoneyManager>();
        double startTime = screen.Host.Now;
        screen.UntilDisabled.Run(WaitForResults());

        IEnumerator<Wait> WaitForResults()
        {
            while (money.HasPendingResult(startTime, container))
            {
                yield return Wait.NextFrame;
            }

            action();
        }
    }

    /// <summary>Makes a <see cref="Ui.Balance"/> show the player's own Gold.</summary>
    public static Node ShowOwnBalance(this Node balance, float zoomFactor = 1)
    {
        balance.Find("amount")!.Add(new OwnBalanceText { ZoomFactor = zoomFactor });
        return balance;
    }
}
