using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.Pearls.Blind;

/// <summary>
/// The second layout of the slot Ngọc rồng: the player first enters a room, which determines the bet. During a spin a window
/// blind covers the symbols.
/// </summary>
internal sealed class BirdGamePlay : BirdControl
{
    private const double BigWinShownSeconds = 5;

    /// <summary>Whether the player has selected a room. Otherwise the rooms are shown instead of the machine.</summary>
    private bool isInRoom;
    private double secondsToNextSpin = 1;

    public BirdGamePlay() : base(ChangerBird.LowerSeconds) => WindowBlind = new(Dragon);

    public ChangerBird WindowBlind { get; }

    protected override bool IsLeavingBlocked => Turns.IsBusy;
    protected override int TrialBet => 10_000;
    protected override bool HasBonus(SlotSpinResult spin) => spin.BonusSize > 0;
    protected override bool HasSelectedBet => isInRoom && base.HasSelectedBet;

    protected override ResultTimes GetResultTimes(SlotSpinResult spin) =>
        new(secondsToNextSpin, secondsToNextSpin) { BonusGameSeconds = 3 };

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

    protected override void SpinReels() => WindowBlind.Lower();

    protected override IEnumerator<Wait> StopReels(SlotSpinResult spin)
    {
        yield return 0.1;
        Reels.Show(spin.Symbols);
        WindowBlind.Raise();

        // After a loss, the pause is as long as after the last win.
        if (spin.IsBigWin || spin.IsJackpot)
        {
            secondsToNextSpin = 5;
        }
        else if (spin.WinAmount > 0)
        {
            secondsToNextSpin = 2;
        }

        bool showsTotal = Stake.FreeSpins != null && spin.RemainingFreeSpins == 0;
        yield return spin.WinningLines.Count > 0 || showsTotal ? 0.3 : 0;
    }

    protected override void RestoreSymbols() => WindowBlind.Raise();

    protected override void Leave()
    {
        if (isInRoom)
        {
            OpenBetPicker();

            // The second click of a double click would leave the game.
            Host.Input.BlockPresses(Node.Find("corner/back")!, looksDisabled: false);
        }
        else
        {
            Close();
        }
    }

    // A jackpot is shown until the next spin. A big win disappears after a few seconds, so that the winning lines become visible.
    protected override IEnumerator<Wait> Celebrate(BigWinOrJackpot win)
    {
        using Routine routine = UntilDisabled.Run(base.Celebrate(win));
        yield return this.WaitForVisibleSeconds(win.IsJackpot ? double.PositiveInfinity : BigWinShownSeconds);
    }

    /// <summary>Called when the player leaves a room. The last win must not be visible in the next room.</summary>
    public void LeaveRoom()
    {
        isInRoom = false;
        HideLastWin();
        ShowWhereFreeSpinsRemain(Stake.IsTrial ? null : Stake.FreeSpins);
        Stake.ForgetFreeSpins();
    }

    /// <summary>Called when the player has entered a room. The reels show other symbols than in the previous room.</summary>
    public void EnterRoom()
    {
        isInRoom = true;
        int[] symbols = new int[Reels.Symbols.Count];
        int previousSymbol = 0;
        for (int i = 0; i < symbols.Length; i++)
        {
            symbols[i] = (previousSymbol + Host.Random.Next(1, 7)) % 7; // consecutive symbols always differ
            previousSymbol = symbols[i];
        }

        Reels.Show(symbols);
        RequestFreeSpins();
    }
}
