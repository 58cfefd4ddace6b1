using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Kit;
using Korval.Screens;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// Measures the frames that follow each entry of the screen gallery, drawn without a graphics card. Frame times are calculated from the
/// CPU times of the threads, so other programs on the computer do not change the results.
/// </summary>
internal static class GalleryBench
{
    private const int Width = 1920, Height = 1080, FrameCount = 270, ReportedEntryCount = 10;
    private const double MaxMedianMilliseconds = 12, MaxPercentile99Milliseconds = 16.7;
    private static readonly double[] threadMilliseconds = new double[4];

    /// <summary>Milliseconds that parallel drawing saves: the work of all threads minus the work of the busiest thread.</summary>
    private static double millisecondsSavedByThreads;

    private sealed record EntryTimes(string Name, double MedianMilliseconds, double Percentile99Milliseconds, double SingleCoreMedianMilliseconds);

    /// <param name="names">Parts of the names of the entries to measure. If empty, all entries are measured and only the slowest are listed.</param>
    public static void Run(params string[] names)
    {
        SliceRenderer.DrawInParallel = DrawSlices;
        List<EntryTimes> results = [];
        foreach (GalleryEntry entry in Gallery.All.Where(entry => names.Length == 0 || names.Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase))))
        {
            (double[] frameTimes, double[] singleCoreTimes) = MeasureEntry(entry);
            results.Add(new(entry.Name, frameTimes[FrameCount / 2], frameTimes[FrameCount * 99 / 100], singleCoreTimes[FrameCount / 2]));
        }

        int slowMedianCount = results.Count(static entry => entry.MedianMilliseconds > MaxMedianMilliseconds);
        int slowPercentileCount = results.Count(static entry => entry.Percentile99Milliseconds > MaxPercentile99Milliseconds);
        Console.WriteLine($"{results.Count} screens at {Width} × {Height}. Frame times: median above {MaxMedianMilliseconds} ms in {slowMedianCount} screens, 99th percentile above {MaxPercentile99Milliseconds} ms in {slowPercentileCount}");
        foreach (EntryTimes entry in results.OrderByDescending(static entry => entry.MedianMilliseconds).Take(names.Length == 0 ? ReportedEntryCount : results.Count))
        {
            Console.WriteLine($"{entry.Name,-32}  median {entry.MedianMilliseconds,6:0.0} ms, 99th percentile {entry.Percentile99Milliseconds:0.0} ms, median on a single core {entry.SingleCoreMedianMilliseconds:0.0} ms");
        }

        if (names.Length == 0)
        {
            Console.WriteLine($"highest 99th percentiles in ms: {string.Join(", ", results.OrderByDescending(static entry => entry.Percentile99Milliseconds).Take(ReportedEntryCount).Select(static entry => $"{entry.Name} {entry.Percentile99Milliseconds:0.0}"))}");
        }
    }

    private static void DrawSlices(SKRectI[] slices, Action<SKRectI> draw)
    {
        double totalTime = 0;
        Array.Clear(threadMilliseconds);
        foreach (SKRectI slice in slices)
        {
            double startTime = GetThreadCpuMilliseconds();
            draw(slice);
            double duration = GetThreadCpuMilliseconds() - startTime;
            totalTime += duration;
            threadMilliseconds[Array.IndexOf(threadMilliseconds, threadMilliseconds.Min())] += duration; // the next slice is drawn by the thread that is free first
        }

        millisecondsSavedByThreads += totalTime - threadMilliseconds.Max();
    }

    private static (double[] FrameMilliseconds, double[] SingleCoreMilliseconds) MeasureEntry(GalleryEntry entry)
    {
        using TestClient client = entry.UsesFullClient ? TestClient.CreateFullClient(options: new() { Log = new() }) : new(options: new() { Log = new() });
        entry.Prepare(client);
        Host host = client.Host.Engine;
        using SKSurface surface = SKSurface.Create(new SKImageInfo(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        (float scale, SKPoint corner) = Window.FitCanvas(Width, Height);
        host.DrawChanges(surface, scale, corner);
        host.Options.RenderPicturesSynchronously = false; // from now on, pictures are rendered in the background, as in a window
        double frameStartTime = 0;
        client.Host.FrameStarting += _ => frameStartTime = GetThreadCpuMilliseconds(); // added after the handler that runs the server, so the time of the server is not included
        double[] frameTimes = new double[FrameCount], singleCoreTimes = new double[FrameCount];
        for (int i = 0; i < FrameCount; i++)
        {
            client.Host.RunFrame();
            millisecondsSavedByThreads = 0;
            host.DrawChanges(surface, scale, corner);
            singleCoreTimes[i] = GetThreadCpuMilliseconds() - frameStartTime;
            frameTimes[i] = singleCoreTimes[i] - millisecondsSavedByThreads;
            while (host.Pictures.PendingCount > 0)
            {
                Thread.Sleep(1);
                host.RunFrame(0);
            }
        }

        Array.Sort(frameTimes);
        Array.Sort(singleCoreTimes);
        return (frameTimes, singleCoreTimes);
    }

    // Returns the CPU time of this thread without the time for compiling code, because the published program is compiled in advance.
    private static unsafe double GetThreadCpuMilliseconds()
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
