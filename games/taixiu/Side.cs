using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>One half of the window: what has been bet on its side, and the way to bet there.</summary>
internal sealed class Side : Component
{
    private static readonly TextStyle[] words =
    [
        new TextStyle(104, Weight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { Shadow = 5 }.Outlined(12, Palette.Red4),
        new TextStyle(104, Weight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { Shadow = 5 }.Outlined(12, "#141F66"),
    ];

    private Node half = null!, word = null!, typing = null!, closed = null!;
    private Label players = null!, typed = null!;
    private CountUp own = null!, pot = null!;
    private Button enter = null!;

    /// <param name="side">The right half mirrors the left one.</param>
    /// <param name="choose">The player wants to bet here.</param>
    public static Node Make(int side, string name, string word, string range, ButtonColour colour, Action choose)
    {
        const float Width = TaiXiuLook.Width;
        bool left = side == Round.Tai;
        float X(float x) => left ? x : Width - x;
        Box Place(float x, float y, float width, float height) => In(left ? x : Width - x - width, y, width, height);
        TextPlace Outer(float x, float baseline) => (left ? TextPlace.Left(x, baseline) : TextPlace.Right(X(x), baseline)).Inside;
        TextPlace Inner(float x, float baseline) => (left ? TextPlace.Right(x, baseline) : TextPlace.Left(X(x), baseline)).Inside;
        Side look = new();
        return Ui.Group(name, All, look,
            new Node("half", Place(26, 64, 342, 348), new Button { Clicked = choose, SkipsTab = true }).As(out look.half), // who points at the great word means its side
            Ui.Icon("user", InDisc(X(58), 93, 12), Palette.Cream),
            Ui.Text("players", Outer(76, 101), "0", Texts.Name).As(out look.players),
            Ui.Text("range", Inner(372, 101), range, new(20, Weight.Bold, SKColors.White.Fade(0.8f))),
            Ui.Text("word", TextPlace.Mid(X(202), 206).Inside, word, words[side]).As(out look.word),
            new Node("own", In(X(202), 240, 0, 0), new Row { Gap = 8, Align = 0.5f },
                new Node("label", In(0, 0, 0, 0), new Label("Bạn cược", new(19, Weight.SemiBold, SKColors.White)) { Fit = true }),
                new Node("gold", In(0, 0, 0, 0), new Label("0", new(23, Weight.ExtraBold, Palette.Gold2)) { Fit = true }, new CountUp().Out(out look.own))),
            Ui.Well("pot", Place(62, 264, 280, 54), 99, 0.62f,
                Ui.Coin(InDisc(26, 27, 22)),
                Ui.Text("gold", TextPlace.Mid(153, 38, 200).Inside, "0", new(30, Weight.ExtraBold, Palette.GoldText)).With(new CountUp().Out(out look.pot))),
            Ui.Button("enter", Place(62, 334, 280, 54), "ĐẶT CƯỢC", colour, choose, size: 22).As(out look.enter),
            Ui.Surface("typing", Place(62, 334, 280, 58), new Surface(SKColor.Parse("#1A0410"), 16) { Line = Palette.Gold2, LineWidth = 3 },
                Ui.Text("gold", TextPlace.Mid(140, 39, 240).Inside, "0", new(28, Weight.ExtraBold, SKColors.White)).As(out look.typed)).Hidden().As(out look.typing),
            Ui.Surface("closed", Place(62, 334, 280, 54), new Surface(SKColor.Parse("#0A0414").Fade(0.42f), 16),
                new Node("content", All, new Row { Gap = 10, Align = 0.5f },
                    Ui.Icon("lock", In(0, 0, 24, 24), SKColors.White.Fade(0.6f)),
                    new Node("text", In(0, 0, 0, 0), new Label("ĐẶT CƯỢC", new(22, Weight.ExtraBold, SKColors.White.Fade(0.6f))) { Fit = true }))).Hidden().As(out look.closed));
    }

    /// <param name="gate">None while nobody knows what lies here.</param>
    /// <param name="atOnce">No sum runs up.</param>
    public void Show(Gate? gate, bool atOnce)
    {
        if (gate == null)
        {
            players.Text = "";
            pot.Blank();
            own.Blank();
            return;
        }

        players.Text = AppUtil.FormatThousands(gate.Players);
        pot.Show(gate.Pot, atOnce);
        own.Show(gate.Own, atOnce);
        half.Locked = enter.Waiting = gate.IsAwaited;
    }

    /// <summary>What the player is about to bet here.</summary>
    public long Typed { set => typed.Text = AppUtil.FormatGrouped(value); }

    /// <param name="open">Bets are taken.</param>
    /// <param name="isChosen">The player types one for this side.</param>
    /// <param name="isSettled">The dice are out: there is nothing to bet on.</param>
    public void ShowEntry(bool open, bool isChosen, bool isSettled)
    {
        enter.Node.Active = half.Active = open && !isChosen;
        typing.Active = open && isChosen;
        closed.Active = !open && !isSettled;
    }

    /// <summary>It has won.</summary>
    public void Beat()
    {
        const double OneBeat = 0.125;
        word.ZoomTo(1.2f, OneBeat).With(loops: -1, backAndForth: true);
    }

    /// <summary>As before the dice were out.</summary>
    public void Rest()
    {
        Node.Veil = 0;
        word.StopTweens("zoom");
        word.Zoom = 1;
    }
}
