using System.Text;
using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// What the log says, for whoever looks into it later. The file begins anew with the first line: a server that another one sends
/// away leaves the other's alone. The one before is kept beside it.
/// </summary>
internal sealed class LogFile(string path)
{
    /// <summary>A fault can come back in each frame.</summary>
    private const long MaxBytes = 2 << 20;

    // Nothing waits in it to be written: it is open to the very end.
    private FileStream? file;

    public void Write(LogLine line)
    {
        try
        {
            file ??= CreateFile();
            if (file.Position < MaxBytes)
            {
                file.Write(Encoding.UTF8.GetBytes($"{TimeProvider.System.GetLocalNow():yyyy.MM.dd HH:mm:ss} {line.Level}: {line.Text}{Environment.NewLine}"));
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // A full disk has no room for complaints.
        }
    }

    private FileStream CreateFile()
    {
        if (new FileInfo(path) is { Exists: true, Length: > 0 }) // a full disk leaves an empty one
        {
            File.Move(path, path + ".before", overwrite: true);
        }

        return new(path, FileMode.Create, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
    }
}
