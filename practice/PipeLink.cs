using Korval.Net;

namespace Korval.Practice;

/// <summary>A link inside the process that carries the same bytes as the WebSocket.</summary>
public sealed class PipeLink(PracticeServer server) : ILink
{
    private Session? session;
    private bool closed;

    public event Action? Opened;
    public event Action<byte[]>? Received;
    public event Action<string>? Closed;

    /// <summary>The server's end, once the link is open.</summary>
    public Session? Session => session;

    public void Open()
    {
        if (!server.IsUp)
        {
            Close("The server is away.");
            return;
        }

        session = server.Connect(frame => Received?.Invoke(frame), () => Close("The server cut the link."));
        Opened?.Invoke();
    }

    public void Send(byte[] frame) => session?.Receive(frame);

    /// <summary>The server has been killed: it has no time to notice.</summary>
    public void Break()
    {
        session = null;
        Close("The server is gone.");
    }

    private void Close(string reason)
    {
        if (!closed)
        {
            closed = true;
            Closed?.Invoke(reason);
        }
    }

    public void Dispose()
    {
        closed = true;
        session?.Closed();
    }
}
