using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Pearls.Blind;

/// <summary>The other layout: the player sits down in the room of his stake, and a blind hides the symbols until they are drawn.</summary>
internal sealed class BirdGamePlay : BirdControl
{
    private const double BigWinSeconds = 5;

    public ChangerBird blind = null!;
    public SelectBet roomPicker = null!;

    private double pause = 1;

    public BirdGamePlay() : base(ChangerBird.FallSeconds) => TrialBet = 10_000;

    protected override bool IsLeavingBlocked => Turns.IsBusy;
    protected override string WinSound => "win_2";
    protected override double AllLinesSeconds => 0.3;
    protected override double EachLineSeconds => 0.9;
    protected override double BonusDelaySeconds => 3;
    protected override double SecondsToNextSpin(SlotSpin spin) => pause;
    protected override double SecondsToUnlockControls(SlotSpin spin) => pause;
    protected override bool HasBonus(SlotSpin spin) => spin.BonusMultiplier > 0;
    protected override bool HasSelectedStake => !roomPicker.IsOpen && base.HasSelectedStake;

    protected override void SetBetOptions(IReadOnlyList<int> bets) => Stake.Bets = [.. bets.Order()];

    protected override int GetFreeSpinBet(int selectedBet, int reportedBet) => Stake.Bets.Contains(reportedBet) ? reportedBet : selectedBet;

    protected override bool CanPlay()
    {
        if (Stake.Total <= Host.Get<SessionData>().chipBalance)
        {
            return true;
        }

        Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
        return false;
    }

    protected override void SpinReels() => blind.Fall();

    protected override IEnumerator<Wait> StopReels(SlotSpin spin)
    {
        yield return 0.1;
        Reels.Show(spin.Symbols);
        blind.Open();
        pause = spin.IsBigWin || spin.IsJackpot ? 5 : spin.WinAmount > 0 ? 2 : pause; // after a loss as long as after the last win
        bool showsTotal = Stake.FreeSpins != null && spin.RemainingFreeSpins == 0;
        yield return spin.Lines.Count > 0 || showsTotal ? 0.3 : 0;
    }

    protected override void RestoreSymbols() => blind.Open();

    protected override void Leave()
    {
        if (roomPicker.IsOpen)
        {
            Close();
        }
        else
        {
            roomPicker.Open();
        }
    }

    // A jackpot stays until the next spin; a big win gives the lines free.
    protected override IEnumerator<Wait> Celebrate(GreatWin win)
    {
        using Routine board = UntilDisabled.Run(base.Celebrate(win));
        yield return this.WaitVisibleSeconds(win.IsJackpot ? double.PositiveInfinity : BigWinSeconds);
    }

    /// <summary>He has left his room, and the next one has seen nothing of his win.</summary>
    public void LeaveRoom()
    {
        HideLastWin();
        UpdateFreeSpins();
    }

    /// <summary>He has sat down: other symbols lie there now.</summary>
    public void EnterRoom()
    {
        int previousSymbol = 0;
        Reels.Show([.. Reels.Symbols.Select(_ => previousSymbol = (previousSymbol + Host.Random.Next(1, 7)) % 7)]); // no two neighbours are alike
        UpdateFreeSpins();
    }
}
