using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The room of the monkey king, who looks on and rejoices; with free spins night falls in it.</summary>
/// <param name="kept">Free spins that are left from earlier visits, for each player and stake: the server does not tell of them before the next spin.</param>
internal sealed class FishGameControllUI(Dictionary<(long Player, int Bet), FreeSpins?> kept) : SlotGame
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
        Stake.Free = Stake.Trial ? null : kept.GetValueOrDefault((Player, Stake.Bet));
        night.Show(false);
    }

    protected override void OnSpin()
    {
        if (Stake.Free is { } free)
        {
            kept[(Player, free.Bet)] = free.Left > 1 ? free with { Left = free.Left - 1 } : null; // it counts, even if he leaves now
        }

        king.Look();
        night.Show(Stake.Free != null);
    }

    protected override void OnResult(SlotSpin spin)
    {
        if (!spin.Trial)
        {
            kept[(Player, Stake.Bet)] = Stake.Free;
        }

        if (spin.Won > 0)
        {
            king.Cheer();
        }
    }

    protected override IEnumerator<Wait> Celebrate(SlotSpin spin) => board.Show(spin);

    protected override string BonusName => "Săn báu vật";

    // The machine makes way for the hunt.
    protected override IEnumerator<Wait> PlayBonus(SlotSpin spin)
    {
        SlidesAway machine = Node.Get<SlidesAway>();
        machine.MakeWay(static () => { });
        try
        {
            yield return UntilDisabled.Run(base.PlayBonus(spin));
        }
        finally
        {
            machine.ComeBack();
        }
    }
}
