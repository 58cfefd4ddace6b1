using System.Net.WebSockets;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>A player who is connected to a server through a real WebSocket.</summary>
internal sealed class SocketPlayer : IDisposable
{
    private readonly ClientWebSocket socket = new() { Options = { Proxy = null } };

    public static async Task<SocketPlayer> Connect(string address)
    {
        SocketPlayer player = new();
        await player.socket.ConnectAsync(WebServer.GetWebSocketAddress(address), default);
        return player;
    }

    public Task Send(OutgoingRequest request) => socket.SendAsync(request.ToBytes(CommandTable.Standard), WebSocketMessageType.Binary, endOfMessage: true, default);

    /// <summary>Sends a request and waits for the reply.</summary>
    public async Task<IncomingMessage> Request(OutgoingRequest request)
    {
        await Send(request);
        byte[] buffer = new byte[1 << 20];
        while (true)
        {
            WebSocketReceiveResult result = await socket.ReceiveAsync(buffer, default);
            IncomingMessage message = new(buffer[..result.Count]);
            if (message.CommandNumber == CommandTable.Standard.GetNumber(request.Command))
            {
                Assert.Equal(0, message.ReadByte());
                return message;
            }
        }
    }

    /// <summary>Logs in as the guest of a device, and returns the account id.</summary>
    public async Task<long> LogInAsGuest(string device = "máy") =>
        (await Request(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString(device))).ReadLong();

    public void Dispose() => socket.Dispose();
}
