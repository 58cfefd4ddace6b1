using System.Diagnostics;
using Korval.Engine;
using Korval.Kit;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// Compares drawing only the changes of a frame with drawing the whole frame. Also compares whole frames with the same drawing commands
/// given directly to SkiaSharp. The difference is the cost of the node tree, the animations and the layout.
/// </summary>
internal static class FrameBench
{
    private const int RoundCount = 15, FramesPerRound = 20;
    private static readonly SKRectI[] wholeCanvas = [new(0, 0, (int)Host.CanvasWidth, (int)Host.CanvasHeight)];

    /// <summary>Measures the given number of frames. The animation, if there is one, starts with the first frame.</summary>
    public static void MeasureIncrementalDrawing(string name, TestHost host, int frameCount = RoundCount * FramesPerRound, Action? startAnimation = null)
    {
        startAnimation?.Invoke();
        using (DrawingTarget memory = DrawingTarget.CreateInMemory())
        {
            PrintTimes(name, "memory", memory, host, frameCount);
        }

        using DrawingTarget? openGl = DrawingTarget.TryCreateOpenGl();
        if (openGl != null)
        {
            startAnimation?.Invoke();
            PrintTimes(name, "OpenGL", openGl, host, frameCount);
        }
    }

    private static void PrintTimes(string name, string targetName, DrawingTarget target, TestHost host, int frameCount)
    {
        host.Engine.DrawChanges(target.IncrementalSurface, 1);
        List<(double ChangesOnlyMilliseconds, double FullDrawingMilliseconds)> frameTimes = [];
        for (int i = 0; i < frameCount; i++)
        {
            double stepTime = MeasureMilliseconds(host.RunFrame);
            double changesTime = MeasureMilliseconds(() => target.ShowChanges(host.Engine.DrawChanges(target.IncrementalSurface, 1)));
            double fullTime = MeasureMilliseconds(() =>
            {
                host.Engine.Draw(target.FullSurface.Canvas, 1);
                target.ShowChanges(wholeCanvas);
            });
            frameTimes.Add((stepTime + changesTime, stepTime + fullTime));
        }

        // The median is used because other programs can slow down single frames.
        double GetMedian(Func<(double ChangesOnlyMilliseconds, double FullDrawingMilliseconds), double> selector) => frameTimes.Select(selector).Order().ElementAt(frameCount / 2);
        Console.WriteLine($"{name + ", " + targetName,-32}  {GetMedian(static time => time.ChangesOnlyMilliseconds / time.FullDrawingMilliseconds),8:0.000} of the time for a full drawing ({GetMedian(static time => time.ChangesOnlyMilliseconds):0.00} instead of {GetMedian(static time => time.FullDrawingMilliseconds):0.00} ms)");
    }

    /// <summary>Compares drawing a complete screen with replaying the same drawing commands in SkiaSharp.</summary>
    public static void CompareWithSkia(string name, TestHost host)
    {
        using DrawingTarget target = DrawingTarget.CreateInMemory();
        SKCanvas canvas = target.FullSurface.Canvas;
        for (int i = 0; i < 60; i++)
        {
            host.RunFrame();
            host.Engine.Draw(canvas, 1);
        }

        using SKPictureRecorder recorder = new();
        host.Engine.Draw(recorder.BeginRecording(SKRect.Create(Host.CanvasWidth, Host.CanvasHeight)), 1);
        using SKPicture picture = recorder.EndRecording();

        List<double> frameTimes = [], skiaTimes = [];
        for (int round = 0; round < RoundCount; round++)
        {
            frameTimes.Add(MeasureMillisecondsPerFrame(() =>
            {
                host.RunFrame();
                host.Engine.Draw(canvas, 1);
            }));
            skiaTimes.Add(MeasureMillisecondsPerFrame(() => canvas.DrawPicture(picture)));
        }

        // The lower quartile leaves out frames in which a jackpot label gets a new text, but includes memory that every frame allocates.
        long[] allocatedBytes = new long[100];
        for (int i = 0; i < allocatedBytes.Length; i++)
        {
            long bytesBefore = GC.GetAllocatedBytesForCurrentThread();
            host.RunFrame();
            host.Engine.DrawChanges(target.IncrementalSurface, 1);
            allocatedBytes[i] = GC.GetAllocatedBytesForCurrentThread() - bytesBefore;
        }

        long steadyFrameBytes = allocatedBytes.Order().ElementAt(allocatedBytes.Length / 4);
        double ratio = frameTimes.Zip(skiaTimes, (a, b) => a / b).Order().ElementAt(RoundCount / 2);
        Console.WriteLine($"{name + ", full drawing",-32}  {ratio,8:0.00} times as long as the same commands in SkiaSharp ({frameTimes.Min():0.00} instead of {skiaTimes.Min():0.00} ms), {steadyFrameBytes} bytes allocated per frame");
    }

    private static double MeasureMillisecondsPerFrame(Action drawFrame) => MeasureMilliseconds(() =>
    {
        for (int i = 0; i < FramesPerRound; i++)
        {
            drawFrame();
        }
    }) / FramesPerRound;

    private static double MeasureMilliseconds(Action drawFrame)
    {
        long start = Stopwatch.GetTimestamp();
        drawFrame();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
