using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Pearls.Blind;

/// <summary>The other layout: the player sits down in the room of his stake, and a blind hides the symbols until they are drawn.</summary>
internal sealed class BirdGamePlay : BirdControl
{
    private const double BigWinStays = 5;

    public ChangerBird changer = null!;
    public SelectBet rooms = null!;

    private double pause = 1;

    public BirdGamePlay() : base(ChangerBird.Falls) => TrialBet = 10_000;

    protected override bool IsHeld => Turns.Busy;
    protected override string WinSound => "win_2";
    protected override double LinesTogether => 0.3;
    protected override double EachLine => 0.9;
    protected override double BonusOpens => 3;
    protected override double NextSpin(SlotSpin spin) => pause;
    protected override double ControlsBack(SlotSpin spin) => pause;
    protected override bool BringsBonus(SlotSpin spin) => spin.Bonus > 0;
    protected override bool HasChosenStake => !rooms.IsOpen && base.HasChosenStake;

    protected override void Offer(IReadOnlyList<int> bets) => Stake.Bets = [.. bets.Order()];

    protected override int FreeBet(int chosen, int told) => Stake.Bets.Contains(told) ? told : chosen;

    protected override bool CanPlay()
    {
        if (Stake.Total <= Host.Get<SessionData>().chipBalance)
        {
            return true;
        }

        Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
        return false;
    }

    protected override void Turn() => changer.Fall();

    protected override IEnumerator<Wait> Rest(SlotSpin spin)
    {
        yield return 0.1;
        Reels.Show(spin.Symbols);
        changer.Open();
        pause = spin.BigWin || spin.Jackpot ? 5 : spin.Won > 0 ? 2 : pause; // after a loss as long as after the last win
        bool tellsSum = Stake.Free != null && spin.Free == 0;
        yield return spin.Lines.Count > 0 || tellsSum ? 0.3 : 0;
    }

    protected override void PutBack() => changer.Open();

    protected override void Leave()
    {
        if (rooms.IsOpen)
        {
            Close();
        }
        else
        {
            rooms.Open();
        }
    }

    // A jackpot stays until the next spin; a big win gives the lines free.
    protected override IEnumerator<Wait> Celebrate(GreatWin win)
    {
        using Routine board = UntilDisabled.Run(base.Celebrate(win));
        yield return this.SecondsOf(win.IsJackpot ? double.PositiveInfinity : BigWinStays);
    }

    /// <summary>He has left his room, and the next one has seen nothing of his win.</summary>
    public void StandUp()
    {
        ForgetWin();
        FollowStake();
    }

    /// <summary>He has sat down: other symbols lie there now.</summary>
    public void Enter()
    {
        int before = 0;
        Reels.Show([.. Reels.Symbols.Select(_ => before = (before + Host.Random.Next(1, 7)) % 7)]); // no two neighbours are alike
        FollowStake();
    }
}
