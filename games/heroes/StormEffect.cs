using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>
/// The storm during free spins: lightning flashes, the heroes fly, and a lamp projects the number of remaining free spins onto
/// a cloud.
/// </summary>
internal sealed class StormEffect(Stake stake) : Component
{
    private const double FadeSeconds = 0.4, FlashSeconds = 0.09, BadgeRotationSeconds = 0.3;

    // The parts of the effect, set when the screen is created. They belong to different layers of the screen.
    public Node sky = null!, bolts = null!, whiteFlash = null!, freeSpinLamp = null!, freeSpinBadge = null!, machineGlow = null!;
    public Label freeSpinCountLabel = null!;
    public HeroFigure[] heroes = [];

    private int shownFreeSpins;

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        UntilDisabled.Run(FlashSky());
        Show();
    }

    private IEnumerator<Wait> FlashSky()
    {
        while (true)
        {
            yield return 2 + 3 * Host.Random.NextDouble();
            bolts.Active = shownFreeSpins > 0;
            yield return FlashSeconds;
            bolts.Active = false;
        }
    }

    private void Show()
    {
        int remaining = stake.FreeSpins?.Remaining ?? 0;
        if (remaining == shownFreeSpins)
        {
            return;
        }

        if (shownFreeSpins == 0 || remaining == 0)
        {
            SetStormActive(remaining > 0);
        }
        else
        {
            freeSpinBadge.RotateBy(-360, BadgeRotationSeconds);
        }

        shownFreeSpins = remaining;
        if (remaining > 0)
        {
            freeSpinCountLabel.Text = $"{remaining}";
        }
    }

    private void SetStormActive(bool isActive)
    {
        foreach (Node part in (ReadOnlySpan<Node>)[sky, freeSpinLamp, machineGlow])
        {
            part.Transparency = part.Active ? part.Transparency : 1;
            part.Active = true;
            part.AnimateTransparency(isActive ? 0 : 1, FadeSeconds).Then(() => part.Active = shownFreeSpins > 0);
        }

        whiteFlash.Active = true;
        whiteFlash.Transparency = 0;
        whiteFlash.AnimateTransparency(1, FadeSeconds).Then(() => whiteFlash.Active = false);
        bolts.Active = isActive;
        UntilDisabled.After(FadeSeconds, () => bolts.Active = false);
        Array.ForEach(heroes, hero => hero.SetFlying(isActive));
    }
}
