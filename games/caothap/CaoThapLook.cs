using System.Numerics;
using Korval.CardTable;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>Places count from the corner of the window.</summary>
internal static class CaoThapLook
{
    public const float Width = 760, Height = 600;
    public const int Slots = 11, Aces = 3, Bets = 4;

    /// <summary>The card in play.</summary>
    public static readonly CardPlace InPlay = At(380, 242, 1.6f);

    /// <summary>The cards of the round.</summary>
    public static CardPlace InRow(int index) => At(68 + index * 62, 434.5f, 0.52f);

    /// <summary>The aces that it has brought.</summary>
    public static CardPlace Collected(int index) => At(636 + index * 40, 68.5f, 0.32f);

    /// <summary>A card by its middle.</summary>
    public static CardPlace At(float x, float y, float scale, float tilt = 0) => new(new(x, Height - y), scale, tilt);

    public static Node Make()
    {
        CaoThapControl game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Cao Thấp",
            Box = On(473, 180, Width, Height),
            Picture = "high-low/window",
            SaysBelow = 69, // between the card in play and those of the round
            Panels = [Guide(game), GameLists.History(CaoThapGame.Info.Key)],
            Parts =
            [
                PotLabel.Make(In(230, 44, 300, 46), CaoThapGame.Info.Key, 28, out game.pot),
                Ui.Well("time", In(28, 47, 132, 40), 99, 0.62f,
                    Ui.Icon("clock", InDisc(22, 20, 12), Palette.Jade1),
                    Ui.Text("left", TextPlace.Left(44, 28).Inside, "0:00", new(23, Weight.ExtraBold, SKColors.White)).As(out game.time)),
                AcePlaces(game),
                Guess(game, "higher", "Cao hơn", "high-low/arrow-up", CaoThapControl.Higher, 140),
                Guess(game, "lower", "Thấp hơn", "high-low/arrow-down", CaoThapControl.Lower, 620),
                new Node("card", All, CardView.Make(Cards.Hidden, InPlay).As(out game.card)),
                Ui.Text("number", TextPlace.Mid(380, 385).Inside, "", new(16, Weight.SemiBold, Palette.Rose)).With(new WideOnly()).As(out game.number),
                CardRow.Make("row", new() { Places = static (index, _) => InRow(index) }).As(out game.row),
                BetTabs.Make(In(34, 502, 246, 52), Bets, game.ChangeBet, out game.bets),
                Ui.Well("prize", In(296, 495, 182, 66), 16, 0.62f,
                    Ui.Text("caption", TextPlace.Mid(91, 22).Inside, "Tiền thưởng", new(16, Weight.SemiBold, Palette.Soft)).With(new WideOnly { Frees = 12 }),
                    Ui.Text("gold", TextPlace.Mid(91, 56, 160).Inside, "0", new(24, Weight.ExtraBold, Palette.GoldText))
                        .With(new CountUp { Seconds = 1.5, Growth = 1.5f, Format = CaoThapControl.Money }).As(out game.prize)),
                Ui.Button("start", In(494, 497, 232, 62), "Bắt đầu", clicked: () => game.Spin(CaoThapControl.NewRound)).As(out game.start),
                Ui.Button("collect", In(494, 497, 232, 62), "Nhận thưởng", clicked: game.Collect).Hidden().As(out game.collect),
                WonShow.Make().As(out game.won),
            ],
        });
    }

    private static Node Guess(CaoThapControl game, string name, string title, string arrow, int guess, float x) => Ui.Group(name, All,
        Ui.Text("title", TextPlace.Mid(x, 139).Inside, title, new TextStyle(22, Weight.ExtraBold, SKColors.White).Outlined(5, guess == CaoThapControl.Higher ? "#5E0A1C" : "#141F66")),
        new Node("arrow", InDisc(x, 218, 70), new Picture(arrow), new ArrowLook(arrow), new Button { Clicked = () => game.Spin(guess) }, new FocusMark(70)).As(out game.arrows[guess]),
        new Node("pays", In(x - 84, 304, 168, 46), new Row { Gap = 8, Align = 0.5f },
            Ui.Coin(In(0, 0, 26, 26)),
            new Node("gold", In(0, 0, 0, 0), new Label("0", new(24, Weight.ExtraBold, SKColors.White)) { Fit = true, Maximum = 112 }).As(out game.pays[guess])));

    /// <summary>Dark places in which the aces are collected.</summary>
    private static Node AcePlaces(CaoThapControl game)
    {
        Node aces = new("aces", All);
        for (int i = 0; i < Aces; i++)
        {
            Vector2 middle = Collected(i).Middle;
            aces.Add(Ui.Surface("place", In(middle.X - 16, Height - middle.Y - 22.5f, 32, 45), new Surface(SKColor.Parse("#1E0A16"), 4) { Line = Palette.Leaf.Fade(0.6f), LineWidth = 1.5f },
                new Node("star", InDisc(16, 22.5f, 7), new Skin(new StarMark()))));
        }

        return aces.With(CardRow.Make("cards", new() { Places = static (index, _) => Collected(index) }).As(out game.aces));
    }

    private sealed record StarMark : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPath star = Brushes.Star(width / 2, height / 2, width / 2, valley: 0.36f);
            canvas.Shape(star, Palette.Leaf, 0, height, alpha: 0.7f);
        }
    }

    private static GamePanel Guide(CaoThapControl game) => GameLists.Guide(
        GameLists.GuideLine("# Cách chơi"),
        GameLists.GuideLine("Chọn mức cược rồi bấm \"Bắt đầu\" để mở lá bài đầu tiên. Đoán xem lá tiếp theo cao hơn hay thấp hơn: đoán đúng thì tiền thưởng tăng, đoán sai thì mất hết."),
        GameLists.GuideLine("", "levels").As(out game.levels),
        GameLists.GuideLine("# Thứ tự lá bài"),
        GameLists.GuideLine("2 là lá thấp nhất, rồi đến 3, 4 … 10, J, Q, K, và Át là lá cao nhất. Chất bài không tính, và lá tiếp theo không bao giờ bằng lá trước."),
        GameLists.GuideLine("# Nhận thưởng"),
        GameLists.GuideLine("Sau lần đoán đúng đầu tiên, bạn có thể nhận thưởng bất cứ lúc nào. Số tiền dưới mỗi mũi tên là tiền thưởng nếu đoán đúng."),
        GameLists.GuideLine("# Nổ hũ"),
        GameLists.GuideLine("Ba lá Át trong một phiên là nổ hũ: bạn nhận cả tiền thưởng và hũ của mức cược đó."),
        GameLists.GuideLine("# Hết giờ"),
        GameLists.GuideLine("Lần đầu hết giờ, hệ thống đoán giúp bạn một lần. Lần sau, phiên kết thúc và bạn nhận thưởng."));
}

/// <summary>An arrow that is pressed: a picture for each of its states.</summary>
internal sealed class ArrowLook(string arrow) : ControlLook
{
    protected override void OnState(ControlState state, bool atOnce) => Node.Get<Picture>().Name = arrow + state switch
    {
        ControlState.Pressed or ControlState.Waiting => "-pressed",
        ControlState.Disabled => "-off",
        _ => "",
    };
}
