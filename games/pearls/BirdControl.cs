using Korval.Reels;

namespace Korval.Games.Pearls;

/// <summary>The large slot Ngọc rồng: a machine in a lake, and a dragon who celebrates the player's wins.</summary>
internal class BirdControl : TrialSlot
{
    /// <summary>The name of the bonus game with the dragon's eggs. The server uses the same name in its list of prizes.</summary>
    public const string EggBonusName = "Đỏ Đen";

    public BirdControl(double requestDelaySeconds = 0.5) : base(requestDelaySeconds) => Lake = new(Stake);

    public DragonFigure Dragon { get; } = new();
    public LakeScenery Lake { get; }
    public PearlWinBoards WinBoards { get; } = new();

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
        Dragon.OnReelStopped(reel);
        Lake.OnReelStopped(reel);
    }

    protected override void OnResult(SlotSpinResult spin)
    {
        if (spin.WinAmount > 0)
        {
            Dragon.StartCheering();
        }
    }

    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win)
    {
        if (win.IsJackpot)
        {
            yield return Dragon.Dive();
        }

        using Routine routine = UntilDisabled.Run(WinBoards.Show(win));
        yield return routine;
    }

    protected override void EndCelebration() => Dragon.ReturnToNormalPose();
}
