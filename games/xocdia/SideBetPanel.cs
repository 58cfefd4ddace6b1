using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Where the player offers a neighbour a bet between the two of them.</summary>
internal sealed class SideBetPanel : Component
{
    private const int MostUnits = 20;
    private Slider slider = null!;
    private long unit;
    private Vector2 home;

    /// <summary>Whom the bet is offered; nobody while it is closed.</summary>
    public SeatPlayer? Player { get; private set; }

    /// <summary>The player has chosen a side: 0 is even.</summary>
    public Action<int>? Chosen { get; set; }

    public int Units => (int)slider.Value;

    public static Node Make()
    {
        SideBetPanel panel = new();
        return Ui.Window("side bet", On(1062, 230, 400, 196), "", null, panel, new Pane(),
            Ui.Face("face", InDisc(50, 46, 22)),
            Ui.Text("caption", TextPlace.Left(84, 40).Inside, "Cược biên", new(16, Weight.SemiBold, Palette.Soft)),
            Ui.Text("name", TextPlace.Left(84, 62, 130).Inside, "", new(20, Weight.Bold, Palette.Cream)),
            Ui.Text("stake", TextPlace.Right(338, 56, 130).Inside, "", new(27, Weight.ExtraBold, Palette.GoldText)),
            Ui.Slider("slider", In(48, 74, 304, 48), 1, MostUnits, 1, wholeSteps: true, changed: _ => panel.ShowStake()),
            Ui.Button("even", In(28, 124, 166, 50), "CHẴN", ButtonColour.Red, () => panel.Chosen?.Invoke(Gate.Even), size: 22),
            Ui.Button("odd", In(206, 124, 166, 50), "LẺ", ButtonColour.Blue, () => panel.Chosen?.Invoke(Gate.Odd), size: 22),
            Ui.RoundButton("close", InDisc(384, 16, 22), "x", ButtonColour.Red, panel.Close, Key.Escape)).Hidden();
    }

    protected override void OnCreated() => (slider, home) = (Node.Get<Slider>("slider"), Node.Position);

    /// <summary>Grows out of the button that was pressed.</summary>
    public void Open(SeatPlayer player, string face, long tableBet, Vector2 from)
    {
        (Player, unit, slider.Value) = (player, tableBet, 1);
        ShowStake();
        Node.Get<Picture>("face/face").Name = face;
        Label name = Node.Get<Label>("name");
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.userName, 10));
        Node.StopTweens();
        (Node.Active, Node.Alpha, Node.Scale, Node.CanvasPosition) = (true, 1, new(0.1f), from);
        Node.MoveTo(home, Motion.WindowOpens).With(Ease.CubicOut);
        Node.ScaleTo(1, Motion.WindowOpens).With(Ease.PopOut);
    }

    private void ShowStake() => Node.Get<Label>("stake").Text = AppUtil.FormatShortMoney(Units * unit, spaced: true);

    public void Close()
    {
        if (Player != null)
        {
            Player = null;
            Node.FadeAway(Motion.WindowCloses);
        }
    }
}
