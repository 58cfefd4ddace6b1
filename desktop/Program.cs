using System.Diagnostics;
using System.Reflection;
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
        AppDomain.CurrentDomain.UnhandledException += (_, e) =>
            log.Error("The program ends because of an error.", e.ExceptionObject as Exception);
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

    /// <summary>Returns the version number, followed by the commit from which the program was built.</summary>
    private static string GetVersion() =>
        typeof(Program).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion;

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

    internal static async Task RunClientAsync(string[] args, Log log)
    {
        Settings settings = new(args);
        using WindowFolderLock folderLock = new(settings.DataFolder, log);
        // The log file is opened before the other settings are read, so that it contains an invalid one.
        log.LineWritten += new LogFile(Path.Combine(folderLock.Folder, "korval.log"), TimeProvider.System).Write;
        log.Info($"Korval {GetVersion()} has started on {RuntimeInformation.OSDescription}.");
        log.MinLevel = settings.Log;
        WindowOptions options = settings.Window with { Icon = "title/app-icon" };
        if (settings.GetText("Scene") is { Length: > 0 } samplePage)
        {
            RunSamplePage(samplePage, settings, options, folderLock.Folder, log);
            return;
        }

        await using ServerProvider serverProvider = new(settings, args, log);
        RunGame(settings, serverProvider, options, folderLock.Folder, log);
        // The folder is released before the server provider is disposed, which can take a while. If the player restarts the program
        // immediately, the new window thus gets the same folder and the same account.
        folderLock.Dispose();
    }

    private static void RunGame(Settings settings, ServerProvider serverProvider, WindowOptions options, string folder, Log log)
    {
        using Host host = CreateHost(folder, log);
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
    private static void RunSamplePage(string page, Settings settings, WindowOptions options, string folder, Log log)
    {
        using Host host = CreateHost(folder, log);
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

    private static Host CreateHost(string folder, Log log) => new(new HostOptions
    {
        Log = log,
        DataFolder = folder,
        EncryptionKeyFolder = Settings.EncryptionKeyFolder,
        BackgroundColour = Palette.Ink,
    });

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
        host.Log.Info("The window has been closed."); // without this line, the program has crashed or was killed
    }
}
