using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Kit;
using Korval.Screens;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// What a frame of every picture of the gallery costs without a graphics card, from that moment on: the time that the
/// drawing thread works for it, whatever else the machine does.
/// </summary>
internal static class MomentBench
{
    private const int Width = 1920, Height = 1080, Frames = 270, Dearest = 10;
    private const double MostMiddle = 12, MostRare = 16.7;

    /// <param name="names">Parts of the names of those that are measured and told each; none measures all, and tells the dearest.</param>
    public static void Run(params string[] names)
    {
        List<(string Name, double Middle, double Rare)> all = [];
        foreach (Entry entry in Gallery.All.Where(entry => names.Length == 0 || names.Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase))))
        {
            double[] times = Measure(entry);
            all.Add((entry.Name, times[Frames / 2], times[Frames * 99 / 100]));
        }

        Console.WriteLine($"{all.Count} pictures at {Width} × {Height}: {all.Count(static one => one.Middle > MostMiddle)} have a median above {MostMiddle} ms a frame, {all.Count(static one => one.Rare > MostRare)} a 99th percentile above {MostRare} ms");
        foreach ((string name, double middle, double rare) in all.OrderByDescending(static one => one.Middle).Take(names.Length == 0 ? Dearest : all.Count))
        {
            Console.WriteLine($"{name,-32}  {middle,8:0.0} ms, 99 % within {rare:0.0} ms");
        }

        if (names.Length == 0)
        {
            Console.WriteLine($"rarely dear: {string.Join(", ", all.OrderByDescending(static one => one.Rare).Take(Dearest).Select(static one => $"{one.Name} {one.Rare:0.0}"))}");
        }
    }

    private static double[] Measure(Entry entry)
    {
        using TestClient client = entry.Whole ? TestClient.Whole(options: new() { Log = new() }) : new(options: new() { Log = new() });
        entry.Arrange(client);
        Host host = client.Host.Engine;
        using SKSurface surface = SKSurface.Create(new SKImageInfo(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        (float scale, SKPoint corner) = Window.Fit(Width, Height);
        host.DrawChanges(surface, scale, corner);
        host.Options.PicturesAtOnce = false; // from now on they are made beside the frames, as in a window
        double began = 0;
        client.Host.FrameBegins += _ => began = Worked(); // behind the server, which shares the thread
        double[] times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            client.Host.Frame();
            host.DrawChanges(surface, scale, corner);
            times[i] = Worked() - began;
            while (host.Pictures.Pending > 0)
            {
                Thread.Sleep(1);
                host.Step(0);
            }
        }

        Array.Sort(times);
        return times;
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
