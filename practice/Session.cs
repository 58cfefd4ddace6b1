using Korval.Net;

namespace Korval.Practice;

/// <summary>A client that is connected. The server answers each of its requests and tells it of events.</summary>
public sealed class Session(PracticeServer server, Action<byte[]> deliver, Action closeConnection)
{
    public PracticeServer Server { get; } = server;

    /// <summary>The player, once he is logged in.</summary>
    public Account? Account { get; internal set; }

    /// <summary>The same, for commands that only players can send.</summary>
    public Account Player => Account ?? throw new InvalidOperationException("Nobody is logged in.");

    public bool IsOpen { get; private set; } = true;

    /// <summary>Where in the lobby he is: "Lobby", "Lobby.1", "Lobby.1.0", or a table's path.</summary>
    public string Path { get; set; } = "Lobby";

    private readonly Dictionary<Type, object> states = [];

    /// <summary>What a game remembers of this player as long as he is connected, made at the first call.</summary>
    public T GetState<T>() where T : class, new()
    {
        if (!states.TryGetValue(typeof(T), out object? note))
        {
            states[typeof(T)] = note = new T();
        }

        return (T)note;
    }

    /// <summary>The present request has been answered; a second answer would reach whoever asks next.</summary>
    internal bool HasReplied { get; set; }

    /// <summary>Answers a request: granted, with its fields.</summary>
    public void Reply(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest reply = new OutgoingRequest(command).WriteByte(0);
        write?.Invoke(reply);
        HasReplied = true;
        Deliver(reply);
    }

    /// <summary>Answers a request: refused, with the text for the player.</summary>
    public void Refuse(string command, string text)
    {
        HasReplied = true;
        Deliver(new OutgoingRequest(command).WriteByte(1).WriteString(text));
    }

    /// <summary>Refuses a request whose command may have no name here.</summary>
    internal void Refuse(byte[] request, string text)
    {
        byte[] answer = new OutgoingRequest("ALERT").WriteByte(1).WriteString(text).ToBytes(Server.Commands);
        request.AsSpan(0, 2).CopyTo(answer);
        Deliver(Server.AlterFrame(answer));
    }

    /// <summary>Tells of an event; no status stands before its fields.</summary>
    public void Push(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest note = new(command);
        write?.Invoke(note);
        Deliver(note);
    }

    private void Deliver(OutgoingRequest message) => Deliver(Server.AlterFrame(message.ToBytes(Server.Commands)));

    /// <summary>A frame as it stands, whatever it holds.</summary>
    public void Deliver(byte[] frame)
    {
        if (IsOpen)
        {
            Server.Send(() => deliver(frame));
        }
    }

    /// <summary>A request of the client.</summary>
    public void Receive(byte[] frame) => Server.Receive(this, frame);

    /// <summary>Ends the link from the server's side.</summary>
    public void Disconnect()
    {
        if (IsOpen)
        {
            OnDisconnected();
            Server.Send(closeConnection);
        }
    }

    /// <summary>The link is gone.</summary>
    public void OnDisconnected()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Server.RemoveSession(this);
        }
    }
}
