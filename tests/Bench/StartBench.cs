using System.Diagnostics;
using Korval.Common;
using Korval.Engine;
using Korval.Games;
using Korval.Net;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Bench;

/// <summary>
/// From the start of a process to a lobby with all its pictures, for a guest who presses "Chơi ngay" as soon as he can:
/// the whole client, its practice server and the link between them. Only the window is missing, and
/// the graphics card's part of the drawing.
/// </summary>
internal static class StartBench
{
    public const string Once = "one-start";
    private const double Longest = 30;
    private const int Starts = 5;

    /// <summary>Each start is a process of its own, compiled as it runs, like the player's.</summary>
    public static void Run()
    {
        List<(double Lobby, double Gate)> starts = [];
        for (int i = 0; i < Starts; i++)
        {
            ProcessStartInfo start = new(Environment.ProcessPath!, [Once]) { RedirectStandardOutput = true };
            start.Environment["DOTNET_TieredCompilation"] = "1";
            using Process process = Process.Start(start)!;
            string[] times = process.StandardOutput.ReadToEnd().Split(' ');
            starts.Add((double.Parse(times[0]), double.Parse(times[1])));
        }

        (double lobby, double gate) = starts.Order().ElementAt(Starts / 2);
        Console.WriteLine($"{"start to lobby",-26}  {lobby,8:0} ms ({gate:0} to the gate; the fastest {starts.Min().Lobby:0})");
    }

    public static void Start() => InLobby(1, null);

    /// <summary>Goes on to the lobby, says how long that took or does something there.</summary>
    public static void InLobby(float scale, Action<Host>? there)
    {
        using PracticeServer server = new(new());
        Task<WebServer> starting = Task.Run(() => WebServer.StartAsync(server));
        using (Host host = new())
        {
            KorvalClient client = new(host, new() { CreateConnection = () => new WebSocketConnection(Address()) });
            client.PrepareStartScreen();
            client.Start();
            double gate = Until(host, () => host.Root.Find("play now")?.TryGet<Button>() is { AcceptsInput: true, IsActive: true }, scale);
            host.Root.Find("play now")!.Get<Button>().Click();
            double lobby = Until(host, () => host.Get<SessionData>().loggedIn && host.Pictures.PendingCount == 0 && !host.Root.Find("curtain")!.Active, scale);
            if (there == null)
            {
                Console.WriteLine($"{lobby:0} {gate:0}");
            }

            there?.Invoke(host);
        }

        starting.GetAwaiter().GetResult().DisposeAsync().AsTask().GetAwaiter().GetResult();

        async Task<Uri> Address() => (await starting.ConfigureAwait(false)).GameAddress;
    }

    // At the pace of a display; returns the age of the process.
    private static double Until(Host host, Func<bool> reached, float scale)
    {
        using SKNoDrawCanvas canvas = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
        DateTime start = Process.GetCurrentProcess().StartTime;
        using PeriodicTimer display = new(TimeSpan.FromSeconds(1 / 60.0));
        long last = Stopwatch.GetTimestamp();
        while (!reached())
        {
            long now = Stopwatch.GetTimestamp();
            host.Step(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            host.Draw(canvas, scale);
            last = now;
            if (host.Now > Longest)
            {
                throw new TimeoutException("The start does not end.");
            }

            display.WaitForNextTickAsync().AsTask().GetAwaiter().GetResult();
        }

        return (TimeProvider.System.GetLocalNow() - start).TotalMilliseconds;
    }
}
