using System.Net;
using System.Net.Sockets;

namespace Korval.Engine;

/// <summary>Opens all TCP connections to other computers.</summary>
public static class TcpConnector
{
    /// <summary>Connects to a server, with IPv4 first: waiting for an unreachable IPv6 address would use up the time limit.</summary>
    public static async Task<NetworkStream> ConnectAsync(DnsEndPoint endPoint, CancellationToken cancellationToken)
    {
        IPAddress[] addresses = await Dns.GetHostAddressesAsync(endPoint.Host, cancellationToken).ConfigureAwait(false);
        Socket socket = new(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            IPAddress[] sortedAddresses = [.. addresses.OrderBy(static address => address.AddressFamily)];
            await socket.ConnectAsync(sortedAddresses, endPoint.Port, cancellationToken).ConfigureAwait(false);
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
