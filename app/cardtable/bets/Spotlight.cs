using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Darkens everything behind this node except for a circle.</summary>
public sealed class Spotlight : DrawingView
{
    private const double FadeSeconds = 0.25;

    public static Node MakeNode(string name = "moment light") => new Node(name, FillParent, new Spotlight()).Hidden();

    /// <param name="x">The distance of the circle's centre from the left edge of the screen.</param>
    /// <param name="y">The distance of the circle's centre from the upper edge of the screen.</param>
    /// <param name="clearRadius">The radius within which nothing gets darker.</param>
    /// <param name="darkRadius">The radius at which the full darkness is reached.</param>
    /// <param name="darkness">The full darkness, from 0 to 1.</param>
    public void Show(float x, float y, float clearRadius, float darkRadius, float darkness)
    {
        Drawing = new SpotlightDrawing(x, y, clearRadius, darkRadius, darkness);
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

    private sealed record SpotlightDrawing(float X, float Y, float ClearRadius, float DarkRadius, float Darkness) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKColor[] colours = [Palette.Ink.Fade(0), Palette.Ink.Fade(Darkness)];
            float[] positions = [ClearRadius / DarkRadius, 1];
            using SKShader shader = SKShader.CreateRadialGradient(new(X, Y), DarkRadius, colours, positions, SKShaderTileMode.Clamp);
            using SKPaint paint = new() { Shader = shader };
            canvas.DrawRect(0, 0, width, height, paint);
        }
    }
}
