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
internal sealed class MiniPockerrControl() : SmallSlot<Deal>(Deal.Read)
{
    private const double CountsUp = 1.5, Stays = 3;

    public Toggle quick = null!;
    private int played;
    private Voice? running;
    private Routine? jackpot;

    public override string Key => MiniPokerGame.Info.Key;
    protected override string WaitsFor => "Vui lòng chờ bài dừng lại.";

    protected override bool IsMine(string code) => code.Contains(Key);

    protected override void OnStart()
    {
        reels.Show(Hand.Royal(Host.Random.Next(3)));
        reels.Stopped = _ => PlaySound("card_start");
    }

    protected override void Join()
    {
        base.Join();
        result.Say("Ấn quay để bắt đầu game");
        if (bets.Bet == 0)
        {
            bets.AskUntilTold(this, new OutgoingRequest("MINIPOKER.GET_INFO").WriteInt(100));
        }
    }

    public override void SetAutomatic()
    {
        SoundRunning();
        base.SetAutomatic();
    }

    // The press that switches automatic play on sets the reels turning as well, and is heard once.
    private void SoundRunning()
    {
        Voice voice = PlaySound("mnp_spin_auto", SoundChannel.Interface);
        running = voice.Done ? running : voice;
    }

    // ---- a turn

    protected override OutgoingRequest? MakeRequest() => bets.Bet == 0 ? null : new OutgoingRequest("MINIPOKER.START").WriteInt(played = bets.Bet);

    // Another bet can be chosen meanwhile: it holds for the next turn.
    protected override void Lock(bool locked) => spin.Waiting = locked;

    protected override (long Gold, bool IsJackpot) WonIn(Deal deal) => (deal.Winnings, deal.Jackpot);

    protected override double Pause(Deal deal) => deal.BigWin ? 0.5 : deal.Winnings > 0 ? 2 : 0.4;

    protected override void OnSpin()
    {
        jackpot?.Stop();
        SoundRunning();
    }

    protected override IEnumerator<Wait> Rest(Deal deal)
    {
        yield return reels.Rest(deal.Cards, quick.Checked);
        running?.Stop(0.03);
    }

    protected override IEnumerator<Wait> ShowWin(Deal deal)
    {
        if (deal is { Winnings: <= 0, Jackpot: false, BigWin: false })
        {
            PlaySound("sl7_miss");
            result.Say("Chúc bạn may mắn lần sau");
            yield break;
        }

        reels.Light(Hand.Winning(reels.Symbols));
        result.Show(deal.Winnings, played, deal.Text);
        if (deal.Jackpot)
        {
            jackpot = UntilDisabled.Run(banner.Show(WinBanner.Jackpot, deal.Winnings, CountsUp, stays: double.PositiveInfinity));
            yield return this.SecondsOf(Stays);
        }

        if (deal.BigWin)
        {
            jackpot?.Stop();
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWin, deal.Winnings, CountsUp, Stays));
        }

        if (deal is { Jackpot: true, BigWin: true })
        {
            jackpot = UntilDisabled.Run(banner.Show(WinBanner.Jackpot, deal.Winnings, counts: 0, stays: double.PositiveInfinity, heard: true));
        }
    }
}
