using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;

namespace Korval.Desktop;

/// <summary>
/// Runs this program as a practice server without a window. The first window of the client starts the server and passes on its own
/// settings. All windows share this server.
/// </summary>
internal static class PracticeServerProcess
{
    /// <summary>The first command line argument of a server process. The settings follow it.</summary>
    public const string CommandLineArgument = "practice-server";

    /// <summary>Starts the server process. Returns null if the system cannot start processes.</summary>
    public static Process? Start(string[] args, string dataFolder, Log log)
    {
        ProcessStartInfo info = new(Environment.ProcessPath!)
        {
            // The server outlives the window, so it must not use the window's console or pipes, nor block its working folder.
            CreateNoWindow = true,
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            WorkingDirectory = AppContext.BaseDirectory,
        };
        if (Path.GetFileNameWithoutExtension(info.FileName) == "dotnet")
        {
            info.ArgumentList.Add(Environment.GetCommandLineArgs()[0]);
        }

        foreach (string argument in (string[])[CommandLineArgument, .. args, $"--DataFolder={dataFolder}"])
        {
            info.ArgumentList.Add(argument);
        }

        try
        {
            return Process.Start(info);
        }
        catch (Win32Exception fault)
        {
            log.Warning($"The practice server cannot be started: {fault.Message}");
            return null;
        }
    }

    /// <summary>Runs the server until no window needs it.</summary>
    public static async Task<int> RunAsync(string[] args)
    {
        DetachFromConsole();
        Settings settings = new(args);
        Log log = new() { MinLevel = settings.Log };
        log.LineWritten += new LogFile(Path.Combine(settings.DataFolder, "practice-server.log"), TimeProvider.System).Write;

        using CancellationTokenSource stopSource = new();
        using PosixSignalRegistration interruptHandler = PosixSignalRegistration.Create(PosixSignal.SIGINT, OnTerminationSignal);
        using PosixSignalRegistration terminateHandler = PosixSignalRegistration.Create(PosixSignal.SIGTERM, OnTerminationSignal);
        void OnTerminationSignal(PosixSignalContext signal)
        {
            signal.Cancel = true;
            stopSource.Cancel();
        }

        try
        {
            await StandaloneServer.RunAsync(settings.DataFolder, log, () => new(GetOptions(settings, log)), stopSource.Token);
            return 0;
        }
        catch (Exception fault)
        {
            log.Error("The practice server has ended because of an error.", fault);
            return 1;
        }
    }

    /// <summary>Reads the server's options. The client also needs them: it reports invalid settings, and may run a server itself.</summary>
    public static PracticeOptions GetOptions(Settings settings, Log log)
    {
        return new()
        {
            DataFolder = settings.DataFolder,
            Log = log,
            Commands = GetCommands(settings),
            MaintenanceMode = ReadMode("Practice:Maintenance"),
            NewVersionMode = ReadMode("Practice:NewVersion"),
            RequiresCaptcha = settings.Get("Practice:Captcha", false),
        };

        NoticeMode ReadMode(string key) => settings.GetText(key, "0") switch
        {
            "0" => NoticeMode.None,
            "1" => NoticeMode.Closable,
            "2" => NoticeMode.Blocking,
            _ => throw settings.CreateInvalidSettingException(key, "0, 1 or 2"),
        };
    }

    /// <summary>
    /// Returns the command numbers from the settings, and those of the daily best-hand event, which only the practice server offers.
    /// </summary>
    public static CommandTable GetCommands(Settings settings) => new([.. BestHands.CommandNumbers, .. settings.CommandNumbers]);

    // Ctrl+C in the terminal from which the window was started, or closing that terminal, must not end the server.
    private static void DetachFromConsole()
    {
        if (!OperatingSystem.IsWindows())
        {
            _ = setsid();
        }
    }

    [DllImport("libc")]
    private static extern int setsid();
}
