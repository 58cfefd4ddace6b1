using Korval.Net;

namespace Korval.Kit;

/// <summary>Passes frames between the client and another connection. Subclasses can read, delay or change the frames.</summary>
/// <param name="inner">The connection that transmits the frames.</param>
public abstract class ConnectionWrapper(IConnection inner) : IConnection
{
    public event Action? Opened
    {
        add => inner.Opened += value;
        remove => inner.Opened -= value;
    }

    public event Action<byte[]>? Received;

    public event Action<string>? Closed
    {
        add => inner.Closed += value;
        remove => inner.Closed -= value;
    }

    public void Open()
    {
        inner.Received += OnFrameReceived;
        inner.Open();
    }

    public virtual void Send(byte[] frame) => inner.Send(frame);

    public virtual void Dispose()
    {
        Received = null;
        inner.Dispose();
    }

    /// <summary>Called for each frame from the server. <see cref="DeliverToClient"/> passes a frame on to the client.</summary>
    protected virtual void OnFrameReceived(byte[] frame) => DeliverToClient(frame);

    protected void DeliverToClient(byte[] frame) => Received?.Invoke(frame);
}
