using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>Turns the scene to night during free spins: the sky darkens, and lamps blink around the slot machine.</summary>
internal sealed class NightEffect : Component
{
    private const double FadeSeconds = 0.8, BlinkSecondsWhenStopped = 0.4, BlinkSecondsWhileSpinning = 0.12;

    private bool isNight;
    private double lastBlinkTime;

    // Parts of the screen, assigned in JourneyLook. They cannot share a parent node, because other parts lie between them.
    public Node sky = null!, glow = null!, evenLamps = null!, oddLamps = null!;
    public ReelSet reels = null!;

    public void Show(bool visible)
    {
        if (isNight == visible)
        {
            return;
        }

        isNight = visible;
        foreach (Node part in (ReadOnlySpan<Node>)[sky, glow, evenLamps.Parent!])
        {
            part.Transparency = part.Active ? part.Transparency : 1;
            part.Active = true;
            part.AnimateTransparency(visible ? 0 : 1, FadeSeconds).Then(() => part.Active = isNight);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (isNight && Host.Now - lastBlinkTime >= (reels.IsStopped ? BlinkSecondsWhenStopped : BlinkSecondsWhileSpinning))
        {
            lastBlinkTime = Host.Now;
            (evenLamps.Active, oddLamps.Active) = (oddLamps.Active, evenLamps.Active);
        }
    }
}
