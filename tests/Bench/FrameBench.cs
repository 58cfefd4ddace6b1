using System.Diagnostics;
using Korval.Engine;
using Korval.Kit;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// A screen's frames against the same pictures, texts and lines drawn straight by SkiaSharp: recorded once and played
/// back, so that the tree, the clock and the layout are all that differs.
/// </summary>
internal static class FrameBench
{
    private const int Rounds = 15, FramesPerRound = 20;

    public static void Run(string name, Action<TestHost> arrange)
    {
        using TestHost host = new();
        arrange(host);
        host.Advance(3);
        Run(name, host);
    }

    /// <summary>Measures what a host shows by now.</summary>
    public static void Run(string name, TestHost host)
    {
        using SKSurface surface = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight));
        for (int i = 0; i < 60; i++)
        {
            host.Frame();
            host.Host.Draw(surface.Canvas, 1);
        }

        using SKSurface kept = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight));
        host.Host.DrawChanges(kept, 1);
        using SKPictureRecorder recorder = new();
        host.Host.Draw(recorder.BeginRecording(SKRect.Create(Host.CanvasWidth, Host.CanvasHeight)), 1);
        using SKPicture picture = recorder.EndRecording();

        List<double> own = [], hand = [], changes = [];
        for (int round = 0; round < Rounds; round++)
        {
            own.Add(Time(() =>
            {
                host.Frame();
                host.Host.Draw(surface.Canvas, 1);
            }));
            hand.Add(Time(() => surface.Canvas.DrawPicture(picture)));
            changes.Add(Time(() =>
            {
                host.Frame();
                host.Host.DrawChanges(kept, 1);
            }));
        }

        // The lower quarter: a climbing jackpot is a new text in each frame, and may be. What is made in every frame shows.
        long[] allocated = new long[100];
        for (int i = 0; i < allocated.Length; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            host.Frame();
            host.Host.DrawChanges(kept, 1);
            allocated[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        long bytes = allocated.Order().ElementAt(allocated.Length / 4);
        double ratio = own.Zip(hand, (a, b) => a / b).Order().ElementAt(Rounds / 2);
        double share = own.Zip(changes, (a, b) => b / a).Order().ElementAt(Rounds / 2);
        Console.WriteLine($"{name,-26}  {share,8:0.000} of a whole frame ({changes.Min():0.00} against {own.Min():0.00} ms)");
        Console.WriteLine($"{name,-26}  {ratio,8:0.00} x by hand ({own.Min():0.00} against {hand.Min():0.00} ms), {bytes} bytes a steady frame");
    }

    private static double Time(Action frame)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < FramesPerRound; i++)
        {
            frame();
        }

        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / FramesPerRound;
    }
}
