using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The room goes dark round what counts at a great moment. Put it over all that only looks on and under what is to be seen.
/// </summary>
public sealed class MomentLight : Skin
{
    private const double Changes = 0.25;

    public static Node Make(string name = "moment light") => new Node(name, All, new MomentLight()).Hidden();

    /// <param name="x">Its middle, from the left.</param>
    /// <param name="y">The same, from above.</param>
    /// <param name="clear">How far round it nothing is darker.</param>
    /// <param name="dark">From here on it is as dark as it gets.</param>
    /// <param name="strength">How dark that is, from 0 to 1.</param>
    public void Show(float x, float y, float clear, float dark, float strength)
    {
        Drawing = new Room(x, y, clear, dark, strength);
        Node.Alpha = Node.Active ? Node.Alpha : 0;
        Node.Active = true;
        Node.FadeTo(1, Changes);
    }

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeFromTable();
        }
    }

    private sealed record Room(float X, float Y, float Clear, float Dark, float Strength) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKShader shader = SKShader.CreateRadialGradient(new(X, Y), Dark, [Palette.Ink.Fade(0), Palette.Ink.Fade(Strength)], [Clear / Dark, 1], SKShaderTileMode.Clamp);
            using SKPaint paint = new() { Shader = shader };
            canvas.DrawRect(0, 0, width, height, paint);
        }
    }
}
