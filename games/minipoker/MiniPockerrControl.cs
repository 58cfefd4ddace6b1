/*
 * Fills in what is particular to this game on top of SmallSlot: the window, the messages and the
 * way a result is played. CreateRequest notes the stake and builds the request, DealResult.Read
 * parses the reply, StopReels brings the reels to the dealt cards, and ShowWin presents the prize.
 * A jackpot banner outlives its spin; jackpotRoutine keeps hold of it until OnSpinStarted ends it.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MiniPoker;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="Cards">The card codes, from left to right.</param>
/// <param name="HandName">The name of the poker hand, as players see it.</param>
internal sealed record DealResult(IReadOnlyList<int> Cards, string HandName, bool IsJackpot, bool IsBigWin, int WinAmount)
{
    /// <summary>
    /// The reads must follow the order of the fields in the message. The int before the name and
    /// the long at the end are not used, but are read to move past them. The two flags are the
    /// jackpot first, then the big win.
    /// </summary>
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
    private const float Width = 820, Height = 560;
    private const double CountUpSeconds = 1.5, BannerShownSeconds = 3;

    private Toggle fastSpinToggle = null!;
    /// <summary>
    /// The stake of the latest request. The player may choose another bet while the reels turn, so
    /// ShowWin must use this and not BetTabs.Bet.
    /// </summary>
    private int currentSpinBet;
    private Voice? spinSound;
    private Routine? jackpotRoutine;

    public override string Key => MiniPokerGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "Vui lòng chờ bài dừng lại.";

    protected override bool CanChangeBetDuringSpin => true;

    protected override bool IsForThisGame(string code) => code.Contains(Key);

    public static Node MakeNode()
    {
        // The game exists before its window because the content below is made by its methods and
        // stored in its fields.
        MiniPockerrControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Mini Poker",
            Box = OnCanvas(443, 200, Width, Height),
            Picture = "poker/window",
            Panels = [MiniPokerLook.MakeGuide(), GamePanels.History(MiniPokerGame.Info.ServerKey)],
            Content =
            [
                game.MakeJackpotLabel(InParent(230, 44, 360, 50), 30),
                game.MakeReels(MiniPokerLook.Reels),
                game.MakeResultLabel(InParent(170, 388, 480, 46)),
                game.MakeBanner(Width, Height, centreY: 240),
                game.MakeBetTabs(InParent(34, 462, 230, 52), 4),
                Ui.Text("label", TextPosition.Centre(322, 469).InParent, "Nhanh", new(17, FontWeight.SemiBold, SKColor.Parse("#C9EFE2"))),
                Ui.Switch("quick", InParent(280, 478, 84, 40)).AssignTo(out game.fastSpinToggle),
                game.MakeAutoplayButton(InParent(380, 457, 176, 62)),
                game.MakeSpinButton(InParent(572, 457, 214, 62)),
            ],
        }).With(game.Turns);
    }

    protected override void OnStart()
    {
        // Next(3) gives 0, 1 or 2. Suit 2, for example, shows the cards 35, 36, 37, 38 and 26,
        // with the ace last.
        Reels.Show(PokerHand.MakeRoyalFlush(Host.Random.Next(3)));
        Reels.ReelStopped = _ => PlaySound("card_start");
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        Result.ShowText("Ấn quay để bắt đầu game");
        // Bets are requested only while none is set, so joining again keeps the player's choice.
        if (BetTabs.Bet == 0)
        {
            BetTabs.LoadBets(this, new OutgoingRequest("MINIPOKER.GET_INFO").WriteInt(100));
        }
    }

    protected override void ToggleAutoplay()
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
        // Without a bet there is nothing to stake, so no request is made.
        if (BetTabs.Bet == 0)
        {
            return null;
        }

        currentSpinBet = BetTabs.Bet;
        return new OutgoingRequest("MINIPOKER.START").WriteInt(currentSpinBet);
    }

    protected override (long Gold, bool IsJackpot) GetWin(DealResult deal) => (deal.WinAmount, deal.IsJackpot);

    /// <summary>
    /// The first matching case counts: a big win pauses for 0.5 seconds although its amount is also
    /// above 0. ShowWin has already waited for its banner by then, whereas a plain win needs the 2
    /// seconds to be read.
    /// </summary>
    protected override double GetAutoplayPauseSeconds(DealResult deal) => deal switch
    {
        { IsBigWin: true } => 0.5,
        { WinAmount: > 0 } => 2,
        _ => 0.4,
    };

    protected override void OnSpinStarted()
    {
        // The jackpot banner has no end of its own, so the next spin has to remove it.
        jackpotRoutine?.Stop();
        PlaySpinSound();
    }

    protected override IEnumerator<Wait> StopReels(DealResult deal)
    {
        yield return Reels.Stop(deal.Cards, fastSpinToggle.Checked);
        spinSound?.Stop(0.03);
    }

    protected override IEnumerator<Wait> ShowWin(DealResult deal)
    {
        // All three must be absent: a jackpot or big win with amount 0 is still presented as a
        // win.
        if (deal is { WinAmount: <= 0, IsJackpot: false, IsBigWin: false })
        {
            PlaySound("sl7_miss");
            Result.ShowText("Chúc bạn may mắn lần sau");
            yield break;
        }

        // A pair lights two cards; a straight or flush has no equal ranks and lights all five.
        Reels.HighlightCells(PokerHand.FindWinningIndexes(Reels.Symbols));
        Result.Show(deal.WinAmount, currentSpinBet, deal.HandName);
        if (deal.IsJackpot)
        {
            // This banner stays up without limit, so waiting for its routine would never end the
            // spin. Only three visible seconds are waited for instead.
            jackpotRoutine = UntilDisabled.Run(
                Banner.Show(isJackpot: true, deal.WinAmount, CountUpSeconds, shownSeconds: double.PositiveInfinity));
            yield return this.WaitForVisibleSeconds(BannerShownSeconds);
        }

        if (deal.IsBigWin)
        {
            // Both banners use the same Banner, so the jackpot must let go of it before the big
            // win is shown.
            jackpotRoutine?.Stop();
            yield return UntilDisabled.Run(Banner.Show(isJackpot: false, deal.WinAmount, CountUpSeconds, BannerShownSeconds));
        }

        if (deal is { IsJackpot: true, IsBigWin: true })
        {
            // After both wins the jackpot banner returns and stays until the next spin. It has
            // been counted up and celebrated already, so it now shows the full amount at once.
            jackpotRoutine = UntilDisabled.Run(Banner.Show(
                isJackpot: true, deal.WinAmount, countSeconds: 0, shownSeconds: double.PositiveInfinity, isFanfarePlayed: true));
        }
    }
}
