using static Korval.Engine.Box;

namespace Korval.Games.Pearls.Blind;

/// <summary>
/// A window blind with two painted carp. It comes down in front of the symbols during a spin and rises to show the result.
/// </summary>
internal sealed class ChangerBird(DragonFigure dragon) : Component
{
    public const double LowerSeconds = 1;
    private const double RaiseSeconds = 0.25;
    private const float Height = 548, RaisedRodY = 112, LoweredRodY = 697;

    private Node windowBlind = null!, rod = null!;
    private Node[] carps = [];
    private float loweredFraction;

    // ---- parts

    /// <summary>Creates the blind, which hangs behind the cabinet.</summary>
    public Node MakeWindowBlind()
    {
        Node rightCarp = MakeCarp(InParent(494, 0, 494, Height));
        rightCarp.Scale = new(-1, 1);
        carps = [MakeCarp(InParent(0, 0, 494, Height)), rightCarp];
        return new Node("window", OnCanvas(359, 179, 988, Height), this, new ClipMask(16),
            Ui.Picture("blind", InParent(0, 0, 988, Height), "pearls/blind").With(carps).AssignTo(out windowBlind));
    }

    private static Node MakeCarp(Box box) => Ui.Picture("carp", box, "pearls/carp");

    /// <summary>Creates the rod at the lower end of the blind. The rod is in front of the cabinet.</summary>
    public Node MakeRod() => Ui.Picture("rod", OnCanvas(338, RaisedRodY, 1030, 90), "pearls/blind-rod").AssignTo(out rod);

    protected override void OnEnable()
    {
        SetLoweredFraction(0);
        foreach (Node carp in carps)
        {
            carp.Animate("swims", -2, 2, 1, angle => carp.Rotation = angle * carp.Scale.X)
                .With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    // ---- movement

    public void Lower() => AnimateTo(1, 0.76 * LowerSeconds, Ease.QuadIn).Then(() =>
        AnimateTo(0.965f, 0.12 * LowerSeconds, Ease.QuadOut).Then(() =>
            AnimateTo(1, 0.12 * LowerSeconds, Ease.QuadIn)));

    public void Raise()
    {
        if (IsActive)
        {
            AnimateTo(0, RaiseSeconds, Ease.QuadInOut);
        }
    }

    private Tween AnimateTo(float fraction, double seconds, Ease ease) =>
        Node.Animate("hangs", () => loweredFraction, fraction, seconds, SetLoweredFraction).With(ease);

    private void SetLoweredFraction(float fraction)
    {
        loweredFraction = fraction;
        windowBlind.DrawOffset = new(0, Height * (1 - fraction));
        rod.DrawOffset = new(0, (RaisedRodY - LoweredRodY) * fraction);
        dragon.HeadDirection = fraction; // 0 is the normal pose, in which the head is when the blind begins to fall
    }
}
