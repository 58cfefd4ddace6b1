using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>The window of Auto Chess: the player bets on lines over a board of nine pieces. Closing it keeps his stake.</summary>
internal sealed class MiniGame3X3 : SmallSlot<AutoChessSpin>
{
    private const double RequestDelaySeconds = 0.5, FastRequestDelaySeconds = 0.1, SecondsToLines = 0.1, BigWinStaySeconds = 3, PreviewSeconds = 2, AllLinesSeconds = 1.6, EachLineSeconds = 1.1;
    private const int CoinLoopsAfterBanner = 10, LoopsBeforeSecondColumn = 2;
    private static readonly int[] betLevelList = [100, 1_000, 10_000];

    public readonly Stake stake = new(AutoChessBoard.Lines.Length);
    public readonly LineChooser chooser;
    public LineMarks marks = null!;
    public Node lines = null!;
    public Button speed = null!, linesButton = null!;
    public Label count = null!;
    public RowList<SlotPrize> prizes = null!;
    public readonly ScrollingBackground[] gold = new ScrollingBackground[2];

    private IReadOnlyList<LineResult> winningLines = [];
    private Routine? previewRoutine;
    private bool fast, isSpinFast;

    public MiniGame3X3() : base(AutoChessSpin.Read, RequestDelaySeconds) => chooser = new(stake, AutoChessBoard.Lines);

    /// <summary>Three of it bring the jackpot; none while the server has not said so.</summary>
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

    private void ReadInfo(IncomingMessage answer)
    {
        answer.ReadByte();
        answer.ReadInt();
        answer.ReadInt();
        answer.ReadInt();
        List<SlotPrize> table = answer.ReadList(SlotPrize.Read);
        JackpotPiece = table.Find(static prize => prize.IsJackpot)?.Symbol;
        prizes.Show([.. table.Where(static prize => AutoChessBoard.IsKnownPiece(prize.Symbol))], static prize => prize, AutoChessLook.FillPrizeRow);
    }

    /// <summary>Nothing is played by itself any more.</summary>
    protected override void OnExitAllowed()
    {
        base.OnExitAllowed();
        turns.IsAutoplayOn = false;
    }

    protected override bool CanAutoplay => !IsExitAllowed;

    // ---- the stake

    public override void ChangeBet(int bet) => stake.Bet = pot.Bet = bet;

    private void OnStakeChanged()
    {
        turns.IsAutoplayOn = false; // he has said yes to another stake
        count.Text = $"{stake.Lines.Count} dòng";
        if (turns.IsBusy)
        {
            ShowToast("Tính từ lượt quay sau", ToastKind.Hint);
        }
        else
        {
            ShowTotalBet();
        }
    }

    // The bet on the tabs is for one line alone.
    private void ShowTotalBet() => result.ShowText(stake.IsEmpty ? "Chưa chọn dòng nào" : $"Tổng cược {stake.Total:N0}");

    public void ShowChooseLinePanel()
    {
        if (!lines.Active)
        {
            Node.Get<GameWindow>().ShowSidePanel(lines);
            Host.Input.BlockPresses(linesButton.Node, looksDisabled: false); // a double press does not close them again
        }
        else if (chooser.TryApply())
        {
            Node.Get<GameWindow>().HideSidePanel();
        }
    }

    // ---- a turn

    /// <summary>Its button has no name: he reads what he has begun, and how it ends.</summary>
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
        fast = !fast;
        (turns.RequestDelaySeconds, reels.SpeedFactor) = fast ? (FastRequestDelaySeconds, 2) : (RequestDelaySeconds, 1);
        speed.ShowToggled(fast);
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
        isSpinFast = fast; // a change of speed counts from the next turn on
        (winningLines, marks.WinningLines) = ([], []);
        ShowTotalBet();
        Array.ForEach(gold, static column => column.Stop());
        base.OnSpin();
    }

    protected override IEnumerator<Wait> StopReels(AutoChessSpin spin)
    {
        yield return reels.Stop(spin.Pieces, isSpinFast);
        yield return SecondsToLines;
    }

    protected override IEnumerator<Wait> ShowWin(AutoChessSpin spin)
    {
        ShowLines(winningLines = spin.WinningLines);
        if (spin is { WinAmount: <= 0, IsJackpot: false, IsBigWin: false })
        {
            PlaySound("sl7_miss");
            ShowTotalBet(); // he may have chosen other lines meanwhile
            yield break;
        }

        result.Show(spin.WinAmount, stake.Total, winningLines.Count switch { 0 => "Thắng", 1 => $"Ba {AutoChessBoard.GetPieceName(winningLines[0].Symbol)}", _ => $"{winningLines.Count} dòng thắng" });
        if (spin.IsJackpot)
        {
            gold[0].LoopCompleted = rounds =>
            {
                if (rounds == LoopsBeforeSecondColumn)
                {
                    gold[1].Spin(isSpinFast);
                }
            };
            gold[0].Spin(isSpinFast);
            yield return UntilDisabled.Run(banner.Show(WinBanner.JackpotTitle, spin.WinAmount));
            Array.ForEach(gold, static column => column.StopAfter(CoinLoopsAfterBanner));
        }
        else if (spin.IsBigWin)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWinTitle, spin.WinAmount, shownSeconds: BigWinStaySeconds));
        }
    }

    // ---- the lines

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

    // Several lines hide each other: who has the time sees each of them alone.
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

    /// <summary>Shows where a line runs, for a while.</summary>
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
