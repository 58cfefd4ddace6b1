namespace Korval.Net;

/// <summary>
/// A connection to the game server: a WebSocket or, for a server in the same process, direct calls. The events can be raised on any
/// thread.
/// </summary>
public interface IConnection : IDisposable
{
    event Action? Opened;

    /// <summary>Raised for each frame that arrives. An exception in a handler closes the connection.</summary>
    event Action<byte[]>? Received;

    /// <summary>Raised once when the connection has ended, whichever side closed it. The text is the reason.</summary>
    event Action<string>? Closed;

    /// <summary>Whether the server is still starting. During this time, opening the connection cannot time out.</summary>
    bool IsServerStarting => false;

    void Open();
    void Send(byte[] frame);
}
