using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>
/// The wheel in the window. It speeds up, slows down with a tick at every peg, and stops at the prize that the server has drawn.
/// </summary>
internal sealed class WheelView : Component
{
    private const double SwingBackSeconds = 0.25, SpinSeconds = 3, PointerReturnSeconds = 0.12, MinTickIntervalSeconds = 0.06;
    private const float SwingBackAngle = 9, PointerTilt = 8, AccelerationFraction = 0.12f;

    /// <summary>The centre of the wheel, relative to the window's top left corner.</summary>
    public static readonly Vector2 Centre = new(372, 414);

    /// <summary>Half the width of the pointer's picture.</summary>
    public const float PointerRadius = 70;

    private Node disc = null!, prizeNames = null!, sectorLight = null!, pointer = null!;
    private RimLights lights = null!;
    private double lastTickTime;
    private int pegIndex;

    /// <summary>The angle at which the wheel stands between spins, or will stand after the current spin.</summary>
    private float stopAngle = WheelDisc.AngleWithFirstPrizeOnTop; // at first the pointer shows the jackpot

    public static Node MakeNode()
    {
        WheelView wheel = new();
        return new("wheel", FillParent, wheel,
            WheelDisc.MakeNode("disc", AroundPointInParent(Centre.X, Centre.Y, WheelDisc.Radius),
                WheelDisc.MakeSectorLight().Hidden().AssignTo(out wheel.sectorLight),
                WheelDisc.MakePrizeNames().AssignTo(out wheel.prizeNames))
                .AssignTo(out wheel.disc),
            RimLights.MakeNode(AroundPointInParent(Centre.X, Centre.Y, WheelDisc.Radius)).AssignTo(out wheel.lights),
            MakePointer(AroundPointInParent(Centre.X, 110, PointerRadius), out wheel.pointer));
    }

    /// <summary>Creates the pointer, which swings around its red knob.</summary>
    public static Node MakePointer(Box box, out Node tip) =>
        new("pointer", box, new Node("tip", FillParent, new Picture("wheel/pointer")).AssignTo(out tip));

    /// <summary>The rotation of the disc, in degrees counter-clockwise.</summary>
    public float Angle => disc.Rotation;

    /// <summary>The index of the prize under the pointer.</summary>
    public int PrizeIndex => (GetPegIndex(Angle) % WheelDisc.PrizeCount + WheelDisc.PrizeCount) % WheelDisc.PrizeCount;

    private static int GetPegIndex(float angle) => (int)MathF.Floor((angle - 90) / WheelDisc.SectorAngle);

    protected override void OnCreated() => disc.Rotation = stopAngle;

    /// <summary>Turns the wheel back a little. It stays there while the server draws the prize.</summary>
    public void SwingBack()
    {
        sectorLight.Active = false;
        lights.IsBlinkingFast = true;
        disc.RotateTo(stopAngle + SwingBackAngle, SwingBackSeconds);
    }

    /// <summary>Returns the wheel to its position before the spin, because the server has drawn no prize.</summary>
    public void CancelSpin()
    {
        lights.IsBlinkingFast = false;
        disc.RotateTo(stopAngle, SwingBackSeconds);
    }

    /// <summary>Replaces the text of a prize on the wheel with the amount won, because this amount can differ from the usual prize.</summary>
    public void SetPrizeText(int prize, string text) => prizeNames.Children.ElementAtOrDefault(prize)?.SetText(text);

    /// <summary>Turns the wheel several times and stops it at a random position within the prize's sector.</summary>
    public IEnumerator<Wait> SpinTo(int prize)
    {
        disc.StopTweens("rotation");
        float from = (disc.Rotation % 360 + 360) % 360;
        int angleInSector = Host.Random.Next(3, 27);
        int rotations = Host.Random.Next(4, 7);
        float to = WheelDisc.SectorAngle * (prize + 1) + angleInSector + 60 - 360 * rotations;
        stopAngle = to;
        pegIndex = GetPegIndex(from);
        yield return Node.Animate("turn", 0, 1, SpinSeconds, progress =>
            SetAngle(progress >= 1 ? to : from + (to - from) * GetDistanceFraction(progress))).With(Ease.Linear);
        lights.IsBlinkingFast = false;
        sectorLight.Rotation = -prize * WheelDisc.SectorAngle;
        sectorLight.Active = true;
        sectorLight.Alpha = 1;
        sectorLight.FadeTo(0.35f, 0.3).With(Ease.QuadInOut, loops: 5, backAndForth: true);
    }

    // Returns which fraction of the whole rotation is complete. The wheel speeds up quickly and then slows down gradually.
    private static float GetDistanceFraction(float timeFraction)
    {
        timeFraction = timeFraction < AccelerationFraction
            ? timeFraction * timeFraction / (2 * AccelerationFraction)
            : timeFraction - AccelerationFraction / 2;
        return Ease.CubicOut.Evaluate(timeFraction / (1 - AccelerationFraction / 2));
    }

    private void SetAngle(float angle)
    {
        disc.Rotation = angle;
        if (pegIndex != GetPegIndex(angle))
        {
            pegIndex = GetPegIndex(angle);
            PlayPegTick();
        }
    }

    private void PlayPegTick()
    {
        pointer.Rotation = PointerTilt;
        pointer.RotateTo(0, PointerReturnSeconds);
        if (Host.Now >= lastTickTime + MinTickIntervalSeconds)
        {
            lastTickTime = Host.Now;
            PlaySound("sl7_click");
        }
    }

    // When the window closes during a spin, the wheel jumps to its final position.
    protected override void OnDisable()
    {
        Node.StopTweensInSubtree();
        lights.IsBlinkingFast = false;
        sectorLight.Active = false;
        pointer.Rotation = 0;
        disc.Rotation = stopAngle;
    }
}

/// <summary>The lights around the wheel. Two sets of lights blink alternately.</summary>
internal sealed class RimLights : Component
{
    private double lastChangeTime;

    /// <summary>Whether the lights alternate faster, as during a spin.</summary>
    public bool IsBlinkingFast { get; set; }

    public static Node MakeNode(Box box) => new("rim", box, new Picture("wheel/rim-1"), new RimLights());

    protected override void OnUpdate(double seconds)
    {
        if (Host.Now >= lastChangeTime + (IsBlinkingFast ? 0.12 : 0.4))
        {
            lastChangeTime = Host.Now;
            Picture rim = Node.Get<Picture>();
            rim.Name = rim.Name == "wheel/rim-1" ? "wheel/rim-2" : "wheel/rim-1";
        }
    }
}
