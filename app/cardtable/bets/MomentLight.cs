using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// The room goes dark round what counts at a great moment. Put it over all that only looks on and under what is to be seen.
/// </summary>
public sealed class MomentLight : Component
{
    private const double Changes = 0.25;
    private SKShader? shader;

    public static Node Make(string name = "moment light") => new Node(name, All, new MomentLight()).Hidden();

    /// <param name="x">Its middle, from the left.</param>
    /// <param name="y">The same, from above.</param>
    /// <param name="clear">So far round it nothing is darker.</param>
    /// <param name="dark">From here on it is as dark as it gets.</param>
    /// <param name="strength">How dark that is, from 0 to 1.</param>
    public void Show(float x, float y, float clear, float dark, float strength)
    {
        shader?.Dispose();
        shader = SKShader.CreateRadialGradient(new(x, y), dark, [Palette.Ink.Fade(0), Palette.Ink.Fade(strength)], [clear / dark, 1], SKShaderTileMode.Clamp);
        Node.Alpha = Node.Active ? Node.Alpha : 0;
        Node.Active = true;
        Node.FadeTo(1, Changes);
    }

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeAway(Changes);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Paint paint = painter.Paint;
        paint.Shader = shader;
        paint.Color = SKColors.White.Fade(alpha);
        painter.Canvas.DrawRect(box, paint);
    }

    protected override void OnDestroyed() => shader?.Dispose();
}
