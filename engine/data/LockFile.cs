namespace Korval.Engine;

/// <summary>A file that one program holds as long as it runs. The system lets go of it even when the program is killed.</summary>
public sealed class LockFile : IDisposable
{
    private readonly FileStream file;

    private LockFile(FileStream file) => this.file = file;

    /// <summary>None while another holds it. Throws where no file can be written at all.</summary>
    public static LockFile? TryTake(string path)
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

    // Each system says it by a number of its own.
    private static bool IsSharingViolation(IOException fault)
    {
        const int SharingViolation = unchecked((int)0x80070020), WouldBlockOnMac = 35, WouldBlock = 11;
        return fault.HResult == (OperatingSystem.IsWindows() ? SharingViolation : OperatingSystem.IsMacOS() ? WouldBlockOnMac : WouldBlock);
    }

    public void Dispose() => file.Dispose();
}
