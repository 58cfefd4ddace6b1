/*
 * Shows the latest rounds of the dice game in a popup with two line charts, one for the sums and
 * one for the single dice. MakeNode builds the hidden window and fills the component's fields, so
 * it must run before Open. Open clears the old drawing, shows the popup and requests the report;
 * when the reply arrives, rounds that the player must not see are removed and DrawTrack rebuilds
 * the scrolled content. The nested Chart record turns values and columns into positions for the
 * lines, the dots and the labels of the scale alike.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Two charts of the latest rounds, newest at the left. One shows the sum of the dice, the other each die separately.</summary>
internal sealed class TrendChartPanel : Component
{
    /// <summary>
    /// The size of the scroll area. The content has the same height, so it moves only sideways, and
    /// this width is its minimum.
    /// </summary>
    private const int VisibleWidth = 1024, VisibleHeight = 530;

    /// <summary>The distance from the top of the panel to the scrolled content, in which both charts lie.</summary>
    private const float ContentTop = 104;

    /// <summary>
    /// Both charts share one content node, so their ranges must not overlap. Sums from 18 down to 3
    /// take y 20 to 218, and die values from 6 down to 1 take y 312 to 510.
    /// </summary>
    private static readonly Chart sumChart = new(Bottom: 218, MinValue: 3, ValueSpacing: 13.2f);
    private static readonly Chart dieChart = new(Bottom: 510, MinValue: 1, ValueSpacing: 39.6f);
    /// <summary>
    /// Indexed by the position of the die in PastRound.Dice, and used for the legend, the lines and
    /// the dots. Keep the radii in falling order: the dots are added in this order, and a later,
    /// larger one would hide an equal die.
    /// </summary>
    private static readonly (SKColor Colour, float Radius)[] dieDotStyles =
        [(Palette.Gold2, 15), (SKColor.Parse("#5FD0FF"), 10.5f), (SKColor.Parse("#FF8AB8"), 6)];

    private LoadingIndicator loadingIndicator = null!;
    private Popup popup = null!;
    private ScrollView view = null!;
    private Node content = null!, latestDot = null!;
    private Label caption = null!, result = null!;

    public static Node MakeNode()
    {
        // Created first, because the calls below assign the labels and nodes to its fields while
        // the tree is being built.
        TrendChartPanel chart = new();
        Node window = Ui.Picture("panel", InParent(-5, -32, 1100, 690), "taixiu/charts", null, new InputBlocker(),
            Ui.Text("latest", TextPosition.Left(40, 83).InParent, "", new(20, FontWeight.SemiBold, Palette.Rose))
                .AssignTo(out chart.caption),
            Ui.Picture("dot", AroundPointInParent(320, 76, 19), "taixiu/dot-big").Hidden().AssignTo(out chart.latestDot),
            Ui.Text("result", TextPosition.Left(350, 84).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White))
                .AssignTo(out chart.result),
            Ui.Text("caption", TextPosition.Left(40, 376).InParent, "Từng viên xúc xắc", new(20, FontWeight.SemiBold, Palette.Rose)));
        for (int i = 0; i < dieDotStyles.Length; i++)
        {
            (SKColor colour, float radius) = dieDotStyles[i];
            // The cap of 11 affects just the first die, whose radius is 15 in the chart. The
            // entries are 150 apart, and each name begins 18 to the right of the centre of its
            // dot.
            window.Add(
                Ui.Surface("sign", AroundPointInParent(620 + i * 150, 369, Math.Min(11, radius)), new Surface(colour, 99)),
                Ui.Text("name", TextPosition.Left(638 + i * 150, 376, 108).InParent, $"Xúc xắc {i + 1}",
                    new(18, FontWeight.SemiBold, Palette.Rose)));
        }

        // The highlights are children of the window, not of the scrolled content, so they stay at
        // the left when the player scrolls. Their centre is 93 + 24 = 117, which equals the 38 of
        // the scroll area plus the 79 of the first column.
        window.Add(
            Ui.Surface("newest", InParent(93, 105, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            Ui.Surface("newest", InParent(93, 397, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            new Node("scroll", InParent(38, ContentTop, VisibleWidth, VisibleHeight),
                new ClipMask(14),
                new ScrollView { IsHorizontal = true, Bar = Ui.ScrollBar, BarOverhang = 22 }.AssignTo(out chart.view),
                new Node("content") { Pivot = new(0, 1), Box = InParent(0, 0, VisibleWidth, VisibleHeight) }.AssignTo(out chart.content)));
        for (int i = 0; i < 6; i++)
        {
            // Six labels cover each range completely: 3, 6, 9, 12, 15, 18 for the sums and 1 to 6
            // for the dice.
            window.Add(MakeScaleLabel(sumChart, 3 + 3 * i), MakeScaleLabel(dieChart, 1 + i));
        }

        window.Add(
            LoadingIndicator.MakeNode(AroundPointInParent(550, 222, 30)).AssignTo(out chart.loadingIndicator),
            new Node("plaque", InParent(420, -35, 270, 62),
                new DrawingView(new TitlePlaque()),
                new TitleAutoWidth(),
                new Node("title", FillParent, new Label("Soi cầu", TextStyles.WindowTitle.WithSize(32)))),
            Ui.RoundButton("close", AroundPointInParent(1054, 2, 27), "x", ButtonColour.Red, () => chart.Close(), Key.Escape));
        Node dim = Ui.Surface("dim", FillParent, new Surface(Palette.Ink.Fade(0.66f), 29), new InputBlocker());
        // The popup needs both nodes, so it is created after them. The background comes before the
        // window in the tree, which puts the window on top.
        chart.popup = new() { Scrim = dim, Window = window };
        return new Node("trend board", InParent(5, 5, 1090, 610), dim, window, chart, chart.popup).Hidden();
    }

    /// <summary>
    /// The labels lie in the window and not in the content, so ContentTop is added to the chart's
    /// height. The extra 6 moves the text down to centre it on the value: the sum 3 gives 104 + 218
    /// + 6 = 328.
    /// </summary>
    private static Node MakeScaleLabel(Chart chart, int value) =>
        Ui.Text("scale", TextPosition.Left(50, ContentTop + chart.GetY(value) + 6).InParent, $"{value}", new(16, FontWeight.Bold, Palette.Rose));

    /// <summary>Opens the panel, requests the latest rounds and draws them.</summary>
    /// <param name="isRoundSecret">Returns whether the player must not see the dice of this round yet.</param>
    public void Open(Component game, Func<PastRound, bool> isRoundSecret)
    {
        // Removes the drawing of the previous opening, which would otherwise stay visible until
        // the reply arrives.
        DrawTrack([]);
        // DrawTrack has just set the caption that says there are no rounds. Clearing it has to
        // come second, or the panel would claim this before the server has answered.
        caption.Text = ""; // the caption stays empty until the reply arrives
        popup.Open();
        // The check runs when the reply is read, not when the panel opens, so a round revealed in
        // between is shown. The filter comes before DrawTrack, which keeps a secret round out of
        // the caption as well as the charts.
        game.LoadList(loadingIndicator, new("TAIXIU.REPORT"), report =>
            DrawTrack([.. PastRound.ReadAll(report).Where(round => !isRoundSecret(round))]));
    }

    public void Close() => popup.Close();

    /// <summary>Draws both charts.</summary>
    /// <param name="rounds">The rounds, oldest first.</param>
    private void DrawTrack(IReadOnlyList<PastRound> rounds)
    {
        content.DestroyChildren();
        view.Offset = 0;
        ShowLatestRound(rounds.Count > 0 ? rounds[^1] : null);
        // Reversing gives the newest round index 0, the leftmost column. The filter keeps every
        // point within the scales, and because columns are counted afterwards, the remaining
        // rounds stay adjacent.
        PastRound[] newestFirst =
        [
            .. rounds.Reverse()
                .Where(static round => round.DiceSum is >= 3 and <= 18 && round.Dice.All(static die => die is >= 1 and <= 6)),
        ];
        // The extra 43 leaves 50.6 between the centre of the last dot and the right edge. With 11
        // rounds the result is 995.6, so the minimum applies; 12 rounds give 1082.2 and make the
        // content scroll.
        content.Width = Math.Max(VisibleWidth, newestFirst.Length * Chart.ColumnWidth + 43);

        // The line is added before the dots, so that it runs behind them and the numbers stay
        // readable.
        AddLine(newestFirst.Select((round, i) => sumChart.GetPosition(round.DiceSum, i)), SKColor.Parse("#FFE3A0"), 3.5f);
        for (int i = 0; i < newestFirst.Length; i++)
        {
            PastRound round = newestFirst[i];
            Vector2 position = sumChart.GetPosition(round.DiceSum, i);
            bool hasTaiWon = round.WinningSide == TaiXiuRound.TaiSide;
            string picture = hasTaiWon ? "taixiu/dot-big-plain" : "taixiu/dot-small-plain";
            SKColor textColour = hasTaiWon ? SKColors.White : SKColor.Parse("#1F2F86");
            content.Add(Ui.Picture("sum", AroundPointInParent(position.X, position.Y, 21), picture, null,
                new Node("number", FillParent, new Label($"{round.DiceSum}", new(18, FontWeight.ExtraBold, textColour)))));
        }

        // The dots of the three dice differ in size. If two dice are equal, the smaller dot lies inside the larger one.
        for (int die = 0; die < dieDotStyles.Length; die++)
        {
            // A for loop shares one variable among all its lambdas. The copy ties the query to
            // this die, whenever it is evaluated.
            int dieIndex = die;
            AddLine(newestFirst.Select((round, i) => dieChart.GetPosition(round.Dice[dieIndex], i)), dieDotStyles[die].Colour.Fade(0.75f), 3);
        }

        // A separate loop, so that the lines of all three dice already lie below the first dot.
        // Within a round, the dots go from large to small.
        for (int i = 0; i < newestFirst.Length; i++)
        {
            for (int die = 0; die < dieDotStyles.Length; die++)
            {
                Vector2 position = dieChart.GetPosition(newestFirst[i].Dice[die], i);
                (SKColor colour, float radius) = dieDotStyles[die];
                Surface dot = new(colour, 99) { Line = SKColor.Parse("#14040E"), LineWidth = 2.5f };
                content.Add(Ui.Surface("die", AroundPointInParent(position.X, position.Y, radius), dot));
            }
        }
    }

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
        // Without a round this yields "Xỉu", which has no effect because the result text is then
        // empty.
        string winner = latest?.WinningSide == TaiXiuRound.TaiSide ? "Tài" : "Xỉu";
        result.Text = latest == null ? "" : $"{winner} {latest.DiceSum} ({string.Join(", ", latest.Dice)})";
        if (latest != null)
        {
            // PreferredWidth is that of the new text, so the caption must be set first. The
            // caption starts at 40; the dot, with its radius of 19, begins 22 after its end, and
            // the result follows 13 after the dot.
            float x = 81 + caption.PreferredWidth;
            latestDot.Get<Picture>().Name = latest.WinningSide == TaiXiuRound.TaiSide ? "taixiu/dot-big" : "taixiu/dot-small";
            latestDot.Box = AroundPointInParent(x, 76, 19);
            result.Node.X = x + 32;
        }
    }

    /// <summary>Places the values of one chart in the scrolled content. Each round has a column.</summary>
    /// <param name="Bottom">The y coordinate of the lowest value, from the top of the content.</param>
    private sealed record Chart(float Bottom, int MinValue, float ValueSpacing)
    {
        public const float ColumnWidth = 86.6f;
        private const float FirstColumnX = 79;

        /// <summary>
        /// The y axis points down, so higher values have smaller results. For the sum 10 this is
        /// 218 - 13.2 * 7 = 125.6, and for a die showing 4 it is 510 - 39.6 * 3 = 391.2.
        /// </summary>
        public float GetY(int value) => Bottom - ValueSpacing * (value - MinValue);

        /// <summary>
        /// Column 0 is the newest round. Both charts use the same x, so the sum of a round stands
        /// directly above its dice; column 3 lies at 79 + 3 * 86.6 = 338.8.
        /// </summary>
        public Vector2 GetPosition(int value, int column) => new(FirstColumnX + column * ColumnWidth, GetY(value));
    }
}
