using System.Globalization;

namespace Korval.Reels;

/// <summary>
/// A large slot with a trial mode, for which the server offers a separate bet. The server stores free spins for the bet that has
/// won them, until the player selects this bet again.
/// </summary>
/// <param name="requestDelaySeconds">The time between the press and the request.</param>
public abstract class TrialSlot(double requestDelaySeconds = 0.5) : SlotGame(requestDelaySeconds, areFreeSpinsTiedToBet: true)
{
    private const int TrialBetIndex = 3;

    private int? offeredTrialBet;
    private Routine? freeSpinsRequestRoutine;

    // Uses the current bet if the server offers no bet for the trial mode.
    protected override int TrialBet => offeredTrialBet ?? Stake.Bet;

    protected override ResultTimes GetResultTimes(SlotSpinResult spin)
    {
        ResultTimes times = spin switch
        {
            { IsJackpot: true } => new(UnlockSeconds: 7, NextSpinSeconds: 5.2),
            { IsBigWin: true } => new(UnlockSeconds: 5, NextSpinSeconds: 5.2),
            { WinningLines.Count: > 0 } => new(WinTotalView.ShownSeconds, NextSpinSeconds: 2.2),
            _ => new(UnlockSeconds: 0, NextSpinSeconds: 0.5),
        };
        return spin.RemainingFreeSpins > 0 ? times with { UnlockSeconds = 0 } : times;
    }

    // The server may send a bonus without a winning line. The client ignores such a bonus.
    protected override bool HasBonus(SlotSpinResult spin) => spin.BonusSize > 0 && spin.WinningLines.Count > 0;

    protected override void JoinGame()
    {
        this.SendInBackground(new OutgoingRequest("MINIGAME.GET_POT_ALL"), Host.Get<Jackpots>().Read);
        base.JoinGame();
    }

    protected override void OnExitAllowed() => NeedsReload = true;

    protected override void SetBetOptions(IReadOnlyList<int> bets)
    {
        offeredTrialBet = bets.Count > TrialBetIndex && bets[TrialBetIndex] > 0 ? bets[TrialBetIndex] : null;
        Stake.Bets = [.. bets.Where(static (_, index) => index != TrialBetIndex)];
    }

    /// <summary>Switches trial mode on or off. Trial mode uses the current bet and all lines.</summary>
    public void SetTrialMode(bool isOn)
    {
        if (isOn)
        {
            Stake.StartTrial(Stake.Bet);
            Stake.SelectAllLines();
        }
        else
        {
            Stake.EndTrial();
        }
    }

    // ---- free spins

    /// <summary>Whether the player has selected a bet. Free spins are requested only for a selected bet.</summary>
    protected virtual bool HasSelectedBet => Stake.Bet > 0;

    protected override void OnBetOrTrialModeChanged(FreeSpins? leftFreeSpins)
    {
        ShowWhereFreeSpinsRemain(leftFreeSpins);
        RequestFreeSpins();
    }

    /// <summary>Tells the player which bet has to be selected again for the free spins that they have left behind.</summary>
    protected void ShowWhereFreeSpinsRemain(FreeSpins? leftFreeSpins)
    {
        if (leftFreeSpins != null && Stake.Bets.Contains(leftFreeSpins.Bet))
        {
            ShowToast($"{leftFreeSpins.Remaining} lượt miễn phí vẫn giữ ở mức {leftFreeSpins.Bet:N0}.");
        }
    }

    /// <summary>Returns the bet with which free spins from an earlier visit are played.</summary>
    /// <param name="selectedBet">The bet that the player has selected.</param>
    /// <param name="reportedBet">The bet that the server has sent with the free spins.</param>
    protected virtual int GetFreeSpinBet(int selectedBet, int reportedBet) => selectedBet;

    /// <summary>Requests the free spins that the player has won with the selected bet on an earlier visit.</summary>
    protected void RequestFreeSpins()
    {
        if (!HasSelectedBet || Stake.IsTrial || !IsActive)
        {
            return;
        }

        int bet = Stake.Bet;
        freeSpinsRequestRoutine?.Stop();
        OutgoingRequest request = new OutgoingRequest(CommandPrefix + ".GET_INFO_DETAIL").WriteInt(bet).WriteString(Key);
        freeSpinsRequestRoutine = this.SendWithRetry(request, reply =>
        {
            int remaining = reply.ReadInt();
            reply.ReadInt(); // skips the jackpot, which the server also sends as an event
            string lines = reply.ReadString();
            int freeBet = reply.ReadInt();
            if (HasSelectedBet && !Stake.IsTrial && Stake.Bet == bet)
            {
                if (Stake.AreFreeSpinsKnown)
                {
                    remaining = Stake.FreeSpins?.Remaining ?? 0; // a spin has reported this number meanwhile, so it is newer than the reply
                }

                Stake.SetFreeSpins(remaining > 0 ? new(remaining, GetFreeSpinBet(bet, freeBet), ParseLineNumbers(lines)) : null);
            }
        });
    }

    // Reads the line numbers from a text such as "0-4-9". If the text contains no valid number, returns the selected lines.
    private IReadOnlyList<int> ParseLineNumbers(string text)
    {
        int[] lines =
        [
            .. text.Split('-')
                .Select(static piece => int.TryParse(piece, NumberStyles.None, CultureInfo.InvariantCulture, out int line) ? line : -1)
                .Where(static line => line is >= 0 and < PayLines.Count)
                .Distinct(),
        ];
        return lines.Length > 0 ? lines : Stake.Lines;
    }
}
