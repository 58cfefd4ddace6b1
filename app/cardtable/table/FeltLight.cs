using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// A match is won at once: the felt lights up, the room goes dark, fireworks rise. Nothing else at a table looks like this. It
/// comes first among the table's cards, behind all of them.
/// </summary>
public sealed class FeltLight : Component
{
    private const double Changes = 0.3, Breathes = 0.6, Bursts = 0.5, Rains = 2;
    private static readonly string[] joy =
    [
        "effects/confetti-curl-red", "effects/confetti-square-blue", "effects/confetti-star-pink", "effects/confetti-strip-jade", "effects/confetti-triangle-gold",
        "effects/coin-1", "effects/coin-2", "effects/coin-3",
    ];

    private readonly Node[] rockets = new Node[2];
    private Node felt = null!;
    private Sparks confetti = null!;

    public static Node Make()
    {
        FeltLight light = new();
        return new Node("felt light", All, light,
            Ui.Picture("felt", On(174, 144, 1358, 588), "table/felt-light").As(out light.felt),
            Ui.Picture("dark", All, "table/spot"),
            Ui.Picture("firework0", OnDisc(262, 196, 115), "effects/firework-red").Hidden().As(out light.rockets[0]),
            Ui.Picture("firework1", OnDisc(1440, 190, 125), "effects/firework-jade").Hidden().As(out light.rockets[1]),
            new Node("joy", OnDisc(853, 470, 20), new Sparks { Pictures = joy, Size = 42, Speed = 980, Gravity = 900, Life = Rains }.Out(out light.confetti))).Hidden();
    }

    /// <param name="fireworks">When they burst, left and right in turn, in seconds from now; none without any.</param>
    public void Show(params ReadOnlySpan<double> fireworks)
    {
        Node.Alpha = Node.Active ? Node.Alpha : 0;
        Node.Active = true;
        Node.FadeTo(1, Changes);
        felt.Alpha = 0.7f;
        felt.FadeTo(1, Breathes).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        confetti.Burst(36);
        for (int i = 0; i < fireworks.Length; i++)
        {
            Node firework = rockets[i % 2];
            UntilDisabled.After(fireworks[i], () => Burst(firework));
        }
    }

    private static void Burst(Node firework)
    {
        (firework.Active, firework.Alpha, firework.Scale) = (true, 1, new(0.2f));
        firework.ScaleTo(1, Bursts).With(Ease.CubicOut);
        firework.FadeAway(Bursts).With(Ease.QuadIn, delay: Bursts);
    }

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeFromTable();
        }
    }
}
