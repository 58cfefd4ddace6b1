using System.Diagnostics;
using System.Runtime.InteropServices;
using Korval.Desktop;
using Korval.Engine;
using Korval.Games;
using Korval.Look;
using Korval.Look.Sheet;
using Microsoft.Extensions.Configuration;

// Settings: settings.json beside the program, then KORVAL_… variables, then the command line.
IConfiguration settings = new ConfigurationBuilder()
    .SetBasePath(AppContext.BaseDirectory)
    .AddJsonFile("settings.json", optional: true)
    .AddEnvironmentVariables("KORVAL_")
    .AddCommandLine(args)
    .Build();

Log log = new() { Least = settings.GetValue("Log", LogLevel.Info) };
DateTime started = Process.GetCurrentProcess().StartTime;
log.Written += (level, text) => Console.Error.WriteLine($"{(TimeProvider.System.GetLocalNow() - started).TotalSeconds,7:0.00} {level}: {text}");

string data = settings["DataFolder"] ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Korval");
string? page = settings["Scene"];
try
{
    await using Servers? servers = page == null ? new(settings, data, log) : null;
    using Host host = new(new HostOptions { Log = log, DataFolder = data, Ground = Palette.Ink });
    KorvalClient? client = servers == null ? null : new(host, servers.Settings)
    {
        CompactLauncher = settings.GetValue("CompactLauncher", false),
        SecondTienLenBoard = settings.GetValue("SecondTienLenBoard", false),
        PearlsBehindBlind = settings.GetValue("PearlsBehindBlind", false),
    };
    client?.Prepare();
    using Window window = new(host, (settings.GetSection("Window").Get<WindowOptions>() ?? new()) with { Icon = "title/app-icon" });
    // The terminal from which the program was started can end it as well.
    using PosixSignalRegistration interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
    using PosixSignalRegistration terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
    void Close(PosixSignalContext signal)
    {
        signal.Cancel = true;
        window.Close();
    }

    if (client != null)
    {
        client.Start();
    }
    else
    {
        host.Scenes.Add(ComponentSheet.Scene, ComponentSheet.Make);
        host.Scenes.Add(MotionSheet.Scene, MotionSheet.Make);
        host.Scenes.Add(SoundPage.Scene, SoundPage.Make);
        host.Scenes.Add(ExamplePage.Scene, ExamplePage.Make);
        host.Scenes.Load(int.TryParse(page, out int number) ? host.Scenes.NameOf(number) : page!);
    }

    window.Run();
    return 0;
}
catch (Exception fault) when (fault is NoWindowException or FormatException)
{
    log.Error(fault.Message);
    return 1;
}
