using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>The large slot Siêu anh hùng, with superheroes over a city. Its bonus game is a gold mine.</summary>
internal sealed class ChestControl : TrialSlot
{
    /// <summary>The name of the bonus game. The server uses the same name in the player's history.</summary>
    public const string GoldMineName = "Đào vàng";

    private long spinCost;

    public HeroFigure LightningHero { get; } = new("lightning", winPose: "-strike", flight: (new(2, 70), 1));
    public HeroFigure LotusHero { get; } = new("lotus", winPose: "-cheer", flight: (new(-10, 20), 0.84f));
    public HeroesWinBoard WinBoard { get; } = new();
    public AchievementList Achievements { get; } = new();

    public override string Key => HeroesGame.Info.ServerKey;
    protected override string CommandPrefix => HeroesGame.CommandPrefix;
    protected override string Music => "background_1";
    protected override string BonusGameKey => "xbox";
    protected override string BonusGameName => GoldMineName;

    protected override void EndCelebration()
    {
        LightningHero.ShowNormalPose();
        LotusHero.ShowNormalPose();
    }

    protected override void OnSpinStarted() => spinCost = Stake.Total;

    protected override void OnResult(SlotSpinResult spin)
    {
        if (!spin.IsTrial)
        {
            Achievements.AddSpin(spinCost, spin.WinAmount - spinCost);
        }

        if (spin.WinAmount > 0)
        {
            LightningHero.ShowWinPose();
            LotusHero.ShowWinPose();
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win) => WinBoard.Show(win);
}
