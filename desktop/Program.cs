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

    // Windows input methods deliver text only to an STA thread.
    [STAThread]
    private static int Main(string[] args)
    {
        if (args is [PracticeServerProcess.CommandLineArgument, .. string[] serverArgs])
        {
            return PracticeServerProcess.RunAsync(serverArgs).GetAwaiter().GetResult();
        }

        Log log = new();
        log.LineWritten += WriteToConsole;
        try
        {
            RunClientAsync(args, log).GetAwaiter().GetResult();
            return 0;
        }
        catch (Exception fault)
        {
            // Players who start the program from the desktop see no console, so a message box shows the error. On macOS, only the main
            // thread can show a message box.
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
            Console.Error.WriteLine($"{(TimeProvider.System.GetLocalNow() - startTime).TotalSeconds,7:0.00} {line}");
        }
        catch (Exception)
        {
            // The terminal has been closed or the disk is full: only this line is lost.
        }
    }

    private static async Task RunClientAsync(string[] args, Log log)
    {
        Settings settings = new(args);
        log.MinLevel = settings.Log;
        WindowOptions options = settings.Window with { Icon = "title/app-icon" };
        if (settings.GetText("Scene") is { Length: > 0 } samplePage)
        {
            RunSamplePage(samplePage, settings, options, log);
        }
        else
        {
            await RunGameAsync(args, settings, options, log);
        }
    }

    private static async Task RunGameAsync(string[] args, Settings settings, WindowOptions options, Log log)
    {
        await using ServerProvider serverProvider = new(settings, args, log);
        // The folder is released before the server provider is disposed, which can take a while. If the player restarts the program immediately,
        // the new window thus gets the same folder and the same account.
        using WindowFolderLock folderLock = new(settings.DataFolder, log);
        using Host host = CreateHost(folderLock.Folder, log);
        KorvalClient client = new(host, serverProvider.Settings)
        {
            UsesCompactLauncher = settings.Get("CompactLauncher", false),
            UsesSecondTienLenBoard = settings.Get("SecondTienLenBoard", false),
            UsesPearlsWindowBlindLayout = settings.Get("PearlsBehindBlind", false),
            FruitPictureNames = settings.FruitPictureNames,
        };
        serverProvider.StartPracticeServer();
        client.PrepareStartScreen();
        RunWindow(host, options, window =>
        {
            window.CloseRequested = client.ConfirmClose;
            client.Start();
        });
    }

    /// <summary>Shows one of the pages on which developers can try controls, animations and sounds.</summary>
    /// <param name="page">The name of the page, or its number.</param>
    private static void RunSamplePage(string page, Settings settings, WindowOptions options, Log log)
    {
        using WindowFolderLock folderLock = new(settings.DataFolder, log);
        using Host host = CreateHost(folderLock.Folder, log);
        host.Scenes.Add(ComponentSheet.Scene, ComponentSheet.MakeNode);
        host.Scenes.Add(MotionSheet.Scene, MotionSheet.MakeNode);
        host.Scenes.Add(SoundPage.Scene, SoundPage.MakeNode);
        host.Scenes.Add(ExamplePage.Scene, ExamplePage.MakeNode);
        string scene = int.TryParse(page, out int number) ? host.Scenes.GetName(number) : page;
        if (!host.Scenes.Has(scene))
        {
            throw settings.CreateInvalidSettingException("Scene", $"one of {string.Join(", ", host.Scenes.Names)}, or its number from 0");
        }

        RunWindow(host, options, _ => host.Scenes.Load(scene));
    }

    private static Host CreateHost(string folder, Log log)
    {
        log.LineWritten += new LogFile(Path.Combine(folder, "korval.log"), TimeProvider.System).Write;
        return new(new HostOptions
        {
            Log = log,
            DataFolder = folder,
            EncryptionKeyFolder = Settings.EncryptionKeyFolder,
            BackgroundColour = Palette.Ink,
        });
    }

    /// <summary>Opens the window, calls <paramref name="start"/>, and returns when the window has been closed.</summary>
    private static void RunWindow(Host host, WindowOptions options, Action<Window> start)
    {
        using Window window = new(host, options);
        // Ctrl+C, a request to terminate, or closing the terminal closes the window in the normal way.
        using PosixSignalRegistration interruptHandler = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using PosixSignalRegistration terminateHandler = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        using PosixSignalRegistration hangUpHandler = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
        void Close(PosixSignalContext signal)
        {
            signal.Cancel = true;
            window.Close();
        }

        start(window);
        window.Run();
        host.TryGet<RequestSender>()?.Socket.Close(); // calls the failure callbacks of the pending requests
    }
}
