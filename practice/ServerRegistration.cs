using System.Net.Sockets;
using System.Text;
using Korval.Engine;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Lets all programs that use a data folder find their common practice server. The server takes a lock file before it reads the accounts,
/// and releases it after the last save. While the server accepts clients, a second file contains its address.
/// </summary>
public sealed class ServerRegistration(string folder)
{
    /// <summary>
    /// Identifies the build of this program. Another build may use different messages or files, so the two cannot work together.
    /// </summary>
    private static readonly string buildId =
        $"{typeof(PracticeServer).Module.ModuleVersionId:N}{typeof(CommandTable).Module.ModuleVersionId:N}";

    private readonly string lockFile = Path.Combine(folder, "practice-server.lock");
    private readonly string addressFile = Path.Combine(folder, "practice-server.address");

    /// <summary>Takes the lock. Returns null if another server holds it. Throws an exception if the folder cannot be written.</summary>
    public LockFile? TryTakeLock()
    {
        Directory.CreateDirectory(folder);
        return LockFile.TryLock(lockFile);
    }

    /// <summary>Whether a server is running, starting or shutting down.</summary>
    public bool IsLockTaken
    {
        get
        {
            using LockFile? ownLock = TryTakeLock();
            return ownLock == null;
        }
    }

    public void WriteAddress(string address) => Files.WriteAtomically(addressFile, Encoding.ASCII.GetBytes($"{address}\n{buildId}"));
    public void RemoveAddress() => Files.Delete(addressFile);

    /// <summary>Returns the address of the running server, and whether it is of the same build; null if no server accepts clients.</summary>
    public async Task<(string Address, bool IsSameBuild)?> FindServerAsync()
    {
        try
        {
            string[] lines = await File.ReadAllLinesAsync(addressFile).ConfigureAwait(false);
            using TcpClient probe = new();
            await probe.ConnectAsync("127.0.0.1", new Uri(lines[0]).Port).ConfigureAwait(false);
            return (lines[0], lines.Length > 1 && lines[1] == buildId);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or UriFormatException
            or SocketException or IndexOutOfRangeException)
        {
            return null;
        }
    }
}
