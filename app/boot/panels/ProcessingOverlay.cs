using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>Keeps presses away while something is being done; it is seen only when that takes longer.</summary>
internal sealed class ProcessingOverlay : Component
{
    private const double Unseen = 0.35;

    private Node sign = null!;

    public static Node Make(string name)
    {
        ProcessingOverlay overlay = new();
        return Ui.Group(name, All,
            new Cover(),
            overlay,
            Ui.Group("sign", All,
                new Shade(Palette.Ink.Fade(0.45f)),
                Ui.Surface("box", In(748, 390, 210, 180), new Surface(Palette.Panel, 24) { Line = Palette.LeafFrame, LineWidth = 3, Shadow = (10, 12, 0.5f) },
                    Ui.Group("ring", InDisc(105, 72, 36), new Ring { Turning = true }),
                    Ui.Text("text", TextPlace.Mid(105, 148).Inside, "Đang xử lý", Texts.Secondary))).As(out overlay.sign))
            .Hidden();
    }

    protected override void OnEnable()
    {
        sign.Alpha = 0;
        sign.FadeTo(1, 0.15).With(delay: Unseen);
    }
}
