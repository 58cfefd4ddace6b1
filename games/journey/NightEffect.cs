using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>Turns the scene to night during free spins: the sky darkens, and lamps blink around the slot machine.</summary>
/// <param name="areReelsStopped">The lamps blink faster while the reels spin.</param>
internal sealed class NightEffect(Func<bool> areReelsStopped) : Component
{
    private const double FadeSeconds = 0.8, BlinkSecondsWhenStopped = 0.4, BlinkSecondsWhileSpinning = 0.12;

    private Node sky = null!, machineGlow = null!, lamps = null!, evenLamps = null!, oddLamps = null!;
    private bool isNight;
    private double lastBlinkTime;

    /// <summary>Creates the parts behind the machine.</summary>
    public Node[] MakeBackground()
    {
        Surface glow = new(SKColors.Transparent, 46) { Glow = (Palette.Gold2.Fade(0.7f), 16) };
        return
        [
            Ui.Picture("night", FillParent, "journey/background-free").Hidden().AssignTo(out sky),
            Ui.Surface("glow", OnCanvas(270, 150, 1166, 606), glow).Hidden().AssignTo(out machineGlow),
        ];
    }

    /// <summary>Creates the lamps in front of the machine.</summary>
    public Node MakeLamps() => Ui.Group("lamps", FillParent,
        Ui.Picture("even", OnCanvas(276, 156, 1154, 594), "journey/lights-1").AssignTo(out evenLamps),
        Ui.Picture("odd", OnCanvas(276, 156, 1154, 594), "journey/lights-2").Hidden().AssignTo(out oddLamps))
        .Hidden().AssignTo(out lamps);

    public void Show(bool visible)
    {
        if (isNight == visible)
        {
            return;
        }

        isNight = visible;
        foreach (Node part in (ReadOnlySpan<Node>)[sky, machineGlow, lamps])
        {
            part.Transparency = part.Active ? part.Transparency : 1;
            part.Active = true;
            part.AnimateTransparency(visible ? 0 : 1, FadeSeconds).Then(() => part.Active = isNight);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (isNight && Host.Now - lastBlinkTime >= (areReelsStopped() ? BlinkSecondsWhenStopped : BlinkSecondsWhileSpinning))
        {
            lastBlinkTime = Host.Now;
            (evenLamps.Active, oddLamps.Active) = (oddLamps.Active, evenLamps.Active);
        }
    }
}
