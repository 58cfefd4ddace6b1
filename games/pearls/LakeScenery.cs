using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>
/// The water round the machine. Reels that stop stir it. As long as there are free spins it stands over everything.
/// </summary>
internal sealed class LakeScenery(Stake stake) : Component
{
    private const double RiseSeconds = 0.7, SwaySeconds = 2, RippleSeconds = 0.9;
    private const float MinFillFraction = 148 / 960f;

    private bool isUnderWater;
    private float level;
    private Picture water = null!;
    private Node sky = null!, lanterns = null!, jellyfish = null!, bubbles = null!;
    private readonly List<Node> ripples = [];

    /// <summary>Gone under water.</summary>
    public Node? NewsTicker { get; set; }

    /// <summary>What sways under water.</summary>
    public Node[] FloatingParts { get; set; } = [];

    // ---- its parts stand at different depths

    public Node MakeBackground() => Ui.Group("lake", FillParent, this,
        Ui.Picture("night", FillParent, "pearls/background").AssignTo(out sky),
        new Node("deep", FillParent, (water = new("pearls/background-free") { FillKind = FillKind.FromBottom })).Hidden());

    public Node MakeRipples() => Ui.Group("rings", FillParent, MakeRipple(On(30, 744, 260, 50)), MakeRipple(On(1372, 758, 260, 50)));

    private Node MakeRipple(Box box)
    {
        Node ring = Ui.Picture("ring", box, "pearls/ripples");
        ripples.Add(ring);
        return ring;
    }

    /// <summary>Two on each side of the jackpot: lanterns, and under water something alive.</summary>
    public Node MakeLights()
    {
        LanternDrawing paper = new("#C9FFF6 #2FB0CC@48 #0B4A80") { GlowColour = SKColor.Parse("#8FF0FF") };
        return Ui.Group("lights", FillParent,
            Ui.Group("lanterns", FillParent, Ui.Surface("left", On(411, 0, 100, 140), paper), Ui.Surface("right", On(1195, 0, 100, 140), paper)).AssignTo(out lanterns),
            Ui.Group("jellyfish", FillParent, MakeJellyfish(461), MakeJellyfish(1245)).Faded(0).AssignTo(out jellyfish));
    }

    private static Node MakeJellyfish(float centreX) => Ui.Picture("jellyfish", On(centreX - 44, 17, 88, 117), "pearls/jellyfish");

    /// <summary>They rise out of the reel that has just stopped.</summary>
    public Node MakeBubbles() => Ui.Picture("bubbles", On(368, 416, 186, 300), "pearls/bubbles").Hidden().AssignTo(out bubbles);

    // ---- what it does

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => UpdateWater());
        UpdateWater();
    }

    private void UpdateWater()
    {
        if (isUnderWater == (stake.FreeSpins != null))
        {
            return;
        }

        isUnderWater = !isUnderWater;
        Node.Animate("rises", () => level, isUnderWater ? 1 : 0, RiseSeconds, SetWaterLevel).With(Ease.QuadInOut);
        lanterns.FadeTo(isUnderWater ? 0 : 1, RiseSeconds);
        jellyfish.FadeTo(isUnderWater ? 1 : 0, RiseSeconds);
        ripples.ForEach(ring => ring.Active = !isUnderWater);
        NewsTicker?.Active = !isUnderWater;
        foreach (Node floating in FloatingParts)
        {
            if (isUnderWater)
            {
                UntilDisabled.Run(Sway(floating));
            }
            else
            {
                floating.OffsetTo(default, SwaySeconds).With(Ease.QuadInOut);
            }
        }
    }

    private IEnumerator<Wait> Sway(Node part)
    {
        while (isUnderWater && (!part.Active || part.DrawOffset != default))
        {
            yield return Wait.NextFrame; // it has to come up first
        }

        if (isUnderWater)
        {
            part.OffsetTo(new(0, 3), SwaySeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    private void SetWaterLevel(float to)
    {
        level = to;
        water.FillFraction = MinFillFraction + (1 - MinFillFraction) * to;
        (water.Node.Active, sky.Active) = (to > 0, to < 1);
    }

    /// <summary>A reel has stopped.</summary>
    public void OnReelStopped(int reel)
    {
        if (isUnderWater)
        {
            bubbles.Box = On(368 + 196 * reel, 416, 186, 300);
            (bubbles.Active, bubbles.DrawOffset, bubbles.Transparency) = (true, default, 0);
            bubbles.OffsetTo(new(0, 200), RippleSeconds);
            bubbles.TransparencyTo(1, RippleSeconds).With(Ease.QuadIn).Then(() => bubbles.Active = false);
            return;
        }

        foreach (Node ring in ripples)
        {
            (ring.Zoom, ring.Transparency) = (1, 0);
            ring.ZoomTo(1.3f, RippleSeconds);
            ring.TransparencyTo(1, RippleSeconds).Then(() =>
            {
                ring.Zoom = 1;
                ring.TransparencyTo(0, RippleSeconds);
            });
        }
    }
}
