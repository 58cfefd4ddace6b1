using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>Fireworks open one after the other, for as long as they are seen.</summary>
public sealed class Fireworks : Component
{
    private const double Opens = 0.5, Next = 0.4, Fades = 0.7;

    /// <param name="rockets">Picture, middle and radius of each.</param>
    public static Node Make(params ReadOnlySpan<(string Picture, float X, float Y, float Radius)> rockets)
    {
        Node node = new("fireworks", All, new Fireworks());
        foreach ((string picture, float x, float y, float radius) in rockets)
        {
            node.Add(Ui.Picture("rocket", OnDisc(x, y, radius), picture));
        }

        return node;
    }

    protected override void OnEnable()
    {
        foreach (Node rocket in Node.Children)
        {
            rocket.Veil = 1;
        }

        UntilDisabled.Run(Steps());
    }

    private IEnumerator<Wait> Steps()
    {
        for (int i = 0; ; i = (i + 1) % Node.Children.Count)
        {
            Node rocket = Node.Children[i];
            (rocket.Zoom, rocket.Veil) = (0.05f, 0);
            rocket.ZoomTo(1, Opens).With(Ease.CubicOut);
            rocket.VeilTo(1, Fades).With(delay: Opens);
            yield return Next;
        }
    }
}
