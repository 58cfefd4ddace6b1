namespace Korval.Net;

/// <summary>Measures how long the server has sent nothing while the client expects a message.</summary>
internal sealed class SilenceTimer
{
    private int? awaitedCommand;

    /// <summary>
    /// Seconds since the client sent the last request that needs a reply, or since the last event arrived. Null while no message is
    /// expected.
    /// </summary>
    public double? Seconds { get; private set; }

    public void Advance(double seconds) => Seconds += seconds;

    public void OnRequestSent(int commandNumber)
    {
        awaitedCommand = commandNumber;
        Seconds = 0;
    }

    public void OnEventReceived() => Seconds = 0;

    public void OnReplyReceived(int commandNumber)
    {
        if (commandNumber == awaitedCommand)
        {
            Stop();
        }
    }

    public void Stop()
    {
        awaitedCommand = null;
        Seconds = null;
    }
}
