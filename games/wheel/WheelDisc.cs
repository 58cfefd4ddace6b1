using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>
/// The disc of the wheel. Its prizes follow each other clockwise. While the disc is not rotated, the first prize fills the
/// sector just below the three o'clock position.
/// </summary>
internal static class WheelDisc
{
    public const int PrizeCount = 12;
    public const float SectorAngle = 360f / PrizeCount, Radius = 310;

    /// <summary>The rotation, in degrees counter-clockwise, that puts the first prize at the top.</summary>
    public const float AngleWithFirstPrizeOnTop = 105;

    private const float PrizeNameRadius = 214;
    private static readonly string[] prizeNames = ["HŨ", "2K", "50K", "5K", "200K", "10K", "100K", "1K", "500K", "20K", "1M", "3K"];

    public static Node MakeNode(string name, Box box, params ReadOnlySpan<Node> overlays)
    {
        Node face = new("face", FillParent, new Picture("wheel/wheel")) { Rotation = -AngleWithFirstPrizeOnTop };
        face.Add(overlays);
        return new(name, box, face);
    }

    /// <summary>Creates the names of all prizes. The top of each name points towards the rim.</summary>
    public static Node MakePrizeNames()
    {
        Node names = new("names", FillParent);
        for (int i = 0; i < PrizeCount; i++)
        {
            // The text colours suit the sectors: every other sector is cream, and those between are red and blue in turn.
            TextStyle style = i switch
            {
                0 => new(34, FontWeight.ExtraBold, Palette.Red3),
                _ when i % 2 == 0 => new(30, FontWeight.ExtraBold, Palette.Brown),
                _ => new(30, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 6, OutlineColour = i % 4 == 1 ? Palette.Red4 : Palette.Navy },
            };
            (float sin, float cos) = MathF.SinCos(i * SectorAngle * MathF.PI / 180);
            Box box = InParent(Radius + PrizeNameRadius * sin - 50, Radius - PrizeNameRadius * cos - 24, 100, 48);
            names.Add(new Node("name", box, new Label(prizeNames[i], style)) { Rotation = -i * SectorAngle });
        }

        return names;
    }

    /// <summary>Creates a bright outline around the first sector.</summary>
    public static Node MakeSectorLight() => new("light", FillParent, new DrawingView(new SectorLightDrawing()));

    /// <summary>Returns the outline of the sector at the top of a disc with this width.</summary>
    private static SKPath CreateSectorPath(float width)
    {
        const float SectorRadiusFraction = 262 / Radius;
        float centre = width / 2;
        float sectorRadius = SectorRadiusFraction * centre;
        SKRect disc = new(centre - sectorRadius, centre - sectorRadius, centre + sectorRadius, centre + sectorRadius);
        using SKPathBuilder path = new();
        path.MoveTo(centre, centre);
        path.ArcTo(disc, -90 - SectorAngle / 2, SectorAngle, false);
        path.Close();
        return path.Detach();
    }

    private sealed record SectorLightDrawing : Drawing
    {
        public override float Margin => 4;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPath sector = CreateSectorPath(width);
            using SKPaint paint = new()
            {
                IsAntialias = true,
                Style = SKPaintStyle.Stroke,
                StrokeJoin = SKStrokeJoin.Round,
                StrokeWidth = 16,
                Color = Palette.Gold2,
            };
            using (SKMaskFilter blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9))
            {
                paint.MaskFilter = blur;
                canvas.DrawPath(sector, paint);
            }

            paint.MaskFilter = null;
            paint.StrokeWidth = 5;
            paint.Color = SKColors.White;
            canvas.DrawPath(sector, paint);
        }
    }
}
