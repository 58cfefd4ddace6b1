using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.MiniPoker;

/// <summary>A turn of mini poker as the server has played it.</summary>
/// <param name="Cards">By their codes, from left to right.</param>
/// <param name="Text">What they are.</param>
internal sealed record Deal(IReadOnlyList<int> Cards, string Text, bool Jackpot, bool BigWin, int Winnings)
{
    public static Deal Read(IncomingMessage answer)
    {
        List<int> cards = answer.ReadByteList();
        answer.ReadInt();
        Deal deal = new(cards, answer.ReadString(), answer.ReadBool(), answer.ReadBool(), answer.ReadInt());
        answer.ReadLong();
        return deal;
    }
}

/// <summary>The window of mini poker.</summary>
internal sealed class MiniPockerrControl : MiniGame
{
    private const double CountsUp = 1.5, Stays = 3;

    public readonly Turns<Deal> turns;
    public ReelSet reels = null!;
    public BetTabs bets = null!;
    public PotLabel pot = null!;
    public WinBanner banner = null!;
    public ResultLine result = null!;
    public Toggle quick = null!;
    public Button spin = null!, automatic = null!;

    /// <summary>The server lets the player go, even in the middle of a turn.</summary>
    private bool exitRequested;

    public MiniPockerrControl() => turns = new()
    {
        Request = () => bets.Bet == 0 ? null : new OutgoingRequest("MINIPOKER.START").WriteInt(bets.Bet),
        Read = Deal.Read,
        Begin = Begin,
        Show = ShowValue,
        End = End,
        Pause = static deal => deal.BigWin ? 0.5 : deal.Winnings > 0 ? 2 : 0.4,
        Stops = static deal => deal.Jackpot,
        AutomaticChanged = on => automatic.ShowOn(on),
    };

    public override string Key => MiniPokerGame.Info.Key;

    public override string StaysFor => exitRequested ? "" : turns.Automatic ? "Tắt tự quay trước đã." : turns.Busy ? "Chờ bài dừng lại đã." : "";

    protected override void OnStart()
    {
        reels.Show(Hand.Royal(Host.Random.Next(3)));
        reels.Stopped = _ => Host.Sounds.Play("card_start");
        result.Say("Ấn quay để bắt đầu game");
    }

    protected override void Join()
    {
        exitRequested = false;
        if (bets.Bet == 0)
        {
            this.AskUntilTold(new OutgoingRequest("MINIPOKER.GET_INFO").WriteInt(100), answer => bets.Show(answer.ReadList(answer.ReadByte(), static bet => bet.ReadInt())));
        }
    }

    protected override void Released() => exitRequested = true;

    public void changeBet(int bet)
    {
        turns.Automatic = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    public void ChangeAutoSpin()
    {
        Host.Get<SoundManager>().PlayUISound("mnp_spin_auto");
        turns.Automatic = !turns.Automatic;
    }

    public void Spin() => turns.Start();

    private void Begin()
    {
        spin.Waiting = bets.Locked = true;
        result.Say();
        Host.Get<SoundManager>().PlayUISound("mnp_spin_auto");
        reels.Turn();
    }

    private IEnumerator<Wait> ShowValue(Deal deal)
    {
        yield return reels.Rest(deal.Cards, quick.Checked);
        turns.Told();
        if (deal is { Winnings: <= 0, Jackpot: false, BigWin: false })
        {
            Host.Sounds.Play("sl7_miss");
            result.Say("Chúc bạn may mắn lần sau");
            yield break;
        }

        reels.Light(Hand.Winning(reels.Symbols));
        result.Show(deal.Winnings, bets.Bet, deal.Text);
        if (deal.Jackpot)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.Jackpot, deal.Winnings, CountsUp));
        }

        if (deal.BigWin)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWin, deal.Winnings, CountsUp, Stays));
        }
    }

    private void End(Deal? deal)
    {
        spin.Waiting = bets.Locked = false;
        if (deal == null)
        {
            reels.Rest();
        }
    }
}
