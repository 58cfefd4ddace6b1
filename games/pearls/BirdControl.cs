using Korval.Reels;

namespace Korval.Games.Pearls;

/// <summary>The large slot Ngọc rồng: a machine in a lake, and a dragon who celebrates the player's wins.</summary>
internal class BirdControl(double requestDelaySeconds = 0.5) : TrialSlot(requestDelaySeconds)
{
    /// <summary>The name of the bonus game with the dragon's eggs. The server uses the same name in its list of prizes.</summary>
    public const string EggBonusName = "Đỏ Đen";

    public DragonFigure dragon = null!;
    public LakeScenery lake = null!;
    public WinBoard bigWinBoard = null!, jackpotWinBoard = null!;

    public override string Key => PearlsGame.Info.ServerKey;
    protected override string CommandPrefix => PearlsGame.CommandPrefix;
    protected override string Music => "background_2";
    protected override string BonusGameKey => "redblack";
    protected override string BonusGameName => EggBonusName;

    protected override void OnEnable()
    {
        base.OnEnable();
        Node.Find("corner/recharge")!.Active = !Host.Get<SessionData>().storeReviewMode;
    }

    protected override void OnReelStopped(int reel)
    {
        base.OnReelStopped(reel);
        dragon.OnReelStopped(reel);
        lake.OnReelStopped(reel);
    }

    protected override void EndCelebration() => dragon.ReturnToNormalPose();

    protected override void OnResult(SlotSpinResult spin)
    {
        if (spin.WinAmount > 0)
        {
            dragon.StartCheering();
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win)
    {
        if (win.IsJackpot)
        {
            yield return dragon.Dive();
        }

        using Routine routine = UntilDisabled.Run((win.IsJackpot ? jackpotWinBoard : bigWinBoard).Show(win));
        yield return routine;
    }
}
