using System.Net;
using System.Net.Sockets;

namespace Korval.Engine;

/// <summary>How every connection to another computer begins.</summary>
public static class Connections
{
    /// <summary>IPv4 first: a dead IPv6 address before it would use up the time in which somebody answers.</summary>
    public static async Task<NetworkStream> OpenAsync(DnsEndPoint place, CancellationToken stop)
    {
        IPAddress[] addresses = await Dns.GetHostAddressesAsync(place.Host, stop).ConfigureAwait(false);
        Socket socket = new(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            await socket.ConnectAsync([.. addresses.OrderBy(static address => address.AddressFamily)], place.Port, stop).ConfigureAwait(false);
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
