using Korval.Net;

namespace Korval.Practice;

/// <summary>A client that is connected. The server answers each of its requests and tells it of events.</summary>
public sealed class Session(PracticeServer server, Action<byte[]> deliver, Action cut)
{
    public PracticeServer Server { get; } = server;

    /// <summary>The player, once he is logged in.</summary>
    public Account? Account { get; internal set; }
    public bool IsOpen { get; private set; } = true;

    /// <summary>Where in the lobby he is: "Lobby", "Lobby.1", "Lobby.1.0", or a table's path.</summary>
    public string Path { get; set; } = "Lobby";

    /// <summary>Things that single games keep with the session.</summary>
    public Dictionary<Type, object> Notes { get; } = [];

    /// <summary>Answers a request: granted, with its fields.</summary>
    public void Reply(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest reply = new OutgoingRequest(command).WriteByte(0);
        write?.Invoke(reply);
        Deliver(reply);
    }

    /// <summary>Answers a request: refused, with the text for the player.</summary>
    public void Refuse(string command, string text) => Deliver(new OutgoingRequest(command).WriteByte(1).WriteString(text));

    /// <summary>Tells of an event; no status stands before its fields.</summary>
    public void Push(string command, Action<OutgoingRequest>? write = null)
    {
        OutgoingRequest note = new(command);
        write?.Invoke(note);
        Deliver(note);
    }

    private void Deliver(OutgoingRequest message) => Deliver(Server.Spoil(message.ToBytes(Server.Commands)));

    /// <summary>A frame as it stands, whatever it holds.</summary>
    public void Deliver(byte[] frame)
    {
        if (IsOpen)
        {
            deliver(frame);
        }
    }

    /// <summary>A request of the client.</summary>
    public void Receive(byte[] frame) => Server.Receive(this, frame);

    /// <summary>Ends the link from the server's side.</summary>
    public void Cut()
    {
        if (IsOpen)
        {
            Closed();
            cut();
        }
    }

    /// <summary>The link is gone.</summary>
    public void Closed()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Server.Left(this);
        }
    }
}
