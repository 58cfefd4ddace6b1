using System.Collections.Concurrent;
using Korval.Engine;

namespace Korval.Net;

/// <summary>Passes the events of a connection on to the main thread. After it has been disposed, no more callbacks are called.</summary>
internal sealed class MainThreadConnection : IDisposable
{
    /// <summary>The maximum number of frames that can wait to be handled. If there are more, the connection is closed.</summary>
    private const int MaxQueuedFrames = 20_000;

    private readonly IConnection connection;
    private readonly ConcurrentQueue<byte[]> receivedFrames = new();
    private bool isDisposed;

    public MainThreadConnection(Host host, IConnection connection, Action<byte[]> onReceived, Action<string> onClosed)
    {
        this.connection = connection;
        Action handleNextFrame = HandleNextFrame; // created once, because one delegate for each frame would be slow at a busy table
        connection.Opened += () => host.Post(() => IsOpen = true);
        connection.Received += EnqueueFrame;
        connection.Closed += reason => host.Post(() =>
        {
            if (!isDisposed)
            {
                onClosed(reason);
            }
        });

        void EnqueueFrame(byte[] frame)
        {
            if (receivedFrames.Count >= MaxQueuedFrames)
            {
                throw new IOException("the server sends messages faster than the client can handle them");
            }

            receivedFrames.Enqueue(frame);
            host.Post(handleNextFrame);
        }

        void HandleNextFrame()
        {
            if (receivedFrames.TryDequeue(out byte[]? frame) && !isDisposed)
            {
                onReceived(frame);
            }
        }
    }

    public bool IsOpen { get; private set; }

    public bool IsServerStarting => connection.IsServerStarting;

    public void Open() => connection.Open();

    public void Send(byte[] frame) => connection.Send(frame);

    public void Dispose()
    {
        isDisposed = true;
        connection.Dispose();
    }
}
