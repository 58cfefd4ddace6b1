using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The wheel turns with its weight, ticks past every peg and rests on what was drawn.</summary>
internal sealed class WheelTurn : Component
{
    private const double WindsUp = 0.25, Turns = 3, TipFalls = 0.12, QuickestTick = 0.06;
    private const float Windup = 9, Tip = 8, Gathers = 0.12f;

    private Node disc = null!, names = null!, light = null!, tip = null!;
    private RimLights lights = null!;
    private double ticked;
    private int peg;

    /// <summary>Where it stands between the turns, or will stand after this one.</summary>
    private float rest = Disc.FirstOnTop; // the jackpot invites

    public static Node Make()
    {
        WheelTurn wheel = new();
        return new("wheel", All, wheel,
            Disc.Make("disc", InDisc(372, 414, Disc.Radius), Disc.Light().Hidden().As(out wheel.light), Disc.Names().As(out wheel.names)).As(out wheel.disc),
            RimLights.Make(InDisc(372, 414, Disc.Radius)).As(out wheel.lights),
            Pointer(InDisc(372, 110, 70), out wheel.tip));
    }

    /// <summary>It hangs by its red knob.</summary>
    public static Node Pointer(Box box, out Node tip) => new("pointer", box, new Node("tip", All, new Picture("wheel/pointer")).As(out tip));

    /// <summary>How far the disc is turned against the clock.</summary>
    public float Angle => disc.Rotation;

    /// <summary>What the pointer shows.</summary>
    public int Prize => (Pegs(Angle) % Disc.Prizes + Disc.Prizes) % Disc.Prizes;

    private static int Pegs(float angle) => (int)MathF.Floor((angle - 90) / Disc.Sector);

    protected override void OnCreated() => disc.Rotation = rest;

    /// <summary>Drawn back a little, until the prize is known.</summary>
    public void WindUp()
    {
        light.Active = false;
        lights.Quick = true;
        disc.RotateTo(rest + Windup, WindsUp);
    }

    /// <summary>There was no prize: back to where it stood.</summary>
    public void Release()
    {
        lights.Quick = false;
        disc.RotateTo(rest, WindsUp);
    }

    /// <summary>A sector shows what it pays, whatever the house has put there.</summary>
    public void Tell(int prize, string worth) => names.Children.ElementAtOrDefault(prize)?.SetText(worth);

    /// <summary>Several times round, and to some place in the prize's sector.</summary>
    public IEnumerator<Wait> Turn(int prize)
    {
        disc.StopTweens("rotation");
        float from = (disc.Rotation % 360 + 360) % 360;
        int place = Host.Random.Next(3, 27), rounds = Host.Random.Next(4, 7);
        float to = Disc.Sector * (prize + 1) + place + 60 - 360 * rounds;
        rest = to;
        peg = Pegs(from);
        yield return Node.Animate("turn", 0, 1, Turns, share => TurnTo(share >= 1 ? to : from + (to - from) * Way(share))).With(Ease.Linear);
        lights.Quick = false;
        light.Rotation = -prize * Disc.Sector;
        light.Active = true;
        light.Alpha = 1;
        light.FadeTo(0.35f, 0.3).With(Ease.QuadInOut, loops: 5, backAndForth: true);
    }

    // It gathers speed before it slowly loses it.
    private static float Way(float share)
    {
        share = share < Gathers ? share * share / (2 * Gathers) : share - Gathers / 2;
        return Ease.CubicOut.At(share / (1 - Gathers / 2));
    }

    private void TurnTo(float angle)
    {
        disc.Rotation = angle;
        if (peg != Pegs(angle))
        {
            peg = Pegs(angle);
            Tick();
        }
    }

    private void Tick()
    {
        tip.Rotation = Tip;
        tip.RotateTo(0, TipFalls);
        if (Host.Now >= ticked + QuickestTick)
        {
            ticked = Host.Now;
            PlaySound("sl7_click");
        }
    }

    // A wheel that nobody sees any more stands still.
    protected override void OnDisable()
    {
        Node.StopTweensBelow();
        (lights.Quick, light.Active, tip.Rotation, disc.Rotation) = (false, false, 0, rest);
    }
}

/// <summary>The lights round the wheel take turns.</summary>
internal sealed class RimLights : Component
{
    private double changed;

    /// <summary>Something is going on.</summary>
    public bool Quick { get; set; }

    public static Node Make(Box box) => new("rim", box, new Picture("wheel/rim-1"), new RimLights());

    protected override void OnUpdate(double seconds)
    {
        if (Host.Now >= changed + (Quick ? 0.12 : 0.4))
        {
            changed = Host.Now;
            Picture rim = Node.Get<Picture>();
            rim.Name = rim.Name == "wheel/rim-1" ? "wheel/rim-2" : "wheel/rim-1";
        }
    }
}
