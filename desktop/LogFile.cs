using System.Text;
using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// Writes the log to a file. Each start of the program continues the file, because players often report a problem a day later. A full file
/// is renamed and replaces the previous one.
/// </summary>
internal sealed class LogFile(string path, TimeProvider clock)
{
    private const long MaxBytes = 2 << 20;

    /// <summary>How many different errors and warnings are written. More would displace the lines that show how the problem began.</summary>
    private const int MaxProblems = 500;

    /// <summary>A problem can occur in each frame. It is written again only if it has not occurred for this time.</summary>
    private static readonly TimeSpan repetitionTime = TimeSpan.FromSeconds(10);

    private readonly Dictionary<string, DateTimeOffset> latestProblemTimes = [];

    // Never closed at the end: the stream has no buffer, so every line is written immediately.
    private FileStream? file;

    public void Write(LogLine line)
    {
        DateTimeOffset now = clock.GetLocalNow();
        if (line.Level >= LogLevel.Warning && IsRepeated(line.Text, now))
        {
            return;
        }

        try
        {
            if (file is { Length: >= MaxBytes } && TryRename())
            {
                file.Dispose();
                file = null;
            }

            file ??= new(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
            file.Position = file.Length; // a window that is still closing can write to the same file
            file.Write(Encoding.UTF8.GetBytes($"{now:yyyy.MM.dd HH:mm:ss} {line}{Environment.NewLine}"));
        }
        catch (Exception)
        {
            // The disk is full or the file cannot be written: only this line is lost.
        }
    }

    private bool IsRepeated(string problem, DateTimeOffset now)
    {
        bool isKnown = latestProblemTimes.TryGetValue(problem, out DateTimeOffset latestTime);
        if (!isKnown && latestProblemTimes.Count == MaxProblems)
        {
            return true;
        }

        latestProblemTimes[problem] = now;
        return isKnown && now - latestTime < repetitionTime;
    }

    // Returns false if another program has locked one of the files. The current file then grows until it can be renamed.
    private bool TryRename()
    {
        try
        {
            File.Move(path, path + ".before", overwrite: true);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }
}
