/*
 * Builds the scenery of a storm and switches it with the number of free spins in the stake.
 * MakeBackground creates the hidden nodes and stores them in fields, so it has to run before the
 * count first leaves zero. From OnEnable on, Show reacts to stake changes while FlashSky loops
 * beside it; shownFreeSpins links the two. SetStormActive carries out the change between calm and
 * storm, including the heroes' flight.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

/// <summary>
/// The storm during free spins: lightning flashes, the heroes fly, and a lamp projects the number of remaining free spins onto
/// a cloud.
/// </summary>
internal sealed class StormEffect(Stake stake, params HeroFigure[] heroes) : Component
{
    private const double FadeSeconds = 0.4, FlashSeconds = 0.09, BadgeRotationSeconds = 0.3;

    private Node sky = null!, bolts = null!, whiteFlash = null!, machineGlow = null!, freeSpinLamp = null!, freeSpinBadge = null!;
    private Label freeSpinCount = null!;
    /// <summary>
    /// Keeps its value while the component is disabled, so enabling again with the same count
    /// changes nothing.
    /// </summary>
    private int shownFreeSpins;

    /// <summary>Creates the parts behind the machine.</summary>
    public Node[] MakeBackground()
    {
        Surface glow = new(SKColors.Transparent, 46) { Glow = (SKColor.Parse("#F6D8FF"), 12) };
        return
        [
            Ui.Picture("storm", FillParent, "heroes/storm").Hidden().AssignTo(out sky),
            Ui.Picture("flashes", FillParent, "heroes/storm-flash").Hidden().AssignTo(out bolts),
            new Node("white", FillParent, new ColourFill(SKColors.White)).Hidden().AssignTo(out whiteFlash),
            Ui.Surface("light", OnCanvas(270, 150, 1166, 606), glow).Hidden().AssignTo(out machineGlow),
            MakeFreeSpinLamp().Hidden().AssignTo(out freeSpinLamp),
        ];
    }

    /// <summary>Creates a lamp on the roof, which projects the number of free spins onto a cloud.</summary>
    private Node MakeFreeSpinLamp()
    {
        TextStyle countStyle = new TextStyle(66, FontWeight.ExtraBold, SKColors.White).WithOutline(9, "#241468");
        Surface nameBackground = new(SKColor.Parse("#1A0A50"), 20) { Line = Palette.Gold2, LineWidth = 2.5f };
        // The number is a sibling of the badge, so it stays upright while the badge turns. Badge,
        // number and name plate share the centre x = 1570, which for the plate is 1484 + 172 / 2.
        return Ui.Group("free spins", FillParent,
            Ui.Picture("beam", OnCanvas(1410, 102, 324, 706), "heroes/beam"),
            Ui.Picture("badge", AroundPointOnCanvas(1570, 232, 98), "heroes/badge-free-spin").AssignTo(out freeSpinBadge),
            Ui.Text("number", Centre(1570, 256, 110), "", countStyle).AssignTo(out freeSpinCount),
            Ui.Surface("name", OnCanvas(1484, 356, 172, 40), nameBackground,
                Ui.Text("text", Centre(86, 27).InParent, "Lượt miễn phí", new(19, FontWeight.ExtraBold, SKColors.White))));
    }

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
            // NextDouble stays below 1, so the pause lasts from 2 to just under 5 seconds. The
            // count is read after it, as the storm may have ended meanwhile.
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

        // Going from 0 to 8 or from 1 to 0 switches the storm; 8 to 7 just turns the badge.
        if (shownFreeSpins == 0 || remaining == 0)
        {
            SetStormActive(remaining > 0);
        }
        else
        {
            freeSpinBadge.RotateBy(-360, BadgeRotationSeconds);
        }

        shownFreeSpins = remaining;
        // At zero the old number stays, since the lamp is still visible while it fades out.
        if (remaining > 0)
        {
            freeSpinCount.Text = $"{remaining}";
        }
    }

    private void SetStormActive(bool isActive)
    {
        foreach (Node part in (ReadOnlySpan<Node>)[sky, freeSpinLamp, machineGlow])
        {
            part.Transparency = part.Active ? part.Transparency : 1;
            part.Active = true;
            // The callback runs after Show has stored the new count, so if free spins return
            // during a fade-out, it leaves the parts active.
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
