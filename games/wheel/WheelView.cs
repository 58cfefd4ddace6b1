using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The wheel turns with its weight, ticks past every peg and rests on what was drawn.</summary>
internal sealed class WheelView : Component
{
    private const double WindUpSeconds = 0.25, SpinSeconds = 3, PointerReturnSeconds = 0.12, MinTickIntervalSeconds = 0.06;
    private const float WindUpAngle = 9, PointerTilt = 8, AccelerationFraction = 0.12f;

    private Node disc = null!, prizeNames = null!, sectorLight = null!, pointer = null!;
    private RimLights lights = null!;
    private double lastTickTime;
    private int pegIndex;

    /// <summary>Where it stands between the turns, or will stand after this one.</summary>
    private float stopAngle = WheelDisc.FirstPrizeOnTopAngle; // the jackpot invites

    public static Node Make()
    {
        WheelView wheel = new();
        return new("wheel", FillParent, wheel,
            WheelDisc.Make("disc", AroundPointInParent(372, 414, WheelDisc.Radius), WheelDisc.Light().Hidden().AssignTo(out wheel.sectorLight), WheelDisc.MakePrizeNames().AssignTo(out wheel.prizeNames)).AssignTo(out wheel.disc),
            RimLights.Make(AroundPointInParent(372, 414, WheelDisc.Radius)).AssignTo(out wheel.lights),
            MakePointer(AroundPointInParent(372, 110, 70), out wheel.pointer));
    }

    /// <summary>It hangs by its red knob.</summary>
    public static Node MakePointer(Box box, out Node tip) => new("pointer", box, new Node("tip", FillParent, new Picture("wheel/pointer")).AssignTo(out tip));

    /// <summary>How far the disc is turned against the clock.</summary>
    public float Angle => disc.Rotation;

    /// <summary>What the pointer shows.</summary>
    public int PrizeIndex => (GetPegIndex(Angle) % WheelDisc.PrizeCount + WheelDisc.PrizeCount) % WheelDisc.PrizeCount;

    private static int GetPegIndex(float angle) => (int)MathF.Floor((angle - 90) / WheelDisc.SectorAngle);

    protected override void OnCreated() => disc.Rotation = stopAngle;

    /// <summary>Drawn back a little, until the prize is known.</summary>
    public void WindUp()
    {
        sectorLight.Active = false;
        lights.IsFast = true;
        disc.RotateTo(stopAngle + WindUpAngle, WindUpSeconds);
    }

    /// <summary>There was no prize: back to where it stood.</summary>
    public void CancelSpin()
    {
        lights.IsFast = false;
        disc.RotateTo(stopAngle, WindUpSeconds);
    }

    /// <summary>A sector shows what it pays, whatever the house has put there.</summary>
    public void SetPrizeText(int prize, string text) => prizeNames.Children.ElementAtOrDefault(prize)?.SetText(text);

    /// <summary>Several times round, and to some place in the prize's sector.</summary>
    public IEnumerator<Wait> SpinTo(int prize)
    {
        disc.StopTweens("rotation");
        float from = (disc.Rotation % 360 + 360) % 360;
        int place = Host.Random.Next(3, 27), rounds = Host.Random.Next(4, 7);
        float to = WheelDisc.SectorAngle * (prize + 1) + place + 60 - 360 * rounds;
        stopAngle = to;
        pegIndex = GetPegIndex(from);
        yield return Node.Animate("turn", 0, 1, SpinSeconds, share => SetAngle(share >= 1 ? to : from + (to - from) * GetDistanceFraction(share))).With(Ease.Linear);
        lights.IsFast = false;
        sectorLight.Rotation = -prize * WheelDisc.SectorAngle;
        sectorLight.Active = true;
        sectorLight.Alpha = 1;
        sectorLight.FadeTo(0.35f, 0.3).With(Ease.QuadInOut, loops: 5, backAndForth: true);
    }

    // It gathers speed before it slowly loses it.
    private static float GetDistanceFraction(float timeFraction)
    {
        timeFraction = timeFraction < AccelerationFraction ? timeFraction * timeFraction / (2 * AccelerationFraction) : timeFraction - AccelerationFraction / 2;
        return Ease.CubicOut.Evaluate(timeFraction / (1 - AccelerationFraction / 2));
    }

    private void SetAngle(float angle)
    {
        disc.Rotation = angle;
        if (pegIndex != GetPegIndex(angle))
        {
            pegIndex = GetPegIndex(angle);
            TickPointer();
        }
    }

    private void TickPointer()
    {
        pointer.Rotation = PointerTilt;
        pointer.RotateTo(0, PointerReturnSeconds);
        if (Host.Now >= lastTickTime + MinTickIntervalSeconds)
        {
            lastTickTime = Host.Now;
            PlaySound("sl7_click");
        }
    }

    // A wheel that nobody sees any more stands still.
    protected override void OnDisable()
    {
        Node.StopTweensInSubtree();
        (lights.IsFast, sectorLight.Active, pointer.Rotation, disc.Rotation) = (false, false, 0, stopAngle);
    }
}

/// <summary>The lights round the wheel take turns.</summary>
internal sealed class RimLights : Component
{
    private double lastChangeTime;

    /// <summary>Something is going on.</summary>
    public bool IsFast { get; set; }

    public static Node Make(Box box) => new("rim", box, new Picture("wheel/rim-1"), new RimLights());

    protected override void OnUpdate(double seconds)
    {
        if (Host.Now >= lastChangeTime + (IsFast ? 0.12 : 0.4))
        {
            lastChangeTime = Host.Now;
            Picture rim = Node.Get<Picture>();
            rim.Name = rim.Name == "wheel/rim-1" ? "wheel/rim-2" : "wheel/rim-1";
        }
    }
}
