using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The hunt for treasures, which a spin has won: so many balls to drop, one by one or all at once. Who does nothing has
/// them dropped for him.
/// </summary>
internal sealed class SanBauVatTDK(BonusRound round, SanBauVatGamePlay screen) : Component
{
    public const string BonusKey = "dropball";
    private const double PrizeShownSeconds = 0.8, MinTotalShownSeconds = 2;
    private const int TimeoutSeconds = 15, DropDelaySeconds = 2, EndDelaySeconds = 5, MaxRefusals = 3;

    private Routine? countdownRoutine;
    private int remainingBalls = round.BonusCount, refusalCount;
    private double totalViewStartTime;
    private bool isSpin, isAuto;

    protected override void OnEnable()
    {
        screen.ShowBallCount(remainingBalls);
        RequestCellPrizes();
    }

    // No ball is dropped before: only its cell tells what it has brought.
    private void RequestCellPrizes() => this.SendAndWait(new OutgoingRequest("DROPBALL.GET_INFO").WriteInt(round.BonusCount), reply =>
    {
        screen.HandleJoinGame(reply.ReadList(rate => (long)rate.ReadInt() * round.Bet));
        WaitForPlayer();
    }, onRefused: () => RetryOrEnd(RequestCellPrizes));

    // ---- what the player does

    /// <summary>He drops a ball himself, and from then on all of them.</summary>
    public void Spin()
    {
        if (isSpin)
        {
            screen.treasureRing.SkipRoll();
            return;
        }

        isAuto = false;
        countdownRoutine?.Stop();
        SendAndGetStartSpin();
    }

    public void ShowUp()
    {
        countdownRoutine?.Stop();
        isSpin = true; // no ball is left to be dropped
        screen.DisableButton();
        this.SendAndWait(new OutgoingRequest("DROPBALL.SHOWUP").WriteInt(round.BonusCount).WriteInt(round.Bet).WriteBool(round.IsTrial), reply =>
        {
            round.WinAmount = reply.ReadInt();
            screen.ShowBallCount(remainingBalls = 0);
            screen.winAmount.Show(round.WinAmount);
            HandleFreeTurnEqualZero();
        }, onRefused: () =>
        {
            isSpin = false;
            RetryOrEnd(WaitForPlayer);
        });
    }

    // ---- without him

    private void WaitForPlayer() => countdownRoutine = UntilDisabled.Run(AutoCountdown());

    private IEnumerator<Wait> AutoCountdown()
    {
        screen.AllowSpin(canOpenAll: remainingBalls == round.BonusCount);
        for (int left = TimeoutSeconds; left > 0; left--)
        {
            screen.ShowTimeout(left, TimeoutSeconds);
            yield return this.WaitVisibleSeconds(1);
        }

        isAuto = true;
        yield return UntilDisabled.Run(AutoSpin());
    }

    private IEnumerator<Wait> AutoSpin()
    {
        screen.DisableButton();
        for (int left = DropDelaySeconds; left > 0; left--)
        {
            screen.ShowClock("Đang tự động mở....", left, DropDelaySeconds);
            yield return this.WaitVisibleSeconds(1);
        }

        SendAndGetStartSpin();
    }

    // ---- a ball

    private void SendAndGetStartSpin()
    {
        if (remainingBalls == 0 || isSpin)
        {
            return;
        }

        isSpin = true;
        screen.ShowBallCount(--remainingBalls);
        screen.ThrowBall();
        Routine balanceDelayRoutine = this.DelayBalance();
        this.SendAndWait(new OutgoingRequest("DROPBALL.START").WriteInt(round.Bet).WriteString(BonusKey).WriteBool(round.IsTrial), reply =>
        {
            int prize = reply.ReadInt();
            reply.ReadInt();
            reply.ReadByte();
            UntilDisabled.Run(ShowResult(prize, balanceDelayRoutine));
        }, onRefused: () =>
        {
            balanceDelayRoutine.Stop();
            isSpin = false;
            screen.CancelThrow();
            screen.ShowBallCount(++remainingBalls);
            RetryOrEnd(WaitForPlayer);
        });
    }

    private IEnumerator<Wait> ShowResult(int prize, Routine balanceDelayRoutine)
    {
        refusalCount = 0;
        yield return UntilDisabled.Run(screen.ShowResultEffect(prize));
        balanceDelayRoutine.Stop();
        if (screen.HasPrize(prize)) // else it shows nothing
        {
            round.WinAmount += prize;
            screen.ShowPrize(prize, round.BonusCount - remainingBalls - 1, round.WinAmount);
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

    // He has been told why; a server that goes on refusing does not keep him here.
    private void RetryOrEnd(Action retry)
    {
        if (++refusalCount < MaxRefusals)
        {
            retry();
        }
        else
        {
            EndGame();
        }
    }

    // ---- the end

    private void HandleFreeTurnEqualZero()
    {
        totalViewStartTime = Host.Now;
        screen.ShowTotal(round.WinAmount);
        countdownRoutine = UntilDisabled.Run(EndGameCountdown());
    }

    private IEnumerator<Wait> EndGameCountdown()
    {
        for (int left = EndDelaySeconds; left >= 0; left--)
        {
            screen.ShowClock($"Game sẽ kết thúc sau: {left} giây", left, EndDelaySeconds);
            yield return this.WaitVisibleSeconds(1);
        }

        EndGame();
    }

    /// <summary>Who has seen what he has won need not wait.</summary>
    public void Leave()
    {
        if (!Node.InputLocked && Host.Now >= totalViewStartTime + MinTotalShownSeconds) // else it is fading already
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
