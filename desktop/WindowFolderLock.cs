using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// Reserves the folder in which a window stores its login, preferences and downloads. Windows that are open at the same time use different
/// folders, and a new window takes the first free one. If only one window is open, it therefore always logs in the same player.
/// </summary>
internal sealed class WindowFolderLock : IDisposable
{
    private readonly LockFile? lockFile;

    public WindowFolderLock(string dataFolder, Log log)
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
            log.Warning($"The data folder cannot be used, so nothing can be stored: {fault.Message}");
        }
    }

    /// <summary>The folder for this window's preferences, login and downloads.</summary>
    public string Folder { get; }

    public void Dispose() => lockFile?.Dispose();
}
