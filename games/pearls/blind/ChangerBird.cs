using static Korval.Engine.Box;

namespace Korval.Games.Pearls.Blind;

/// <summary>A painted blind with two carps. It falls in front of the cells and opens over the result.</summary>
internal sealed class ChangerBird(Dragon dragon) : Component
{
    public const double Falls = 1;
    private const double Opens = 0.25;
    private const float Height = 548, RodUp = 112, RodDown = 697;

    private Node blind = null!, rod = null!;
    private Node[] carps = [];
    private float down;

    // ---- the look

    /// <summary>Under the cabinet.</summary>
    public Node Blind()
    {
        Node right = Carp(In(494, 0, 494, Height));
        right.Scale = new(-1, 1);
        carps = [Carp(In(0, 0, 494, Height)), right];
        return new Node("window", On(359, 179, 988, Height), this, new Clip(16),
            Ui.Picture("blind", In(0, 0, 988, Height), "pearls/blind").With(carps).As(out blind));
    }

    private static Node Carp(Box box) => Ui.Picture("carp", box, "pearls/carp");

    /// <summary>In front of the cabinet.</summary>
    public Node Rod() => Ui.Picture("rod", On(338, RodUp, 1030, 90), "pearls/blind-rod").As(out rod);

    protected override void OnEnable()
    {
        Hang(0);
        foreach (Node carp in carps)
        {
            carp.Animate("swims", -2, 2, 1, angle => carp.Rotation = angle * carp.Scale.X).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }

    // ---- what it does

    public void Fall() => To(1, 0.76 * Falls, Ease.QuadIn).Then(() => To(0.965f, 0.12 * Falls, Ease.QuadOut).Then(() => To(1, 0.12 * Falls, Ease.QuadIn)));

    public void Open()
    {
        if (IsOn)
        {
            To(0, Opens, Ease.QuadInOut);
        }
    }

    private Tween To(float share, double seconds, Ease ease) => Node.Animate("hangs", () => down, share, seconds, Hang).With(ease);

    private void Hang(float share)
    {
        down = share;
        blind.Lift = new(0, Height * (1 - share));
        rod.Lift = new(0, (RodUp - RodDown) * share);
        dragon.Leaning = 2 * share - 1;
    }
}
