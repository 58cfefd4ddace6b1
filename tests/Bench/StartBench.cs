using System.Diagnostics;
using Korval.Common;
using Korval.Engine;
using Korval.Games;
using Korval.Net;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// Measures the time from the start of the process until the lobby shows all its pictures, for a guest who clicks "Chơi ngay" (play now)
/// as soon as possible. The practice server runs in the same process. No window is opened, and no pixels are drawn.
/// </summary>
internal static class StartBench
{
    public const string SingleStartArgument = "one-start";
    private const double MaxStartSeconds = 30;
    private const int StartCount = 5;

    /// <summary>Measures several starts. Each runs in a new process, which compiles its code while it runs, as on a player's computer.</summary>
    public static void Run()
    {
        List<(double LobbyMilliseconds, double StartScreenMilliseconds)> startTimes = [];
        for (int i = 0; i < StartCount; i++)
        {
            ProcessStartInfo start = new(Environment.ProcessPath!, [SingleStartArgument]) { RedirectStandardOutput = true };
            start.Environment["DOTNET_TieredCompilation"] = "1";
            using Process process = Process.Start(start)!;
            string[] times = process.StandardOutput.ReadToEnd().Split(' ');
            startTimes.Add((double.Parse(times[0]), double.Parse(times[1])));
        }

        (double lobbyTime, double startScreenTime) = startTimes.Order().ElementAt(StartCount / 2);
        Console.WriteLine($"{"start to lobby",-26}  {lobbyTime,8:0} ms ({startScreenTime:0} ms to the start screen; the fastest start took {startTimes.Min().LobbyMilliseconds:0} ms)");
    }

    public static void RunSingleStart() => RunInLobby(1, null);

    /// <summary>Starts the client and opens the lobby. Then calls <paramref name="onLobbyReady"/>, or prints the start times if it is null.</summary>
    public static void RunInLobby(float scale, Action<Host>? onLobbyReady)
    {
        using PracticeServer server = new(new());
        Task<WebServer> serverStart = Task.Run(() => WebServer.StartAsync(server));
        using (Host host = new())
        {
            KorvalClient client = new(host, new() { CreateConnection = () => new WebSocketConnection(GetAddress()) });
            client.PrepareStartScreen();
            client.Start();
            double startScreenTime = RunFramesUntil(host, () => host.Root.Find("play now")?.TryGet<Button>() is { AcceptsInput: true, IsActive: true }, scale);
            host.Root.Find("play now")!.Get<Button>().Click();
            double lobbyTime = RunFramesUntil(host, () => host.Get<SessionData>().loggedIn && host.Pictures.PendingCount == 0 && !host.Root.Find("curtain")!.Active, scale);
            if (onLobbyReady == null)
            {
                Console.WriteLine($"{lobbyTime:0} {startScreenTime:0}");
            }

            onLobbyReady?.Invoke(host);
        }

        serverStart.GetAwaiter().GetResult().DisposeAsync().AsTask().GetAwaiter().GetResult();

        async Task<Uri> GetAddress() => (await serverStart.ConfigureAwait(false)).WebSocketAddress;
    }

    // Runs 60 frames per second until the condition is true. Returns the time since the start of the process, in milliseconds.
    private static double RunFramesUntil(Host host, Func<bool> isReached, float scale)
    {
        using SKNoDrawCanvas canvas = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
        DateTime start = Process.GetCurrentProcess().StartTime;
        using PeriodicTimer frameTimer = new(TimeSpan.FromSeconds(1 / 60.0));
        long lastFrameTime = Stopwatch.GetTimestamp();
        while (!isReached())
        {
            long now = Stopwatch.GetTimestamp();
            host.RunFrame(Stopwatch.GetElapsedTime(lastFrameTime, now).TotalSeconds);
            host.Draw(canvas, scale);
            lastFrameTime = now;
            if (host.Now > MaxStartSeconds)
            {
                throw new TimeoutException($"The client has not reached the lobby after {MaxStartSeconds} s.");
            }

            frameTimer.WaitForNextTickAsync().AsTask().GetAwaiter().GetResult();
        }

        return (TimeProvider.System.GetLocalNow() - start).TotalMilliseconds;
    }
}
