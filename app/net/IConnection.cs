namespace Korval.Net;

/// <summary>
/// A way to the game server: a WebSocket, or a pipe inside the process that carries the same bytes. Its events may come
/// from any thread.
/// </summary>
public interface IConnection : IDisposable
{
    event Action? Opened;

    /// <summary>An error of whoever listens ends the link.</summary>
    event Action<byte[]>? Received;

    /// <summary>The link is gone, whoever ended it; said once.</summary>
    event Action<string>? Closed;

    /// <summary>The server is still starting: that takes as long as it takes.</summary>
    bool IsServerStarting => false;

    void Open();
    void Send(byte[] frame);
}
