using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

internal static class AutoChessLook
{
    private const float Width = 720, Height = 700, Icon = 52;
    private static readonly TextStyle number = new(18, Weight.ExtraBold, SKColors.White);

    public static Node Make()
    {
        MiniGame3X3 game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Auto Chess",
            Box = On(493, 136, Width, Height),
            Picture = "chess/window",
            Panels = [Guide(game), History(), GameLists.BestWins("PIGS.GLORY_BOARD", ReadWin, remembersTab: true)],
            Parts =
            [
                Gold(In(93, 110, 36, 432), out game.gold[0]),
                Gold(In(591, 110, 36, 432), out game.gold[1]),
                PotLabel.Make(In(200, 42, 320, 48), AutoChessGame.Info.Key, 29, out game.pot),
                ReelSet.Make(All, Reels(game), out game.reels),
                new Node("marks", All, new LineMarks(game.stake, AutoChessBoard.Marks, radius: 22, Mark, game.Point).Out(out game.marks)),
                ResultLine.Make(In(170, 572, 380, 42), out game.result),
                BetTabs.Make(In(34, 622, 200, 48), 4, game.ChangeBet, out game.bets),
                Ui.Button("lines button", In(250, 621, 124, 48), "20 dòng", ButtonColour.Blue, game.ShowChooseLinePanel).As(out game.choose).As(out game.count),
                Ui.RoundButton("speed", InDisc(414, 645, 24), "fast", clicked: game.ChangeSpeed).As(out game.speed),
                Ui.RoundButton("automatic", InDisc(478, 645, 24), "auto", clicked: game.SetAutomatic).As(out game.automatic),
                Ui.Button("spin", In(518, 621, 168, 48), "QUAY", clicked: game.turns.Start).As(out game.spin),
                WinBanner.Make(Width, Height, out game.banner, middle: 330, reaches: 616),
                Chooser(game),
            ],
        }).With(game.turns);
    }

    private static ReelPlan Reels(MiniGame3X3 game) => new()
    {
        Reels = [.. Enumerable.Range(0, 3).Select(static column => new Reel(In(146 + 146 * column, 116, 136, 428), Size: 116, Rows: 3) { Step = 146 })],
        Symbols = AutoChessBoard.Pieces,
        Face = AutoChessBoard.Face,
        Radius = 16,
        Rests = [0.5, 0.68, 0.86],
        Gold = new GoldCell(16),
        Grows = 1.12f,
        Tempts = pieces => pieces.Count == 6 && game.stake.Lines.Any(line => AutoChessBoard.Lines[line].Take(2).All(cell => pieces[cell] == game.JackpotPiece)),
    };

    /// <summary>It pours down beside the board when the jackpot has been won.</summary>
    private static Node Gold(Box box, out ScrollingBackground gold)
    {
        Node node = ScrollingBackground.Make("gold", box, out gold, [.. Enumerable.Range(0, 13).Select(static coin => $"effects/coin-{coin * 3 % 4 + 1}")]);
        gold.Changed = pours => node.Active = pours;
        return node.Hidden();
    }

    private static MarkLook Mark(int line, MarkState state) => state switch
    {
        MarkState.Won => new(new ArtDrawing("chess/line-mark-on"), number, Zoom: 1.23f),
        MarkState.On => new(new ArtDrawing("chess/line-mark"), number),
        _ => new(new ArtDrawing("chess/line-mark"), number, Alpha: 0.4f),
    };

    private static Node Chooser(MiniGame3X3 game) => Ui.Window("lines", In(Width + 14, 0, 494, Height), "Chọn dòng", null, new Pane(),
        game.chooser,
        game.chooser.Quick(In(25, 52, 444, 52)),
        new Node("tiles", All, game.chooser.Tiles(new(In(25, 122, 105, 84), Step: new(113, 98), Across: 4) { Number = TextPlace.Mid(20, 50), NumberSize = 21, Board = new(37, 12) })),
        game.chooser.Total(In(25, 618, 444, 52)),
        Ui.RoundButton("close", InDisc(448, 2, 27), "x", ButtonColour.Red, game.ShowChooseLinePanel, Key.Escape)).As(out game.lines).Hidden();

    // ---- its panels

    private static GamePanel Guide(MiniGame3X3 game) => GameLists.Guide(
        GameLists.GuideLine("# Cách chơi"),
        GameLists.GuideLine("Chọn mức cược cho mỗi dòng và các dòng muốn đặt, rồi bấm QUAY. Ba quân giống nhau trên một dòng đã đặt là thắng; mỗi dòng thắng được trả riêng."),
        GameLists.GuideLine("# Thưởng, tính theo mức cược mỗi dòng"),
        new Node("prizes", In(0, 0, 690, 0), new Row { Downwards = true, Gap = 8, Across = 0, Fit = true }, new RowList<SlotPrize>(Prize).Out(out game.prizes)),
        GameLists.GuideLine("Bấm vào số ở hai bên bàn cờ để xem dòng đó chạy thế nào. Hai nút tròn cạnh QUAY là quay nhanh và tự quay; tự quay dừng lại khi bạn tắt, đổi cược hoặc nổ hũ."));

    private static Node Prize() => Ui.Surface("prize", In(0, 0, 690, 62), new Surface("#10FFFFFF", 12),
        new Node("pieces", In(10, 5, 0, Icon), new Row { Gap = 4 }),
        Ui.Text("name", TextPlace.Left(236, 39).Inside, "", Texts.Name),
        Ui.Text("award", TextPlace.Right(672, 39, 330).Inside, "", Texts.Money));

    public static void FillPrize(Node row, SlotPrize prize)
    {
        Node pieces = row.Find("pieces")!;
        pieces.DestroyChildren();
        for (int i = 0; i < Math.Min(prize.Count, 3); i++)
        {
            pieces.Add(new Node("piece", In(0, 0, Icon, Icon), new Skin(AutoChessBoard.Face(prize.Symbol))));
        }

        row.Get<Label>("name").Text = AutoChessBoard.NameOf(prize.Symbol);
        (row.Get<Label>("award").Tags, row.Get<Label>("award").Text) = (false, prize.Text);
    }

    private static GamePanel History() => new("history", "clock", "Lịch sử", new ListTable<BxbHistoryLineData>
    {
        Request = static () => new("PIGS.GET_HISTORY"),
        Read = static answer => answer.ReadList(BxbHistoryLineData.Read),
        Columns =
        [
            new("Phiên", 54, Align.Left, static play => "#" + play.TurnId) { Colour = static _ => Palette.Soft },
            new("Thời gian", 160, Align.Left, static play => play.TimeStamp),
            new("Cược", 448, Align.Right, static play => play.Room) { Weight = Weight.Bold },
            new("", 590, Align.Right, static play => play.BigWin) { Weight = Weight.Bold, Colour = static _ => Palette.Jade1 },
            new("Thắng", 734, Align.Right, static play => play.Win) { Weight = Weight.ExtraBold, Colour = static _ => Palette.Gold2 },
        ],
    }.Make());

    // What was both stands among the big wins, and what was neither nowhere.
    private static GloryLineData? ReadWin(string row) => AutoChessGlory.Read(row) switch
    {
        { IsBigWin: true } win => win with { IsJackpot = false },
        { IsJackpot: true } win => win,
        _ => null,
    };
}
