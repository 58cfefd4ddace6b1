using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// The number of a window among all open windows that share a data folder. Each number has its own saved login, and a new window takes
/// the lowest free number. A single window therefore always logs in the same player.
/// </summary>
internal sealed class WindowSlot : IDisposable
{
    private readonly LockFile? lockFile;

    public WindowSlot(string dataFolder, Log log)
    {
        Folder = dataFolder;
        try
        {
            Directory.CreateDirectory(dataFolder);
            int number = 0;
            while (lockFile == null)
            {
                number++;
                Folder = number == 1 ? dataFolder : Path.Combine(dataFolder, $"window-{number}");
                lockFile = LockFile.TryLock(Path.Combine(dataFolder, $"window-{number}.lock"));
            }

            Directory.CreateDirectory(Folder);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.Warning($"Nothing can be remembered: {fault.Message}");
        }
    }

    /// <summary>The folder for this window's preferences, login and downloads.</summary>
    public string Folder { get; }

    public void Dispose() => lockFile?.Dispose();
}
