using System.Text;
using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// Writes the log to a file and keeps the previous file under another name. The file is created when the first line is written: a
/// practice server that ends immediately, because another one is already running, must not replace the log of the running server.
/// </summary>
internal sealed class LogFile(string path)
{
    /// <summary>Limits the file size, because an error can be repeated in each frame.</summary>
    private const long MaxBytes = 2 << 20;

    // Never closed: the stream has no buffer, so every line is written immediately.
    private FileStream? file;

    public void Write(LogLine line)
    {
        try
        {
            file ??= CreateFile();
            if (file.Position < MaxBytes)
            {
                string text = $"{TimeProvider.System.GetLocalNow():yyyy.MM.dd HH:mm:ss} {line.Level}: {line.Text}{Environment.NewLine}";
                file.Write(Encoding.UTF8.GetBytes(text));
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // The program continues without a log file, for example if the disk is full.
        }
    }

    private FileStream CreateFile()
    {
        if (new FileInfo(path) is { Exists: true, Length: > 0 }) // an empty file, which a full disk can leave behind, is not worth keeping
        {
            File.Move(path, path + ".before", overwrite: true);
        }

        return new(path, FileMode.Create, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
    }
}
