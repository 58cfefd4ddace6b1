/*
 * Shows the latest rounds in a popup window with two line charts that scroll sideways together.
 * Make builds the hidden node tree once and fills the component's fields on the way, so the other
 * methods need a board that Make has returned. Open clears the board and shows the popup but
 * requests nothing; the caller passes the rounds to DrawTrack. Each DrawTrack call rebuilds the
 * scrolled content, while the scales, the legend and the highlight of the newest column belong to
 * the window and stay in place.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The latest rounds as two charts, newest at the left: the sums, and each of the three dice.</summary>
internal sealed class TrendBoard : Component
{
    // Columns count from the left edge of what scrolls, heights from its upper one.
    private const float Left = 79, Column = 86.6f, Top = 104, SumBottom = 218, SumStep = 13.2f, DieBottom = 510, DieStep = 39.6f;
    /// <summary>
    /// The index is the position of the die in a round's dice. The radii must fall from first to
    /// last, because later dots are drawn over earlier ones and a larger dot would cover a smaller
    /// one of equal value.
    /// </summary>
    private static readonly (SKColor Colour, float Radius)[] dots = [(Palette.Gold2, 15), (SKColor.Parse("#5FD0FF"), 10.5f), (SKColor.Parse("#FF8AB8"), 6)];

    internal Waiting waiting = null!;
    private Popup popup = null!;
    private ScrollView view = null!;
    private Node content = null!, dot = null!;
    private Label caption = null!, result = null!;

    public static Node Make()
    {
        // The component exists before its nodes, so that the calls below can store the labels and
        // nodes in its fields.
        TrendBoard board = new();
        Node window = Ui.Picture("panel", In(-5, -32, 1100, 690), "taixiu/charts", null, false, new Cover(),
            Ui.Text("latest", TextPlace.Left(40, 83).Inside, "", new(20, Weight.SemiBold, Palette.Rose)).As(out board.caption),
            Ui.Picture("dot", InDisc(320, 76, 19), "taixiu/dot-big").Hidden().As(out board.dot),
            Ui.Text("result", TextPlace.Left(350, 84).Inside, "", new(23, Weight.ExtraBold, SKColors.White)).As(out board.result),
            Ui.Text("caption", TextPlace.Left(40, 376).Inside, "Từng viên xúc xắc", new(20, Weight.SemiBold, Palette.Rose)));
        // The legend has an entry every 150 units, at x 620, 770 and 920. Its dots are capped at a
        // radius of 11, so the first shrinks from 15 and the others keep their size.
        for (int i = 0; i < dots.Length; i++)
        {
            (SKColor colour, float radius) = dots[i];
            window.Add(
                Ui.Surface("sign", InDisc(620 + i * 150, 369, Math.Min(11, radius)), new Surface(colour, 99)),
                Ui.Text("name", TextPlace.Left(638 + i * 150, 376, 108).Inside, $"Xúc xắc {i + 1}", new(18, Weight.SemiBold, Palette.Rose)));
        }

        // The two bars mark the newest column. They are centred on x 117, which is the 38 of the
        // scroll area plus Left, so they fit that column only while the offset is 0.
        window.Add(
            Ui.Surface("newest", In(93, 105, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            Ui.Surface("newest", In(93, 397, 48, 236), new Surface(SKColors.White.Fade(0.09f), 10)),
            new Node("scroll", In(38, Top, 1024, 530), new Clip(14), new ScrollView { Sideways = true, Bar = Ui.ScrollBar, BarInset = 22 }.Out(out board.view), new Node("content") { Pivot = new(0, 1), Box = In(0, 0, 1024, 530) }.As(out board.content)));
        for (int i = 0; i < 6; i++)
        {
            // Each label is placed at Top plus the height of its value plus 6. For the sum 3 that
            // is 104 + 218 + 6 = 328, and for the die value 1 it is 104 + 510 + 6 = 620. The sum
            // labels go up in threes, hence 3 * 13.2 = 39.6 per step. A change to the chart
            // constants must be repeated here.
            window.Add(
                Ui.Text("scale", TextPlace.Left(50, 328 - i * 39.6f).Inside, $"{3 + 3 * i}", new(16, Weight.Bold, Palette.Rose)),
                Ui.Text("scale", TextPlace.Left(50, 620 - i * DieStep).Inside, $"{1 + i}", new(16, Weight.Bold, Palette.Rose)));
        }

        window.Add(
            Waiting.Make(InDisc(550, 222, 30)).As(out board.waiting),
            new Node("plaque", In(420, -35, 270, 62), new Skin(new Plaque()), new PlaqueWidth(), new Node("title", All, new Label("Soi cầu", Texts.WindowTitle.Sized(32)))),
            Ui.RoundButton("close", InDisc(1054, 2, 27), "x", ButtonColour.Red, () => board.Close(), Key.Escape));
        Node dim = Ui.Surface("dim", All, new Surface(Palette.Ink.Fade(0.66f), 29), new Cover());
        return new Node("trend board", In(5, 5, 1090, 610), dim, window, board, board.popup = new Popup { Scrim = dim, Window = window }).Hidden();
    }

    public void Open()
    {
        DrawTrack([]);
        // This must follow DrawTrack, which has just written that there are no rounds, a claim
        // that only the answer can confirm.
        caption.Text = ""; // until the answer comes
        popup.Open();
    }

    public void Close() => popup.Close();

    /// <param name="rounds">Oldest first; none leaves the board empty.</param>
    public void DrawTrack(IReadOnlyList<PastRound> rounds)
    {
        content.DestroyChildren();
        view.Offset = 0;
        ShowLatest(rounds.Count > 0 ? rounds[^1] : null);
        // Values outside these ranges would lie off the scales. Columns are numbered after the
        // filter, so a dropped round leaves no gap.
        PastRound[] newestFirst = [.. rounds.Reverse().Where(static round => round.Sum is >= 3 and <= 18 && round.Dice.All(static die => die is >= 1 and <= 6))];
        // The content never gets narrower than the visible area. Eleven rounds need 995.6 and
        // still fit; twelve need 1082.2, so the board begins to scroll.
        content.Width = Math.Max(1024, newestFirst.Length * Column + 43);

        Line(newestFirst.Select((round, i) => SumPlace(round, i)), SKColor.Parse("#FFE3A0"), 3.5f);
        for (int i = 0; i < newestFirst.Length; i++)
        {
            (PastRound round, Vector2 at) = (newestFirst[i], SumPlace(newestFirst[i], i));
            content.Add(Ui.Picture("sum", InDisc(at.X, at.Y, 21), $"taixiu/dot-{(round.Winner == Round.Tai ? "big" : "small")}-plain", null, false,
                new Node("number", All, new Label($"{round.Sum}", new(18, Weight.ExtraBold, round.Winner == Round.Tai ? SKColors.White : SKColor.Parse("#1F2F86"))))));
        }

        // Dice that show the same lie in each other as rings.
        for (int die = 0; die < dots.Length; die++)
        {
            // The lambda captures this copy, because a for loop has a single variable that changes
            // while a lazy query may still be waiting to run.
            int number = die;
            Line(newestFirst.Select((round, i) => DiePlace(round.Dice[number], i)), dots[die].Colour.Fade(0.75f), 3);
        }

        // The dots are added after all three lines, so that no line crosses a dot.
        for (int i = 0; i < newestFirst.Length; i++)
        {
            for (int die = 0; die < dots.Length; die++)
            {
                Vector2 at = DiePlace(newestFirst[i].Dice[die], i);
                content.Add(Ui.Surface("die", InDisc(at.X, at.Y, dots[die].Radius), new Surface(dots[die].Colour, 99) { Line = SKColor.Parse("#14040E"), LineWidth = 2.5f }));
            }
        }
    }

    /// <summary>
    /// Heights grow downwards, so a higher sum gets a smaller y. A sum of 11 in column 2 lies at x
    /// 79 + 2 * 86.6 = 252.2 and y 218 - 13.2 * 8 = 112.4.
    /// </summary>
    private static Vector2 SumPlace(PastRound round, int column) => new(Left + column * Column, SumBottom - SumStep * (round.Sum - 3));

    private static Vector2 DiePlace(int value, int column) => new(Left + column * Column, DieBottom - DieStep * (value - 1));

    private void Line(IEnumerable<Vector2> points, SKColor colour, float width)
    {
        Polyline line = new() { Colour = colour, Thickness = width };
        line.Show([.. points]);
        content.Add(new Node("line", All, line));
    }

    private void ShowLatest(PastRound? latest)
    {
        caption.Text = latest == null ? "Chưa có phiên nào" : $"Phiên gần nhất (#{latest.Session})";
        dot.Active = latest != null;
        result.Text = latest == null ? "" : $"{(latest.Winner == Round.Tai ? "Tài" : "Xỉu")} {latest.Sum} ({string.Join(", ", latest.Dice)})";
        if (latest != null)
        {
            // The caption's width depends on the session number, so the dot and the result are
            // placed after the text is set. A width of 200 puts the centre of the dot at 281 and
            // the result at 313.
            float x = 81 + caption.PreferredWidth;
            dot.Get<Picture>().Name = latest.Winner == Round.Tai ? "taixiu/dot-big" : "taixiu/dot-small";
            dot.Box = InDisc(x, 76, 19);
            result.Node.X = x + 32;
        }
    }
}
