using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>What the symbols bring, in the server's words, and where the lines run.</summary>
public sealed class PrizeGuide : Component
{
    private const int MaxLargePrizes = 3, MaxLargeExtraPrizes = 2;
    private static readonly TextStyle first = new(50, FontWeight.ExtraBold, Palette.GoldText), extraPrizeStyle = new(28, FontWeight.ExtraBold, SKColors.White), prize = new(21, FontWeight.ExtraBold, SKColors.White);

    private readonly SlotGame game;
    private readonly string[] symbols;
    private Picture jackpotPicture = null!;
    private Label jackpot = null!, extraPrizes = null!;
    private RowList<IGrouping<int, SlotPrize>[]> rows = null!;

    private PrizeGuide(SlotGame game, string[] symbols) => (this.game, this.symbols) = (game, symbols);

    /// <param name="game">Knows what the server pays.</param>
    /// <param name="symbols">Their pictures.</param>
    /// <param name="lines">Their colours.</param>
    /// <param name="backgroundColours">Behind the jackpot, from its lightest colour to its darkest.</param>
    /// <param name="rayColour">From its pictures.</param>
    public static SlotPanel Make(SlotGame game, string[] symbols, LineColours lines, (string Light, string Middle, string Dark) backgroundColours, SKColor rayColour)
    {
        PrizeGuide panel = new(game, symbols);
        return new("guide", "help", Ui.Window("window", On(143, 112, 1420, 780), "Hướng dẫn", null,
            panel.MakeJackpotPanel(backgroundColours, rayColour.Fade(0.4f)),
            Ui.Rows("symbols", InParent(34, 232, 860, 514), 16, Row, out panel.rows),
            Ui.SunkenArea("lines", InParent(918, 48, 468, 698), 20, 0.62f, [.. Enumerable.Range(0, PayLines.Count).Select(line => MakeLineDiagram(line, lines))]),
            panel));
    }

    // It stays when the others scroll.
    private Node MakeJackpotPanel((string Light, string Middle, string Dark) backgroundColours, SKColor rayColour) => Ui.Surface("jackpot", InParent(34, 48, 860, 168), new Surface($"{backgroundColours.Light} {backgroundColours.Middle} {backgroundColours.Dark}", 20) { Line = Palette.GoldFace, LineWidth = 3 }, new ClipMask(20),
        new Node("rays", AroundPointInParent(146, 84, 240), new LightRays(rayColour) { RotationSeconds = 0 }),
        new Node("rays", AroundPointInParent(714, 84, 240), new LightRays(rayColour) { RotationSeconds = 0 }),
        Ui.Picture("picture", AroundPointInParent(112, 84, 78), "").AssignTo(out jackpotPicture),
        Ui.Picture("treasure", AroundPointInParent(762, 82, 75), "shop/coins-6"),
        Ui.Text("first", Left(222, 102, 300).InParent, "Nổ hũ", first.WithOutline(9, backgroundColours.Dark)).AssignTo(out jackpot),
        new Node("further", InParent(490, 8, 180, 152), new Label("", extraPrizeStyle).AssignTo(out extraPrizes)));

    private static Node MakeLineDiagram(int line, LineColours lines) => Ui.Surface("line", InParent(20 + 109 * (line % 4), 20 + 133 * (line / 4), 101, 125), new Surface("#10FFFFFF", 12),
        Ui.Text("number", Centre(50, 33).InParent, $"{line + 1}", new(20, FontWeight.ExtraBold, SKColors.White)),
        new Node("board", InParent(9, 52, 86, 52), new DrawingView(new LineDiagram(PayLines.Cells[line], lines.Light(line)) { Cell = (14, 17), Edge = (Palette.Night, 1.5f) })));

    private static Node Row() => new("row", InParent(0, 0, 860, 249),
        [.. Enumerable.Range(0, 4).Select(static column => Ui.Surface("symbol", InParent(219 * column, 0, 203, 249), new Surface("#80060A24", 20) { Line = SKColor.Parse("#33478A") },
            Ui.Picture("picture", AroundPointInParent(101, 78, 63), ""),
            new Node("prizes", InParent(8, 146, 187, 96), new Label("", prize) { VerticalAlign = 0 })))]);

    protected override void OnEnable()
    {
        Show();
        game.RequestInfo(Show);
    }

    private void Show()
    {
        IGrouping<int, SlotPrize>[] told = [.. game.Prizes.Where(prize => prize.Symbol >= 0 && prize.Symbol < symbols.Length).GroupBy(static prize => prize.Symbol)];
        IGrouping<int, SlotPrize>? top = Array.Find(told, static symbol => symbol.Any(static prize => prize.IsJackpot));
        if (top != null)
        {
            SlotPrize greatest = top.First(static prize => prize.IsJackpot);
            (jackpotPicture.Name, jackpot.Text) = (symbols[top.Key], Line(greatest, "FFC9B0"));
            ShowPrizes(extraPrizes, [.. top.Where(prize => prize != greatest)], extraPrizeStyle.Size, MaxLargeExtraPrizes, "FFC9B0");
        }

        IGrouping<int, SlotPrize>[][] four = [.. told.Where(symbol => symbol != top).Chunk(4)];
        rows.Show(four, row => row, (row, four) =>
        {
            for (int i = 0; i < row.Children.Count; i++)
            {
                Node symbol = row.Children[i];
                symbol.Active = i < four.Length;
                if (symbol.Active)
                {
                    symbol.Get<Picture>("picture").Name = symbols[four[i].Key];
                    ShowPrizes(symbol.Get<Label>("prizes"), [.. four[i]], prize.Size, MaxLargePrizes, "9FB0EE");
                }
            }
        });
    }

    // More of them than have room are smaller.
    private static void ShowPrizes(Label text, SlotPrize[] prizes, float fontSize, float maxLargePrizes, string colour)
    {
        text.FontSize = fontSize * Math.Min(1, maxLargePrizes / Math.Max(1, prizes.Length));
        text.Text = string.Join('\n', prizes.Select(prize => Line(prize, colour)));
    }

    private static string Line(SlotPrize prize, string colour) => $"<color=#{colour}>{prize.SymbolCount} =</color> {Markup.Escape(prize.Text)}";
}
