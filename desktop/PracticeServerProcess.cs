using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;

namespace Korval.Desktop;

/// <summary>The program as the practice server of all windows: the first of them starts it with its own settings, and it has no window.</summary>
internal static class PracticeServerProcess
{
    /// <summary>Stands before the settings.</summary>
    public const string CommandLineArgument = "practice-server";

    /// <summary>None where no process can be started.</summary>
    public static Process? Start(string[] args, string dataFolder, Log log)
    {
        ProcessStartInfo info = new(Environment.ProcessPath!)
        {
            // It has neither console nor pipe of the one that starts it, and keeps no folder busy.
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

    /// <summary>Runs as the server until nobody needs it.</summary>
    public static async Task<int> RunAsync(string[] args)
    {
        DetachFromConsole();
        Settings settings = new(args);
        Log log = new() { MinLevel = settings.Log };
        log.LineWritten += new LogFile(Path.Combine(settings.DataFolder, "practice-server.log")).Write;

        using CancellationTokenSource end = new();
        using PosixSignalRegistration interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, OnTerminationSignal);
        using PosixSignalRegistration terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, OnTerminationSignal);
        void OnTerminationSignal(PosixSignalContext signal)
        {
            signal.Cancel = true;
            end.Cancel();
        }

        try
        {
            await StandaloneServer.RunAsync(settings.DataFolder, log, () => new(GetOptions(settings, log)), end.Token);
            return 0;
        }
        catch (Exception fault)
        {
            log.Error("The practice server has ended.", fault);
            return 1;
        }
    }

    /// <summary>The window reads them too, though it has no use for most: a wrong one has to be told there.</summary>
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

        string ReadMode(string key) => settings.GetText(key, "0") is "0" or "1" or "2" ? settings.GetText(key, "0") : throw settings.InvalidSetting(key, "0, 1 or 2");
    }

    /// <summary>This server knows an event whose commands have no numbers elsewhere.</summary>
    public static CommandTable GetCommands(Settings settings) => new([.. BestHands.CommandNumbers, .. settings.CommandNumbers]);

    // Ctrl+C there, or its end, is meant for the window.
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
