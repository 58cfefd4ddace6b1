using SkiaSharp;

namespace Korval.Reels;

/// <summary>The bulbs round the board of a jackpot: every third one is out, and the gap runs round.</summary>
internal sealed class RunningLights : Component
{
    private const float BoardWidth = 900, BulbSpacing = 21.5f, BulbRadius = 4.2f;
    private const double StepSeconds = 0.12;
    private const int GapInterval = 3;
    private static readonly SKColor darkBulbColour = SKColor.Parse("#B0491C");
    private static readonly SKPoint[] bulbPositions = GetBulbPositions();

    // As they stand in the pictures, which all have the same frame.
    private static SKPoint[] GetBulbPositions()
    {
        using SKPath frame = SKPath.ParseSvgPathData("M118.5 143.5H781.5A23 23 0 0 0 804.5 166.5V351.5A23 23 0 0 0 781.5 374.5H118.5A23 23 0 0 0 95.5 351.5V166.5A23 23 0 0 0 118.5 143.5Z");
        using SKPathMeasure way = new(frame);
        return [.. Enumerable.Range(0, (int)(way.Length / BulbSpacing) + 1).Select(bulb => way.GetPosition(bulb * BulbSpacing))];
    }

    // The hands that hold the board, and what adorns its lower half, lie over the others.
    private static bool IsBulbVisible(SKPoint bulb)
    {
        float aside = Math.Abs(bulb.X - BoardWidth / 2);
        return bulb.Y < 150 ? Math.Abs(aside - 116) > 37 : bulb.Y < 285 || aside < 78;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float unit = box.Width / BoardWidth;
        Paint paint = painter.Paint;
        paint.Color = darkBulbColour.Fade(alpha);
        for (int i = (int)(Host.Now / StepSeconds % GapInterval); i < bulbPositions.Length; i += GapInterval)
        {
            if (IsBulbVisible(bulbPositions[i]))
            {
                painter.Canvas.DrawCircle(bulbPositions[i].X * unit, bulbPositions[i].Y * unit, BulbRadius * unit, paint);
            }
        }
    }
}
