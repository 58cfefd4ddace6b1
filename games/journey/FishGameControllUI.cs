using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The room of the monkey king, who looks on and rejoices; with free spins night falls in it.</summary>
internal sealed class FishGameControllUI(KeptSpins kept) : SlotGame
{
    public MonkeyKing king = null!;
    public Night night = null!;
    public WinBoard board = null!;

    public override string Key => JourneyGame.Info.Key;
    protected override string Command => JourneyGame.Command;
    protected override string Music => "background_3";
    protected override string Bonus => SanBauVatTDK.Key;

    protected override void OnEnable()
    {
        base.OnEnable();
        Host.Get<SessionData>().GameExitAllowed.Listen(UntilDisabled, code => IsOutdated |= code == "season");
    }

    private long Player => Host.Get<SessionData>().userId;

    protected override void OnBet()
    {
        if (!Stake.Trial && kept.TryGetValue(Player, out FreeSpins? free))
        {
            Stake.TellFree(free);
            if (free != null && free.Bet != Stake.Bet)
            {
                Say($"{free.Left} lượt miễn phí ở mức {free.Bet:N0} được quay trước.");
            }
        }
        else
        {
            Stake.ForgetFree();
        }

        night.Show(false);
    }

    protected override void OnSpin()
    {
        if (Stake is { Free: { } free, Trial: false })
        {
            kept[Player] = free.Left > 1 ? free with { Left = free.Left - 1 } : null; // it counts, even if he leaves now
        }

        night.Show(Stake.Free != null);
    }

    protected override void CalmDown() => king.Look();

    protected override void PutBack()
    {
        base.PutBack();
        bool isRefused = Node.ActiveInTree && Host.Get<RequestSender>().Socket.IsConnected; // else it may have been played: he has left in the middle of it, or the link is gone
        if (isRefused && Stake is { KnowsFree: true, Trial: false })
        {
            kept[Player] = Stake.Free;
        }
    }

    protected override void OnResult(SlotSpin spin)
    {
        if (!spin.Trial)
        {
            kept[Player] = Stake.Free;
        }

        if (spin.Won > 0)
        {
            king.Cheer();
        }
    }

    protected override IEnumerator<Wait> Celebrate(GreatWin win) => board.Show(win);

    protected override string BonusName => "Săn báu vật";

    // The machine makes way for the hunt.
    protected override IEnumerator<Wait> PlayBonus(BonusRound round)
    {
        SlidesAway machine = Node.Get<SlidesAway>();
        machine.MakeWay(static () => { });
        try
        {
            yield return UntilDisabled.Run(base.PlayBonus(round));
        }
        finally
        {
            machine.ComeBack();
        }
    }
}
