using Korval.Net;

namespace Korval.Practice;

/// <summary>The connection of one client. The server replies to the client's requests and sends it events.</summary>
public sealed class Session(PracticeServer server, Action<byte[]> deliver, Action closeConnection)
{
    public PracticeServer Server { get; } = server;

    /// <summary>The player; null until they have logged in.</summary>
    public Account? Account { get; internal set; }

    /// <summary>The player, for commands that require a login. Throws an exception if nobody is logged in.</summary>
    public Account Player => Account ?? throw new InvalidOperationException("Nobody is logged in.");

    public bool IsOpen { get; private set; } = true;

    /// <summary>The player's position in the lobby: "Lobby", a game ("Lobby.1"), a room ("Lobby.1.0"), or the path of a table.</summary>
    public string LocationPath { get; set; } = "Lobby";

    public bool IsAtTable => LocationPath.Count(static character => character == '.') == 3;

    private readonly Dictionary<Type, object> states = [];

    /// <summary>Returns data that is kept until this client disconnects. It is created at the first call.</summary>
    public T GetState<T>() where T : class, new()
    {
        if (!states.TryGetValue(typeof(T), out object? state))
        {
            states[typeof(T)] = state = new T();
        }

        return (T)state;
    }

    /// <summary>
    /// Whether the current request has been replied to. The client would mistake a second reply for the reply to its next request.
    /// </summary>
    internal bool HasReplied { get; private set; }

    internal void OnRequestReceived() => HasReplied = false;

    /// <summary>Grants the current request and sends the fields of the reply.</summary>
    public void Reply(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest reply = new OutgoingRequest(command).WriteByte(0);
        write?.Invoke(reply);
        HasReplied = true;
        Deliver(reply);
    }

    /// <summary>Refuses the current request with a text for the player.</summary>
    public void Refuse(string command, string text)
    {
        HasReplied = true;
        Deliver(new OutgoingRequest(command).WriteByte(1).WriteString(text));
    }

    /// <summary>Refuses a request whose command may be unknown. The reply begins with the same command number as the request.</summary>
    internal void Refuse(byte[] request, string text)
    {
        byte[] reply = new OutgoingRequest("ALERT").WriteByte(1).WriteString(text).ToBytes(Server.Commands);
        request.AsSpan(0, 2).CopyTo(reply);
        AlterAndDeliver(reply);
    }

    /// <summary>Sends an event. In contrast to a reply, it does not begin with a status byte.</summary>
    public void SendEvent(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest message = new(command);
        write?.Invoke(message);
        Deliver(message);
    }

    private void Deliver(OutgoingRequest message) => AlterAndDeliver(message.ToBytes(Server.Commands));

    // Tests can shorten or change a frame before it is sent.
    private void AlterAndDeliver(byte[] frame) => Deliver(Server.Options.AlterFrame?.Invoke(frame) ?? frame);

    /// <summary>Sends a frame without checking its content.</summary>
    public void Deliver(byte[] frame)
    {
        if (IsOpen)
        {
            Server.Steps.SendAfterCurrentStep(() => deliver(frame));
        }
    }

    /// <summary>Called with each request from the client.</summary>
    public void Receive(byte[] frame) => Server.Receive(this, frame);

    public void Disconnect()
    {
        if (IsOpen)
        {
            OnDisconnected();
            Server.Steps.SendAfterCurrentStep(closeConnection);
        }
    }

    /// <summary>Called when the connection is lost or closed.</summary>
    public void OnDisconnected()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Server.RemoveSession(this);
        }
    }
}
