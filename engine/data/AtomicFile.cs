namespace Korval.Engine;

/// <summary>
/// Writes a file under a temporary name. <see cref="Commit"/> gives the file its final name. Without a commit, Dispose deletes it.
/// </summary>
internal sealed class AtomicFile : IDisposable
{
    private readonly string path, temporaryPath;
    private bool isCommitted;

    public AtomicFile(string path, bool readableByOwnerOnly = false)
    {
        this.path = path;
        temporaryPath = path + ".new";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);

        // Unbuffered, so that Dispose has nothing left to write and cannot fail.
        Stream = new(temporaryPath, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        if (readableByOwnerOnly && !OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(Stream.SafeFileHandle, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
    }

    public FileStream Stream { get; }

    /// <param name="flushToDisk">Whether to wait until the data is on the disk, so that it survives a power failure.</param>
    public void Commit(bool flushToDisk = true)
    {
        Stream.Flush(flushToDisk);
        Stream.Dispose();
        Files.RetryWhileLocked(() => File.Move(temporaryPath, path, overwrite: true));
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
            // The temporary file remains. The next write overwrites it.
        }
    }
}
