using System.Diagnostics;
using Korval.Common;
using Korval.Engine;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>Measures the longest frame while the largest panel opens for the first time. The time for filling pixels is not included.</summary>
internal static class PanelBench
{
    private const int FrameCount = 45, AttemptCount = 3;

    public static void Run()
    {
        OpenPanelAndMeasure(1); // the first run does not count, because it also compiles the code
        Console.WriteLine($"{"opening a large panel",-26}  {MeasureLongestFrame(1),8:0.0} ms for the longest frame, {MeasureLongestFrame(2.25f):0.0} ms at 4K");
    }

    // Other programs can only make a frame longer, so the lowest result is the most accurate.
    private static double MeasureLongestFrame(float scale) => Enumerable.Range(0, AttemptCount).Min(_ => OpenPanelAndMeasure(scale));

    private static double OpenPanelAndMeasure(float scale)
    {
        double longestFrame = 0;
        StartBench.RunInLobby(scale, host =>
        {
            using SKNoDrawCanvas canvas = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
            host.Get<ScreenOpener>().Open(Door.Events);
            for (int i = 0; i < FrameCount; i++)
            {
                long start = Stopwatch.GetTimestamp();
                host.RunFrame(1 / 60.0);
                host.Draw(canvas, scale);
                double frameTime = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                longestFrame = Math.Max(longestFrame, frameTime);
                Thread.Sleep(Math.Max(0, 16 - (int)frameTime));
            }
        });
        return longestFrame;
    }
}
