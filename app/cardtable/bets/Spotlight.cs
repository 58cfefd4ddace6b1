using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The room goes dark round what counts at a great moment. Put it over all that only looks on and under what is to be seen.
/// </summary>
public sealed class Spotlight : DrawingView
{
    private const double FadeSeconds = 0.25;

    public static Node Make(string name = "moment light") => new Node(name, FillParent, new Spotlight()).Hidden();

    /// <param name="x">Its middle, from the left.</param>
    /// <param name="y">The same, from above.</param>
    /// <param name="clearRadius">How far round it nothing is darker.</param>
    /// <param name="darkRadius">From here on it is as dark as it gets.</param>
    /// <param name="strength">How dark that is, from 0 to 1.</param>
    public void Show(float x, float y, float clearRadius, float darkRadius, float strength)
    {
        Drawing = new SpotlightDrawing(x, y, clearRadius, darkRadius, strength);
        Node.Alpha = Node.Active ? Node.Alpha : 0;
        Node.Active = true;
        Node.FadeTo(1, FadeSeconds);
    }

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeFromTable();
        }
    }

    private sealed record SpotlightDrawing(float X, float Y, float Clear, float DarkRadius, float Darkness) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKShader shader = SKShader.CreateRadialGradient(new(X, Y), DarkRadius, [Palette.Ink.Fade(0), Palette.Ink.Fade(Darkness)], [Clear / DarkRadius, 1], SKShaderTileMode.Clamp);
            using SKPaint paint = new() { Shader = shader };
            canvas.DrawRect(0, 0, width, height, paint);
        }
    }
}
