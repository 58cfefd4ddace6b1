using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>
/// The window of Auto Chess, a slot with 3 × 3 pieces and 20 lines to bet on. The selected bet and lines are kept while the
/// window is closed.
/// </summary>
internal sealed class MiniGame3X3 : SmallSlot<AutoChessSpin>
{
    private const double RequestDelaySeconds = 0.5, FastRequestDelaySeconds = 0.1, LineDelaySeconds = 0.1, BigWinShownSeconds = 3, PreviewSeconds = 2, AllLinesSeconds = 1.6, EachLineSeconds = 1.1;
    private const int CoinLoopsAfterBanner = 10, LoopsBeforeSecondColumn = 2;
    private static readonly int[] betLevelList = [100, 1_000, 10_000];

    public readonly Stake stake = new(AutoChessBoard.Lines.Length);
    public readonly LineChooser chooser;
    public LineMarks marks = null!;
    public Node linePanel = null!;
    public Button speedButton = null!, linesButton = null!;
    public Label lineCountLabel = null!;
    public RowList<SlotPrize> prizes = null!;
    public readonly ScrollingBackground[] coinColumns = new ScrollingBackground[2];

    private IReadOnlyList<LineResult> winningLines = [];
    private Routine? previewRoutine;
    private bool isFastSpinOn, isCurrentSpinFast;

    public MiniGame3X3() : base(AutoChessSpin.Read, RequestDelaySeconds) => chooser = new(stake, AutoChessBoard.Lines);

    /// <summary>The piece that wins the jackpot when a line has three of it; null until the server has sent the prizes.</summary>
    public int? JackpotPiece { get; private set; }

    public override string Key => AutoChessGame.Info.ServerKey;
    protected override string CannotLeaveTurnReason => "Vui lòng chờ bàn cờ dừng lại.";

    // ---- opening

    protected override void OnStart()
    {
        reels.ReelStopped = _ => PlaySound("card_drop");
        stake.Changed.Listen(_ => OnStakeChanged());
        bets.Show(betLevelList);
        reels.Show([0, 1, 0, 3, 5, 4, 2, 6, 2]);
    }

    protected override void Join()
    {
        base.Join();
        ShowLines(winningLines = []);
        ShowTotalBet();
        this.SendWithRetry(new("PIGS.GET_INFO"), ReadInfo);
    }

    private void ReadInfo(IncomingMessage reply)
    {
        reply.ReadByte();
        reply.ReadInt();
        reply.ReadInt();
        reply.ReadInt();
        List<SlotPrize> allPrizes = reply.ReadList(SlotPrize.Read);
        JackpotPiece = allPrizes.Find(static prize => prize.IsJackpot)?.Symbol;
        prizes.Show([.. allPrizes.Where(static prize => AutoChessBoard.IsKnownPiece(prize.Symbol))], static prize => prize, AutoChessLook.FillPrizeRow);
    }

    /// <summary>Called when the server lets the player leave. Autoplay ends and stays unavailable until the window opens again.</summary>
    protected override void OnExitAllowed()
    {
        base.OnExitAllowed();
        turns.IsAutoplayOn = false;
    }

    protected override bool CanAutoplay => !IsExitAllowed;

    // ---- bet and lines

    public override void ChangeBet(int bet) => stake.Bet = pot.Bet = bet;

    private void OnStakeChanged()
    {
        turns.IsAutoplayOn = false; // the player switched it on for the previous bet
        lineCountLabel.Text = $"{stake.Lines.Count} dòng";
        if (turns.IsBusy)
        {
            ShowToast("Tính từ lượt quay sau", ToastKind.Hint);
        }
        else
        {
            ShowTotalBet();
        }
    }

    // The tabs show the bet for a single line, so the total is shown here.
    private void ShowTotalBet() => result.ShowText(stake.IsEmpty ? "Chưa chọn dòng nào" : $"Tổng cược {stake.Total:N0}");

    public void ShowChooseLinePanel()
    {
        if (!linePanel.Active)
        {
            Node.Get<GameWindow>().ShowSidePanel(linePanel);
            Host.Input.BlockPresses(linesButton.Node, looksDisabled: false); // the second half of a double click must not close the panel again
        }
        else if (chooser.TryApply())
        {
            Node.Get<GameWindow>().HideSidePanel();
        }
    }

    // ---- a spin

    /// <summary>Switches autoplay on or off. The button has only an icon, so a message says what is happening and how to stop it.</summary>
    public override void ToggleAutoplay()
    {
        base.ToggleAutoplay();
        if (turns.IsAutoplayOn)
        {
            ShowToast("Đang tự quay, bấm lần nữa để tắt", ToastKind.Hint);
        }
    }

    public void ToggleFastSpin()
    {
        isFastSpinOn = !isFastSpinOn;
        (turns.RequestDelaySeconds, reels.SpeedFactor) = isFastSpinOn ? (FastRequestDelaySeconds, 2) : (RequestDelaySeconds, 1);
        speedButton.ShowToggled(isFastSpinOn);
    }

    protected override long Cost => stake.Total;

    protected override OutgoingRequest? CreateRequest()
    {
        if (stake.Lines.Count == 0)
        {
            ShowToast("Chọn ít nhất một dòng");
        }

        return stake.IsEmpty ? null : stake.WriteTo(new("PIGS.START")).WriteString(Key);
    }

    protected override (long Gold, bool IsJackpot) GetWin(AutoChessSpin spin) => (spin.WinAmount, spin.IsJackpot);

    protected override void OnSpin()
    {
        previewRoutine?.Stop();
        isCurrentSpinFast = isFastSpinOn; // a change of speed applies from the next spin on
        (winningLines, marks.WinningLines) = ([], []);
        ShowTotalBet();
        Array.ForEach(coinColumns, static column => column.Stop());
        base.OnSpin();
    }

    protected override IEnumerator<Wait> StopReels(AutoChessSpin spin)
    {
        yield return reels.Stop(spin.Pieces, isCurrentSpinFast);
        yield return LineDelaySeconds;
    }

    protected override IEnumerator<Wait> ShowWin(AutoChessSpin spin)
    {
        ShowLines(winningLines = spin.WinningLines);
        if (spin is { WinAmount: <= 0, IsJackpot: false, IsBigWin: false })
        {
            PlaySound("sl7_miss");
            ShowTotalBet(); // the player may have selected other lines meanwhile
            yield break;
        }

        result.Show(spin.WinAmount, stake.Total, winningLines.Count switch { 0 => "Thắng", 1 => $"Ba {AutoChessBoard.GetPieceName(winningLines[0].Symbol)}", _ => $"{winningLines.Count} dòng thắng" });
        if (spin.IsJackpot)
        {
            coinColumns[0].LoopCompleted = loopCount =>
            {
                if (loopCount == LoopsBeforeSecondColumn)
                {
                    coinColumns[1].Spin(isCurrentSpinFast);
                }
            };
            coinColumns[0].Spin(isCurrentSpinFast);
            yield return UntilDisabled.Run(banner.Show(WinBanner.JackpotTitle, spin.WinAmount));
            Array.ForEach(coinColumns, static column => column.StopAfter(CoinLoopsAfterBanner));
        }
        else if (spin.IsBigWin)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWinTitle, spin.WinAmount, shownSeconds: BigWinShownSeconds));
        }
    }

    // ---- lines

    private void ShowLines(IReadOnlyList<LineResult> lineResults)
    {
        marks.WinningLines = [.. lineResults.Select(static line => line.Line)];
        if (lineResults.Count > 0)
        {
            reels.ShowLines([.. lineResults.Select(static line => AutoChessBoard.Draw(line.Line, line.Symbol))]);
        }
        else
        {
            reels.Light(null);
        }
    }

    // Several winning lines hide each other, so they are also shown one by one until the next spin.
    protected override IEnumerator<Wait> ShowBetweenTurns(AutoChessSpin spin)
    {
        if (winningLines.Count < 2)
        {
            yield break;
        }

        yield return AllLinesSeconds;
        foreach (LineResult line in winningLines)
        {
            ShowUnlessPreviewing([line]);
            yield return EachLineSeconds;
        }

        ShowUnlessPreviewing(winningLines);

        void ShowUnlessPreviewing(IReadOnlyList<LineResult> lineResults)
        {
            if (previewRoutine is not { Done: false })
            {
                ShowLines(lineResults);
            }
        }
    }

    /// <summary>Shows the path of a line for a moment.</summary>
    public void PreviewLine(int line)
    {
        if (!turns.IsBusy)
        {
            previewRoutine?.Stop();
            reels.ShowLines([AutoChessBoard.Draw(line, AutoChessBoard.King) with { WinningCells = [] }]);
            previewRoutine = UntilDisabled.After(PreviewSeconds, () => ShowLines(winningLines));
        }
    }
}
