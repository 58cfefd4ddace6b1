using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A slot in a window: one press turns its reels, and automatic play presses again. The games differ in what they show, in
/// how the player changes his stake, and in what it means that the server lets him go.
/// </summary>
/// <typeparam name="T">A turn as the server has played it.</typeparam>
public abstract class SmallSlot<T> : MiniGame where T : class
{
    /// <summary>Won, and not yet in the balance that the server tells.</summary>
    private long uncreditedWin;

    /// <summary>The balance as the stake leaves it.</summary>
    private long balanceAfterBet;

    /// <param name="read">Reads the answer.</param>
    /// <param name="requestDelaySeconds">Seconds from the press to the request, while the reels already turn.</param>
    protected SmallSlot(Func<IncomingMessage, T> read, double requestDelaySeconds = 0) => turns = new()
    {
        Request = TryCreateRequest,
        Read = answer =>
        {
            T turn = read(answer);
            long won = GetWin(turn).Gold;
            uncreditedWin = Balance < balanceAfterBet + won ? won : 0; // the balance can be told before the answer, or right behind it
            return turn;
        },
        BeginTurn = BeginTurn,
        Show = Show,
        EndTurn = EndTurn,
        ShowBetweenTurns = ShowBetweenTurns,
        RequestDelaySeconds = requestDelaySeconds,
        PauseSeconds = PauseSeconds,
        StopsAutoplay = turn => GetWin(turn).IsJackpot,
        AutoplayChanged = on => autoplay.ShowToggled(on),
    };

    public readonly TurnRunner<T> turns;

    // Its parts, filled in by the look.
    public ReelSet reels = null!;
    public BetTabs bets = null!;
    public PotLabel pot = null!;
    public TurnResultLabel result = null!;
    public WinBanner banner = null!;
    public Button spin = null!, autoplay = null!;

    /// <summary>The server lets the player go, even in the middle of a turn.</summary>
    protected bool IsExitAllowed { get; set; }

    public override string CannotLeaveReason => IsExitAllowed ? "" : turns.IsAutoplayOn ? "Vui lòng tắt tự quay trước." : turns.IsBusy ? CannotLeaveTurnReason : "";

    /// <summary>One turn after the other can be played.</summary>
    protected virtual bool CanAutoplay => bets.Bet > 0;

    // ---- what a game says of itself

    /// <summary>Why he cannot leave in the middle of a turn; empty if he can.</summary>
    protected abstract string CannotLeaveTurnReason { get; }

    /// <summary>What the next turn costs.</summary>
    protected virtual long Cost => bets.Bet;

    /// <summary>The next turn; none while there is no stake, which the player has been told.</summary>
    protected abstract OutgoingRequest? CreateRequest();

    protected abstract (long Gold, bool IsJackpot) GetWin(T turn);

    /// <summary>The reels set out, and all that told of the last win has to go.</summary>
    protected virtual void OnSpin() => PlaySound("spin");

    /// <summary>The reels come to rest.</summary>
    protected abstract IEnumerator<Wait> StopReels(T turn);

    /// <summary>Lines light up, and the win counts up.</summary>
    protected abstract IEnumerator<Wait> ShowWin(T turn);

    /// <summary>What goes on until the next turn begins.</summary>
    protected virtual IEnumerator<Wait> ShowBetweenTurns(T turn)
    {
        yield break;
    }

    /// <summary>Seconds before the next automatic turn.</summary>
    protected virtual double PauseSeconds(T turn) => 1;

    protected virtual void LockControls(bool locked) => spin.Waiting = bets.IsLocked = locked;

    // ---- what the player does

    public virtual void ChangeBet(int bet)
    {
        turns.IsAutoplayOn = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    public virtual void ToggleAutoplay() => turns.IsAutoplayOn = !turns.IsAutoplayOn;

    protected override void Join()
    {
        IsExitAllowed = false;
        uncreditedWin = 0;
        Host.Get<SessionData>().BalanceChanged.Listen(UntilDisabled, _ => uncreditedWin = 0);
    }

    protected override void OnExitAllowed() => IsExitAllowed = true;

    protected override void OnUpdate(double seconds) => (spin.Usable, autoplay.Usable) = (bets.Bet > 0, CanAutoplay);

    // ---- a turn

    private long Balance => Host.Get<SessionData>().chipBalance;

    private OutgoingRequest? TryCreateRequest()
    {
        OutgoingRequest? request = CreateRequest();
        balanceAfterBet = Balance - Cost;
        if (request != null && balanceAfterBet + uncreditedWin < 0)
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return null;
        }

        return request;
    }

    private void BeginTurn()
    {
        LockControls(true);
        result.ShowText();
        OnSpin();
        reels.Spin();
    }

    private IEnumerator<Wait> Show(T turn)
    {
        yield return UntilDisabled.Run(StopReels(turn));
        turns.MarkResultShown();
        yield return UntilDisabled.Run(ShowWin(turn));
    }

    // None: refused or lost, and the old symbols come back.
    private void EndTurn(T? turn)
    {
        LockControls(false);
        if (turn == null)
        {
            reels.Stop();
        }
    }
}
