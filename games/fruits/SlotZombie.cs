using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Fruits;

/// <summary>The window of the fruit slot: three large reels fight for a line, two small ones cheer at their sides.</summary>
internal sealed class SlotZombie : MiniGame
{
    private const int LastLargeReel = 2;
    private const double AsksAfter = 1, AsksSoon = 0.1, CountsUp = 0.5;

    public readonly Turns<Battle> turns;
    public ReelSet reels = null!;
    public BetTabs bets = null!;
    public PotLabel pot = null!;
    public ResultLine result = null!;
    public WinBanner banner = null!;
    public Bolts bolts = null!;
    public Toggle superSpeed = null!;
    public Button spin = null!, automatic = null!;

    /// <summary>The server lets the player go, even in the middle of a turn.</summary>
    private bool gameExited;

    /// <summary>Won, and not yet in the balance that the server tells.</summary>
    private long unpaid;
    private int lineColour;

    public SlotZombie() => turns = new()
    {
        Request = MakeRequest,
        Read = Battle.Read,
        Begin = Begin,
        Show = ShowResult,
        End = End,
        Stops = static battle => battle.Jackpot,
        AutomaticChanged = on => automatic.ShowOn(on),
    };

    public override string Key => FruitsGame.Info.Key;

    public override string StaysFor => gameExited ? "" : turns.Automatic ? "Tắt tự quay trước đã." : turns.Busy ? "Chờ trận đấu kết thúc đã." : "";

    protected override void OnStart()
    {
        reels.Show([.. Enumerable.Range(0, 15).Select(static cell => cell % Fruit.Names.Length)]); // all of them, and no line
        reels.Stopped = _ => Host.Sounds.Play("bet");
        result.Say("Ba quả giống nhau trên một đường là thắng");
    }

    protected override void Join()
    {
        gameExited = false;
        unpaid = 0;
        Host.Get<SessionData>().BalanceChanged.Listen(UntilDisabled, _ => unpaid = 0);
        bets.ChooseFirst();
        if (bets.Bet == 0)
        {
            this.AskUntilTold(new("KEOHOLO.GET_INFO"), answer => bets.Show(answer.ReadList(answer.ReadByte(), static bet => bet.ReadInt())));
        }
    }

    protected override void Released() => gameExited = true;

    public void SetBet(int bet)
    {
        turns.Automatic = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    public void SetAutoSpin() => turns.Automatic = !turns.Automatic;

    public void D_Spin() => turns.Start();

    private OutgoingRequest? MakeRequest()
    {
        if (bets.Bet == 0)
        {
            return null;
        }

        if (Host.Get<SessionData>().chipBalance + unpaid < bets.Bet)
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return null;
        }

        return new OutgoingRequest("KEOHOLO.START").WriteInt(bets.Bet).WriteString(Key);
    }

    // ---- a turn

    private void Begin()
    {
        Lock(true);
        turns.AskAfter = superSpeed.Checked ? AsksSoon : AsksAfter;
        result.Say();
        bolts.Fade();
        Host.Sounds.Play("spin");
        reels.Turn();
    }

    private IEnumerator<Wait> ShowResult(Battle battle)
    {
        unpaid = battle.Won;
        Wait allRest = reels.Rest(battle.Fruits, superSpeed.Checked);
        yield return reels.RestOf(LastLargeReel);
        if (battle.Lines.Count > 0)
        {
            reels.ShowLines([.. battle.Lines.Select(line => new WinLine(line, WinLine.Colours[lineColour++ % WinLine.Colours.Length]))]);
            bolts.Strike();
            Host.Sounds.Play($"win_line_{Math.Min(battle.Lines.Count, 5)}");
        }

        yield return allRest;
        turns.Told();
        if (battle.Won > 0)
        {
            bool greater = battle.BigWin || battle.Jackpot;
            result.Show(battle.Won, bets.Bet, from: battle.From, seconds: greater || superSpeed.Checked ? 0 : CountsUp);
        }
        else
        {
            Host.Sounds.Play("sl7_miss");
        }

        if (battle.Jackpot || battle.BigWin)
        {
            yield return UntilDisabled.Run(banner.Show(battle.Jackpot ? WinBanner.Jackpot : WinBanner.BigWin, battle.Won, CountsUp));
        }
    }

    private void End(Battle? battle)
    {
        Lock(false);
        if (battle == null)
        {
            reels.Rest();
        }
    }

    private void Lock(bool locked)
    {
        spin.Waiting = bets.Locked = locked;
        superSpeed.Usable = !locked;
    }
}
