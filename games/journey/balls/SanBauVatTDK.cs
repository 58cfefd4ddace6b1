using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The hunt for treasures, which a spin has won: so many balls to drop, one by one or all at once. Who does nothing has
/// them dropped for him.
/// </summary>
internal sealed class SanBauVatTDK(BonusRound round, SanBauVatGamePlay screen) : Component
{
    public const string Key = "dropball";
    private const double Seen = 0.8, TotalSeen = 2;
    private const int Patience = 15, Delay = 2, Ends = 5, MostRefusals = 3;

    private Routine? next;
    private int balls = round.Times, refusals;
    private double totalShown;
    private bool isSpin, isAuto;

    protected override void OnEnable()
    {
        screen.ShowBalls(balls);
        AskValues();
    }

    // No ball is dropped before: only its cell tells what it has brought.
    private void AskValues() => this.Ask(new OutgoingRequest("DROPBALL.GET_INFO").WriteInt(round.Times), answer =>
    {
        screen.HandleJoinGame(answer.ReadList(rate => (long)rate.ReadInt() * round.Bet));
        WaitForHim();
    }, refused: () => TryAgain(AskValues));

    // ---- what the player does

    /// <summary>He drops a ball himself, and from then on all of them.</summary>
    public void Spin()
    {
        if (isSpin)
        {
            screen.ring.Hurry();
            return;
        }

        isAuto = false;
        next?.Stop();
        SendAndGetStartSpin();
    }

    public void ShowUp()
    {
        next?.Stop();
        isSpin = true; // no ball is left to be dropped
        screen.DisableButton();
        this.Ask(new OutgoingRequest("DROPBALL.SHOWUP").WriteInt(round.Times).WriteInt(round.Bet).WriteBool(round.Trial), answer =>
        {
            round.Won = answer.ReadInt();
            screen.ShowBalls(balls = 0);
            screen.won.Show(round.Won);
            HandleFreeTurnEqualZero();
        }, refused: () =>
        {
            isSpin = false;
            TryAgain(WaitForHim);
        });
    }

    // ---- without him

    private void WaitForHim() => next = UntilDisabled.Run(AutoCountdown());

    private IEnumerator<Wait> AutoCountdown()
    {
        screen.AllowSpin(all: balls == round.Times);
        for (int left = Patience; left > 0; left--)
        {
            screen.ShowPatience(left, Patience);
            yield return this.SecondsOf(1);
        }

        isAuto = true;
        yield return UntilDisabled.Run(AutoSpin());
    }

    private IEnumerator<Wait> AutoSpin()
    {
        screen.DisableButton();
        for (int left = Delay; left > 0; left--)
        {
            screen.ShowClock("Đang tự động mở....", left, Delay);
            yield return this.SecondsOf(1);
        }

        SendAndGetStartSpin();
    }

    // ---- a ball

    private void SendAndGetStartSpin()
    {
        if (balls == 0 || isSpin)
        {
            return;
        }

        isSpin = true;
        screen.ShowBalls(--balls);
        screen.Throw();
        Routine untold = this.HoldGold();
        this.Ask(new OutgoingRequest("DROPBALL.START").WriteInt(round.Bet).WriteString(Key).WriteBool(round.Trial), answer =>
        {
            int prize = answer.ReadInt();
            answer.ReadInt();
            answer.ReadByte();
            UntilDisabled.Run(ShowResult(prize, untold));
        }, refused: () =>
        {
            untold.Stop();
            isSpin = false;
            screen.TakeBack();
            screen.ShowBalls(++balls);
            TryAgain(WaitForHim);
        });
    }

    private IEnumerator<Wait> ShowResult(int prize, Routine untold)
    {
        refusals = 0;
        yield return UntilDisabled.Run(screen.ShowResultEffect(prize));
        untold.Stop();
        if (screen.Has(prize)) // else it shows nothing
        {
            round.Won += prize;
            screen.ShowPrize(prize, round.Times - balls - 1, round.Won);
            yield return Seen;
        }

        isSpin = false;
        if (balls == 0)
        {
            HandleFreeTurnEqualZero();
        }
        else if (isAuto)
        {
            next = UntilDisabled.Run(AutoSpin());
        }
        else
        {
            screen.AllowSpin(all: false);
        }
    }

    // He has been told why; a server that goes on refusing does not keep him here.
    private void TryAgain(Action again)
    {
        if (++refusals < MostRefusals)
        {
            again();
        }
        else
        {
            EndGame();
        }
    }

    // ---- the end

    private void HandleFreeTurnEqualZero()
    {
        totalShown = Host.Now;
        screen.ShowTotal(round.Won);
        next = UntilDisabled.Run(EndGameCountdown());
    }

    private IEnumerator<Wait> EndGameCountdown()
    {
        for (int left = Ends; left >= 0; left--)
        {
            screen.ShowClock($"Game sẽ kết thúc sau: {left} giây", left, Ends);
            yield return this.SecondsOf(1);
        }

        EndGame();
    }

    /// <summary>Who has seen what he has won need not wait.</summary>
    public void Leave()
    {
        if (!Node.Locked && Host.Now >= totalShown + TotalSeen) // else it is fading already
        {
            EndGame();
        }
    }

    private void EndGame()
    {
        next?.Stop();
        Node.Locked = true;
        screen.Leave().Then(() => Node.Active = false);
    }
}
