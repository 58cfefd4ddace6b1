namespace Korval.Engine;

public static class Files
{
    /// <summary>Writes beside the file and then takes its place, so that a half file never counts as whole.</summary>
    /// <param name="flushToDisk">Waits until the disk has it, for the day when the power fails.</param>
    public static void WriteAtomically(string path, ReadOnlySpan<byte> bytes, bool ownerOnly = false, bool flushToDisk = true)
    {
        using AtomicFile file = new(path, ownerOnly);
        file.Stream.Write(bytes);
        file.Commit(flushToDisk);
    }

    public static void Delete(string path) => Retry(() => File.Delete(path));

    /// <summary>Another program can hold a file for a moment, such as a guard against viruses on Windows.</summary>
    /// <param name="waitLonger">For two seconds: somebody waits at the window, but without it he would be another player.</param>
    public static void Retry(Action action, bool waitLonger = false)
    {
        int maxTries = waitLonger ? 100 : 10;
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
