using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Kit;
using Korval.Screens;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// Measures the frames that follow each entry of the screen gallery, drawn without a graphics card. The time until a frame is complete
/// is calculated from the CPU time of each thread, so other programs on the machine do not matter.
/// </summary>
internal static class GalleryBench
{
    private const int Width = 1920, Height = 1080, FrameCount = 270, ReportedCount = 10;
    private const double MaxMedianMilliseconds = 12, MaxPercentile99Milliseconds = 16.7;
    private static readonly double[] threadTimes = new double[4];

    /// <summary>Milliseconds saved by parallel drawing: the work of all threads minus the work of the busiest one.</summary>
    private static double savedMilliseconds;

    private sealed record EntryTimes(string Name, double Median, double Percentile99, double SingleCoreMedian);

    /// <param name="names">Parts of the names of the entries to measure and list. If empty, all are measured and the slowest are listed.</param>
    public static void Run(params string[] names)
    {
        SliceRenderer.DrawInParallel = DrawSlices;
        List<EntryTimes> results = [];
        foreach (GalleryEntry entry in Gallery.All.Where(entry => names.Length == 0 || names.Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase))))
        {
            (double[] frameTimes, double[] singleCoreTimes) = MeasureEntry(entry);
            results.Add(new(entry.Name, frameTimes[FrameCount / 2], frameTimes[FrameCount * 99 / 100], singleCoreTimes[FrameCount / 2]));
        }

        Console.WriteLine($"{results.Count} pictures at {Width} × {Height}: {results.Count(static entry => entry.Median > MaxMedianMilliseconds)} have a median above {MaxMedianMilliseconds} ms a frame, {results.Count(static entry => entry.Percentile99 > MaxPercentile99Milliseconds)} a 99th percentile above {MaxPercentile99Milliseconds} ms");
        foreach (EntryTimes entry in results.OrderByDescending(static entry => entry.Median).Take(names.Length == 0 ? ReportedCount : results.Count))
        {
            Console.WriteLine($"{entry.Name,-32}  {entry.Median,8:0.0} ms, 99 % within {entry.Percentile99:0.0} ms; with a single core {entry.SingleCoreMedian:0.0} ms");
        }

        if (names.Length == 0)
        {
            Console.WriteLine($"rarely dear: {string.Join(", ", results.OrderByDescending(static entry => entry.Percentile99).Take(ReportedCount).Select(static entry => $"{entry.Name} {entry.Percentile99:0.0}"))}");
        }
    }

    private static void DrawSlices(SKRectI[] slices, Action<SKRectI> draw)
    {
        double totalTime = 0;
        Array.Clear(threadTimes);
        foreach (SKRectI slice in slices)
        {
            double startTime = GetThreadMilliseconds();
            draw(slice);
            double duration = GetThreadMilliseconds() - startTime;
            totalTime += duration;
            threadTimes[Array.IndexOf(threadTimes, threadTimes.Min())] += duration; // the thread that is free first draws the next slice
        }

        savedMilliseconds += totalTime - threadTimes.Max();
    }

    private static (double[] FrameTimes, double[] SingleCoreTimes) MeasureEntry(GalleryEntry entry)
    {
        using TestClient client = entry.UsesFullClient ? TestClient.Whole(options: new() { Log = new() }) : new(options: new() { Log = new() });
        entry.Prepare(client);
        Host host = client.Host.Engine;
        using SKSurface surface = SKSurface.Create(new SKImageInfo(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        (float scale, SKPoint corner) = Window.FitCanvas(Width, Height);
        host.DrawChanges(surface, scale, corner);
        host.Options.RenderPicturesSynchronously = false; // from now on, pictures are rendered in the background, as in a window
        double frameStartTime = 0;
        client.Host.FrameBegins += _ => frameStartTime = GetThreadMilliseconds(); // added after the server's handler, so the server's work does not count
        double[] frameTimes = new double[FrameCount], singleCoreTimes = new double[FrameCount];
        for (int i = 0; i < FrameCount; i++)
        {
            client.Host.Frame();
            savedMilliseconds = 0;
            host.DrawChanges(surface, scale, corner);
            singleCoreTimes[i] = GetThreadMilliseconds() - frameStartTime;
            frameTimes[i] = singleCoreTimes[i] - savedMilliseconds;
            while (host.Pictures.PendingCount > 0)
            {
                Thread.Sleep(1);
                host.Step(0);
            }
        }

        Array.Sort(frameTimes);
        Array.Sort(singleCoreTimes);
        return (frameTimes, singleCoreTimes);
    }

    // Returns the CPU time of this thread. Compilation does not count: a published program is compiled in advance.
    private static unsafe double GetThreadMilliseconds()
    {
        const int ThreadCpuClock = 3;
        double compilationTime = JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;
        long* time = stackalloc long[2]; // seconds and nanoseconds
        return OperatingSystem.IsLinux() && GetClockTime(ThreadCpuClock, time) == 0
            ? time[0] * 1e3 + time[1] / 1e6 - compilationTime
            : Stopwatch.GetElapsedTime(0).TotalMilliseconds - compilationTime;
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern unsafe int GetClockTime(int clock, long* time);
}
