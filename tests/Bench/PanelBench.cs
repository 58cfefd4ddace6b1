using System.Diagnostics;
using Korval.Common;
using Korval.Engine;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>The longest frame while the largest panel opens for the first time: all but the pixels themselves.</summary>
internal static class PanelBench
{
    private const int Frames = 45, Tries = 3;

    public static void Run()
    {
        Open(1); // compiles what it needs
        Console.WriteLine($"{"opening a large panel",-26}  {Best(1),8:0.0} ms is the longest frame, {Best(2.25f):0.0} ms at 4K");
    }

    // Whatever else the machine does can only make a frame longer.
    private static double Best(float scale) => Enumerable.Range(0, Tries).Min(_ => Open(scale));

    private static double Open(float scale)
    {
        double longest = 0;
        StartBench.InLobby(scale, host =>
        {
            using SKNoDrawCanvas canvas = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
            host.Get<ScreenOpener>().Open(Door.Events);
            for (int i = 0; i < Frames; i++)
            {
                long start = Stopwatch.GetTimestamp();
                host.Step(1 / 60.0);
                host.Draw(canvas, scale);
                double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                longest = Math.Max(longest, time);
                Thread.Sleep(Math.Max(0, 16 - (int)time));
            }
        });
        return longest;
    }
}
