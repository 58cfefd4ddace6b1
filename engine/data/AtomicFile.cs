namespace Korval.Engine;

/// <summary>A file that is written beside its place and takes it when it is whole. Ended before that, it is gone.</summary>
internal sealed class AtomicFile : IDisposable
{
    private readonly string path, temporaryPath;
    private bool isCommitted;

    public AtomicFile(string path, bool ownerOnly = false)
    {
        (this.path, temporaryPath) = (path, path + ".new");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        Stream = new(temporaryPath, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0); // nothing is left to be written when it closes
        if (ownerOnly && !OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(Stream.SafeFileHandle, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
    }

    public FileStream Stream { get; }

    /// <param name="flushToDisk">Waits until the disk has it, for the day when the power fails.</param>
    public void Commit(bool flushToDisk = true)
    {
        Stream.Flush(flushToDisk);
        Stream.Dispose();
        Files.Retry(() => File.Move(temporaryPath, path, overwrite: true));
        isCommitted = true;
    }

    public void Dispose()
    {
        Stream.Dispose();
        try
        {
            if (!isCommitted)
            {
                File.Delete(temporaryPath);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // The next one takes its place.
        }
    }
}
