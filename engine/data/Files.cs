namespace Korval.Engine;

public static class Files
{
    /// <summary>Writes to a temporary file and then renames it, so that an incomplete file never replaces the old one.</summary>
    /// <param name="flushToDisk">Whether to wait until the data is on the disk, so that it survives a power failure.</param>
    public static void WriteAtomically(string path, ReadOnlySpan<byte> bytes, bool readableByOwnerOnly = false, bool flushToDisk = true)
    {
        using AtomicFile file = new(path, readableByOwnerOnly);
        file.Stream.Write(bytes);
        file.Commit(flushToDisk);
    }

    public static void Delete(string path) => RetryWhileLocked(() => File.Delete(path));

    /// <summary>Repeats an action on a file while another program blocks the file, such as a virus scanner on Windows.</summary>
    /// <param name="useLongTimeout">
    /// Whether to try for 2 seconds instead of 0.2. Used for reading secrets, which identify the player, and accounts: a late start is
    /// better than a start without them.
    /// </param>
    public static void RetryWhileLocked(Action action, bool useLongTimeout = false)
    {
        int maxTries = useLongTimeout ? 100 : 10;
        for (int tries = 1; ; tries++)
        {
            try
            {
                action();
                return;
            }
            catch (Exception fault) when (tries < maxTries && fault is IOException or UnauthorizedAccessException)
            {
                Task.Delay(20).GetAwaiter().GetResult();
            }
        }
    }
}
