using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>Open one after the other and fade, again and again.</summary>
public sealed class Fireworks : Component
{
    private const double Next = 0.4, Opens = 0.5, Fades = 0.7;
    private static readonly string[] pictures = ["effects/firework-gold", "effects/firework-jade", "effects/firework-red"];

    private Fireworks() { }

    /// <param name="places">Their middles and widths.</param>
    public static Node Make(params (float X, float Y, float Width)[] places) => new Node("fireworks", All, new Fireworks())
        .With([.. places.Select(static (place, i) => Ui.Picture("firework", InDisc(place.X, place.Y, place.Width / 2), pictures[i % pictures.Length]))]);

    protected override void OnEnable()
    {
        foreach (Node one in Node.Children)
        {
            one.Veil = 1;
        }

        UntilDisabled.Run(Steps());
    }

    private IEnumerator<Wait> Steps()
    {
        for (int i = 0; ; i = (i + 1) % Node.Children.Count)
        {
            Node one = Node.Children[i];
            (one.Zoom, one.Veil) = (0.1f, 0);
            one.ZoomTo(1, Opens).With(Ease.CubicOut);
            one.VeilTo(1, Fades).With(delay: Opens);
            yield return Next;
        }
    }
}
