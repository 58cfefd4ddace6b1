using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>The billboard over the city: whatever wins is struck by lightning, and buffaloes lead down into the gold mine.</summary>
internal sealed class ChestControl : TrialSlot
{
    /// <summary>What its bonus is called, also by the server.</summary>
    public const string GoldMine = "Đào vàng";

    public Figure lightning = null!, lotus = null!;
    public WinBoard board = null!;
    public Achievements achievements = null!;

    private long cost;

    public override string Key => HeroesGame.Info.Key;
    protected override string Command => HeroesGame.Command;
    protected override string Music => "background_1";
    protected override string Bonus => "xbox";
    protected override string BonusName => GoldMine;

    protected override void CalmDown()
    {
        lightning.Stand();
        lotus.Stand();
    }

    protected override void OnSpin() => cost = Stake.Total;

    protected override void OnResult(SlotSpin spin)
    {
        if (!spin.Trial)
        {
            achievements.Add(cost, spin.Won - cost);
        }

        if (spin.Won > 0)
        {
            lightning.GreetWin();
            lotus.GreetWin();
        }
    }

    protected override IEnumerator<Wait> Celebrate(GreatWin win) => board.Show(win);
}
