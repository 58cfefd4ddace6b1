using System.Numerics;
using Korval.Reels;

namespace Korval.Games.War;

/// <summary>The window of War, a slot with one line.</summary>
internal sealed class MiniGameOneLineSlot() : SmallSlot<WarSpinResult>(WarSpinResult.Read, requestDelaySeconds: 0.6)
{
    private const double CountUpSeconds = 0.9, CelebrationSeconds = 5;

    /// <summary>The position of the mark at the left edge of the window, where the winning line starts.</summary>
    private static readonly Vector2 lineStart = new(36, 206);

    private Routine? jackpotRoutine;

    public override string Key => WarGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "";

    protected override void OnStart()
    {
        // The symbols are all different, so that they do not look like a win.
        reels.Show([Host.Random.Next(3), Host.Random.Next(4, 6), Host.Random.Next(6, 8)]);
        reels.ReelStopped = _ => PlaySound("bet");
        betTabs.Pressed = () => IsExitAllowed = false;
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        result.ShowText("Cặp nào cũng thắng, trừ nỏ");
        betTabs.SelectFirstBet();
        betTabs.LoadBets(this, new("GUMMY.GET_INFO"));
    }

    /// <summary>
    /// Called when the server allows the player to leave during a spin. Autoplay ends, and the player must select a bet again.
    /// </summary>
    protected override void OnExitAllowed()
    {
        base.OnExitAllowed();
        turns.IsAutoplayOn = false;
    }

    // ---- a spin

    protected override OutgoingRequest? CreateRequest()
    {
        if (IsExitAllowed)
        {
            ShowToast("Chọn lại mức cược để chơi tiếp.");
            return null;
        }

        return betTabs.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(betTabs.Bet).WriteString(Key);
    }

    protected override (long Gold, bool IsJackpot) GetWin(WarSpinResult spin) => (spin.WinAmount, spin.IsJackpot);

    protected override void OnSpinStarted()
    {
        jackpotRoutine?.Stop();
        base.OnSpinStarted();
    }

    protected override double GetAutoplayPauseSeconds(WarSpinResult spin) => 1.5;

    protected override IEnumerator<Wait> StopReels(WarSpinResult spin)
    {
        yield return reels.Stop(WarSymbols.ReadSymbols(spin.Symbols));
    }

    protected override IEnumerator<Wait> ShowWin(WarSpinResult spin)
    {
        int[] winningReels = WarSymbols.ReadWinningReels(spin.WinningReels);
        if (winningReels.Length > 0)
        {
            int[] lineCells = [.. Enumerable.Range(0, winningReels[^1] + 1)];
            reels.ShowLines([new(lineCells, WinLine.DefaultColours[0]) { StartPoint = lineStart, WinningCells = winningReels }]);
        }
        else
        {
            reels.HighlightCells([]);
        }

        if (spin.WinAmount > 0)
        {
            result.Show(spin.WinAmount, betTabs.Bet);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (spin.IsJackpot)
        {
            jackpotRoutine = UntilDisabled.Run(
                banner.Show(isJackpot: true, spin.WinAmount, CountUpSeconds, shownSeconds: double.PositiveInfinity));
            yield return CelebrationSeconds;
        }
        else if (spin.IsBigWin)
        {
            yield return UntilDisabled.Run(banner.Show(isJackpot: false, spin.WinAmount, CountUpSeconds, CelebrationSeconds));
        }
    }
}
