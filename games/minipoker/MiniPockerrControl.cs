using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.MiniPoker;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="Cards">The card codes, from left to right.</param>
/// <param name="HandName">The name of the poker hand, as players see it.</param>
internal sealed record DealResult(IReadOnlyList<int> Cards, string HandName, bool IsJackpot, bool IsBigWin, int WinAmount)
{
    public static DealResult Read(IncomingMessage reply)
    {
        List<int> cards = reply.ReadByteList();
        reply.ReadInt();
        DealResult deal = new(cards, reply.ReadString(), reply.ReadBool(), reply.ReadBool(), reply.ReadInt());
        reply.ReadLong();
        return deal;
    }
}

/// <summary>The window of Mini Poker, a slot whose five reels show playing cards.</summary>
internal sealed class MiniPockerrControl() : SmallSlot<DealResult>(DealResult.Read)
{
    private const double CountUpSeconds = 1.5, BannerShownSeconds = 3;

    public Toggle fastSpinToggle = null!;
    private int currentSpinBet;
    private Voice? spinSound;
    private Routine? jackpotRoutine;

    public override string Key => MiniPokerGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "Vui lòng chờ bài dừng lại.";

    protected override bool IsForThisGame(string code) => code.Contains(Key);

    protected override void OnStart()
    {
        reels.Show(PokerHand.MakeRoyalFlush(Host.Random.Next(3)));
        reels.ReelStopped = _ => PlaySound("card_start");
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        result.ShowText("Ấn quay để bắt đầu game");
        if (betTabs.Bet == 0)
        {
            betTabs.LoadBets(this, new OutgoingRequest("MINIPOKER.GET_INFO").WriteInt(100));
        }
    }

    public override void ToggleAutoplay()
    {
        PlaySpinSound();
        base.ToggleAutoplay();
    }

    // Switching autoplay on also starts a spin, so this method is called twice in a row. The second call plays no sound, so spinSound
    // still refers to the sound of the first call.
    private void PlaySpinSound()
    {
        Voice voice = PlaySound("mnp_spin_auto", SoundChannel.Interface);
        spinSound = voice.Done ? spinSound : voice;
    }

    // ---- a spin

    protected override OutgoingRequest? CreateRequest()
    {
        if (betTabs.Bet == 0)
        {
            return null;
        }

        currentSpinBet = betTabs.Bet;
        return new OutgoingRequest("MINIPOKER.START").WriteInt(currentSpinBet);
    }

    // The bet is not locked: during a spin, the player can already select another bet for the next spin.
    protected override void SetControlsLocked(bool locked) => spinButton.Waiting = locked;

    protected override (long Gold, bool IsJackpot) GetWin(DealResult deal) => (deal.WinAmount, deal.IsJackpot);

    protected override double GetAutoplayPauseSeconds(DealResult deal) => deal switch
    {
        { IsBigWin: true } => 0.5,
        { WinAmount: > 0 } => 2,
        _ => 0.4,
    };

    protected override void OnSpinStarted()
    {
        jackpotRoutine?.Stop();
        PlaySpinSound();
    }

    protected override IEnumerator<Wait> StopReels(DealResult deal)
    {
        yield return reels.Stop(deal.Cards, fastSpinToggle.Checked);
        spinSound?.Stop(0.03);
    }

    protected override IEnumerator<Wait> ShowWin(DealResult deal)
    {
        if (deal is { WinAmount: <= 0, IsJackpot: false, IsBigWin: false })
        {
            PlaySound("sl7_miss");
            result.ShowText("Chúc bạn may mắn lần sau");
            yield break;
        }

        reels.HighlightCells(PokerHand.FindWinningIndexes(reels.Symbols));
        result.Show(deal.WinAmount, currentSpinBet, deal.HandName);
        if (deal.IsJackpot)
        {
            jackpotRoutine = UntilDisabled.Run(
                banner.Show(isJackpot: true, deal.WinAmount, CountUpSeconds, shownSeconds: double.PositiveInfinity));
            yield return this.WaitForVisibleSeconds(BannerShownSeconds);
        }

        if (deal.IsBigWin)
        {
            jackpotRoutine?.Stop();
            yield return UntilDisabled.Run(banner.Show(isJackpot: false, deal.WinAmount, CountUpSeconds, BannerShownSeconds));
        }

        if (deal is { IsJackpot: true, IsBigWin: true })
        {
            jackpotRoutine = UntilDisabled.Run(banner.Show(
                isJackpot: true, deal.WinAmount, countSeconds: 0, shownSeconds: double.PositiveInfinity, isFanfarePlayed: true));
        }
    }
}
