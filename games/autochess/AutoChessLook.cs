/*
 * Builds the fixed visual parts of the Auto Chess window: reel settings, coin columns, line marks,
 * the panel for choosing lines, and the guide, history and best wins panels. MiniGame3X3 calls
 * these methods while it assembles its window and supplies the callbacks for whatever depends on
 * the game's state. Pictures and names of symbols come from AutoChessBoard, which looks them up by
 * index, so callers must pass known symbols. The prize rows are created empty and filled later,
 * once the server has sent the prizes.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

/// <summary>
/// Keeps no game state. A part that the game must reach later, such as a coin column or the prize
/// rows, is handed back through an out parameter.
/// </summary>
internal static class AutoChessLook
{
    /// <summary>
    /// Also the height of the row's piece area, so the two stay equal.
    /// </summary>
    private const float IconSize = 52;
    private static readonly TextStyle lineNumberStyle = new(18, FontWeight.ExtraBold, SKColors.White);

    /// <summary>
    /// The columns start at x = 146, 292 and 438. With rows 146 apart, three cells of 136 need 2 ×
    /// 146 + 136 = 428, the height of each reel, so the gaps between cells are 10 in both
    /// directions. A change of one of these numbers needs the others adjusted.
    /// </summary>
    public static ReelSettings CreateReelSettings(Func<IReadOnlyList<int>, bool> isBigWinPossible) => new()
    {
        Reels =
        [
            .. Enumerable.Range(0, 3).Select(static column =>
                new Reel(InParent(146 + 146 * column, 116, 136, 428), SymbolWidth: 116, RowCount: 3) { RowSpacing = 146 }),
        ],
        SymbolKindCount = AutoChessBoard.SymbolKindCount,
        GetSymbolDrawing = AutoChessBoard.GetSymbolDrawing,
        CornerRadius = 16,
        StopDelaySeconds = [0.5, 0.68, 0.86],
        WinningCellBackground = new GoldCellBackground(16),
        WinningSymbolScale = 1.12f,
        IsBigWinPossible = isBigWinPossible,
    };

    /// <summary>Creates a column of falling coins for one side of the board. It is visible while a jackpot is celebrated.</summary>
    public static Node MakeCoinColumn(Box box, out ScrollingBackground coinColumn)
    {
        // The column is 36 wide and 432 high, so 12 square pictures fill it and the 13th covers
        // the gap while scrolling. The formula gives the coins 1, 4, 3, 2, 1 and so on, so
        // neighbours from top to bottom differ.
        string[] coinPictures = [.. Enumerable.Range(0, 13).Select(static coin => $"effects/coin-{coin * 3 % 4 + 1}")];
        Node node = ScrollingBackground.MakeNode("gold", box, out coinColumn, coinPictures);
        // Starting the column shows the node and stopping it hides the node again, so callers only
        // need to call Spin and Stop.
        coinColumn.PlayingChanged = isPlaying => node.Active = isPlaying;
        return node.Hidden();
    }

    /// <summary>
    /// Selected and unselected lines share a picture and differ only in opacity. Any state other
    /// than Won or Selected is drawn faded.
    /// </summary>
    public static LineMarkStyle GetMarkStyle(int line, LineMarkState state) => state switch
    {
        LineMarkState.Won => new(new ArtDrawing("chess/line-mark-on"), lineNumberStyle, Zoom: 1.23f),
        LineMarkState.Selected => new(new ArtDrawing("chess/line-mark"), lineNumberStyle),
        _ => new(new ArtDrawing("chess/line-mark"), lineNumberStyle, Alpha: 0.4f),
    };

    /// <summary>
    /// The close action runs for both the button and the Escape key. It decides itself whether the
    /// panel closes: the game keeps it open if the choice cannot be applied.
    /// </summary>
    public static Node MakeLinePanel(Box box, LineChooser lineChooser, Action close)
    {
        // Four tiles in a row put the 20 lines in five rows. The last row ends at 122 + 4 × 98 +
        // 84 = 598, just above the total area at 618, and the right edge is 25 + 3 × 113 + 105 =
        // 469, the same as that of the tabs.
        LineTileLayout tileLayout = new(InParent(25, 122, 105, 84), TileSpacing: new(113, 98), TilesPerRow: 4)
        {
            NumberPosition = TextPosition.Centre(20, 50),
            NumberFontSize = 21,
            DiagramPosition = new(37, 12),
        };
        return Ui.Window("lines", box, "Chọn dòng", null, new Pane(),
            lineChooser,
            lineChooser.MakePresetTabs(InParent(25, 52, 444, 52)),
            new Node("tiles", FillParent, lineChooser.MakeTiles(tileLayout)),
            lineChooser.MakeTotalArea(InParent(25, 618, 444, 52)),
            Ui.RoundButton("close", AroundPointInParent(448, 2, 27), "x", ButtonColour.Red, close, Key.Escape));
    }

    // ---- panels

    public static GamePanel MakeGuide(out RowList<SlotPrize> prizeRows) => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine(
            "Chọn mức cược cho mỗi dòng và các dòng muốn đặt, rồi bấm QUAY. "
            + "Ba quân giống nhau trên một dòng đã đặt là thắng; mỗi dòng thắng được trả riêng."),
        GamePanels.MakeGuideLine("# Thưởng, tính theo mức cược mỗi dòng"),
        new Node("prizes", InParent(0, 0, 690, 0),
            new StackLayout { IsVertical = true, Gap = 8, CrossAlign = 0, AutoSize = true },
            new RowList<SlotPrize>(MakePrizeRow).AssignTo(out prizeRows)),
        GamePanels.MakeGuideLine(
            "Bấm vào số ở hai bên bàn cờ để xem dòng đó chạy thế nào. "
            + "Hai nút tròn cạnh QUAY là quay nhanh và tự quay; tự quay dừng lại khi bạn tắt, đổi cược hoặc nổ hũ."));

    /// <summary>
    /// FillPrizeRow finds the children by the names given here, so a name must be changed in both
    /// methods.
    /// </summary>
    private static Node MakePrizeRow() => Ui.Surface("prize", InParent(0, 0, 690, 62), new Surface("#10FFFFFF", 12),
        new Node("pieces", InParent(10, 5, 0, IconSize), new StackLayout { Gap = 4 }),
        Ui.Text("name", TextPosition.Left(236, 39).InParent, "", TextStyles.Name),
        Ui.Text("award", TextPosition.Right(672, 39, 330).InParent, "", TextStyles.Money));

    /// <summary>
    /// The symbol must be known, because its picture and name are looked up by index. ReadPrizes
    /// filters out the others beforehand.
    /// </summary>
    public static void FillPrizeRow(Node row, SlotPrize prize)
    {
        Node pieces = row.Find("pieces")!;
        // A row can be filled again when the prizes are read anew, so the previous pieces must go
        // first.
        pieces.DestroyChildren();
        // Three pieces take 3 × 52 + 2 × 4 = 164 and end at 174, clear of the name at 236. A
        // larger count is cut to three, and a count of zero leaves the area empty.
        for (int i = 0; i < Math.Min(prize.SymbolCount, 3); i++)
        {
            Drawing symbolDrawing = AutoChessBoard.GetSymbolDrawing(prize.Symbol);
            pieces.Add(new Node("piece", InParent(0, 0, IconSize, IconSize), new DrawingView(symbolDrawing)));
        }

        row.Get<Label>("name").Text = AutoChessBoard.GetSymbolName(prize.Symbol);
        Label award = row.Get<Label>("award");
        award.UsesMarkup = false;
        award.Text = prize.Text;
    }

    /// <summary>
    /// Apart from the turn number, the columns show texts exactly as the server sent them. The
    /// title of the win stands before its amount, although the amount is read first.
    /// </summary>
    public static GamePanel MakeHistoryPanel() => new("history", "clock", "Lịch sử", new ListTable<BxbHistoryLineData>
    {
        CreateRequest = static () => new("PIGS.GET_HISTORY"),
        ReadRecords = static reply => reply.ReadList(BxbHistoryLineData.Read),
        Columns =
        [
            new("Phiên", 54, Align.Left, static spin => "#" + spin.TurnId) { GetColour = static _ => Palette.SoftBlue },
            new("Thời gian", 160, Align.Left, static spin => spin.TimeStamp),
            new("Cược", 448, Align.Right, static spin => spin.Stake) { Weight = FontWeight.Bold },
            new("", 590, Align.Right, static spin => spin.WinTitle) { Weight = FontWeight.Bold, GetColour = static _ => Palette.Jade1 },
            new("Thắng", 734, Align.Right, static spin => spin.WinAmount)
            {
                Weight = FontWeight.ExtraBold,
                GetColour = static _ => Palette.Gold2,
            },
        ],
    }.MakeNode());

    /// <summary>
    /// If the reader returns null for an entry, it matches neither pattern in ReadBestWin and is
    /// left out as well.
    /// </summary>
    public static GamePanel MakeBestWinsPanel() => GamePanels.BestWins("PIGS.GLORY_BOARD", ReadBestWin, remembersTab: true);

    // A win that is both a big win and a jackpot is listed as a big win only. A win that is neither is not listed.
    private static BestWin? ReadBestWin(string entry) => AutoChessBestWinReader.Read(entry) switch
    {
        { IsBigWin: true } win => win with { IsJackpot = false },
        { IsJackpot: true } win => win,
        _ => null,
    };
}
