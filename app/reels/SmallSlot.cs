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
    private long unpaid;

    /// <summary>The balance as the stake leaves it.</summary>
    private long left;

    /// <param name="read">Reads the answer.</param>
    /// <param name="askAfter">Seconds from the press to the request, while the reels already turn.</param>
    protected SmallSlot(Func<IncomingMessage, T> read, double askAfter = 0) => turns = new()
    {
        Request = Request,
        Read = answer =>
        {
            T turn = read(answer);
            long won = WonIn(turn).Gold;
            unpaid = Gold < left + won ? won : 0; // the balance can be told before the answer, or right behind it
            return turn;
        },
        Begin = Begin,
        Show = Show,
        End = End,
        Linger = Linger,
        AskAfter = askAfter,
        Pause = Pause,
        Stops = turn => WonIn(turn).IsJackpot,
        AutomaticChanged = on => automatic.ShowOn(on),
    };

    public readonly Turns<T> turns;

    // Its parts, filled in by the look.
    public ReelSet reels = null!;
    public BetTabs bets = null!;
    public PotLabel pot = null!;
    public ResultLine result = null!;
    public WinBanner banner = null!;
    public Button spin = null!, automatic = null!;

    /// <summary>The server lets the player go, even in the middle of a turn.</summary>
    protected bool IsReleased { get; set; }

    public override string StaysFor => IsReleased ? "" : turns.Automatic ? "Vui lòng tắt tự quay trước." : turns.Busy ? WaitsFor : "";

    /// <summary>One turn after the other can be played.</summary>
    protected virtual bool MayGoOn => bets.Bet > 0;

    // ---- what a game says of itself

    /// <summary>Why he cannot leave in the middle of a turn; empty if he can.</summary>
    protected abstract string WaitsFor { get; }

    /// <summary>What the next turn costs.</summary>
    protected virtual long Cost => bets.Bet;

    /// <summary>The next turn; none while there is no stake, which the player has been told.</summary>
    protected abstract OutgoingRequest? MakeRequest();

    protected abstract (long Gold, bool IsJackpot) WonIn(T turn);

    /// <summary>The reels set out, and all that told of the last win has to go.</summary>
    protected virtual void OnSpin() => PlaySound("spin");

    /// <summary>The reels come to rest.</summary>
    protected abstract IEnumerator<Wait> Rest(T turn);

    /// <summary>Lines light up, and the win counts up.</summary>
    protected abstract IEnumerator<Wait> ShowWin(T turn);

    /// <summary>What goes on until the next turn begins.</summary>
    protected virtual IEnumerator<Wait> Linger(T turn)
    {
        yield break;
    }

    /// <summary>Seconds before the next automatic turn.</summary>
    protected virtual double Pause(T turn) => 1;

    protected virtual void Lock(bool locked) => spin.Waiting = bets.Locked = locked;

    // ---- what the player does

    public virtual void ChangeBet(int bet)
    {
        turns.Automatic = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    public virtual void SetAutomatic() => turns.Automatic = !turns.Automatic;

    protected override void Join()
    {
        IsReleased = false;
        unpaid = 0;
        Host.Get<SessionData>().BalanceChanged.Listen(UntilDisabled, _ => unpaid = 0);
    }

    protected override void Released() => IsReleased = true;

    protected override void OnUpdate(double seconds) => (spin.Usable, automatic.Usable) = (bets.Bet > 0, MayGoOn);

    // ---- a turn

    private long Gold => Host.Get<SessionData>().chipBalance;

    private OutgoingRequest? Request()
    {
        OutgoingRequest? request = MakeRequest();
        left = Gold - Cost;
        if (request != null && left + unpaid < 0)
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return null;
        }

        return request;
    }

    private void Begin()
    {
        Lock(true);
        result.Say();
        OnSpin();
        reels.Turn();
    }

    private IEnumerator<Wait> Show(T turn)
    {
        yield return UntilDisabled.Run(Rest(turn));
        turns.Told();
        yield return UntilDisabled.Run(ShowWin(turn));
    }

    // None: refused or lost, and the old symbols come back.
    private void End(T? turn)
    {
        Lock(false);
        if (turn == null)
        {
            reels.Rest();
        }
    }
}
