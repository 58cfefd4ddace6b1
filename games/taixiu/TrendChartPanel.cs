using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Two charts of the latest rounds, newest at the left. One shows the sum of the dice, the other each die separately.</summary>
internal sealed class TrendChartPanel : Component
{
    // Measured from the top left corner of the scrolled content. Only ChartTop is measured in the panel: the content begins there.
    private const float FirstColumnX = 79, ColumnWidth = 86.6f, ChartTop = 104;
    private const float SumChartBottom = 218, SumValueSpacing = 13.2f, DieChartBottom = 510, DieValueSpacing = 39.6f;
    private static readonly (SKColor Colour, float Radius)[] dieDotStyles =
        [(Palette.Gold2, 15), (SKColor.Parse("#5FD0FF"), 10.5f), (SKColor.Parse("#FF8AB8"), 6)];

    internal LoadingIndicator loadingIndicator = null!;
    private Popup popup = null!;
    private ScrollView view = null!;
    private Node content = null!, latestDot = null!;
    private Label caption = null!, result = null!;

    public static Node MakeNode()
    {
        TrendChartPanel chart = new();
        Node window = Ui.Picture("panel", InParent(-5, -32, 1100, 690), "taixiu/charts", null, false, new InputBlocker(),
            Ui.Text("latest", TextPosition.Left(40, 83).InParent, "", new(20, FontWeight.SemiBold, Palette.Rose))
                .AssignTo(out chart.caption),
            Ui.Picture("dot", AroundPointInParent(320, 76, 19), "taixiu/dot-big").Hidden().AssignTo(out chart.latestDot),
            Ui.Text("result", TextPosition.Left(350, 84).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White))
                .AssignTo(out chart.result),
            Ui.Text("caption", TextPosition.Left(40, 376).InParent, "Từng viên xúc xắc", new(20, FontWeight.SemiBold, Palette.Rose)));
        for (int i = 0; i < dieDotStyles.Length; i++)
        {
            (SKColor colour, float radius) = dieDotStyles[i];
            window.Add(
                Ui.Surface("sign", AroundPointInParent(620 + i * 150, 369, Math.Min(11, radius)), new Surface(colour, 99)),
                Ui.Text("name", TextPosition.Left(638 + i * 150, 376, 108).InParent, $"Xúc xắc {i + 1}",
                    new(18, FontWeight.SemiBold, Palette.Rose)));
        }

        window.Add(
            Ui.Surface("newest", InParent(93, 105, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            Ui.Surface("newest", InParent(93, 397, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            new Node("scroll", InParent(38, ChartTop, 1024, 530),
                new ClipMask(14),
                new ScrollView { IsHorizontal = true, Bar = Ui.ScrollBar, BarOverhang = 22 }.AssignTo(out chart.view),
                new Node("content") { Pivot = new(0, 1), Box = InParent(0, 0, 1024, 530) }.AssignTo(out chart.content)));
        for (int i = 0; i < 6; i++)
        {
            window.Add(
                Ui.Text("scale", TextPosition.Left(50, 328 - i * 39.6f).InParent, $"{3 + 3 * i}", new(16, FontWeight.Bold, Palette.Rose)),
                Ui.Text("scale", TextPosition.Left(50, 620 - i * DieValueSpacing).InParent, $"{1 + i}",
                    new(16, FontWeight.Bold, Palette.Rose)));
        }

        window.Add(
            LoadingIndicator.MakeNode(AroundPointInParent(550, 222, 30)).AssignTo(out chart.loadingIndicator),
            new Node("plaque", InParent(420, -35, 270, 62),
                new DrawingView(new TitlePlaque()),
                new TitleAutoWidth(),
                new Node("title", FillParent, new Label("Soi cầu", TextStyles.WindowTitle.WithSize(32)))),
            Ui.RoundButton("close", AroundPointInParent(1054, 2, 27), "x", ButtonColour.Red, () => chart.Close(), Key.Escape));
        Node dim = Ui.Surface("dim", FillParent, new Surface(Palette.Ink.Fade(0.66f), 29), new InputBlocker());
        chart.popup = new() { Scrim = dim, Window = window };
        return new Node("trend board", InParent(5, 5, 1090, 610), dim, window, chart, chart.popup).Hidden();
    }

    public void Open()
    {
        DrawTrack([]);
        caption.Text = ""; // the caption stays empty until the reply arrives
        popup.Open();
    }

    public void Close() => popup.Close();

    /// <summary>Draws both charts.</summary>
    /// <param name="rounds">The rounds, oldest first.</param>
    public void DrawTrack(IReadOnlyList<PastRound> rounds)
    {
        content.DestroyChildren();
        view.Offset = 0;
        ShowLatestRound(rounds.Count > 0 ? rounds[^1] : null);
        PastRound[] newestFirst =
        [
            .. rounds.Reverse()
                .Where(static round => round.DiceSum is >= 3 and <= 18 && round.Dice.All(static die => die is >= 1 and <= 6)),
        ];
        content.Width = Math.Max(1024, newestFirst.Length * ColumnWidth + 43);

        AddLine(newestFirst.Select((round, i) => GetSumPosition(round, i)), SKColor.Parse("#FFE3A0"), 3.5f);
        for (int i = 0; i < newestFirst.Length; i++)
        {
            PastRound round = newestFirst[i];
            Vector2 position = GetSumPosition(round, i);
            bool hasTaiWon = round.WinningSide == TaiXiuRound.TaiSide;
            string picture = hasTaiWon ? "taixiu/dot-big-plain" : "taixiu/dot-small-plain";
            SKColor textColour = hasTaiWon ? SKColors.White : SKColor.Parse("#1F2F86");
            content.Add(Ui.Picture("sum", AroundPointInParent(position.X, position.Y, 21), picture, null, false,
                new Node("number", FillParent, new Label($"{round.DiceSum}", new(18, FontWeight.ExtraBold, textColour)))));
        }

        // The dots of the three dice differ in size. If two dice are equal, the smaller dot lies inside the larger one.
        for (int die = 0; die < dieDotStyles.Length; die++)
        {
            int dieIndex = die;
            AddLine(newestFirst.Select((round, i) => GetDiePosition(round.Dice[dieIndex], i)), dieDotStyles[die].Colour.Fade(0.75f), 3);
        }

        for (int i = 0; i < newestFirst.Length; i++)
        {
            for (int die = 0; die < dieDotStyles.Length; die++)
            {
                Vector2 position = GetDiePosition(newestFirst[i].Dice[die], i);
                (SKColor colour, float radius) = dieDotStyles[die];
                Surface dot = new(colour, 99) { Line = SKColor.Parse("#14040E"), LineWidth = 2.5f };
                content.Add(Ui.Surface("die", AroundPointInParent(position.X, position.Y, radius), dot));
            }
        }
    }

    private static Vector2 GetSumPosition(PastRound round, int column) =>
        new(FirstColumnX + column * ColumnWidth, SumChartBottom - SumValueSpacing * (round.DiceSum - 3));

    private static Vector2 GetDiePosition(int value, int column) =>
        new(FirstColumnX + column * ColumnWidth, DieChartBottom - DieValueSpacing * (value - 1));

    private void AddLine(IEnumerable<Vector2> points, SKColor colour, float width)
    {
        Polyline line = new() { Colour = colour, Thickness = width };
        line.SetPoints([.. points]);
        content.Add(new Node("line", FillParent, line));
    }

    private void ShowLatestRound(PastRound? latest)
    {
        caption.Text = latest == null ? "Chưa có phiên nào" : $"Phiên gần nhất (#{latest.Number})";
        latestDot.Active = latest != null;
        string winner = latest?.WinningSide == TaiXiuRound.TaiSide ? "Tài" : "Xỉu";
        result.Text = latest == null ? "" : $"{winner} {latest.DiceSum} ({string.Join(", ", latest.Dice)})";
        if (latest != null)
        {
            float x = 81 + caption.PreferredWidth;
            latestDot.Get<Picture>().Name = latest.WinningSide == TaiXiuRound.TaiSide ? "taixiu/dot-big" : "taixiu/dot-small";
            latestDot.Box = AroundPointInParent(x, 76, 19);
            result.Node.X = x + 32;
        }
    }
}
