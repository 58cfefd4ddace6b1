/*
 * Separates blocking from showing: the input blocker sits directly in the group, while the
 * dimming, box and spinner sit in an indicator whose alpha OnEnable animates. The group starts
 * hidden, so the caller has to activate it.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>Blocks all clicks while something is being processed. The overlay becomes visible only after a moment.</summary>
internal sealed class ProcessingOverlay : Component
{
    private const double ShowDelaySeconds = 0.35;

    private Node indicator = null!;

    public static Node MakeNode(string name)
    {
        ProcessingOverlay overlay = new();
        return Ui.Group(name, FillParent,
            new InputBlocker(),
            overlay,
            Ui.Group("sign", FillParent,
                new ColourFill(Palette.Ink.Fade(0.45f)),
                Ui.Surface("box", InParent(748, 390, 210, 180),
                    new Surface(Palette.Panel, 24) { Line = Palette.GoldLeafFrame, LineWidth = 3, Shadow = (10, 12, 0.5f) },
                    Ui.Group("ring", AroundPointInParent(105, 72, 36), new Spinner()),
                    Ui.Text("text", TextPosition.Centre(105, 148).InParent, "Đang xử lý", TextStyles.Secondary)))
                .AssignTo(out overlay.indicator))
            .Hidden();
    }

    protected override void OnEnable()
    {
        // The previous run may have left the indicator visible, so it starts from 0 again.
        indicator.Alpha = 0;
        // Full opacity comes after 0.35 + 0.15 = 0.5 seconds.
        indicator.FadeTo(1, 0.15).With(delay: ShowDelaySeconds);
    }
}
