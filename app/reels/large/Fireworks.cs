using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>Open one after the other and fade, again and again.</summary>
public sealed class Fireworks : Component
{
    private const double IntervalSeconds = 0.4, OpenSeconds = 0.5, FadeSeconds = 0.7;
    private static readonly string[] pictures = ["effects/firework-gold", "effects/firework-jade", "effects/firework-red"];

    private Fireworks() { }

    /// <param name="positions">Their middles and widths.</param>
    public static Node Make(params (float X, float Y, float Width)[] positions) => new Node("fireworks", FillParent, new Fireworks())
        .With([.. positions.Select(static (place, i) => Ui.Picture("firework", AroundPointInParent(place.X, place.Y, place.Width / 2), pictures[i % pictures.Length]))]);

    protected override void OnEnable()
    {
        foreach (Node one in Node.Children)
        {
            one.Transparency = 1;
        }

        UntilDisabled.Run(LaunchFireworks());
    }

    private IEnumerator<Wait> LaunchFireworks()
    {
        for (int i = 0; ; i = (i + 1) % Node.Children.Count)
        {
            Node one = Node.Children[i];
            (one.Zoom, one.Transparency) = (0.1f, 0);
            one.ZoomTo(1, OpenSeconds).With(Ease.CubicOut);
            one.TransparencyTo(1, FadeSeconds).With(delay: OpenSeconds);
            yield return IntervalSeconds;
        }
    }
}
