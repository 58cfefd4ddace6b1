using Korval.Net;

namespace Korval.Practice;

/// <summary>A connection to a server in the same process. It carries the same bytes as the WebSocket.</summary>
public sealed class PipeConnection(PracticeServer server) : IConnection
{
    private Session? session;
    private bool isClosed;

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? Closed;

    /// <summary>The server's side of the connection; null if there is none.</summary>
    public Session? Session => session;

    public void Open()
    {
        if (!server.AcceptsClients)
        {
            Close("The server accepts no connections.");
            return;
        }

        session = server.Connect(frame => Received?.Invoke(frame), () => Close("The server has closed the connection."));
        Opened?.Invoke();
    }

    public void Send(byte[] frame) => session?.Receive(frame);

    /// <summary>Closes the client's side only, as if the server had been killed.</summary>
    public void Abort()
    {
        session = null;
        Close("The server has stopped.");
    }

    private void Close(string reason)
    {
        if (!isClosed)
        {
            isClosed = true;
            Closed?.Invoke(reason);
        }
    }

    public void Dispose()
    {
        isClosed = true;
        session?.OnDisconnected();
    }
}
