/*
 * Controls the layers of the lake, which change with the free spins and with stopping reels. The
 * Make methods return nodes for separate layers and keep what they need in fields; MakeBackground
 * also attaches the component itself, so the others have to run before it is enabled. From then on
 * changes of the stake reach UpdateWater, which flips isUnderWater and animates the level through
 * SetWaterLevel. BirdControl passes stopped reels to OnReelStopped, which uses the same flag to
 * choose between bubbles and ripples.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>The lake around the machine. Reels that stop cause ripples. During free spins the water covers the whole screen.</summary>
internal sealed class LakeScenery(Stake stake) : Component
{
    private const double RiseSeconds = 0.7, RippleSeconds = 0.9;
    private const float MinWaterFraction = 148 / 960f;

    private bool isUnderWater;
    private float level;
    private Picture water = null!;
    private Node sky = null!, lanterns = null!, jellyfish = null!, bubbles = null!;
    private readonly List<Node> ripples = [];

    // ---- parts on different layers

    public Node MakeBackground() => Ui.Group("lake", FillParent, this,
        Ui.Picture("night", FillParent, "pearls/background").AssignTo(out sky),
        new Node("deep", FillParent, new Picture("pearls/background-free").AssignTo(out water)).Hidden());

    public Node MakeRipples() => Ui.Group("rings", FillParent,
        MakeRipple(OnCanvas(30, 744, 260, 50)),
        MakeRipple(OnCanvas(1372, 758, 260, 50)));

    private Node MakeRipple(Box box)
    {
        Node ripple = Ui.Picture("ring", box, "pearls/ripples");
        ripples.Add(ripple);
        return ripple;
    }

    /// <summary>Creates the lanterns on both sides of the jackpot, and the jellyfish that replace them during free spins.</summary>
    public Node MakeLights()
    {
        LanternDrawing lantern = new("#C9FFF6 #2FB0CC@48 #0B4A80") { GlowColour = SKColor.Parse("#8FF0FF") };
        return Ui.Group("lights", FillParent,
            Ui.Group("lanterns", FillParent,
                Ui.Surface("left", OnCanvas(411, 0, 100, 140), lantern),
                Ui.Surface("right", OnCanvas(1195, 0, 100, 140), lantern)).AssignTo(out lanterns),
            Ui.Group("jellyfish", FillParent,
                MakeJellyfish(461),
                MakeJellyfish(1245)).WithAlpha(0).AssignTo(out jellyfish));
    }

    /// <summary>
    /// The centres 461 and 1245 are those of the lanterns (411 + 50 and 1195 + 50), so that one
    /// fades into the other in place.
    /// </summary>
    private static Node MakeJellyfish(float centreX) => Ui.Picture("jellyfish", OnCanvas(centreX - 44, 17, 88, 117), "pearls/jellyfish");

    /// <summary>Creates the bubbles that rise from a reel that has just stopped under water.</summary>
    public Node MakeBubbles() => Ui.Picture("bubbles", OnCanvas(368, 416, 186, 300), "pearls/bubbles").Hidden().AssignTo(out bubbles);

    // ---- water level and ripples

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => UpdateWater());
        UpdateWater();
    }

    private void UpdateWater()
    {
        // The water follows whether FreeSpins is set, not the number remaining. Other changes of
        // the stake stop here and do not restart the animations.
        if (isUnderWater == (stake.FreeSpins != null))
        {
            return;
        }

        isUnderWater = !isUnderWater;
        // The current level is the start, so free spins that end during the rise let the water
        // sink from where it is.
        Node.Animate("rises", () => level, isUnderWater ? 1 : 0, RiseSeconds, SetWaterLevel).With(Ease.QuadInOut);
        lanterns.FadeTo(isUnderWater ? 0 : 1, RiseSeconds);
        jellyfish.FadeTo(isUnderWater ? 1 : 0, RiseSeconds);
        ripples.ForEach(ripple => ripple.Active = !isUnderWater);
    }

    private void SetWaterLevel(float newLevel)
    {
        level = newLevel;
        // The visible part grows from about 0.154 to 1: level 0.25 gives 0.154 + 0.846 * 0.25,
        // about 0.37.
        water.VisibleFraction = MinWaterFraction + (1 - MinWaterFraction) * newLevel;
        water.Node.Active = newLevel > 0;
        // The sky goes only at level 1, when the water picture is wholly visible; before that it
        // is still seen above the surface.
        sky.Active = newLevel < 1;
    }

    /// <summary>Called when a reel has stopped.</summary>
    public void OnReelStopped(int reel)
    {
        if (isUnderWater)
        {
            bubbles.Box = OnCanvas(368 + 196 * reel, 416, 186, 300);
            bubbles.Active = true;
            // The previous rise left the picture shifted by 200 and transparent, so both are reset
            // before it starts again at the new reel.
            bubbles.DrawOffset = default;
            bubbles.Transparency = 0;
            bubbles.AnimateDrawOffset(new(0, 200), RippleSeconds);
            bubbles.AnimateTransparency(1, RippleSeconds).With(Ease.QuadIn).Then(() => bubbles.Active = false);
            return;
        }

        foreach (Node ripple in ripples)
        {
            ripple.Zoom = 1;
            ripple.Transparency = 0;
            ripple.ZoomTo(1.3f, RippleSeconds);
            // After 0.9 seconds the ripple is invisible; only then is its size reset, and it fades
            // in again for another 0.9.
            ripple.AnimateTransparency(1, RippleSeconds).Then(() =>
            {
                ripple.Zoom = 1;
                ripple.AnimateTransparency(0, RippleSeconds);
            });
        }
    }
}
