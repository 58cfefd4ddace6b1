/*
 * Runs the Auto Chess window, from choosing a bet and lines to showing the result of a spin.
 * MakeNode creates the game and its parts, and JoinGame then requests the prizes that fill the
 * guide and determine the jackpot symbol. For a spin, CreateRequest writes the stake,
 * OnSpinStarted clears the previous result, and StopReels, ShowWin and ShowLinesBetweenSpins
 * present the new one. The stake is shared with the line chooser and the line marks, while the
 * list of winning lines lets a line preview restore what was shown before it.
 */
using Korval.MiniGames;
using Korval.Reels;
using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

/// <summary>
/// The window of Auto Chess, a slot with 3 × 3 symbols and 20 lines to bet on. The selected bet and lines are kept while the
/// window is closed.
/// </summary>
internal sealed class MiniGame3X3 : SmallSlot<AutoChessSpinResult>
{
    /// <summary>
    /// The size also places the banner and the line panel, which opens 14 to the right of the
    /// window.
    /// </summary>
    private const float Width = 720, Height = 700;
    private const double RequestDelaySeconds = 0.5, FastRequestDelaySeconds = 0.1;
    private const double ShowLinesDelaySeconds = 0.1, AllLinesShownSeconds = 1.6, SingleLineShownSeconds = 1.1;
    private const double BigWinShownSeconds = 3, LinePreviewSeconds = 2;
    /// <summary>
    /// A loop is 13 × 36 = 468 long, so at the slow speed of 500 the second column starts about 1.9
    /// seconds after the first.
    /// </summary>
    private const int CoinColumnLoopsAfterBanner = 10, LoopsBeforeSecondCoinColumn = 2;
    /// <summary>
    /// Amounts for a single line; the cost of a spin also depends on the number of selected lines.
    /// </summary>
    private static readonly int[] betLevelList = [100, 1_000, 10_000];

    /// <summary>
    /// The same object serves the chooser, the marks, the request and the displayed total, so they
    /// agree on the bet and lines.
    /// </summary>
    private readonly Stake stake = new(AutoChessBoard.Lines.Length);
    private readonly LineChooser lineChooser;
    /// <summary>
    /// The left column is at index 0, the right one at index 1. MakeNode fills both places.
    /// </summary>
    private readonly ScrollingBackground[] coinColumns = new ScrollingBackground[2];

    // Parts of the window, assigned in MakeNode.
    private LineMarks lineMarks = null!;
    private Node linePanel = null!;
    /// <summary>
    /// The lines button also supplies lineCountLabel, so its caption can follow the number of
    /// selected lines.
    /// </summary>
    private Button speedButton = null!, linesButton = null!;
    private Label lineCountLabel = null!;
    private RowList<SlotPrize> prizeRows = null!;

    /// <summary>
    /// The lines of the latest spin. Empty after joining and from the start of a spin until its win
    /// is shown.
    /// </summary>
    private IReadOnlyList<LineResult> winningLines = [];
    /// <summary>
    /// Restores the winning lines when a preview ends. Null before the first preview, and Done once
    /// it has finished.
    /// </summary>
    private Routine? previewRoutine;
    /// <summary>
    /// The first is the player's setting, the second its value when the current spin started.
    /// </summary>
    private bool isFastSpinOn, isCurrentSpinFast;

    /// <summary>Three of this symbol on a line win the jackpot. Null until the server has sent the prizes.</summary>
    private int? jackpotSymbol;

    /// <summary>
    /// The chooser works directly on the stake, which its field initializer has already created
    /// here.
    /// </summary>
    private MiniGame3X3() : base(AutoChessSpinResult.Read, RequestDelaySeconds) => lineChooser = new(stake, AutoChessBoard.Lines);

    public override string Key => AutoChessGame.Info.ServerKey;
    protected override string CannotLeaveDuringSpinReason => "Vui lòng chờ bàn cờ dừng lại.";

    public static Node MakeNode()
    {
        // The out parameters and AssignTo calls below fill the game's fields while the window is
        // being built. Callbacks are passed as methods of this object, so they read those fields
        // only when they run.
        MiniGame3X3 game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Auto Chess",
            Box = OnCanvas(493, 136, Width, Height),
            Picture = "chess/window",
            Panels = [AutoChessLook.MakeGuide(out game.prizeRows), AutoChessLook.MakeHistoryPanel(), AutoChessLook.MakeBestWinsPanel()],
            Content =
            [
                AutoChessLook.MakeCoinColumn(InParent(93, 110, 36, 432), out game.coinColumns[0]),
                AutoChessLook.MakeCoinColumn(InParent(591, 110, 36, 432), out game.coinColumns[1]),
                game.MakeJackpotLabel(InParent(200, 42, 320, 48), 29),
                game.MakeReels(AutoChessLook.CreateReelSettings(game.IsJackpotPossible)),
                new Node("marks", FillParent,
                    new LineMarks(game.stake, AutoChessBoard.LineNumberPositions, radius: 22, AutoChessLook.GetMarkStyle, game.PreviewLine)
                        .AssignTo(out game.lineMarks)),
                game.MakeResultLabel(InParent(170, 572, 380, 42)),
                game.MakeBanner(Width, Height, centreY: 330),
                game.MakeBetTabs(InParent(34, 622, 200, 48), 4),
                Ui.Button("lines button", InParent(250, 621, 124, 48), "20 dòng", ButtonColour.Blue, game.ShowChooseLinePanel)
                    .AssignTo(out game.linesButton).AssignTo(out game.lineCountLabel),
                Ui.RoundButton("speed", AroundPointInParent(414, 645, 24), "fast", clicked: game.ToggleFastSpin)
                    .AssignTo(out game.speedButton),
                game.MakeAutoplayButton(AroundPointInParent(478, 645, 24), isRound: true),
                game.MakeSpinButton(InParent(518, 621, 168, 48)),
                AutoChessLook.MakeLinePanel(InParent(Width + 14, 0, 494, Height), game.lineChooser, game.ShowChooseLinePanel)
                    .AssignTo(out game.linePanel).Hidden(),
            ],
        }).With(game.Turns);
    }

    // ---- opening

    protected override void OnStart()
    {
        Reels.ReelStopped = _ => PlaySound("card_drop");
        stake.Changed.Listen(_ => OnStakeChanged());
        BetTabs.Show(betLevelList);
        // Cells run column by column, so the left column opens with soldier, archer, soldier, the
        // middle one with elephant, queen, tower and the right one with horseman, king, horseman.
        Reels.Show([0, 1, 0, 3, 5, 4, 2, 6, 2]);
    }

    protected override void JoinGame()
    {
        base.JoinGame();
        // Clears the lines of an earlier visit, so that neither the board nor the end of a preview
        // shows them again.
        winningLines = [];
        ShowLines(winningLines);
        ShowTotalBet();
        this.SendWithRetry(new("PIGS.GET_INFO"), ReadPrizes);
    }

    private void ReadPrizes(IncomingMessage reply)
    {
        // These four values are not used, but they must be read because the list of prizes follows
        // them in the message.
        reply.ReadByte();
        reply.ReadInt();
        reply.ReadInt();
        reply.ReadInt();
        List<SlotPrize> allPrizes = reply.ReadList(SlotPrize.Read);
        // Taken from the first jackpot prize. IsJackpotPossible needs it in the first two cells of
        // a selected line: for line "111", with cells 0, 3 and 6, those are cells 0 and 3. If no
        // prize is a jackpot, this stays null and equals no symbol.
        jackpotSymbol = allPrizes.Find(static prize => prize.IsJackpot)?.Symbol;
        // Unknown symbols have no picture or name, and looking them up would fail.
        SlotPrize[] knownPrizes = [.. allPrizes.Where(static prize => AutoChessBoard.IsKnownSymbol(prize.Symbol))];
        prizeRows.Show(knownPrizes, static prize => prize, AutoChessLook.FillPrizeRow);
    }

    /// <summary>Called when the server allows the player to leave during a spin. Autoplay stays off until the window opens again.</summary>
    protected override void OnExitAllowed()
    {
        base.OnExitAllowed();
        Turns.IsAutoplayOn = false;
    }

    protected override bool CanStartAutoplay => !IsExitAllowed;

    // ---- bet and lines

    public override void ChangeBet(int bet)
    {
        // The cost, the request and the displayed total are all taken from the stake, so it must
        // follow the bet tabs.
        base.ChangeBet(bet);
        stake.SelectBet(bet);
    }

    private void OnStakeChanged()
    {
        Turns.IsAutoplayOn = false; // autoplay was switched on for the previous bet and lines
        lineCountLabel.Text = $"{stake.Lines.Count} dòng";
        // A running spin has already sent its stake, so a hint says that the change counts from
        // the next spin. The result label is left to the running spin.
        if (Turns.IsBusy)
        {
            ShowToast("Tính từ lượt quay sau", ToastKind.Hint);
        }
        else
        {
            ShowTotalBet();
        }
    }

    // The bet tabs show the bet for a single line, so the result label shows the total.
    private void ShowTotalBet() => Result.ShowText(stake.IsEmpty ? "Chưa chọn dòng nào" : $"Tổng cược {stake.Total:N0}");

    /// <summary>
    /// Serves as the click action of the lines button and as the close action of the panel. The
    /// first call opens the panel; a later one applies the choice and closes it only if TryApply
    /// succeeds.
    /// </summary>
    private void ShowChooseLinePanel()
    {
        if (!linePanel.Active)
        {
            Node.Get<GameWindow>().ShowSidePanel(linePanel);

            // The second half of a double click must not close the panel again.
            Host.Input.BlockPresses(linesButton.Node, looksDisabled: false);
        }
        else if (lineChooser.TryApply())
        {
            Node.Get<GameWindow>().HideSidePanel();
        }
    }

    // ---- a spin

    /// <summary>
    /// Switches autoplay on or off. The button has only an icon, so a message says that autoplay is on and how to stop it.
    /// </summary>
    protected override void ToggleAutoplay()
    {
        // The state is checked only after the base call, so no message appears if autoplay ends up
        // off.
        base.ToggleAutoplay();
        if (Turns.IsAutoplayOn)
        {
            ShowToast("Đang tự quay, bấm lần nữa để tắt", ToastKind.Hint);
        }
    }

    private void ToggleFastSpin()
    {
        isFastSpinOn = !isFastSpinOn;
        // The shorter delay and the doubled reel speed apply at once. How the reels stop and how
        // fast the coins fall depend on isCurrentSpinFast, which stays as it is until the next
        // spin.
        Turns.RequestDelaySeconds = isFastSpinOn ? FastRequestDelaySeconds : RequestDelaySeconds;
        Reels.SpeedFactor = isFastSpinOn ? 2 : 1;
        speedButton.ShowToggleState(isFastSpinOn);
    }

    protected override long SpinCost => stake.Total;

    protected override OutgoingRequest? CreateRequest()
    {
        // Only a missing selection of lines is explained to the player. Whether a request is made
        // depends on stake.IsEmpty, and null means that there is none.
        if (stake.Lines.Count == 0)
        {
            ShowToast("Chọn ít nhất một dòng");
        }

        return stake.IsEmpty ? null : stake.WriteTo(new("PIGS.START")).WriteString(Key);
    }

    protected override (long Gold, bool IsJackpot) GetWin(AutoChessSpinResult spin) => (spin.WinAmount, spin.IsJackpot);

    protected override void OnSpinStarted()
    {
        // Otherwise the end of a preview would call ShowLines while the reels are turning.
        previewRoutine?.Stop();
        isCurrentSpinFast = isFastSpinOn; // a change of speed applies from the next spin on
        winningLines = [];
        lineMarks.WinningLines = [];
        ShowTotalBet();
        // Coins of an earlier jackpot may still be falling, since ShowWin does not wait for them
        // to finish.
        Array.ForEach(coinColumns, static column => column.Stop());
        base.OnSpinStarted();
    }

    /// <param name="symbols">The symbols of the first reels.</param>
    private bool IsJackpotPossible(IReadOnlyList<int> symbols) => symbols.Count == 6
        && stake.Lines.Any(line => AutoChessBoard.Lines[line].Take(2).All(cell => symbols[cell] == jackpotSymbol));

    protected override IEnumerator<Wait> StopReels(AutoChessSpinResult spin)
    {
        // Waits for the reels first, then leaves a short pause before the lines appear.
        yield return Reels.Stop(spin.Symbols, isCurrentSpinFast);
        yield return ShowLinesDelaySeconds;
    }

    protected override IEnumerator<Wait> ShowWin(AutoChessSpinResult spin)
    {
        winningLines = spin.WinningLines;
        ShowLines(winningLines);
        // A jackpot or big win is celebrated even if its amount is zero.
        if (spin is { WinAmount: <= 0, IsJackpot: false, IsBigWin: false })
        {
            PlaySound("sl7_miss");
            ShowTotalBet(); // the player may have selected other lines meanwhile
            yield break;
        }

        // One line with symbol 6 gives "Ba Vua", and three lines give "3 dòng thắng". The general
        // caption covers a win without lines, which can occur because unknown lines are dropped
        // when the result is read.
        string caption = winningLines.Count switch
        {
            0 => "Thắng",
            1 => $"Ba {AutoChessBoard.GetSymbolName(winningLines[0].Symbol)}",
            _ => $"{winningLines.Count} dòng thắng",
        };
        Result.Show(spin.WinAmount, stake.Total, caption);
        if (spin.IsJackpot)
        {
            // Assigned rather than added, so a later jackpot replaces the handler. The loop count
            // keeps rising while the column runs, and the exact comparison keeps later loops from
            // starting the second column again.
            coinColumns[0].LoopCompleted = loopCount =>
            {
                if (loopCount == LoopsBeforeSecondCoinColumn)
                {
                    coinColumns[1].Spin(isCurrentSpinFast);
                }
            };
            coinColumns[0].Spin(isCurrentSpinFast);
            yield return UntilDisabled.Run(Banner.Show(isJackpot: true, spin.WinAmount));
            // The current loop counts as one of the ten. A column that has completed three loops
            // stops after 3 + 10 = 13 in total. The coins fall on while the game continues.
            Array.ForEach(coinColumns, static column => column.StopAfter(CoinColumnLoopsAfterBanner));
        }
        else if (spin.IsBigWin)
        {
            // Reached only without a jackpot, so a spin with both flags gets the jackpot banner
            // alone.
            yield return UntilDisabled.Run(Banner.Show(isJackpot: false, spin.WinAmount, shownSeconds: BigWinShownSeconds));
        }
    }

    // ---- lines

    private void ShowLines(IReadOnlyList<LineResult> lineResults)
    {
        // The numbers at the sides and the lines on the reels change together. An empty list
        // clears both.
        lineMarks.WinningLines = [.. lineResults.Select(static line => line.Line)];
        if (lineResults.Count > 0)
        {
            Reels.ShowLines([.. lineResults.Select(static line => AutoChessBoard.CreateWinLine(line.Line, line.Symbol))]);
        }
        else
        {
            Reels.HighlightCells(null);
        }
    }

    // Winning lines can cover each other. So after a spin, each line is also shown alone once.
    protected override IEnumerator<Wait> ShowLinesBetweenSpins(AutoChessSpinResult spin)
    {
        // A single line is not covered by another, so it can simply stay visible.
        if (winningLines.Count < 2)
        {
            yield break;
        }

        yield return AllLinesShownSeconds;
        // With three lines, the tour takes 1.6 + 3 × 1.1 = 4.9 seconds before all of them are
        // shown together again.
        foreach (LineResult line in winningLines)
        {
            ShowLinesUnlessPreviewing([line]);
            yield return SingleLineShownSeconds;
        }

        ShowLinesUnlessPreviewing(winningLines);

        void ShowLinesUnlessPreviewing(IReadOnlyList<LineResult> lineResults)
        {
            // True if there was no preview yet or the last one is done. A running preview keeps
            // the board, and its own end brings back all winning lines.
            if (previewRoutine is not { Done: false })
            {
                ShowLines(lineResults);
            }
        }
    }

    /// <summary>Shows the path of a line for a moment.</summary>
    private void PreviewLine(int line)
    {
        if (!Turns.IsBusy)
        {
            // The timer of an earlier preview would otherwise end the new one too soon.
            previewRoutine?.Stop();
            // A preview has no winning symbol, so it borrows the king's colour. Without winning
            // cells, only the path is marked and no symbol looks like a win.
            Reels.ShowLines([AutoChessBoard.CreateWinLine(line, AutoChessBoard.KingSymbol) with { WinningCells = [] }]);
            // The field is read when the time is up, so the lines shown then are the current ones.
            previewRoutine = UntilDisabled.After(LinePreviewSeconds, () => ShowLines(winningLines));
        }
    }
}
