using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Kit;
using Korval.Screens;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// What a frame of every picture of the gallery costs without a graphics card, from that moment on: the time until it is
/// complete. It is reckoned from what each thread works for it, so that nothing else on the machine counts.
/// </summary>
internal static class MomentBench
{
    private const int Width = 1920, Height = 1080, Frames = 270, Dearest = 10;
    private const double MostMiddle = 12, MostRare = 16.7;
    private static readonly double[] threads = new double[4];

    /// <summary>The work of all threads less that of the busiest.</summary>
    private static double shared;

    private sealed record Moment(string Name, double Middle, double Rare, double Alone);

    /// <param name="names">Parts of the names of those that are measured and told each; none measures all, and tells the dearest.</param>
    public static void Run(params string[] names)
    {
        SliceRenderer.DrawInParallel = Share;
        List<Moment> all = [];
        foreach (Entry entry in Gallery.All.Where(entry => names.Length == 0 || names.Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase))))
        {
            (double[] times, double[] alone) = Measure(entry);
            all.Add(new(entry.Name, times[Frames / 2], times[Frames * 99 / 100], alone[Frames / 2]));
        }

        Console.WriteLine($"{all.Count} pictures at {Width} × {Height}: {all.Count(static one => one.Middle > MostMiddle)} have a median above {MostMiddle} ms a frame, {all.Count(static one => one.Rare > MostRare)} a 99th percentile above {MostRare} ms");
        foreach (Moment one in all.OrderByDescending(static one => one.Middle).Take(names.Length == 0 ? Dearest : all.Count))
        {
            Console.WriteLine($"{one.Name,-32}  {one.Middle,8:0.0} ms, 99 % within {one.Rare:0.0} ms; with a single core {one.Alone:0.0} ms");
        }

        if (names.Length == 0)
        {
            Console.WriteLine($"rarely dear: {string.Join(", ", all.OrderByDescending(static one => one.Rare).Take(Dearest).Select(static one => $"{one.Name} {one.Rare:0.0}"))}");
        }
    }

    private static void Share(SKRectI[] slices, Action<SKRectI> draw)
    {
        double sum = 0;
        Array.Clear(threads);
        foreach (SKRectI slice in slices)
        {
            double began = Worked();
            draw(slice);
            double took = Worked() - began;
            sum += took;
            threads[Array.IndexOf(threads, threads.Min())] += took; // the one that is free first takes the next
        }

        shared += sum - threads.Max();
    }

    private static (double[] Times, double[] Alone) Measure(Entry entry)
    {
        using TestClient client = entry.Whole ? TestClient.Whole(options: new() { Log = new() }) : new(options: new() { Log = new() });
        entry.Arrange(client);
        Host host = client.Host.Engine;
        using SKSurface surface = SKSurface.Create(new SKImageInfo(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        (float scale, SKPoint corner) = Window.FitCanvas(Width, Height);
        host.DrawChanges(surface, scale, corner);
        host.Options.RenderPicturesSynchronously = false; // from now on they are made beside the frames, as in a window
        double began = 0;
        client.Host.FrameBegins += _ => began = Worked(); // behind the server, which shares the thread
        double[] times = new double[Frames], alone = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            client.Host.Frame();
            shared = 0;
            host.DrawChanges(surface, scale, corner);
            alone[i] = Worked() - began;
            times[i] = alone[i] - shared;
            while (host.Pictures.PendingCount > 0)
            {
                Thread.Sleep(1);
                host.Step(0);
            }
        }

        Array.Sort(times);
        Array.Sort(alone);
        return (times, alone);
    }

    // Compiling is left out: it happens once, and ahead of time in a published program.
    private static unsafe double Worked()
    {
        const int OfThread = 3;
        double compiling = JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;
        long* time = stackalloc long[2]; // seconds and nanoseconds
        return OperatingSystem.IsLinux() && GetTime(OfThread, time) == 0
            ? time[0] * 1e3 + time[1] / 1e6 - compiling
            : Stopwatch.GetElapsedTime(0).TotalMilliseconds - compiling;
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern unsafe int GetTime(int clock, long* time);
}
