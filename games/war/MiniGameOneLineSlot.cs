/*
 * Runs the window of a slot with three reels and one line. MakeNode builds the panels and
 * controls, and JoinGame loads the bets. For a spin, CreateRequest checks that a bet may be played
 * and makes the request, StopReels shows the symbols from the answer, and ShowWin marks the
 * winning reels and presents the amount. IsExitAllowed links the parts: while it is true no spin
 * can be requested, and pressing a bet tab clears it.
 */
using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.War;

/// <summary>The window of War, a slot with one line.</summary>
internal sealed class MiniGameOneLineSlot() : SmallSlot<WarSpinResult>(WarSpinResult.Read, requestDelaySeconds: 0.6)
{
    private const float Width = 760, Height = 470;
    private const double CountUpSeconds = 0.9, CelebrationSeconds = 5;

    /// <summary>The position of the mark at the left edge of the window, where the winning line starts.</summary>
    private static readonly Vector2 lineStart = new(36, 206);

    /// <summary>
    /// Holds the jackpot banner, which has no end of its own and therefore has to be stopped when
    /// the next spin starts. Null until the first jackpot.
    /// </summary>
    private Routine? jackpotRoutine;

    public override string Key => WarGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "";

    public static Node MakeNode()
    {
        MiniGameOneLineSlot game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "War",
            Box = OnCanvas(473, 245, Width, Height),
            Picture = "war/window",
            Panels =
            [
                WarLook.MakeGuide(),
                GamePanels.History(WarGame.Info.ServerKey),
                GamePanels.BestWins("GUMMY.GLORY_BOARD", BestWin.ReadJackpotOrBigWin),
            ],
            Content =
            [
                game.MakeJackpotLabel(InParent(220, 42, 320, 48), 29),
                game.MakeReels(WarLook.Reels),
                game.MakeResultLabel(InParent(190, 322, 380, 42)),
                game.MakeBanner(Width, Height, centreY: 206),
                game.MakeBetTabs(InParent(34, 383, 230, 52), 4),
                game.MakeAutoplayButton(InParent(280, 382, 186, 54)),
                game.MakeSpinButton(InParent(482, 382, 244, 54)),
            ],
        }).With(game.Turns);
    }

    /// <summary>
    /// The upper bounds are excluded, so the opening symbols come from the separate ranges 0 to 2,
    /// 4 to 5 and 6 to 7, and no two can match.
    /// </summary>
    protected override void OnStart()
    {
        // The symbols are all different, so that they do not look like a win.
        Reels.Show([Host.Random.Next(3), Host.Random.Next(4, 6), Host.Random.Next(6, 8)]);
        Reels.ReelStopped = _ => PlaySound("bet");
        BetTabs.Pressed = () => IsExitAllowed = false;
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        Result.ShowText("Cặp nào cũng thắng, trừ nỏ");
        BetTabs.SelectFirstBet();
        BetTabs.LoadBets(this, new("GUMMY.GET_INFO"));
    }

    /// <summary>
    /// Called when the server allows the player to leave during a spin. Autoplay ends, and the player must select a bet again.
    /// </summary>
    protected override void OnExitAllowed()
    {
        base.OnExitAllowed();
        Turns.IsAutoplayOn = false;
    }

    // ---- a spin

    protected override OutgoingRequest? CreateRequest()
    {
        // This is tested before the bet, because a bet can still be selected at this point. The
        // player has to press a tab, even the same one, to clear the flag through the handler set
        // in OnStart.
        if (IsExitAllowed)
        {
            ShowToast("Chọn lại mức cược để chơi tiếp.");
            return null;
        }

        // A bet of 0 means that none is selected, and returning null means that there is no
        // request to send.
        return BetTabs.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(BetTabs.Bet).WriteString(Key);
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
        yield return Reels.Stop(WarSymbols.ReadSymbols(spin.Symbols));
    }

    protected override IEnumerator<Wait> ShowWin(WarSpinResult spin)
    {
        int[] winningReels = WarSymbols.ReadWinningReels(spin.WinningReels);
        if (winningReels.Length > 0)
        {
            // The line runs from the first reel to the last winning one, so the winning reels must
            // be in ascending order. For example, winning reels 0 and 2 give the cells 0, 1 and 2,
            // of which only 0 and 2 are marked as winning.
            int[] lineCells = [.. Enumerable.Range(0, winningReels[^1] + 1)];
            Reels.ShowLines([new(lineCells, WinLine.DefaultColours[0]) { StartPoint = lineStart, WinningCells = winningReels }]);
        }
        else
        {
            Reels.HighlightCells([]);
        }

        if (spin.WinAmount > 0)
        {
            Result.Show(spin.WinAmount, BetTabs.Bet);
        }
        else
        {
            PlaySound("sl7_miss");
        }

        if (spin.IsJackpot)
        {
            // The banner runs as a separate routine because it is shown without a time limit, and
            // waiting for it would never end. ShowWin itself waits only 5 seconds, and the banner
            // stays until OnSpinStarted stops it. A spin that is both a jackpot and a big win gets
            // only this banner.
            jackpotRoutine = UntilDisabled.Run(
                Banner.Show(isJackpot: true, spin.WinAmount, CountUpSeconds, shownSeconds: double.PositiveInfinity));
            yield return CelebrationSeconds;
        }
        else if (spin.IsBigWin)
        {
            // This banner ends by itself, so ShowWin waits for the whole of it and does not need
            // to keep the routine.
            yield return UntilDisabled.Run(Banner.Show(isJackpot: false, spin.WinAmount, CountUpSeconds, CelebrationSeconds));
        }
    }
}
