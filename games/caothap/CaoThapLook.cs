/*
 * Lays out the Cao Thấp window and connects it to a CaoThapControl. MakeNode creates the control
 * first, then builds the tree of nodes; on the way it stores the parts that change during a round
 * in fields of the control, and gives the buttons handlers that call back into it. Two vertical
 * directions meet here: boxes and texts count y from the top edge, card positions from the bottom,
 * and MakePosition converts between them. Card rows ask the position methods for a place by index.
 * ArrowButtonLook swaps the pictures of the guess buttons when their state changes.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>Creates the window of Cao Thấp. Positions are relative to the window's top left corner.</summary>
internal static class CaoThapLook
{
    public const float Width = 760, Height = 600;
    /// <summary>
    /// Both card limits fit the layout. The eleventh card of the row has its centre at x = 68 + 10
    /// * 62 = 688, while a twelfth would be at 750, almost on the right edge; AddDealtCard
    /// therefore removes the first card from a full row. ShowCollectedAces stops at MaxAces, the
    /// number of places drawn for aces.
    /// </summary>
    public const int MaxCardsInRow = 11, MaxAces = 3, MaxBetOptions = 4;

    /// <summary>
    /// MakePosition turns the 242 from the top into y = 600 - 242 = 358. AddDealtCard and
    /// ShowCollectedAces also pass this position along with each card that they add to a row.
    /// </summary>
    public static readonly CardPosition CurrentCardPosition = MakePosition(380, 242, 1.6f);

    /// <summary>Returns a position in the row that shows the latest cards of the round.</summary>
    public static CardPosition GetCardPositionInRow(int index) => MakePosition(68 + index * 62, 434.5f, 0.52f);

    /// <summary>Returns the position of an ace that the player has collected in the round.</summary>
    public static CardPosition GetAcePosition(int index) => MakePosition(636 + index * 40, 68.5f, 0.32f);

    /// <summary>Returns a card position, given the distances of the card's centre from the left and top edges of the window.</summary>
    public static CardPosition MakePosition(float x, float y, float scale, float tilt = 0) => new(new(x, Height - y), scale, tilt);

    public static Node MakeNode()
    {
        // The control must exist before the tree, because the out arguments below write into its
        // fields and the click handlers refer to it.
        CaoThapControl game = new();
        // The window's description is evaluated before GameWindow.MakeNode runs, so the fields
        // assigned in it are set by then. "Bắt đầu" and "Nhận thưởng" have the same box, and the
        // second starts hidden: only one of them may be visible at a time.
        return GameWindow.MakeNode(game, new()
        {
            Title = "Cao Thấp",
            Box = OnCanvas(473, 180, Width, Height),
            Picture = "high-low/window",
            ToastOffset = 69, // messages appear between the current card and the row of the round's cards
            Panels = [Guide(game), GamePanels.History(CaoThapGame.Info.ServerKey)],
            Content =
            [
                JackpotLabel.MakeNode(InParent(230, 44, 300, 46), CaoThapGame.Info.ServerKey, 28, out game.jackpotLabel),
                Ui.SunkenArea("time", InParent(28, 47, 132, 40), 99, 0.62f,
                    Ui.Icon("clock", AroundPointInParent(22, 20, 12), Palette.Jade1),
                    Ui.Text("left", TextPosition.Left(44, 28).InParent, "0:00", new(23, FontWeight.ExtraBold, SKColors.White))
                        .AssignTo(out game.timeLabel)),
                MakeAcePlaceholders(game),
                MakeGuessButton(game, "higher", "Cao hơn", "high-low/arrow-up", CaoThapControl.HigherGuess, 140),
                MakeGuessButton(game, "lower", "Thấp hơn", "high-low/arrow-down", CaoThapControl.LowerGuess, 620),
                new Node("card", FillParent, CardView.MakeNode(Cards.FaceDownCard, CurrentCardPosition).AssignTo(out game.card)),
                Ui.Text("number", TextPosition.Centre(380, 385).InParent, "", new(16, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow())
                    .AssignTo(out game.roundNumberLabel),
                CardRow.MakeNode("row", new() { Layout = static (index, _) => GetCardPositionInRow(index) }).AssignTo(out game.row),
                BetTabs.MakeNode(InParent(34, 502, 246, 52), MaxBetOptions, game.ChangeBet, out game.betTabs),
                Ui.SunkenArea("prize", InParent(296, 495, 182, 66), 16, 0.62f,
                    Ui.Text("caption", TextPosition.Centre(91, 22).InParent, "Tiền thưởng", new(16, FontWeight.SemiBold, Palette.SoftBlue))
                        .With(new HiddenInSmallWindow()),
                    Ui.Text("gold", TextPosition.Centre(91, 56, 160).InParent, "0", new(24, FontWeight.ExtraBold, Palette.GoldText))
                        .With(new CountUp { Seconds = 1.5, ZoomFactor = 1.5f, FormatAmount = CaoThapControl.Money })
                        .With(new RaisedInSmallWindow { Distance = 12 })
                        .AssignTo(out game.prize)),
                Ui.Button("start", InParent(494, 497, 232, 62), "Bắt đầu", clicked: () => game.Spin(CaoThapControl.NewRoundChoice))
                    .AssignTo(out game.startButton),
                Ui.Button("collect", InParent(494, 497, 232, 62), "Nhận thưởng", clicked: game.CollectPrize)
                    .Hidden()
                    .AssignTo(out game.collectButton),
                WinCelebration.MakeNode().AssignTo(out game.winCelebration),
            ],
        });
    }

    /// <summary>
    /// The guess does three jobs: it is the value sent to Spin, the index into guessButtons and
    /// prizeLabels, and the choice of outline colour. Both arrays must therefore exist, with room
    /// for each guess, before this is called.
    /// </summary>
    private static Node MakeGuessButton(CaoThapControl game, string name, string title, string arrowPicture, int guess, float x)
    {
        TextStyle titleStyle = new TextStyle(22, FontWeight.ExtraBold, SKColors.White)
            .WithOutline(5, guess == CaoThapControl.HigherGuess ? "#5E0A1C" : "#141F66");
        TextStyle prizeStyle = new(24, FontWeight.ExtraBold, SKColors.White);
        // Only the arrow is clickable and goes into guessButtons; the title and the prize are its
        // neighbours in the group. The prize box starts at x - 84 and is 168 wide, so it is
        // centred under the arrow. Coin, gap and the widest label take 26 + 8 + 112 = 146 of that
        // width.
        return Ui.Group(name, FillParent,
            Ui.Text("title", TextPosition.Centre(x, 139).InParent, title, titleStyle),
            new Node("arrow", AroundPointInParent(x, 218, 70),
                new Picture(arrowPicture),
                new ArrowButtonLook(arrowPicture),
                new Button { Clicked = () => game.Spin(guess) },
                new FocusRingOverlay(70)).AssignTo(out game.guessButtons[guess]),
            new Node("pays", InParent(x - 84, 304, 168, 46), new StackLayout { Gap = 8, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 26, 26)),
                new Node("gold", InParent(0, 0, 0, 0), new Label("0", prizeStyle) { AutoSize = true, MaxWidth = 112 })
                    .AssignTo(out game.prizeLabels[guess])));
    }

    /// <summary>Creates the dark places in which collected aces appear.</summary>
    private static Node MakeAcePlaceholders(CaoThapControl game)
    {
        Node aces = new("aces", FillParent);
        // Each place gets its centre from GetAcePosition, as the cards do, so places and aces stay
        // aligned when that method changes.
        for (int i = 0; i < MaxAces; i++)
        {
            Vector2 centre = GetAcePosition(i).Centre;
            Surface background = new(SKColor.Parse("#1E0A16"), 4) { Line = Palette.GoldLeaf.Fade(0.6f), LineWidth = 1.5f };
            // Centre.Y counts from the bottom, so it is turned back here; 16 and 22.5 are half the
            // size of a place. For the first ace the centre is (636, 531.5), which gives left =
            // 620 and top = 600 - 531.5 - 22.5 = 46.
            aces.Add(Ui.Surface("place", InParent(centre.X - 16, Height - centre.Y - 22.5f, 32, 45), background,
                new Node("star", AroundPointInParent(16, 22.5f, 7), new DrawingView(new StarMarkDrawing()))));
        }

        // The row starts without cards and is added after the places; its card at index i lands on
        // place i.
        return aces.With(CardRow.MakeNode("cards", new() { Layout = static (index, _) => GetAcePosition(index) }).AssignTo(out game.aces));
    }

    private sealed record StarMarkDrawing : Drawing
    {
        /// <summary>
        /// The radius comes from the width alone, so the node must be at least as high as it is
        /// wide for the star to fit.
        /// </summary>
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPath star = CanvasExtensions.CreateStarPath(width / 2, height / 2, width / 2, innerRadiusFraction: 0.36f);
            canvas.DrawShape(star, Palette.GoldLeaf, 0, height, alpha: 0.7f);
        }
    }

    /// <summary>
    /// The "levels" line is created empty and kept in the control, which writes the bets into it
    /// later. The three aces named in the text correspond to MaxAces.
    /// </summary>
    private static GamePanel Guide(CaoThapControl game) => GamePanels.Guide(
        GamePanels.MakeGuideLine("# Cách chơi"),
        GamePanels.MakeGuideLine("Chọn mức cược rồi bấm \"Bắt đầu\" để mở lá bài đầu tiên. "
            + "Đoán xem lá tiếp theo cao hơn hay thấp hơn: đoán đúng thì tiền thưởng tăng, đoán sai thì mất hết."),
        GamePanels.MakeGuideLine("", "levels").AssignTo(out game.availableBetsLabel),
        GamePanels.MakeGuideLine("# Thứ tự lá bài"),
        GamePanels.MakeGuideLine("2 là lá thấp nhất, rồi đến 3, 4 … 10, J, Q, K, và Át là lá cao nhất. "
            + "Chất bài không tính, và lá tiếp theo không bao giờ bằng lá trước."),
        GamePanels.MakeGuideLine("# Nhận thưởng"),
        GamePanels.MakeGuideLine("Sau lần đoán đúng đầu tiên, bạn có thể nhận thưởng bất cứ lúc nào. "
            + "Số tiền dưới mỗi mũi tên là tiền thưởng nếu đoán đúng."),
        GamePanels.MakeGuideLine("# Nổ hũ"),
        GamePanels.MakeGuideLine("Ba lá Át trong một phiên là nổ hũ: bạn nhận cả tiền thưởng và hũ của mức cược đó."),
        GamePanels.MakeGuideLine("# Hết giờ"),
        GamePanels.MakeGuideLine("Lần đầu hết giờ, hệ thống đoán giúp bạn một lần. Lần sau, phiên kết thúc và bạn nhận thưởng."));
}

/// <summary>The look of an arrow button: one picture for each state.</summary>
internal sealed class ArrowButtonLook(string arrowPicture) : ControlLook
{
    /// <summary>
    /// The suffix is appended to the base name, not to the current one, so suffixes cannot pile up:
    /// "high-low/arrow-up" becomes "high-low/arrow-up-pressed" and later "high-low/arrow-up" again.
    /// The node needs a Picture, and a file must exist for each suffix. A waiting button keeps the
    /// pressed picture, and the change is the same whether or not it is immediate.
    /// </summary>
    protected override void OnStateChanged(ControlState state, bool immediately) => Node.Get<Picture>().Name = arrowPicture + state switch
    {
        ControlState.Pressed or ControlState.Waiting => "-pressed",
        ControlState.Disabled => "-off",
        _ => "",
    };
}
