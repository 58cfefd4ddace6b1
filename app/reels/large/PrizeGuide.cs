using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>What the symbols bring, in the server's words, and where the lines run.</summary>
public sealed class PrizeGuide : Component
{
    private const int PrizesWithRoom = 3, BesidesWithRoom = 2;
    private static readonly TextStyle first = new(50, Weight.ExtraBold, Palette.GoldText), further = new(28, Weight.ExtraBold, SKColors.White), prize = new(21, Weight.ExtraBold, SKColors.White);

    private readonly SlotGame game;
    private readonly string[] symbols;
    private Picture best = null!;
    private Label jackpot = null!, besides = null!;
    private RowList<IGrouping<int, SlotPrize>[]> rows = null!;

    private PrizeGuide(SlotGame game, string[] symbols) => (this.game, this.symbols) = (game, symbols);

    /// <param name="game">Knows what the server pays.</param>
    /// <param name="symbols">Their pictures.</param>
    /// <param name="lines">Their colours.</param>
    /// <param name="ground">Behind the jackpot, from its lightest colour to its darkest.</param>
    /// <param name="rays">From its pictures.</param>
    public static SlotPanel Make(SlotGame game, string[] symbols, LineColours lines, (string Light, string Middle, string Dark) ground, SKColor rays)
    {
        PrizeGuide panel = new(game, symbols);
        return new("guide", "help", Ui.Window("window", On(143, 112, 1420, 780), "Hướng dẫn", null,
            panel.Jackpot(ground, rays.Fade(0.4f)),
            Ui.Rows("symbols", In(34, 232, 860, 514), 16, Row, out panel.rows),
            Ui.Well("lines", In(918, 48, 468, 698), 20, 0.62f, [.. Enumerable.Range(0, PayLines.Count).Select(line => Board(line, lines))]),
            panel));
    }

    // It stays when the others scroll.
    private Node Jackpot((string Light, string Middle, string Dark) ground, SKColor rays) => Ui.Surface("jackpot", In(34, 48, 860, 168), new Surface($"{ground.Light} {ground.Middle} {ground.Dark}", 20) { Line = Palette.GoldFace, LineWidth = 3 }, new Clip(20),
        new Node("rays", InDisc(146, 84, 240), new Rays(rays) { Turn = 0 }),
        new Node("rays", InDisc(714, 84, 240), new Rays(rays) { Turn = 0 }),
        Ui.Picture("picture", InDisc(112, 84, 78), "").As(out best),
        Ui.Picture("treasure", InDisc(762, 82, 75), "shop/coins-6"),
        Ui.Text("first", Left(222, 102, 300).Inside, "Nổ hũ", first.Outlined(9, ground.Dark)).As(out jackpot),
        new Node("further", In(490, 8, 180, 152), new Label("", further).Out(out besides)));

    private static Node Board(int line, LineColours lines) => Ui.Surface("line", In(20 + 109 * (line % 4), 20 + 133 * (line / 4), 101, 125), new Surface("#10FFFFFF", 12),
        Ui.Text("number", Mid(50, 33).Inside, $"{line + 1}", new(20, Weight.ExtraBold, SKColors.White)),
        new Node("board", In(9, 52, 86, 52), new Skin(new LineBoard(PayLines.Cells[line], lines.Light(line)) { Cell = (14, 17), Edge = (Palette.Night, 1.5f) })));

    private static Node Row() => new("row", In(0, 0, 860, 249),
        [.. Enumerable.Range(0, 4).Select(static column => Ui.Surface("symbol", In(219 * column, 0, 203, 249), new Surface("#80060A24", 20) { Line = SKColor.Parse("#33478A") },
            Ui.Picture("picture", InDisc(101, 78, 63), ""),
            new Node("prizes", In(8, 146, 187, 96), new Label("", prize) { Upright = 0 })))]);

    protected override void OnEnable()
    {
        Show();
        game.AskInfo(Show);
    }

    private void Show()
    {
        IGrouping<int, SlotPrize>[] told = [.. game.Prizes.Where(prize => prize.Symbol >= 0 && prize.Symbol < symbols.Length).GroupBy(static prize => prize.Symbol)];
        IGrouping<int, SlotPrize>? top = Array.Find(told, static symbol => symbol.Any(static prize => prize.IsJackpot));
        if (top != null)
        {
            SlotPrize greatest = top.First(static prize => prize.IsJackpot);
            (best.Name, jackpot.Text) = (symbols[top.Key], Line(greatest, "FFC9B0"));
            ShowAll(besides, [.. top.Where(prize => prize != greatest)], further.Size, BesidesWithRoom, "FFC9B0");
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
                    ShowAll(symbol.Get<Label>("prizes"), [.. four[i]], prize.Size, PrizesWithRoom, "9FB0EE");
                }
            }
        });
    }

    // More of them than have room are smaller.
    private static void ShowAll(Label text, SlotPrize[] prizes, float size, float withRoom, string colour)
    {
        text.FontSize = size * Math.Min(1, withRoom / Math.Max(1, prizes.Length));
        text.Text = string.Join('\n', prizes.Select(prize => Line(prize, colour)));
    }

    private static string Line(SlotPrize prize, string colour) => $"<color=#{colour}>{prize.Count} =</color> {Markup.Literal(prize.Text)}";
}
