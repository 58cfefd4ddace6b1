namespace Korval.Engine;

/// <summary>A file that is written beside its place and takes it when it is whole. Ended before that, it is gone.</summary>
internal sealed class NewFile : IDisposable
{
    private readonly string path, beside;
    private bool isWhole;

    public NewFile(string path, bool ownerOnly = false)
    {
        (this.path, beside) = (path, path + ".new");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        Stream = new(beside, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0); // nothing is left to be written when it closes
        if (ownerOnly && !OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(Stream.SafeFileHandle, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
    }

    public FileStream Stream { get; }

    /// <param name="toDisk">Waits until the disk has it, for the day when the power fails.</param>
    public void TakePlace(bool toDisk = true)
    {
        Stream.Flush(toDisk);
        Stream.Dispose();
        Files.Insist(() => File.Move(beside, path, overwrite: true));
        isWhole = true;
    }

    public void Dispose()
    {
        Stream.Dispose();
        try
        {
            if (!isWhole)
            {
                File.Delete(beside);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // The next one takes its place.
        }
    }
}
