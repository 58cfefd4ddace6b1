using System.Net.Sockets;
using System.Text;
using Korval.Engine;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// By it the programs of one data folder find their server. Whoever runs it holds the lock, from before it reads the accounts
/// until it has written them for the last time; as long as it lets people in, its address lies beside the lock.
/// </summary>
public sealed class ServerRegistration(string folder)
{
    /// <summary>What a client and its server have in common. Those of another build may keep and tell things in another way.</summary>
    private static readonly string buildId = $"{typeof(PracticeServer).Module.ModuleVersionId:N}{typeof(CommandTable).Module.ModuleVersionId:N}";

    private readonly string lockFile = Path.Combine(folder, "practice-server.lock"), addressFile = Path.Combine(folder, "practice-server.address");

    /// <summary>None while another server has it. Throws where the folder cannot be written.</summary>
    public LockFile? TryClaim()
    {
        Directory.CreateDirectory(folder);
        return LockFile.TryTake(lockFile);
    }

    /// <summary>A server runs here, starts or ends.</summary>
    public bool IsClaimed
    {
        get
        {
            using LockFile? claim = TryClaim();
            return claim == null;
        }
    }

    public void WriteAddress(string address) => Files.WriteAtomically(addressFile, Encoding.ASCII.GetBytes($"{address}\n{buildId}"));
    public void RemoveAddress() => Files.Delete(addressFile);

    /// <summary>Where the server lets people in, if it does, and whether this program is one of its own.</summary>
    public async Task<(string Address, bool IsSameBuild)?> ReadAsync()
    {
        try
        {
            string[] lines = await File.ReadAllLinesAsync(addressFile).ConfigureAwait(false);
            using TcpClient probe = new();
            await probe.ConnectAsync("127.0.0.1", new Uri(lines[0]).Port).ConfigureAwait(false);
            return (lines[0], lines.Length > 1 && lines[1] == buildId);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or UriFormatException or SocketException or IndexOutOfRangeException)
        {
            return null;
        }
    }
}
