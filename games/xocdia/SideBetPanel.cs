using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Where the player offers a neighbour a bet between the two of them.</summary>
internal sealed class SideBetPanel : Component
{
    private const int MostUnits = 20;
    private Slider slider = null!;
    private Picture face = null!;
    private Label name = null!, stake = null!;
    private long unit;
    private Vector2 home;

    /// <summary>Whom the bet is offered; nobody while it is closed.</summary>
    public SeatPlayer? Player { get; private set; }

    public int Units => (int)slider.Value;

    /// <param name="chosen">The player has chosen a side, with this button.</param>
    public static Node Make(Action<int, Button> chosen)
    {
        SideBetPanel panel = new();
        return Ui.Window("side bet", On(1062, 230, 400, 196), "", null, panel, new Pane(),
            Ui.Face("face", InDisc(50, 46, 22)).As(out panel.face),
            Ui.Text("caption", TextPlace.Left(84, 40).Inside, "Cược biên", new(16, Weight.SemiBold, Palette.Soft)),
            Ui.Text("name", TextPlace.Left(84, 62, 130).Inside, "", new(20, Weight.Bold, Palette.Cream)).As(out panel.name),
            Ui.Text("stake", TextPlace.Right(338, 56, 130).Inside, "", new(27, Weight.ExtraBold, Palette.GoldText)).As(out panel.stake),
            Ui.Slider("slider", In(48, 74, 304, 48), 1, MostUnits, 1, wholeSteps: true, changed: _ => panel.ShowStake()).As(out panel.slider),
            Side("even", 28, "CHẴN", ButtonColour.Red, Gate.Even),
            Side("odd", 206, "LẺ", ButtonColour.Blue, Gate.Odd),
            Ui.RoundButton("close", InDisc(384, 16, 22), "x", ButtonColour.Red, panel.Close, Key.Escape)).Hidden();

        Node Side(string name, float left, string text, ButtonColour colour, int gate)
        {
            Node side = Ui.Button(name, In(left, 124, 166, 50), text, colour, size: 22).As(out Button button);
            button.Clicked = () => chosen(gate, button);
            return side;
        }
    }

    protected override void OnCreated() => home = Node.Position;

    /// <summary>Grows out of the button that was pressed.</summary>
    public void Open(SeatPlayer player, string picture, long tableBet, Vector2 from)
    {
        (Player, unit, slider.Value) = (player, tableBet, 1);
        ShowStake();
        face.Name = picture;
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.userName, 10));
        Node.StopTweens();
        (Node.Active, Node.Alpha, Node.Scale, Node.CanvasPosition) = (true, 1, new(0.1f), from);
        Node.MoveTo(home, Motion.WindowOpens).With(Ease.CubicOut);
        Node.ScaleTo(1, Motion.WindowOpens).With(Ease.PopOut);
    }

    private void ShowStake() => stake.Text = AppUtil.FormatThousands(Units * unit);

    public void Close()
    {
        if (Player != null)
        {
            Player = null;
            Node.FadeAway(Motion.WindowCloses);
        }
    }
}
