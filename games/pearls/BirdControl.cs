using Korval.Reels;

namespace Korval.Games.Pearls;

/// <summary>A lake under the moon, and a dragon whose pearls count what is won.</summary>
internal class BirdControl(double askAfter = 0.5) : TrialSlot(askAfter)
{
    /// <summary>What its bonus is called, also by the server.</summary>
    public const string Eggs = "Đỏ Đen";

    public Dragon dragon = null!;
    public Lake lake = null!;
    public WinBoard bigWin = null!, potBreak = null!;

    public override string Key => PearlsGame.Info.Key;
    protected override string Command => PearlsGame.Command;
    protected override string Music => "background_2";
    protected override string Bonus => "redblack";
    protected override string BonusName => Eggs;

    protected override void OnEnable()
    {
        base.OnEnable();
        Node.Find("corner/recharge")!.Active = !Host.Get<SessionData>().storeReviewMode;
    }

    protected override void OnStop(int reel)
    {
        base.OnStop(reel);
        dragon.Follow(reel);
        lake.Stir(reel);
    }

    protected override void CalmDown() => dragon.ComeBack();

    protected override void OnResult(SlotSpin spin)
    {
        if (spin.Won > 0)
        {
            dragon.Cheer();
        }
    }

    protected override IEnumerator<Wait> Celebrate(GreatWin win)
    {
        if (win.IsJackpot)
        {
            yield return dragon.Dive();
        }

        using Routine board = UntilDisabled.Run((win.IsJackpot ? potBreak : bigWin).Show(win));
        yield return board;
    }
}
