/*
 * Raises and lowers the water with the free spins and responds to stopped reels. Sky, Rings,
 * Lights and Bubbles build the parts, and Sky also attaches the component, so the others have to
 * be called before it is enabled for Follow and Stir to find their nodes. Follow flips the field
 * under when free spins begin or end and starts the animations, Rise applies each water level, and
 * Sway moves the Floats. Stir reads the same field to choose between bubbles and rings.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>
/// The water round the machine. Reels that stop stir it. As long as there are free spins it stands over everything.
/// </summary>
internal sealed class Lake(Stake stake) : Component
{
    private const double Rises = 0.7, Sways = 2, Widens = 0.9;
    private const float Surface = 148 / 960f;

    private bool under;
    private float level;
    private Picture water = null!;
    private Node sky = null!, lanterns = null!, jellyfish = null!, bubbles = null!;
    private readonly List<Node> rings = [];

    /// <summary>Gone under water.</summary>
    public Node? News { get; set; }

    /// <summary>What sways under water.</summary>
    public Node[] Floats { get; set; } = [];

    // ---- its parts stand at different depths

    public Node Sky() => Ui.Group("lake", All, this,
        Ui.Picture("night", All, "pearls/background").As(out sky),
        new Node("deep", All, (water = new("pearls/background-free") { FillKind = FillKind.FromBottom })).Hidden());

    public Node Rings() => Ui.Group("rings", All, Ring(On(30, 744, 260, 50)), Ring(On(1372, 758, 260, 50)));

    private Node Ring(Box box)
    {
        Node ring = Ui.Picture("ring", box, "pearls/ripples");
        rings.Add(ring);
        return ring;
    }

    /// <summary>Two on each side of the jackpot: lanterns, and under water something alive.</summary>
    public Node Lights()
    {
        LanternFace paper = new("#C9FFF6 #2FB0CC@48 #0B4A80") { Light = SKColor.Parse("#8FF0FF") };
        return Ui.Group("lights", All,
            Ui.Group("lanterns", All, Ui.Surface("left", On(411, 0, 100, 140), paper), Ui.Surface("right", On(1195, 0, 100, 140), paper)).As(out lanterns),
            Ui.Group("jellyfish", All, Jellyfish(461), Jellyfish(1245)).Faded(0).As(out jellyfish));
    }

    private static Node Jellyfish(float middle) => Ui.Picture("jellyfish", On(middle - 44, 17, 88, 117), "pearls/jellyfish");

    /// <summary>They rise out of the reel that has just stopped.</summary>
    public Node Bubbles() => Ui.Picture("bubbles", On(368, 416, 186, 300), "pearls/bubbles").Hidden().As(out bubbles);

    // ---- what it does

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Follow());
        Follow();
    }

    private void Follow()
    {
        // Only a difference gets past this test, so the flip below lands on the stake's state.
        // What counts is that Free is set, not how many spins it has left.
        if (under == (stake.Free != null))
        {
            return;
        }

        under = !under;
        // The start is read from level, so a change halfway goes on from the present height
        // instead of jumping.
        Node.Animate("rises", () => level, under ? 1 : 0, Rises, Rise).With(Ease.QuadInOut);
        lanterns.FadeTo(under ? 0 : 1, Rises);
        jellyfish.FadeTo(under ? 1 : 0, Rises);
        rings.ForEach(ring => ring.Active = !under);
        News?.Active = !under;
        foreach (Node floating in Floats)
        {
            if (under)
            {
                UntilDisabled.Run(Sway(floating));
            }
            else
            {
                floating.LiftTo(default, Sways).With(Ease.QuadInOut);
            }
        }
    }

    private IEnumerator<Wait> Sway(Node floating)
    {
        // Waits until the node is active and back at offset zero, so that the sway runs between 0
        // and 3. If the free spins end meanwhile, the wait ends too and no sway begins.
        while (under && (!floating.Active || floating.Lift != default))
        {
            yield return Wait.NextFrame; // it has to come up first
        }

        if (under)
        {
            floating.LiftTo(new(0, 3), Sways).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    private void Rise(float to)
    {
        level = to;
        // The fill starts at about 0.154, not at 0, so level 0.5 gives 0.154 + 0.846 * 0.5, about
        // 0.58. At level 0 the water is switched off and at 1 the sky; in between both are active.
        water.Fill = Surface + (1 - Surface) * to;
        (water.Node.Active, sky.Active) = (to > 0, to < 1);
    }

    /// <summary>A reel has stopped.</summary>
    public void Stir(int reel)
    {
        if (under)
        {
            // One picture serves all reels, so it is moved and reset first: reel 2 puts it at x =
            // 368 + 392 = 760.
            bubbles.Box = On(368 + 196 * reel, 416, 186, 300);
            (bubbles.Active, bubbles.Lift, bubbles.Veil) = (true, default, 0);
            bubbles.LiftTo(new(0, 200), Widens);
            bubbles.VeilTo(1, Widens).With(Ease.QuadIn).Then(() => bubbles.Active = false);
            return;
        }

        foreach (Node ring in rings)
        {
            (ring.Zoom, ring.Veil) = (1, 0);
            ring.ZoomTo(1.3f, Widens);
            // The ring returns to its normal size while invisible and then fades in, so the jump
            // in size is not seen.
            ring.VeilTo(1, Widens).Then(() =>
            {
                ring.Zoom = 1;
                ring.VeilTo(0, Widens);
            });
        }
    }
}
