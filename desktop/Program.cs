using System.Diagnostics;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Games;
using Korval.Look;
using Korval.Look.Sheet;
using Korval.Net;

namespace Korval.Desktop;

internal static class Program
{
    private static readonly DateTime startTime = Process.GetCurrentProcess().StartTime;

    // A thread of another kind gets no letters from Windows' input methods.
    [STAThread]
    private static int Main(string[] args)
    {
        if (args is [PracticeServerProcess.CommandLineArgument, .. string[] rest])
        {
            return PracticeServerProcess.RunAsync(rest).GetAwaiter().GetResult();
        }

        Log log = new();
        log.LineWritten += WriteToConsole;
        try
        {
            PlayAsync(args, log).GetAwaiter().GetResult();
            return 0;
        }
        catch (Exception fault) // who has started it from a desktop sees no console, and macOS tells him only from this thread
        {
            bool isExplained = fault is NoWindowException or FormatException;
            log.Error(fault.Message, isExplained ? null : fault);
            Window.ShowError(isExplained ? fault.Message : fault.GetBaseException().Message);
            return 1;
        }
    }

    private static void WriteToConsole(LogLine line)
    {
        try
        {
            Console.Error.WriteLine($"{(TimeProvider.System.GetLocalNow() - startTime).TotalSeconds,7:0.00} {line.Level}: {line.Text}");
        }
        catch (Exception)
        {
            // The terminal has been closed, or the disk behind it is full: that costs the line.
        }
    }

    private static async Task PlayAsync(string[] args, Log log)
    {
        Settings settings = new(args);
        log.MinLevel = settings.Log;
        WindowOptions options = settings.Window with { Icon = "title/app-icon" };
        string page = settings.GetText("Scene");
        await using ServerProvider? servers = page.Length == 0 ? new(settings, args, log) : null;
        // It is free before the servers are left, which can take a while: who starts again at once is the same player.
        using WindowSlot place = new(settings.DataFolder, log);
        log.LineWritten += new LogFile(Path.Combine(place.Folder, "korval.log")).Write;
        using Host host = new(new HostOptions { Log = log, DataFolder = place.Folder, EncryptionKeyFolder = Settings.KeyFolder, BackgroundColour = Palette.Ink });
        KorvalClient? client = servers == null ? null : new(host, servers.Settings)
        {
            CompactLauncher = settings.Get("CompactLauncher", false),
            SecondTienLenBoard = settings.Get("SecondTienLenBoard", false),
            PearlsBehindBlind = settings.Get("PearlsBehindBlind", false),
            FruitPictures = settings.FruitPictures,
        };
        if (client == null)
        {
            host.Scenes.Add(ComponentSheet.Scene, ComponentSheet.Make);
            host.Scenes.Add(MotionSheet.Scene, MotionSheet.Make);
            host.Scenes.Add(SoundPage.Scene, SoundPage.Make);
            host.Scenes.Add(ExamplePage.Scene, ExamplePage.Make);
            page = int.TryParse(page, out int number) ? host.Scenes.NameAt(number) : page;
            if (!host.Scenes.Has(page))
            {
                throw settings.InvalidSetting("Scene", $"one of {string.Join(", ", host.Scenes.Names)}, or its number from 0");
            }
        }

        servers?.StartPracticeServer();
        client?.PrepareStartScreen();
        using Window window = new(host, options);
        // The terminal from which the program was started can end it as well, also by its own end.
        using PosixSignalRegistration interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using PosixSignalRegistration terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        using PosixSignalRegistration abandoned = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
        void Close(PosixSignalContext signal)
        {
            signal.Cancel = true;
            window.Close();
        }

        if (client != null)
        {
            window.CloseRequested = client.ConfirmClose;
            client.Start();
        }
        else
        {
            host.Scenes.Load(page);
        }

        window.Run();
        host.TryGet<RequestSender>()?.Socket.Close(); // whoever waits for an answer learns that none will come
    }
}
