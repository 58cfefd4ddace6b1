using System.Collections.Concurrent;
using Korval.Engine;

namespace Korval.Net;

/// <summary>Passes the events of a connection on to the main thread. After this object has been disposed, no callback is called.</summary>
internal sealed class MainThreadConnection(Host host, IConnection connection, Action<byte[]> onReceived, Action<string> onClosed) : IDisposable
{
    /// <summary>
    /// The maximum number of received frames that can wait to be handled. If there are more, the connection is closed, before they fill the
    /// memory.
    /// </summary>
    private const int MaxQueuedFrames = 20_000;

    private readonly ConcurrentQueue<byte[]> receivedFrames = new();
    private bool isDisposed;

    public bool IsOpen { get; private set; }

    public bool IsServerStarting => connection.IsServerStarting;

    public void Open()
    {
        Action handleNextFrame = HandleNextFrame; // created only once, because a busy table receives many frames
        connection.Opened += () => host.Post(OnOpen);
        connection.Received += frame =>
        {
            Enqueue(frame);
            host.Post(handleNextFrame);
        };
        connection.Closed += reason => host.Post(() => OnClosed(reason));
        connection.Open();
    }

    private void OnOpen() => IsOpen = true;

    // Called on the thread of the connection, which ends if this throws an exception.
    private void Enqueue(byte[] frame)
    {
        if (receivedFrames.Count >= MaxQueuedFrames)
        {
            throw new IOException("the server sends messages faster than the client can handle them");
        }

        receivedFrames.Enqueue(frame);
    }

    private void HandleNextFrame()
    {
        if (receivedFrames.TryDequeue(out byte[]? frame) && !isDisposed)
        {
            onReceived(frame);
        }
    }

    private void OnClosed(string reason)
    {
        if (!isDisposed)
        {
            onClosed(reason);
        }
    }

    public void Send(byte[] frame) => connection.Send(frame);

    public void Dispose()
    {
        isDisposed = true;
        connection.Dispose();
    }
}
