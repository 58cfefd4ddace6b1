/*
 * Paints the backgrounds of windows, titles and screen bars, and fits a title sign to its text.
 * Each drawing works from back to front, beginning with its shadow, so a gold frame is a full
 * shape of which only the rim stays visible once the smaller face covers it. The order of the
 * calls in Paint therefore matters. TitleAutoWidth paints nothing: it sets the width of its node
 * when it is created and again when the title label holds another string.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>The background of a window: a blue panel in a gold frame.</summary>
public sealed record Panel : Drawing
{
    /// <summary>
    /// The shadow is moved down by 18 and its blur reaches 3 * 20 further, so it needs 78 below the
    /// box.
    /// </summary>
    public override float Margin => 80;

    /// <summary>
    /// Gives 88 for any height. Change it together with the radius and the blur in Paint.
    /// </summary>
    public override float GetFixedSideWidth(float height) => 28 + 3 * 20; // the corner radius plus the blur of the shadow

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box, 28, 18, 20, 0.6f);
        canvas.FillRoundRect(box, 28, Palette.GoldLeafFrame);
        // Each inset is taken off the radius too, 28 - 4 = 24, so that the frame is equally wide
        // at the corners.
        canvas.FillRoundRect(box.Inset(4), 24, Palette.Panel);
        canvas.StrokeRoundRect(box.Inset(5.5f), 22.5f, SKColor.Parse("#0A0E2E"), 3, 0.55f);
        using SKPath line = CanvasExtensions.CreateNotchedPath(box.Inset(14), 14);
        canvas.DrawShape(line, Palette.GoldLeaf, 0, height, 1.5f, 0.4f);
    }
}

/// <summary>The red sign behind a window's title.</summary>
public sealed record TitlePlaque : Drawing
{
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.DrawShadow(box.Inset(4), 12, 5, 4, 0.45f);
        using (SKPath frame = CanvasExtensions.CreateNotchedPath(box, 15))
        {
            canvas.DrawShape(frame, Palette.GoldLeafFrame, 0, height);
        }

        using (SKPath lacquer = CanvasExtensions.CreateNotchedPath(box.Inset(4), 13))
        {
            // The gradient runs from 4 to height - 4, the extent of the inset shape, so its end
            // colours are not lost under the frame.
            canvas.DrawShape(lacquer, Palette.TitleBackground, 4, height - 4);
        }

        using (SKPath line = CanvasExtensions.CreateNotchedPath(box.Inset(9), 11))
        {
            canvas.DrawShape(line, Palette.GoldLeaf, 0, height, 1.5f, 0.55f);
        }

        foreach (float x in (ReadOnlySpan<float>)[31, width - 31])
        {
            using SKPath star = CanvasExtensions.CreateStarPath(x, height / 2, 8, innerRadiusFraction: 0.42f);
            canvas.DrawShape(star, Palette.Gold2, 0, height);
        }
    }
}

/// <summary>Adjusts the width of a title sign to its text. The sign stays centred.</summary>
public sealed class TitleAutoWidth : Component
{
    private string measuredTitle = "";

    /// <summary>
    /// Shared by both sides of the centred text, 55 each. The stars of a TitlePlaque end 31 + 8 =
    /// 39 from the edge, which leaves 16 free.
    /// </summary>
    public float ExtraWidth { get; init; } = 110;
    /// <summary>
    /// A later change takes effect only when the title is measured again.
    /// </summary>
    public float MinWidth { get; set; } = 260;

    protected override void OnCreated() => FitToTitle();

    protected override void OnUpdate(double seconds)
    {
        // Comparing references is cheap enough for each update. An equal text in a new string
        // object only causes one more measurement.
        if (!ReferenceEquals(measuredTitle, Node.Get<Label>("title").Text))
        {
            FitToTitle();
        }
    }

    private void FitToTitle()
    {
        Label title = Node.Get<Label>("title");
        measuredTitle = title.Text;
        // A text 200.2 wide gives 201 + 110 = 311; one 123.4 wide gives 234, which is raised to
        // 260.
        Node.Width = Math.Max(MinWidth, MathF.Ceiling(title.GetSingleLineWidth(Host.Pictures.Fonts)) + ExtraWidth);
    }
}

/// <summary>The board behind a screen's title. It hangs from the upper edge of the screen and is narrower at the bottom.</summary>
public sealed record TitleBoard(bool HasStars = true) : Drawing
{
    private const float SlantWidth = 22;

    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        // Made 4 taller than the board, so that the shadow shows below its lower edge.
        using (SKPath shadow = CreatePath(width, height + 4, 0))
        {
            canvas.DrawShadow(shadow, 5, 0.5f);
        }

        using (SKPath frame = CreatePath(width, height, 0))
        {
            canvas.DrawShape(frame, "#9A5A1E #E9BC62@55 #FFF0B8", 0, height); // brightest at the lower edge
        }

        using (SKPath lacquer = CreatePath(width, height, 4))
        {
            canvas.DrawShape(lacquer, Palette.TitleBackground, 0, height);
        }

        using (SKPath line = CreatePath(width, height, 11))
        {
            canvas.DrawShape(line, Palette.Gold3, 0, height, 1.5f, 0.55f);
        }

        foreach (float x in HasStars ? (ReadOnlySpan<float>)[46, width - 46] : [])
        {
            using SKPath star = CanvasExtensions.CreateStarPath(x, height / 2 - 3, 7, innerRadiusFraction: 0.36f);
            canvas.DrawShape(star, Palette.Gold2, 0, height);
        }
    }

    /// <summary>
    /// The last argument shrinks with the inset but not below 4: insets 0, 4 and 11 give 14, 10 and
    /// 4.
    /// </summary>
    private static SKPath CreatePath(float width, float height, float inset) =>
        CanvasExtensions.CreateHangingBoardPath(width, height, inset, SlantWidth, Math.Max(4, 14 - inset));
}

/// <summary>A bar along the upper or lower edge of the screen. A gold line separates it from the rest of the screen.</summary>
public sealed record ScreenBar(bool IsAtBottom = false) : Drawing
{
    /// <summary>
    /// Exactly the reach of the shadow of an upper bar: 6 down plus 3 * 6 of blur.
    /// </summary>
    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        // The shadow falls towards the middle of the screen: up from a lower bar, down from an
        // upper one.
        canvas.DrawShadow(box, 0, IsAtBottom ? -4 : 6, 6, 0.4f);
        canvas.FillRoundRect(box, 0, Palette.ScreenBar);
        canvas.FillRoundRect(new(0, 0, width, 1.5f), 0, SKColors.White, 0.16f);
        // The gold line lies on the side that faces the screen: from 77 to 80 in an upper bar 80
        // high, from 0 to 3 in a lower one.
        float edge = IsAtBottom ? 0 : height - 3;
        canvas.FillRoundRect(new(0, edge, width, edge + 3), 0, "#FFF0B8 #E9BC62 #9A5A1E");
    }
}
