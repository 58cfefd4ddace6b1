using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The panel in which the player offers a side bet to another player.</summary>
internal sealed class SideBetPanel : Component
{
    private const int MaxUnits = 20;
    private Slider slider = null!;
    private Picture avatar = null!;
    private Label nameLabel = null!, betLabel = null!;
    private long goldPerUnit;
    private Vector2 basePosition;

    /// <summary>The player who will get the offer; null while the panel is closed.</summary>
    public SeatPlayer? Player { get; private set; }

    /// <summary>The selected bet, as a multiple of the table's bet.</summary>
    public int Units => (int)slider.Value;

    /// <param name="onSelected">Called when the player clicks even or odd, with the gate and the clicked button.</param>
    public Node MakeNode(Action<int, Button> onSelected)
    {
        return Ui.Window("side bet", OnCanvas(1062, 230, 400, 196), "", null, this, new Pane(),
            Ui.Avatar("face", AroundPointInParent(50, 46, 22)).AssignTo(out avatar),
            Ui.Text("caption", TextPosition.Left(84, 40).InParent, "Cược biên", new(16, FontWeight.SemiBold, Palette.SoftBlue)),
            Ui.Text("name", TextPosition.Left(84, 62, 130).InParent, "", new(20, FontWeight.Bold, Palette.Cream))
                .AssignTo(out nameLabel),
            Ui.Text("stake", TextPosition.Right(338, 56, 130).InParent, "", new(27, FontWeight.ExtraBold, Palette.GoldText))
                .AssignTo(out betLabel),
            Ui.Slider("slider", InParent(48, 74, 304, 48), 1, MaxUnits, 1, wholeNumbersOnly: true, changed: _ => UpdateBetLabel())
                .AssignTo(out slider),
            MakeGateButton("even", 28, "CHẴN", ButtonColour.Red, Gate.Even),
            MakeGateButton("odd", 206, "LẺ", ButtonColour.Blue, Gate.Odd),
            Ui.RoundButton("close", AroundPointInParent(384, 16, 22), "x", ButtonColour.Red, Close, Key.Escape)).Hidden();

        Node MakeGateButton(string name, float left, string text, ButtonColour colour, int gate)
        {
            Node buttonNode = Ui.Button(name, InParent(left, 124, 166, 50), text, colour, fontSize: 22).AssignTo(out Button button);
            button.Clicked = () => onSelected(gate, button);
            return buttonNode;
        }
    }

    protected override void OnCreated() => basePosition = Node.Position;

    /// <summary>Opens the panel, which grows out of the clicked button.</summary>
    public void Open(SeatPlayer player, string avatarName, long tableBet, Vector2 buttonPosition)
    {
        Player = player;
        goldPerUnit = tableBet;
        slider.Value = 1;
        UpdateBetLabel();
        avatar.Name = avatarName;
        nameLabel.UsesMarkup = false;
        nameLabel.Text = AppUtil.TruncateText(player.userName, 10);
        Node.StopTweens();
        Node.DisplayParent = Host.Panes.PanelLayer; // in front of the mini games and the chat
        Node.Active = true;
        Node.Alpha = 1;
        Node.Scale = new(0.1f);
        Node.CanvasPosition = buttonPosition;
        Node.MoveTo(basePosition, AnimationSeconds.OpenWindow).With(Ease.CubicOut);
        Node.ScaleTo(1, AnimationSeconds.OpenWindow).With(Ease.PopOut);
    }

    private void UpdateBetLabel() => betLabel.Text = AppUtil.FormatThousands(Units * goldPerUnit);

    public void Close()
    {
        if (Player != null)
        {
            Player = null;
            Node.FadeOut(AnimationSeconds.CloseWindow);
        }
    }
}
