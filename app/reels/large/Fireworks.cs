/*
 * Makes one picture per given position and launches them in turn for as long as the node is
 * enabled. OnEnable hides them all and starts the loop, which runs until the node is disabled.
 */
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>Fireworks that explode one after the other and fade, in an endless loop.</summary>
public sealed class Fireworks : Component
{
    /// <summary>
    /// One firework lasts 0.5 + 0.7 = 1.2 seconds and a new one starts every 0.4, so with three
    /// positions each has just faded when its turn returns.
    /// </summary>
    private const double IntervalSeconds = 0.4, ExplodeSeconds = 0.5, FadeSeconds = 0.7;
    private static readonly string[] pictures = ["effects/firework-gold", "effects/firework-jade", "effects/firework-red"];

    private Fireworks() { }

    /// <param name="positions">The centre and the width of each firework.</param>
    public static Node MakeNode(params (float X, float Y, float Width)[] positions) => new Node("fireworks", FillParent, new Fireworks())
        .With([.. positions.Select(static (position, i) =>
            Ui.Picture("firework", AroundPointInParent(position.X, position.Y, position.Width / 2), pictures[i % pictures.Length]))]);

    protected override void OnEnable()
    {
        foreach (Node firework in Node.Children)
        {
            firework.Transparency = 1;
        }

        UntilDisabled.Run(LaunchFireworks());
    }

    private IEnumerator<Wait> LaunchFireworks()
    {
        for (int i = 0; ; i = (i + 1) % Node.Children.Count)
        {
            Node firework = Node.Children[i];
            // Size and transparency are reset because the previous round left the picture
            // full-sized and invisible.
            firework.Zoom = 0.1f;
            firework.Transparency = 0;
            firework.ZoomTo(1, ExplodeSeconds).With(Ease.CubicOut);
            firework.AnimateTransparency(1, FadeSeconds).With(delay: ExplodeSeconds);
            yield return IntervalSeconds;
        }
    }
}
