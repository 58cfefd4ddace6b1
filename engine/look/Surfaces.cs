/*
 * Paints the shapes that windows, buttons, fields, bubbles and bars are made of. A record holds
 * only the values that describe its shape; Paint draws it into a box from 0, 0 to width, height
 * and keeps nothing between calls. Painting goes from back to front, shadow or glow first and
 * lines late, so the order of the calls decides what stays visible. What reaches beyond the box
 * has to fit into Margin, so a larger shadow, glow or point needs a look at that number too.
 * Button lip and face take their colours from the same ButtonColour.
 */
using SkiaSharp;

namespace Korval.Engine.Look;

/// <summary>A rounded shape with a fill and, if wanted, a line, a shadow and a glow: wells, rows, capsules, plates.</summary>
public sealed record Surface(Fill Fill, float Radius) : Drawing
{
    public Fill? Line { get; init; }
    public float LineWidth { get; init; } = 2;

    /// <summary>The line's middle so far inside the edge; by default it lies whole inside.</summary>
    public float? LineInset { get; init; }

    /// <summary>Drop, blur and strength of the shadow below.</summary>
    public (float Drop, float Blur, float Strength) Shadow { get; init; }
    public (SKColor Colour, float Blur) Glow { get; init; }

    /// <summary>Sunken things are dark above and light below.</summary>
    public bool Sunken { get; init; }

    /// <summary>
    /// Room for the shadow's drop and three times its blur, or three times the glow's blur,
    /// whichever is more, and 2 to spare. A shadow of (10, 9, 0.5) needs 10 + 27 + 2 = 39; with
    /// strength 0 its drop and blur do not count.
    /// </summary>
    public override float Margin => Math.Max(Shadow.Strength > 0 ? Shadow.Drop + 3 * Shadow.Blur : 0, Glow.Blur * 3) + 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        // At most half of the shorter side, so a large radius makes a capsule: 99 on a box 200 by
        // 40 becomes 20.
        float radius = Math.Min(Radius, Math.Min(width, height) / 2);
        if (Shadow.Strength > 0)
        {
            canvas.Shadow(box, radius, Shadow.Drop, Shadow.Blur, Shadow.Strength);
        }

        if (Glow.Blur > 0)
        {
            canvas.Glow(box, radius, Glow.Colour, Glow.Blur);
        }

        canvas.Round(box, radius, Fill);
        // Comes after the fill, which would cover it, and before the line, which may lie over it.
        if (Sunken)
        {
            canvas.RoundLine(box.Inset(1), radius - 1, "#B004061A #0004061A@40 #00FFFFFF@70 #50B9C4F2", 2);
        }

        if (Line != null)
        {
            // Half the width puts the line's outer rim on the edge: a width of 2.5 gives 1.25. The
            // radius shrinks by the same amount, so that the line's corners stay concentric with
            // the shape.
            float inset = LineInset ?? LineWidth / 2;
            canvas.RoundLine(box.Inset(inset), radius - inset, Line, LineWidth);
        }
    }
}

public enum ButtonColour { Gold, Blue, Red, Jade, Grey }

internal static class ButtonColours
{
    /// <summary>
    /// Grey has no arm of its own but takes the last one, as would a value that the enum does not
    /// name. A new colour needs an arm here and in Lip, or it looks grey.
    /// </summary>
    public static Fill Face(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.GoldFace,
        ButtonColour.Blue => "#6F86E8 #3D50B8@42 #2F3F9C",
        ButtonColour.Red => "#FF7A5C #E23A2E@42 #C32428",
        ButtonColour.Jade => "#5FE3B4 #17A67F@42 #0F8C6C",
        _ => "#5A628C #464D75 #3E4468",
    };

    public static SKColor Lip(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.Gold4,
        ButtonColour.Blue => SKColor.Parse("#18205A"),
        ButtonColour.Red => Palette.Red4,
        ButtonColour.Jade => Palette.Jade4,
        _ => SKColor.Parse("#262B4A"),
    };
}

/// <summary>The lip below a button, with the shadow that it throws.</summary>
internal sealed record ButtonLip(ButtonColour Colour, float Radius, float Depth, bool Shadow) : Drawing
{
    /// <summary>
    /// Does not grow with Depth: the shadow's drop of 5 and three times its blur of 5 take 20,
    /// which leaves 6 for the lip.
    /// </summary>
    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        // As large as the button but moved down by Depth. With a height of 60 and a depth of 6 it
        // runs from 6 to 66, and a face drawn from 0 to 60 leaves the lowest 6 visible.
        SKRect box = new(0, Depth, width, height + Depth);
        if (Shadow)
        {
            canvas.Shadow(box, Radius, 5, 5, 0.42f);
        }

        canvas.Round(box, Radius, Colour.Lip());
    }
}

internal sealed record ButtonFace(ButtonColour Colour, float Radius, bool Shine = true) : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Round(box, Radius, Colour.Face());
        // Grey gets no shine, whatever Shine says.
        if (Shine && Colour != ButtonColour.Grey)
        {
            SKRect shine = new(6, 5, width - 6, height * 0.44f);
            // The radius follows the face's, less the 5 by which the shine starts lower, but never
            // more than half its height. With a height of 60 the shine runs from 5 to 26.4, so its
            // radius ends at 10.7.
            canvas.Round(shine, Math.Min(Radius - 5, shine.Height / 2), "#57FFFFFF #0FFFFFFF");
        }

        canvas.RoundLine(box.Inset(1.5f), Radius - 1.5f, "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF", 3, Colour == ButtonColour.Grey ? 0.7f : 1);
    }
}

/// <summary>The lacquer box in its gold frame.</summary>
public sealed record Panel : Drawing
{
    /// <summary>
    /// Just the shadow's reach: a drop of 18, three times the blur of 20, and 2 to spare.
    /// </summary>
    public override float Margin => 80;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 28, 18, 20, 0.6f);
        canvas.Round(box, 28, Palette.LeafFrame);
        // Covers all of the frame but a rim 4 wide; the radius is 4 less as well, so the rim keeps
        // its width round the corners.
        canvas.Round(box.Inset(4), 24, Palette.Panel);
        // Lies right against the gold rim: 3 wide with its middle at 5.5, it covers 4 to 7 from
        // the edge.
        canvas.RoundLine(box.Inset(5.5f), 22.5f, SKColor.Parse("#0A0E2E"), 3, 0.55f);
        using SKPath line = Brushes.Notched(box.Inset(14), 14);
        canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.4f);
    }
}

/// <summary>The red sign with a window's title.</summary>
public sealed record Plaque : Drawing
{
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        // Starts from a box 4 smaller on each side, so below the sign it reaches 5 + 3 * 4 - 4 =
        // 13, within the margin of 16.
        canvas.Shadow(box.Inset(4), 12, 5, 4, 0.45f);
        using (SKPath frame = Brushes.Notched(box, 15))
        {
            canvas.Shape(frame, Palette.LeafFrame, 0, height);
        }

        using (SKPath lacquer = Brushes.Notched(box.Inset(4), 13))
        {
            canvas.Shape(lacquer, Palette.Plaque, 4, height - 4);
        }

        using (SKPath line = Brushes.Notched(box.Inset(9), 11))
        {
            canvas.Shape(line, Palette.Leaf, 0, height, 1.5f, 0.55f);
        }

        // One star near each end, as far from the right edge as the other is from the left, so
        // they keep their places when the sign grows with its title.
        foreach (float x in (ReadOnlySpan<float>)[31, width - 31])
        {
            using SKPath star = Brushes.Star(x, height / 2, 8, valley: 0.42f);
            canvas.Shape(star, Palette.Gold2, 0, height);
        }
    }
}

/// <summary>The board with a screen's title, hanging from the upper edge: wide above, narrower below.</summary>
public sealed record TitleBoard(float Slant = 22) : Drawing
{
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        // The board is no rounded box, so its shadow is its own path, 4 longer and drawn with a
        // blur mask.
        using (SKPath shadow = Shape(width, height + 4, 0))
        using (SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5))
        using (SKPaint paint = new() { IsAntialias = true, MaskFilter = blur, Color = Palette.Ink.Fade(0.5f) })
        {
            canvas.DrawPath(shadow, paint);
        }

        using (SKPath frame = Shape(width, height, 0))
        {
            canvas.Shape(frame, "#9A5A1E #E9BC62@55 #FFF0B8", 0, height); // it hangs from the edge: light catches its foot
        }

        // The same outline again, 4 further in, leaves the frame's gold as a rim; the thin line
        // follows at 11.
        using (SKPath lacquer = Shape(width, height, 4))
        {
            canvas.Shape(lacquer, Palette.Plaque, 0, height);
        }

        using (SKPath line = Shape(width, height, 11))
        {
            canvas.Shape(line, Palette.Gold3, 0, height, 1.5f, 0.55f);
        }

        foreach (float x in (ReadOnlySpan<float>)[46, width - 46])
        {
            using SKPath star = Brushes.Star(x, height / 2 - 3, 7, valley: 0.36f);
            canvas.Shape(star, Palette.Gold2, 0, height);
        }
    }

    /// <summary>
    /// Builds the outline, moved inwards by inset; the caller owns the path and disposes it.
    /// </summary>
    private SKPath Shape(float width, float height, float inset)
    {
        // The sides slant, so they must move a little more than inset across to lie inset apart:
        // 11 gives 11.44. The corner's radius shrinks with the inset but not below 4: insets of 0,
        // 4 and 11 give 14, 10 and 4.
        float side = inset * 1.04f, corner = Math.Max(4, 14 - inset);
        using SKPathBuilder path = new();
        // Begins 6 above the box, so that the upper edge and its line stay out of sight when the
        // board hangs from the screen's edge.
        path.MoveTo(side, -6);
        path.LineTo(width - side, -6);
        // ArcTo rounds the corner at its first point on the way to its second and draws the
        // straight piece before it. Here that is the right side and foot corner; the next call
        // does the left one, and Close draws the rest of the left side and the top.
        path.ArcTo(new SKPoint(width - Slant - side, height - inset), new SKPoint(width / 2, height - inset), corner);
        path.ArcTo(new SKPoint(Slant + side, height - inset), new SKPoint(side, -6), corner);
        path.Close();
        return path.Detach();
    }
}

/// <summary>A strip across the screen with its gold edge below (top strip) or above (bottom strip).</summary>
public sealed record Strip(bool AtBottom = false) : Drawing
{
    /// <summary>
    /// The larger drop, 6, and three times the blur of 6.
    /// </summary>
    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        // A negative drop throws the shadow upwards, since a strip at the bottom has the screen
        // above it.
        canvas.Shadow(box, 0, AtBottom ? -4 : 6, 6, 0.4f);
        canvas.Round(box, 0, Palette.Strip);
        canvas.Round(new(0, 0, width, 1.5f), 0, SKColors.White, 0.16f);
        // The gold edge is 3 high and lies on the side towards the screen: on a top strip 64 high
        // it runs from 61 to 64.
        float edge = AtBottom ? 0 : height - 3;
        canvas.Round(new(0, edge, width, edge + 3), 0, "#FFF0B8 #E9BC62 #9A5A1E");
    }
}

public enum FieldState { Normal, Hover, Focus, Error }

internal sealed record FieldBox(FieldState State) : Drawing
{
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        // Only the focus paints outside the box. The glow comes before the fill, which covers its
        // inner part, and the ring, 3 wide with its middle 2.25 outside, keeps 0.75 clear of the
        // edge.
        if (State == FieldState.Focus)
        {
            canvas.Glow(box.Inset(-2), 16, Palette.Gold2.Fade(0.5f), 5);
            canvas.RoundLine(box.Inset(-2.25f), 16.25f, Palette.Gold2, 3, 0.9f);
        }

        canvas.Round(box, 14, SKColor.Parse("#0A0F36"));
        canvas.Round(new(3, 3, width - 3, 12), 10, "#66000010 #00000010");
        // Only the colour changes with the state; the line keeps its width and place, so the field
        // does not seem to jump.
        SKColor line = State switch { FieldState.Focus => Palette.Gold2, FieldState.Error => Palette.Red1, FieldState.Hover => Palette.Quiet, _ => Palette.InputLine };
        canvas.RoundLine(box.Inset(1.25f), 12.75f, line, 2.5f);
    }
}

/// <summary>A red capsule with a number or a word.</summary>
public sealed record BadgeShape(bool Jade = false) : Drawing
{
    public override float Margin => 14;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, height / 2, 4, 4, 0.45f);
        canvas.Round(box, height / 2, Jade ? "#5FE3B4 #17A67F #0B6B5A" : "#FF7A5C #E23A2E #A3131F");
        // The line's middle is on the edge itself, so half of it, 1.25, lies outside the capsule.
        canvas.RoundLine(box, height / 2, SKColors.White, 2.5f);
    }
}

/// <summary>A white speech bubble with a tail towards the one who speaks.</summary>
/// <param name="TipX">Where the tail ends, from the bubble's top left corner.</param>
/// <param name="TipY">Outside the bubble, or there is no tail.</param>
public sealed record Bubble(float TipX, float TipY) : Drawing
{
    /// <summary>
    /// Does not follow the tip: one that ends more than 40 outside the bubble lies beyond it.
    /// </summary>
    public override float Margin => 40;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 18, 4, 4, 0.45f);
        using SKPath tail = Tail(width, height);
        // Before the bubble, which then covers the foot of the tail, so no seam shows between
        // them. With the tip inside the box, the bubble covers the whole tail.
        canvas.Shape(tail, "#FFFFFF #F3E9D6", 0, height);
        canvas.Round(box, 18, "#FFFFFF #F3E9D6");
    }

    // It grows out of the edge that is nearest to its tip and leans towards it.
    private SKPath Tail(float width, float height)
    {
        using SKPathBuilder path = new();
        // A tip between top and bottom takes the left or right edge, another the upper or lower
        // one. The foot sits 3 inside that edge, so that the two shapes overlap.
        bool sideways = TipY > 0 && TipY < height;
        float edge = sideways ? TipX < 0 ? 3 : width - 3 : TipY < 0 ? 3 : height - 3;
        float length = sideways ? height : width, tip = sideways ? TipY : TipX;
        // The foot is 20 wide and stays 12 from the ends. On an edge of 200 a tip at 40 gives a
        // foot from 48 to 68, a tip at 160 one from 132 to 152, so the tail leans outwards by 8.
        // The inner Max keeps Clamp from throwing when the edge is shorter than 44.
        float from = Math.Clamp(tip + (tip < length / 2 ? 8 : -28), 12, Math.Max(12, length - 32));
        Point(edge, from, move: true);
        Point(edge, Math.Min(from + 20, length - 12));
        path.LineTo(TipX, TipY);
        path.Close();
        return path.Detach();

        void Point(float across, float along, bool move = false)
        {
            // Swaps the axes for a tail at the side, so the sums above serve all four edges.
            SKPoint at = sideways ? new(across, along) : new(along, across);
            if (move)
            {
                path.MoveTo(at);
            }
            else
            {
                path.LineTo(at);
            }
        }
    }
}

/// <summary>A note with a point that shows to what it belongs.</summary>
public sealed record Tip(bool PointAbove = false) : Drawing
{
    /// <summary>Where the point is; without it in the middle.</summary>
    public float? PointX { get; init; }

    public override float Margin => 24;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, 12, 4, 4, 0.45f);
        // Keeps the point 25 from both ends: its half width of 11 and the corner's 12 make 23, so
        // it stays clear of the rounding. The inner Max keeps Clamp valid below a width of 50.
        float edge = PointAbove ? 0 : height, tip = PointAbove ? -11 : height + 11, middle = Math.Clamp(PointX ?? width / 2, 25, Math.Max(25, width - 25));
        using SKPathBuilder path = new();
        path.AddRoundRect(box, 12, 12, SKPathDirection.Clockwise);
        using SKPath body = path.Detach();
        using SKPathBuilder point = new();
        // The foot reaches 2 into the body, so that the union has an overlap to join and the
        // outline does not run across the foot of the point.
        point.MoveTo(middle - 11, edge + (PointAbove ? 2 : -2));
        point.LineTo(middle, tip);
        point.LineTo(middle + 11, edge + (PointAbove ? 2 : -2));
        point.Close();
        using SKPath pointer = point.Detach();
        using SKPath whole = body.Op(pointer, SKPathOp.Union);
        canvas.Shape(whole, SKColor.Parse("#0A0E2E"), 0, height);
        canvas.Shape(whole, Palette.Leaf, 0, height, 1.8f);
    }
}

/// <summary>The bar of a progress: jade, with slanted light.</summary>
internal sealed record ProgressFill : Drawing
{
    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Round(box, height / 2, "#5FE3B4 #2CC48F@45 #0F8C6C");
        // The clip keeps the stripes inside the rounded bar and must go before the last line is
        // drawn.
        int saved = canvas.Save();
        using (SKRoundRect round = new(box, height / 2))
        {
            canvas.ClipRoundRect(round, antialias: true);
        }

        using SKPaint paint = new() { IsAntialias = true, Color = SKColors.White.WithAlpha(34) };
        // Stripes are 12 wide, every 26, and lean right by 0.7 of the height. Starting one height
        // too far left fills the left end: with a height of 20 the first stands at -20 to -8 below
        // and at -6 to 6 above.
        for (float x = -height; x < width; x += 26)
        {
            using SKPathBuilder stripe = new();
            stripe.MoveTo(x, height);
            stripe.LineTo(x + 12, height);
            stripe.LineTo(x + 12 + height * 0.7f, 0);
            stripe.LineTo(x + height * 0.7f, 0);
            stripe.Close();
            using SKPath shape = stripe.Detach();
            canvas.DrawPath(shape, paint);
        }

        canvas.RestoreToCount(saved);
        canvas.RoundLine(box.Inset(1), height / 2 - 1, "#80FFFFFF #00FFFFFF@60 #00FFFFFF", 2);
    }
}

/// <summary>The knob of switches and sliders.</summary>
internal sealed record Knob(bool On, bool Dot = false) : Drawing
{
    public override float Margin => 14;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        SKRect box = new(0, 0, width, height);
        canvas.Shadow(box, height / 2, 3, 3, 0.45f);
        canvas.Round(box, height / 2, On ? "#FFFFFF #FFE9A8 #FFC63D" : "#C9D0EE #7F8AB8");
        canvas.RoundLine(box.Inset(1), height / 2 - 1, "#E0FFFFFF #10FFFFFF", 2);
        if (Dot)
        {
            canvas.RoundLine(box.Inset(0.75f), height / 2 - 0.75f, Palette.Gold4, 1.5f);
            // Leaves 0.32 of the width for the dot: 11.52 on a knob of 36.
            canvas.Round(box.Inset(width * 0.34f), width, Palette.Gold3);
        }
    }
}
