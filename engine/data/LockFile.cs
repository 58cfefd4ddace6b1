namespace Korval.Engine;

/// <summary>A file that a program locks while it runs. The system removes the lock even if the program is killed.</summary>
public sealed class LockFile : IDisposable
{
    private readonly FileStream file;

    private LockFile(FileStream file) => this.file = file;

    /// <summary>Returns null if another program has locked the file. Throws if the file cannot be written at all.</summary>
    public static LockFile? TryLock(string path)
    {
        try
        {
            return new(new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException fault) when (IsSharingViolation(fault))
        {
            return null;
        }
    }

    // Each operating system has its own error code for a locked file.
    private static bool IsSharingViolation(IOException fault)
    {
        const int SharingViolation = unchecked((int)0x80070020), WouldBlockOnMac = 35, WouldBlock = 11;
        if (OperatingSystem.IsWindows())
        {
            return fault.HResult == SharingViolation;
        }

        return fault.HResult == (OperatingSystem.IsMacOS() ? WouldBlockOnMac : WouldBlock);
    }

    public void Dispose() => file.Dispose();
}
