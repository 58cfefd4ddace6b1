/*
 * Shows the prizes of a large slot in a help panel: the jackpot symbol on top, the other symbols
 * as cards in rows of four, and a diagram of each pay line at the side. MakePanel builds the nodes
 * once and keeps the labels, picture and rows that change later. Show fills them from the offer,
 * first with the prizes already there when the guide is enabled and again through the offer's
 * request. The diagrams depend on PayLines and the colours alone, so Show leaves them as they are.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The help window of a large slot: the prizes, as worded by the server, and the lines.</summary>
public sealed class PrizeGuide : Component
{
    private const int MaxPrizesInLargeText = 3, MaxExtraPrizesInLargeText = 2;
    private static readonly TextStyle jackpotStyle = new(50, FontWeight.ExtraBold, Palette.GoldText);
    private static readonly TextStyle extraPrizeStyle = new(28, FontWeight.ExtraBold, SKColors.White);
    private static readonly TextStyle prizeStyle = new(21, FontWeight.ExtraBold, SKColors.White);

    private readonly SlotOffer offer;
    /// <summary>
    /// Indexed by SlotPrize.Symbol, so the order of the names must match the symbol numbers in the
    /// prizes.
    /// </summary>
    private readonly string[] symbols;
    private Picture jackpotPicture = null!;
    private Label jackpot = null!, extraPrizes = null!;
    private RowList<IGrouping<int, SlotPrize>[]> rows = null!;

    private PrizeGuide(SlotOffer offer, string[] symbols) => (this.offer, this.symbols) = (offer, symbols);

    /// <param name="game">Provides the prizes.</param>
    /// <param name="symbols">The names of the symbols' pictures.</param>
    /// <param name="lines">The colours of the lines.</param>
    /// <param name="backgroundColours">The gradient behind the jackpot.</param>
    /// <param name="rayColour">The colour of the rays behind the jackpot's pictures.</param>
    public static SlotPanel MakePanel(
        SlotGame game, string[] symbols, LineColours lines, (string Light, string Middle, string Dark) backgroundColours, SKColor rayColour)
    {
        PrizeGuide guide = new(game.Offer, symbols);
        // The rows end at 232 + 514 = 746 and the lines area at 48 + 698 = 746, so a change to one
        // height needs the other to follow.
        return new("guide", "help", Ui.Window("window", OnCanvas(143, 96, 1420, 812), "Hướng dẫn", null,
            guide.MakeJackpotPanel(backgroundColours, rayColour.Fade(0.4f)),
            Ui.Rows("symbols", InParent(34, 232, 860, 514), 16, MakeRow, out guide.rows),
            Ui.SunkenArea("lines", InParent(918, 48, 468, 698), 20, 0.62f,
                [.. Enumerable.Range(0, PayLines.Count).Select(line => MakeLineDiagram(line, lines))]),
            Ui.Text("rule", Centre(710, 781, 1352).InParent,
                "Dòng có ba hình giống nhau từ trái sang phải là thắng. Thưởng tính theo mức cược mỗi dòng.", TextStyles.Secondary),
            guide));
    }

    // The jackpot stays visible while the list below it scrolls.
    private Node MakeJackpotPanel((string Light, string Middle, string Dark) backgroundColours, SKColor rayColour)
    {
        string gradient = $"{backgroundColours.Light} {backgroundColours.Middle} {backgroundColours.Dark}";
        Surface background = new(gradient, 20) { Line = Palette.GoldFace, LineWidth = 3 };
        return Ui.Surface("jackpot", InParent(34, 48, 860, 168), background, new ClipMask(20),
            new Node("rays", AroundPointInParent(146, 84, 240), new LightRays(rayColour) { RotationSeconds = null }),
            new Node("rays", AroundPointInParent(714, 84, 240), new LightRays(rayColour) { RotationSeconds = null }),
            Ui.Picture("picture", AroundPointInParent(112, 84, 78), "").AssignTo(out jackpotPicture),
            Ui.Picture("treasure", AroundPointInParent(762, 82, 75), "shop/coins-6"),
            Ui.Text("first", Left(222, 102, 300).InParent, "Nổ hũ", jackpotStyle.WithOutline(9, backgroundColours.Dark))
                .AssignTo(out jackpot),
            new Node("further", InParent(490, 8, 180, 152), new Label("", extraPrizeStyle).AssignTo(out extraPrizes)));
    }

    private static Node MakeLineDiagram(int line, LineColours lines)
    {
        Box box = InParent(20 + 109 * (line % 4), 20 + 133 * (line / 4), 101, 125);
        LineDiagram diagram = new(PayLines.CellsByLine[line], lines.GetLighterColour(line))
        {
            CellLayout = (14, 17),
            LineOutline = (Palette.Night, 1.5f),
        };
        return Ui.Surface("line", box, new Surface("#10FFFFFF", 12),
            Ui.Text("number", Centre(50, 33).InParent, $"{line + 1}", new(20, FontWeight.ExtraBold, SKColors.White)),
            new Node("board", InParent(9, 52, 86, 52), new DrawingView(diagram)));
    }

    /// <summary>
    /// Each row has four cards, which fill its width: 3 * 219 + 203 = 860. Show relies on this
    /// number when it splits the symbols, and finds the parts of a card by the names "picture" and
    /// "prizes".
    /// </summary>
    private static Node MakeRow() => new("row", InParent(0, 0, 860, 249), [.. Enumerable.Range(0, 4).Select(static column =>
        Ui.Surface("symbol", InParent(219 * column, 0, 203, 249), new Surface("#80060A24", 20) { Line = SKColor.Parse("#33478A") },
            Ui.Picture("picture", AroundPointInParent(101, 78, 63), ""),
            new Node("prizes", InParent(8, 146, 187, 96), new Label("", prizeStyle) { VerticalAlign = 0 })))]);

    protected override void OnEnable()
    {
        // Showing the known prizes first means the window need not wait for the request. Show
        // therefore has to cope with an empty list and with being called repeatedly.
        Show();
        offer.Request(Show);
    }

    private void Show()
    {
        // The range check keeps a symbol without a picture name from causing an index error in the
        // lookups below. Groups keep the order in which their symbols first appear in the offer,
        // and so do the cards.
        IGrouping<int, SlotPrize>[] prizesBySymbol =
        [
            .. offer.Prizes.Where(prize => prize.Symbol >= 0 && prize.Symbol < symbols.Length).GroupBy(static prize => prize.Symbol),
        ];
        IGrouping<int, SlotPrize>? jackpotSymbol = Array.Find(prizesBySymbol, static symbol => symbol.Any(static prize => prize.IsJackpot));
        // Without a jackpot prize the panel keeps what it last showed, which at first is the plain
        // title and no picture.
        if (jackpotSymbol != null)
        {
            SlotPrize jackpotPrize = jackpotSymbol.First(static prize => prize.IsJackpot);
            jackpotPicture.Name = symbols[jackpotSymbol.Key];
            jackpot.Text = FormatPrize(jackpotPrize, "FFC9B0");
            SlotPrize[] otherPrizes = [.. jackpotSymbol.Where(prize => prize != jackpotPrize)];
            ShowPrizes(extraPrizes, otherPrizes, extraPrizeStyle.Size, MaxExtraPrizesInLargeText, "FFC9B0");
        }

        // The chunk size must equal the number of cards in a row, since the loop below goes over
        // the cards and would drop further symbols. Six symbols give rows of 4 and 2. If no
        // jackpot symbol was found, all groups stay in the list.
        IGrouping<int, SlotPrize>[][] rowsOfSymbols = [.. prizesBySymbol.Where(symbol => symbol != jackpotSymbol).Chunk(4)];
        rows.Show(rowsOfSymbols, row => row, (row, rowSymbols) =>
        {
            for (int i = 0; i < row.Children.Count; i++)
            {
                Node symbol = row.Children[i];
                // The last row can have fewer symbols than cards. With two symbols, cards 2 and 3
                // are hidden and skipped, so rowSymbols is not read past its end.
                symbol.Active = i < rowSymbols.Length;
                if (symbol.Active)
                {
                    symbol.Get<Picture>("picture").Name = symbols[rowSymbols[i].Key];
                    ShowPrizes(symbol.Get<Label>("prizes"), [.. rowSymbols[i]], prizeStyle.Size, MaxPrizesInLargeText, "9FB0EE");
                }
            }
        });
    }

    // If there are too many prizes, the text becomes smaller.
    private static void ShowPrizes(Label text, SlotPrize[] prizes, float fontSize, float maxPrizesInLargeText, string colour)
    {
        // Shrinking in proportion keeps the height of the whole text about the same: five prizes
        // where three fit turn size 21 into 21 * 3 / 5 = 12.6. The limit is a float because an
        // integer division would give 0 here. The inner Max avoids dividing by zero when there are
        // no prizes, which leaves an empty text in full size.
        text.FontSize = fontSize * Math.Min(1, maxPrizesInLargeText / Math.Max(1, prizes.Length));
        text.Text = string.Join('\n', prizes.Select(prize => FormatPrize(prize, colour)));
    }

    /// <summary>
    /// The prize text comes from the server and is escaped, so that characters in it are not read
    /// as markup. The colour tag around the symbol count has to stay outside the escaping to work.
    /// </summary>
    private static string FormatPrize(SlotPrize prize, string colour) =>
        $"<color=#{colour}>{prize.SymbolCount} =</color> {Markup.Escape(prize.Text)}";
}
