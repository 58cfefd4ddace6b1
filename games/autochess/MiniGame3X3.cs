using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.AutoChess;

/// <summary>The window of Auto Chess: the player bets on lines over a board of nine pieces. Closing it keeps his stake.</summary>
internal sealed class MiniGame3X3 : SmallSlot<AutoChessSpin>
{
    private const double Asks = 0.5, AsksFast = 0.1, LinesAfter = 0.1, BigWinStays = 3, MarkShows = 2, LooksFirst = 1.6, EachLine = 1.1;
    private const int GoldLoops = 10, SecondShower = 2;
    private static readonly int[] betLevelList = [100, 1_000, 10_000];

    public readonly Stake stake = new(AutoChessBoard.Lines.Length);
    public readonly LineChooser chooser;
    public LineMarks marks = null!;
    public Node lines = null!;
    public Button speed = null!, choose = null!;
    public Label count = null!;
    public RowList<SlotPrize> prizes = null!;
    public readonly ScrollingBackground[] gold = new ScrollingBackground[2];

    private IReadOnlyList<WonLine> won = [];
    private Routine? pointing;
    private bool fast, runsFast;

    public MiniGame3X3() : base(AutoChessSpin.Read, Asks) => chooser = new(stake, AutoChessBoard.Lines);

    /// <summary>Three of it bring the jackpot; none while the server has not said so.</summary>
    public int? JackpotPiece { get; private set; }

    public override string Key => AutoChessGame.Info.Key;
    protected override string WaitsFor => "Vui lòng chờ bàn cờ dừng lại.";

    // ---- opening

    protected override void OnStart()
    {
        reels.Stopped = _ => PlaySound("card_drop");
        stake.Changed.Listen(_ => OnStakeChanged());
        bets.Show(betLevelList);
        reels.Show([0, 1, 0, 3, 5, 4, 2, 6, 2]);
    }

    protected override void Join()
    {
        base.Join();
        ShowLines(won = []);
        ShowCost();
        this.AskUntilTold(new("PIGS.GET_INFO"), ReadInfo);
    }

    private void ReadInfo(IncomingMessage answer)
    {
        answer.ReadByte();
        answer.ReadInt();
        answer.ReadInt();
        answer.ReadInt();
        List<SlotPrize> table = answer.ReadList(SlotPrize.Read);
        JackpotPiece = table.Find(static prize => prize.IsJackpot)?.Symbol;
        prizes.Show([.. table.Where(static prize => AutoChessBoard.Has(prize.Symbol))], static prize => prize, AutoChessLook.FillPrize);
    }

    /// <summary>Nothing is played by itself any more.</summary>
    protected override void Released()
    {
        base.Released();
        turns.Automatic = false;
    }

    protected override bool MayGoOn => !IsReleased;

    // ---- the stake

    public override void ChangeBet(int bet) => stake.Bet = pot.Bet = bet;

    private void OnStakeChanged()
    {
        turns.Automatic = false; // he has said yes to another stake
        count.Text = $"{stake.Lines.Count} dòng";
        if (turns.Busy)
        {
            Say("Tính từ lượt quay sau", Toast.Hint);
        }
        else
        {
            ShowCost();
        }
    }

    // The bet on the tabs is for one line alone.
    private void ShowCost() => result.Say(stake.IsEmpty ? "Chưa chọn dòng nào" : $"Tổng cược {stake.Total:N0}");

    public void ShowChooseLinePanel()
    {
        if (!lines.Active)
        {
            Node.Get<GameWindow>().ShowBeside(lines);
            Host.Input.HoldOff(choose.Node, pale: false); // a double press does not close them again
        }
        else if (chooser.Take())
        {
            Node.Get<GameWindow>().HideBeside();
        }
    }

    // ---- a turn

    /// <summary>Its button has no name: he reads what he has begun, and how it ends.</summary>
    public override void SetAutomatic()
    {
        base.SetAutomatic();
        if (turns.Automatic)
        {
            Say("Đang tự quay, bấm lần nữa để tắt", Toast.Hint);
        }
    }

    public void ChangeSpeed()
    {
        fast = !fast;
        (turns.AskAfter, reels.Pace) = fast ? (AsksFast, 2) : (Asks, 1);
        speed.ShowOn(fast);
    }

    protected override long Cost => stake.Total;

    protected override OutgoingRequest? MakeRequest()
    {
        if (stake.Lines.Count == 0)
        {
            Say("Chọn ít nhất một dòng");
        }

        return stake.IsEmpty ? null : stake.Write(new("PIGS.START")).WriteString(Key);
    }

    protected override (long Gold, bool IsJackpot) WonIn(AutoChessSpin spin) => (spin.Won, spin.Jackpot);

    protected override void OnSpin()
    {
        pointing?.Stop();
        runsFast = fast; // a change of speed counts from the next turn on
        (won, marks.Won) = ([], []);
        ShowCost();
        Array.ForEach(gold, static column => column.Stop());
        base.OnSpin();
    }

    protected override IEnumerator<Wait> Rest(AutoChessSpin spin)
    {
        yield return reels.Rest(spin.Pieces, runsFast);
        yield return LinesAfter;
    }

    protected override IEnumerator<Wait> ShowWin(AutoChessSpin spin)
    {
        ShowLines(won = spin.Lines);
        if (spin is { Won: <= 0, Jackpot: false, Big: false })
        {
            PlaySound("sl7_miss");
            ShowCost(); // he may have chosen other lines meanwhile
            yield break;
        }

        result.Show(spin.Won, stake.Total, won.Count switch { 0 => "Thắng", 1 => $"Ba {AutoChessBoard.NameOf(won[0].Symbol)}", _ => $"{won.Count} dòng thắng" });
        if (spin.Jackpot)
        {
            gold[0].Rounded = rounds =>
            {
                if (rounds == SecondShower)
                {
                    gold[1].Spin(runsFast);
                }
            };
            gold[0].Spin(runsFast);
            yield return UntilDisabled.Run(banner.Show(WinBanner.Jackpot, spin.Won));
            Array.ForEach(gold, static column => column.StopAfter(GoldLoops));
        }
        else if (spin.Big)
        {
            yield return UntilDisabled.Run(banner.Show(WinBanner.BigWin, spin.Won, stays: BigWinStays));
        }
    }

    // ---- the lines

    private void ShowLines(IReadOnlyList<WonLine> shown)
    {
        marks.Won = [.. shown.Select(static line => line.Line)];
        if (shown.Count > 0)
        {
            reels.ShowLines([.. shown.Select(static line => AutoChessBoard.Draw(line.Line, line.Symbol))]);
        }
        else
        {
            reels.Light(null);
        }
    }

    // Several lines hide each other: who has the time sees each of them alone.
    protected override IEnumerator<Wait> Linger(AutoChessSpin spin)
    {
        if (won.Count < 2)
        {
            yield break;
        }

        yield return LooksFirst;
        foreach (WonLine line in won)
        {
            ShowUnlessPointing([line]);
            yield return EachLine;
        }

        ShowUnlessPointing(won);

        void ShowUnlessPointing(IReadOnlyList<WonLine> shown)
        {
            if (pointing is not { Done: false })
            {
                ShowLines(shown);
            }
        }
    }

    /// <summary>Shows where a line runs, for a while.</summary>
    public void Point(int line)
    {
        if (!turns.Busy)
        {
            pointing?.Stop();
            reels.ShowLines([AutoChessBoard.Draw(line, AutoChessBoard.King) with { Won = [] }]);
            pointing = UntilDisabled.After(MarkShows, () => ShowLines(won));
        }
    }
}
