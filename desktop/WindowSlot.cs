using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// The number of a window among all windows that share a data folder. A new window takes the lowest free number, so window 1
/// always remembers the same player, and window 2 a second one.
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
                lockFile = LockFile.TryTake(Path.Combine(dataFolder, $"window-{number}.lock"));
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
