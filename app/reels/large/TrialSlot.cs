using System.Globalization;

namespace Korval.Reels;

/// <summary>
/// A large slot that the player can try for nothing, at a stake of its own. Free spins that he has left behind wait for him
/// at the stake that has won them.
/// </summary>
/// <param name="requestDelaySeconds">Seconds from the press to the request.</param>
public abstract class TrialSlot(double requestDelaySeconds = 0.5) : SlotGame(requestDelaySeconds)
{
    private const int TrialBetIndex = 3;

    private (int Bet, bool IsTrial) lastStake;
    private int lastNonTrialBet;
    private Routine? freeSpinsRequestRoutine;

    /// <summary>Plays for nothing; 0 when the server offers none.</summary>
    protected int TrialBet { get; set; }

    protected override string WinSound => "win_1";
    protected override double EachLineSeconds => 2;
    protected override double SecondsToNextSpin(SlotSpin spin) => spin.IsBigWin || spin.IsJackpot ? 5.2 : spin.Lines.Count > 0 ? 2.2 : 0.5;

    /// <summary>Free spins go on at once, whatever is celebrated.</summary>
    protected override double SecondsToUnlockControls(SlotSpin spin) => spin.RemainingFreeSpins > 0 ? 0 : spin.IsJackpot ? 7 : spin.IsBigWin ? 5 : base.SecondsToUnlockControls(spin);

    // Only a line leads to it.
    protected override bool HasBonus(SlotSpin spin) => spin.BonusMultiplier > 0 && spin.Lines.Count > 0;

    protected override void OnCreated()
    {
        base.OnCreated();
        Stake.Changed.Listen(UntilDestroyed, _ => UpdateFreeSpins());
    }

    protected override void Join()
    {
        this.SendInBackground(new OutgoingRequest("MINIGAME.GET_POT_ALL"), Host.Get<Jackpots>().Read);
        base.Join();
    }

    protected override void OnExitAllowed() => NeedsReload = true;

    protected override void SetBetOptions(IReadOnlyList<int> bets)
    {
        TrialBet = bets.ElementAtOrDefault(TrialBetIndex);
        Stake.Bets = [.. bets.Where(static (_, place) => place != TrialBetIndex)];
    }

    // ---- trial play

    public override void StartTrial() => StartTrial(TrialBet > 0 ? TrialBet : Stake.Bet);

    /// <summary>Switches trial play on at the present bet and with all lines, or off.</summary>
    public void SetTrial(bool on)
    {
        if (on)
        {
            StartTrial(Stake.Bet);
            SelectAllLines();
        }
        else
        {
            Stake.Bet = Stake.Bets.Contains(Stake.Bet) ? Stake.Bet : lastNonTrialBet;
            Stake.IsTrial = false;
        }
    }

    // ---- free spins

    /// <summary>Only then his free spins are asked for.</summary>
    protected virtual bool HasSelectedStake => Stake.Bet > 0;

    protected void UpdateFreeSpins()
    {
        if (!HasSelectedStake)
        {
            lastStake = default;
            Stake.ForgetFreeSpins();
            return;
        }

        if (lastStake == (Stake.Bet, Stake.IsTrial))
        {
            return;
        }

        lastStake = (Stake.Bet, Stake.IsTrial);
        Stake.ForgetFreeSpins(); // they stay with their stake
        if (!Stake.IsTrial && IsActive)
        {
            lastNonTrialBet = Stake.Bet;
            RequestFreeSpins(Stake.Bet);
        }
    }

    /// <summary>Free spins that have waited at a stake are played for this.</summary>
    /// <param name="selectedBet">The stake at which they have waited.</param>
    /// <param name="reportedBet">What the server says with them.</param>
    protected virtual int GetFreeSpinBet(int selectedBet, int reportedBet) => selectedBet;

    private void RequestFreeSpins(int bet)
    {
        freeSpinsRequestRoutine?.Stop();
        freeSpinsRequestRoutine = this.SendWithRetry(new OutgoingRequest(CommandPrefix + ".GET_INFO_DETAIL").WriteInt(bet).WriteString(Key), answer =>
        {
            int left = answer.ReadInt();
            answer.ReadInt(); // the jackpot, which comes with the news
            (string lines, int freeBet) = (answer.ReadString(), answer.ReadInt());
            if (lastStake == (bet, false))
            {
                left = Stake.AreFreeSpinsKnown ? Stake.FreeSpins?.Remaining ?? 0 : left; // a spin has told of them since
                Stake.SetFreeSpins(left > 0 ? new(left, GetFreeSpinBet(bet, freeBet), ReadLines(lines)) : null);
            }
        });
    }

    // As "0-4-9"; without any those that are chosen are played.
    private IReadOnlyList<int> ReadLines(string text)
    {
        int[] lines = [.. text.Split('-').Select(static piece => int.TryParse(piece, NumberStyles.None, CultureInfo.InvariantCulture, out int line) ? line : -1)
            .Where(static line => line is >= 0 and < PayLines.Count).Distinct()];
        return lines.Length > 0 ? lines : Stake.Lines;
    }
}
