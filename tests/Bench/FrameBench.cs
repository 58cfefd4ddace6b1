using System.Diagnostics;
using Korval.Engine;
using Korval.Kit;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// What a frame of a screen costs as a share of the same frame drawn whole; and the whole one against the same pictures,
/// texts and lines drawn straight by SkiaSharp, so that the tree, the clock and the layout are all that differs.
/// </summary>
internal static class FrameBench
{
    private const int Rounds = 15, FramesPerRound = 20;
    private static readonly SKRectI[] all = [new(0, 0, (int)Host.CanvasWidth, (int)Host.CanvasHeight)];

    /// <summary>Measures what a host shows in so many frames, from now on or from what a call begins.</summary>
    public static void Run(string name, TestHost host, int frames = Rounds * FramesPerRound, Action? begin = null)
    {
        begin?.Invoke();
        using (Display memory = Display.InMemory())
        {
            Share(name, "memory", memory, host, frames);
        }

        using Display? card = Display.WithOpenGl();
        if (card != null)
        {
            begin?.Invoke();
            Share(name, "OpenGL", card, host, frames);
        }
    }

    private static void Share(string name, string where, Display display, TestHost host, int frames)
    {
        host.Engine.DrawChanges(display.Kept, 1);
        List<(double Changes, double Whole)> times = [];
        for (int i = 0; i < frames; i++)
        {
            double step = Time(host.Frame);
            double changes = Time(() => display.Show(host.Engine.DrawChanges(display.Kept, 1)));
            double whole = Time(() =>
            {
                host.Engine.Draw(display.Whole.Canvas, 1);
                display.Show(all);
            });
            times.Add((step + changes, step + whole));
        }

        // The middle one: the machine may have other work.
        double Middle(Func<(double Changes, double Whole), double> of) => times.Select(of).Order().ElementAt(frames / 2);
        Console.WriteLine($"{name + ", " + where,-32}  {Middle(static time => time.Changes / time.Whole),8:0.000} of a whole frame ({Middle(static time => time.Changes):0.00} against {Middle(static time => time.Whole):0.00} ms)");
    }

    /// <summary>Holds the whole drawing of a screen against one by hand.</summary>
    public static void ByHand(string name, TestHost host)
    {
        using Display display = Display.InMemory();
        SKCanvas canvas = display.Whole.Canvas;
        for (int i = 0; i < 60; i++)
        {
            host.Frame();
            host.Engine.Draw(canvas, 1);
        }

        using SKPictureRecorder recorder = new();
        host.Engine.Draw(recorder.BeginRecording(SKRect.Create(Host.CanvasWidth, Host.CanvasHeight)), 1);
        using SKPicture picture = recorder.EndRecording();

        List<double> own = [], hand = [];
        for (int round = 0; round < Rounds; round++)
        {
            own.Add(Round(() =>
            {
                host.Frame();
                host.Engine.Draw(canvas, 1);
            }));
            hand.Add(Round(() => canvas.DrawPicture(picture)));
        }

        // The lower quarter: a climbing jackpot is a new text in each frame, and may be. What is made in every frame shows.
        long[] allocated = new long[100];
        for (int i = 0; i < allocated.Length; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            host.Frame();
            host.Engine.DrawChanges(display.Kept, 1);
            allocated[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        long bytes = allocated.Order().ElementAt(allocated.Length / 4);
        double ratio = own.Zip(hand, (a, b) => a / b).Order().ElementAt(Rounds / 2);
        Console.WriteLine($"{name + ", whole",-32}  {ratio,8:0.00} x by hand ({own.Min():0.00} against {hand.Min():0.00} ms), {bytes} bytes a steady frame");
    }

    private static double Round(Action frame) => Time(() =>
    {
        for (int i = 0; i < FramesPerRound; i++)
        {
            frame();
        }
    }) / FramesPerRound;

    private static double Time(Action frame)
    {
        long start = Stopwatch.GetTimestamp();
        frame();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
