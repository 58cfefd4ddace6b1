using SkiaSharp;

namespace Korval.Reels;

/// <summary>The bulbs around the board of a jackpot. Every third bulb is dark, and the dark ones move around the frame.</summary>
internal sealed class RunningLights : Component
{
    private const float BoardWidth = 900, BulbSpacing = 21.5f, BulbRadius = 4.2f;
    private const double StepSeconds = 0.12;
    private const int DarkBulbInterval = 3;
    private static readonly SKColor darkBulbColour = SKColor.Parse("#B0491C");
    private static readonly SKPoint[] bulbPositions = GetBulbPositions();

    // The picture of the board contains the bulbs, all of them lit. The frame is the same on all boards.
    private static SKPoint[] GetBulbPositions()
    {
        using SKPath frame = SKPath.ParseSvgPathData(
            "M118.5 143.5H781.5A23 23 0 0 0 804.5 166.5V351.5A23 23 0 0 0 781.5 374.5H118.5A23 23 0 0 0 95.5 351.5V166.5A23 23 0 0 0 118.5 143.5Z");
        using SKPathMeasure frameMeasure = new(frame);
        int bulbCount = (int)(frameMeasure.Length / BulbSpacing) + 1;
        return [.. Enumerable.Range(0, bulbCount).Select(bulb => frameMeasure.GetPosition(bulb * BulbSpacing))];
    }

    // Some bulbs are hidden behind ornaments or behind the hands that hold the board.
    private static bool IsBulbVisible(SKPoint bulb)
    {
        float distanceFromCentre = Math.Abs(bulb.X - BoardWidth / 2);
        return bulb.Y < 150 ? Math.Abs(distanceFromCentre - 116) > 37 : bulb.Y < 285 || distanceFromCentre < 78;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float scale = box.Width / BoardWidth;
        Paint paint = painter.NewPaint;
        paint.Color = darkBulbColour.Fade(alpha);
        for (int i = (int)(Host.Now / StepSeconds % DarkBulbInterval); i < bulbPositions.Length; i += DarkBulbInterval)
        {
            if (IsBulbVisible(bulbPositions[i]))
            {
                painter.Canvas.DrawCircle(bulbPositions[i].X * scale, bulbPositions[i].Y * scale, BulbRadius * scale, paint);
            }
        }
    }
}
