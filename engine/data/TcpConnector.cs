using System.Net;
using System.Net.Sockets;

namespace Korval.Engine;

/// <summary>How every connection to another computer begins.</summary>
public static class TcpConnector
{
    /// <summary>IPv4 first: a dead IPv6 address before it would use up the time in which somebody answers.</summary>
    public static async Task<NetworkStream> ConnectAsync(DnsEndPoint endPoint, CancellationToken stop)
    {
        IPAddress[] addresses = await Dns.GetHostAddressesAsync(endPoint.Host, stop).ConfigureAwait(false);
        Socket socket = new(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            await socket.ConnectAsync([.. addresses.OrderBy(static address => address.AddressFamily)], endPoint.Port, stop).ConfigureAwait(false);
            socket.NoDelay = true;
            return new(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }
}
