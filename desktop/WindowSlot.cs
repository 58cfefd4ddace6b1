using Korval.Engine;

namespace Korval.Desktop;

/// <summary>
/// The place of one window among those that share a data folder. The first that is free is taken, so that window 1 always
/// remembers the same player, and window 2 the friend.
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

    /// <summary>Preferences, login and downloads of this window lie here.</summary>
    public string Folder { get; }

    public void Dispose() => lockFile?.Dispose();
}
