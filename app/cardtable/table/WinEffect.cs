/*
 * Builds a hidden group of pictures and a confetti emitter, which Show fades in and Hide fades
 * out. Show also starts the pulsing light, emits the confetti once and schedules the fireworks,
 * which share two nodes.
 */
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The effect for a hand that wins immediately: light, a dark room and fireworks. Place it behind all cards.</summary>
public sealed class WinEffect : Component
{
    private const double FadeSeconds = 0.3, PulseSeconds = 0.6, BurstSeconds = 0.5, ConfettiSeconds = 2;
    private static readonly string[] confettiPictures =
    [
        "effects/confetti-curl-red", "effects/confetti-square-blue", "effects/confetti-star-pink", "effects/confetti-strip-jade",
        "effects/confetti-triangle-gold",
        "effects/coin-1", "effects/coin-2", "effects/coin-3",
    ];

    private readonly Node[] fireworkNodes = new Node[2];
    private Node feltGlow = null!;
    private ParticleEffect confetti = null!;

    /// <summary>
    /// The effect is created first because AssignTo fills its fields while the tree is built. Show
    /// relies on those fields.
    /// </summary>
    public static Node MakeNode()
    {
        WinEffect effect = new();
        effect.confetti = new()
        {
            PictureNames = confettiPictures,
            Size = 42,
            StartSpeed = 980,
            Gravity = 900,
            LifeSeconds = ConfettiSeconds,
        };
        return new Node("felt light", FillParent, effect,
            Ui.Picture("felt", OnCanvas(174, 144, 1358, 588), "table/felt-light").AssignTo(out effect.feltGlow),
            Ui.Picture("dark", FillParent, "table/spot"),
            Ui.Picture("firework0", AroundPointOnCanvas(262, 196, 115), "effects/firework-red")
                .Hidden().AssignTo(out effect.fireworkNodes[0]),
            Ui.Picture("firework1", AroundPointOnCanvas(1440, 190, 125), "effects/firework-jade")
                .Hidden().AssignTo(out effect.fireworkNodes[1]),
            new Node("joy", AroundPointOnCanvas(853, 470, 20), effect.confetti)).Hidden();
    }

    /// <param name="burstDelays">When each firework bursts, in seconds from now, alternately left and right. Can be empty.</param>
    public void Show(params ReadOnlySpan<double> burstDelays)
    {
        // A repeated call while the effect is visible continues from the current opacity instead
        // of flashing back to 0.
        Node.Alpha = Node.Active ? Node.Alpha : 0;
        Node.Active = true;
        Node.FadeTo(1, FadeSeconds);
        feltGlow.Alpha = 0.7f;
        // The light swings between 0.7 and 1 without end.
        feltGlow.FadeTo(1, PulseSeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        confetti.EmitParticles(36);
        for (int i = 0; i < burstDelays.Length; i++)
        {
            // Three delays use the left, right and left node. The local variable gives each
            // callback its own node.
            Node firework = fireworkNodes[i % 2];
            UntilDisabled.After(burstDelays[i], () => ShowFirework(firework));
        }
    }

    /// <summary>
    /// Resets opacity and scale, since an earlier burst leaves the node faded out. The firework
    /// grows for 0.5 seconds, then fades for 0.5, so bursts on the same side need a second between
    /// them to finish.
    /// </summary>
    private static void ShowFirework(Node firework)
    {
        firework.Active = true;
        firework.Alpha = 1;
        firework.Scale = new(0.2f);
        firework.ScaleTo(1, BurstSeconds).With(Ease.CubicOut);
        firework.FadeOut(BurstSeconds).With(Ease.QuadIn, delay: BurstSeconds);
    }

    /// <summary>
    /// Does nothing while the effect is inactive, so it can be called without a preceding Show.
    /// </summary>
    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeFromTable();
        }
    }
}
