using Korval.Net;

namespace Korval.Kit;

/// <summary>A link with somebody on the line, who can hear, hold or change what goes through it.</summary>
/// <param name="inner">The link behind him.</param>
public abstract class TappedLink(IConnection inner) : IConnection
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
        inner.Received += Arrive;
        inner.Open();
    }

    public virtual void Send(byte[] frame) => inner.Send(frame);

    public virtual void Dispose()
    {
        Received = null;
        inner.Dispose();
    }

    /// <summary>A frame has come from the server; <see cref="Deliver"/> passes it on.</summary>
    protected virtual void Arrive(byte[] frame) => Deliver(frame);

    protected void Deliver(byte[] frame) => Received?.Invoke(frame);
}
