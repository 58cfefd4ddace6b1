using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>The large slot Siêu anh hùng, with superheroes over a city. Its bonus game is a gold mine.</summary>
internal sealed class ChestControl : TrialSlot
{
    /// <summary>The name of the bonus game. The server uses the same name in the player's history.</summary>
    public const string GoldMineName = "Đào vàng";

    public HeroFigure lightningHero = null!, lotusHero = null!;
    public WinBoard winBoard = null!;
    public AchievementList achievements = null!;

    private long spinCost;

    public override string Key => HeroesGame.Info.ServerKey;
    protected override string CommandPrefix => HeroesGame.CommandPrefix;
    protected override string Music => "background_1";
    protected override string BonusGameKey => "xbox";
    protected override string BonusGameName => GoldMineName;

    protected override void EndCelebration()
    {
        lightningHero.ShowNormalPose();
        lotusHero.ShowNormalPose();
    }

    protected override void OnSpinStarted() => spinCost = Stake.Total;

    protected override void OnResult(SlotSpinResult spin)
    {
        if (!spin.IsTrial)
        {
            achievements.AddSpin(spinCost, spin.WinAmount - spinCost);
        }

        if (spin.WinAmount > 0)
        {
            lightningHero.ShowWinPose();
            lotusHero.ShowWinPose();
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win) => winBoard.Show(win);
}
