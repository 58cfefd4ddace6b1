using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The treasure hunt "Săn báu vật", the bonus game of the slot Tây du ký. The player has a number of balls and drops them one by one,
/// or opens them all at once. If the player does nothing, the balls are dropped automatically.
/// </summary>
internal sealed class SanBauVatTDK : Component
{
    public const string BonusGameKey = "dropball";
    private const double PrizeShownSeconds = 0.8;
    private const int TimeoutSeconds = 15, AutoDropDelaySeconds = 2, EndDelaySeconds = 5, MaxRefusals = 3;

    private readonly BonusRound round;
    private readonly SanBauVatGamePlay screen;
    private Routine? countdownRoutine;
    private int remainingBalls, refusalCount;

    /// <summary>Whether a ball has been dropped and its prize has not been shown yet.</summary>
    private bool isSpin;

    /// <summary>Whether the next ball is dropped automatically, because the player did nothing.</summary>
    private bool isAuto;

    private SanBauVatTDK(BonusRound round)
    {
        this.round = round;
        remainingBalls = round.BonusSize;
        screen = new(round, dropClicked: Spin, openAllClicked: ShowUp, totalClosed: Leave);
    }

    public static Node MakeNode(BonusRound round)
    {
        SanBauVatTDK game = new(round);
        return game.screen.MakeNode().With(game);
    }

    protected override void OnEnable()
    {
        screen.ShowBallCount(remainingBalls);
        RequestCellPrizes();
    }

    // A ball shows its prize by falling into a cell with that prize. So no ball can be dropped before the cells show their prizes.
    private void RequestCellPrizes() => this.SendAndWait(new OutgoingRequest("DROPBALL.GET_INFO").WriteInt(round.BonusSize), reply =>
    {
        screen.HandleJoinGame(reply.ReadList(rate => (long)rate.ReadInt() * round.Bet));
        WaitForPlayer();
    }, onRefused: () => RetryOrEnd(RequestCellPrizes));

    // ---- player actions

    /// <summary>
    /// Called when the player clicks the drop button. Drops a ball and ends the automatic dropping. If a ball is already rolling,
    /// that ball falls into its cell immediately instead.
    /// </summary>
    public void Spin()
    {
        if (isSpin)
        {
            screen.SkipRoll();
        }
        else if (remainingBalls > 0)
        {
            isAuto = false;
            countdownRoutine?.Stop();
            SendAndGetStartSpin();
        }
    }

    /// <summary>Called when the player wants to open all balls at once, which is possible until the first ball has been dropped.</summary>
    public void ShowUp()
    {
        countdownRoutine?.Stop();
        screen.DisableButton();
        remainingBalls = 0;
        OutgoingRequest request = new OutgoingRequest("DROPBALL.SHOWUP")
            .WriteInt(round.BonusSize).WriteInt(round.Bet).WriteBool(round.IsTrial);
        this.SendAndWait(request, reply =>
        {
            round.WinAmount = reply.ReadInt();
            screen.ShowBallCount(remainingBalls);
            screen.ShowWinAmount(round.WinAmount);
            HandleFreeTurnEqualZero();
        }, onRefused: () =>
        {
            remainingBalls = round.BonusSize;
            RetryOrEnd(WaitForPlayer);
        });
    }

    // ---- automatic drops

    private void WaitForPlayer() => countdownRoutine = UntilDisabled.Run(AutoCountdown());

    private IEnumerator<Wait> AutoCountdown()
    {
        screen.AllowSpin(canOpenAll: remainingBalls == round.BonusSize);
        for (int remainingSeconds = TimeoutSeconds; remainingSeconds > 0; remainingSeconds--)
        {
            screen.ShowTimeout(remainingSeconds, TimeoutSeconds);
            yield return this.WaitForVisibleSeconds(1);
        }

        isAuto = true;
        yield return UntilDisabled.Run(AutoSpin());
    }

    private IEnumerator<Wait> AutoSpin()
    {
        screen.DisableButton();
        for (int remainingSeconds = AutoDropDelaySeconds; remainingSeconds > 0; remainingSeconds--)
        {
            screen.ShowClock("Đang tự động mở....", remainingSeconds, AutoDropDelaySeconds);
            yield return this.WaitForVisibleSeconds(1);
        }

        SendAndGetStartSpin();
    }

    // ---- a ball

    private void SendAndGetStartSpin()
    {
        isSpin = true;
        remainingBalls--;
        screen.ShowBallCount(remainingBalls);
        screen.ThrowBall();
        Routine balanceDelayRoutine = this.DelayBalance();
        OutgoingRequest request = new OutgoingRequest("DROPBALL.START")
            .WriteInt(round.Bet).WriteString(BonusGameKey).WriteBool(round.IsTrial);
        this.SendAndWait(request, reply =>
        {
            int prize = reply.ReadInt();
            reply.ReadInt(); // skips the number of remaining balls, which the client counts itself
            reply.ReadByte();
            UntilDisabled.Run(ShowResult(prize, balanceDelayRoutine));
        }, onRefused: () =>
        {
            balanceDelayRoutine.Stop();
            isSpin = false;
            screen.CancelThrow();
            remainingBalls++;
            screen.ShowBallCount(remainingBalls);
            RetryOrEnd(WaitForPlayer);
        });
    }

    private IEnumerator<Wait> ShowResult(int prize, Routine balanceDelayRoutine)
    {
        refusalCount = 0;
        yield return UntilDisabled.Run(screen.ShowResultEffect(prize));
        balanceDelayRoutine.Stop();
        if (screen.HasPrize(prize)) // a ball cannot show a prize that is in none of the cells
        {
            round.WinAmount += prize;
            screen.ShowPrize(prize, round.BonusSize - remainingBalls - 1, round.WinAmount);
            yield return PrizeShownSeconds;
        }

        isSpin = false;
        if (remainingBalls == 0)
        {
            HandleFreeTurnEqualZero();
        }
        else if (isAuto)
        {
            countdownRoutine = UntilDisabled.Run(AutoSpin());
        }
        else
        {
            screen.AllowSpin(canOpenAll: false);
        }
    }

    // The player has already seen the error message. After several refusals in a row the treasure hunt ends, so that the player can leave.
    private void RetryOrEnd(Action retry)
    {
        refusalCount++;
        if (refusalCount < MaxRefusals)
        {
            retry();
        }
        else
        {
            EndGame();
        }
    }

    // ---- end of the hunt

    private void HandleFreeTurnEqualZero()
    {
        screen.ShowTotal(round.WinAmount);
        countdownRoutine = UntilDisabled.Run(EndGameCountdown());
    }

    private IEnumerator<Wait> EndGameCountdown()
    {
        for (int remainingSeconds = EndDelaySeconds; remainingSeconds >= 0; remainingSeconds--)
        {
            screen.ShowClock($"Game sẽ kết thúc sau: {remainingSeconds} giây", remainingSeconds, EndDelaySeconds);
            yield return this.WaitForVisibleSeconds(1);
        }

        EndGame();
    }

    private void Leave()
    {
        if (!Node.InputLocked) // a locked screen is already fading out
        {
            EndGame();
        }
    }

    private void EndGame()
    {
        countdownRoutine?.Stop();
        Node.InputLocked = true;
        screen.FadeOut().Then(() => Node.Active = false);
    }
}
