using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>The billboard over the city: whatever wins is struck by lightning, and buffaloes lead down into the gold mine.</summary>
internal sealed class ChestControl : TrialSlot
{
    public Figure lightning = null!, lotus = null!;
    public WinBoard board = null!;

    public override string Key => HeroesGame.Info.Key;
    protected override string Command => HeroesGame.Command;
    protected override string Music => "background_1";
    protected override string Bonus => "xbox";
    protected override string BonusName => "Đào vàng";

    protected override void CalmDown()
    {
        lightning.Stand();
        lotus.Stand();
    }

    protected override void OnResult(SlotSpin spin)
    {
        if (spin.Won > 0)
        {
            lightning.GreetWin();
            lotus.GreetWin();
        }
    }

    protected override IEnumerator<Wait> Celebrate(GreatWin win) => board.Show(win);
}
