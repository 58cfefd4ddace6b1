using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Journey;

/// <summary>Hangs from the peach tree and tells how many free spins are left.</summary>
internal sealed class FreeSpinBadge(Stake stake) : Component
{
    private const float Swing = 4;
    private Node cord = null!;
    private Label number = null!;
    private int shown;

    public static Node Make(Stake stake)
    {
        FreeSpinBadge badge = new(stake);
        Node node = new("free spins", All, badge,
            new Node("cord", On(1405, 484, 210, 225),
                Ui.Surface("line", In(100, 0, 10, 36), new Surface("#E8402F", 5) { Line = Palette.Outline, LineWidth = 2.5f }),
                Ui.Picture("badge", In(0, 15, 210, 210), "journey/badge-free-spin", null, false,
                    Ui.Text("number", Mid(105, 124, 110).Inside, "", new TextStyle(58, Weight.ExtraBold, SKColors.White).Outlined(8, Palette.Red4)).As(out badge.number))).As(out badge.cord),
            Ui.Surface("name", On(1414, 718, 192, 42), new Surface("#EB0A0E2E", 99) { Line = Palette.Leaf },
                Ui.Text("text", Mid(96, 29).Inside, "Lượt miễn phí", new(21, Weight.Bold, Palette.Cream))));
        badge.cord.KeepPlace(() => badge.cord.Pivot = new(0.5f, 1)); // it swings there
        return node;
    }

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int left = stake.Free?.Left ?? 0;
        if (left == shown && left > 0)
        {
            return;
        }

        foreach (Node part in Node.Children)
        {
            part.Active = left > 0;
        }

        if (left > 0 && shown == 0)
        {
            cord.ZoomFrom(0.3f, 0.22);
        }
        else if (left > 0)
        {
            cord.RotateTo(Swing, 0.15).Then(() => cord.RotateTo(0, 1.1).With(Ease.ElasticOut));
        }

        number.Text = $"{left}";
        shown = left;
    }
}
