namespace Korval.Boot.Chat;

/// <summary>
/// Hears all that players say, as long as there is a link: it keeps the lines of the general chat and of the own table and
/// hands table chat to the table, whether or not the chat box was ever opened.
/// </summary>
internal sealed class ChatService : Component, IChat
{
    private const int PageLength = 80;
    private const int TickerLength = 3;

    private enum Kind { Plain, Emoticon, QuickMessage }

    private readonly ChatRoom general = new();
    private readonly Echoes echoes = new();
    private ChatRoom table = new();
    private ICardTable? tableOfRoom;

    /// <summary>The channel that the server was last asked for.</summary>
    private int chatChannel = -1;

    public ChatService() => Private = new(this);

    public PrivateChat Private { get; }
    public Signal<ChatMessage> GeneralMessage { get; } = new();
    public Signal<ChatMessage> PrivateMessage { get; } = new();
    public IReadOnlyList<string> ChatTicker => [.. general.Lines.TakeLast(TickerLength).Select(line => line.ToString())];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();

    /// <summary>Filled in by the look.</summary>
    internal ChatBox box = null!;

    public bool IsOpen => box.Popup.IsOpen;
    public void closeChatPanel() => box.Close();

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;

    protected override void OnCreated()
    {
        general.Changed.Listen(UntilDestroyed, _ => ChatTickerChanged.Raise(ChatTicker));
        this.Listen("CHAT.MSG", chatMSGRecv);
        this.Listen("BROADCAST", OnBroadcast);
        this.Listen("PM.CREATE", OnPrivateMessage);
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => Subscribe(pause: 3));
    }

    // Else nobody hears of letters.
    private void Subscribe(double pause) => this.Send(new("PM.SUBS"), waitMode: 0, quiet: true, lost: () =>
    {
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            UntilDestroyed.After(pause, () => Subscribe(2 * pause));
        }
    });

    // ---- what is heard

    private void chatMSGRecv(IncomingMessage note)
    {
        note.ReadByte();
        Hear(new(note.ReadAsciiString(), note.ReadString()), echoes.First);
    }

    // What is said to all comes in two ways, and a server can leave out either.
    private void Hear(ChatMessage message, Predicate<string> isNew)
    {
        ChatLine line = new(message.Sender, message.Text);
        if (isNew(line.ToString()))
        {
            general.Add(line);
            GeneralMessage.Raise(message);
        }
    }

    private void OnBroadcast(IncomingMessage note)
    {
        string sender = note.ReadAsciiString(), text = note.ReadString(), emoticon = note.ReadAsciiString();
        switch ((Kind)note.ReadByte())
        {
            case Kind.Plain:
                Hear(new(sender, text), echoes.Second);
                break;
            case Kind.Emoticon:
                ChatLine line = new(sender, text, emoticon);
                TableRoom.Add(line);
                if (line.Emoticon.Length > 0)
                {
                    CardTable?.showChatPanels(sender, "", Emoticons.Picture(emoticon));
                }

                break;
            case Kind.QuickMessage:
                TableRoom.Add(new(sender, text));
                CardTable?.showChatPanels(sender, text, "");
                break;
        }
    }

    private void OnPrivateMessage(IncomingMessage note)
    {
        long conversation = note.ReadLong();
        ChatMessage message = new(note.ReadAsciiString(), note.ReadString(), conversation);
        SessionData session = Host.Get<SessionData>();
        if (!box.ShowsPrivate && message.Sender != session.nickname)
        {
            session.PrivateNewsChanged.Raise(++session.privateNews);
        }

        PrivateMessage.Raise(message);
    }

    // ---- rooms

    public void openChatBox(int channel) => box.Open(channel);

    public ChatRoom RoomOf(int channel) => channel switch
    {
        ChatChannel.Table => TableRoom,
        ChatChannel.Private => Private.Room,
        _ => general,
    };

    private ChatRoom TableRoom
    {
        get
        {
            if (tableOfRoom != CardTable)
            {
                // What was said at another table is none of this one's business.
                (tableOfRoom, table) = (CardTable, new());
                chatChannel = chatChannel == ChatChannel.Table ? -1 : chatChannel;
            }

            return table;
        }
    }

    /// <summary>Brings a channel up to date, unless it is the one that has been followed all the time.</summary>
    public ChatRoom Enter(int channel)
    {
        ChatRoom room = RoomOf(channel);
        if (channel == ChatChannel.Private || channel != chatChannel)
        {
            loadChatData(channel, fresh: true);
        }

        return room;
    }

    public void loadChatData(int channel, bool fresh)
    {
        if (channel == ChatChannel.Private)
        {
            chatChannel = channel;
            Private.Load();
            return;
        }

        ChatRoom room = RoomOf(channel);
        if (channel == chatChannel)
        {
            LoadHistory(channel, fresh ? 0 : Math.Max(0, room.Lines.Count - 1));
            return;
        }

        chatChannel = channel;
        room.Await();
        this.Ask(new OutgoingRequest("CHAT.SUBS").WriteByte(channel).WriteLong(0), _ => LoadHistory(channel, 0), () => GiveUp(channel));
    }

    /// <summary>The player has gone up to the oldest line.</summary>
    public void LoadOlder(int channel)
    {
        ChatRoom room = RoomOf(channel);
        if (channel == ChatChannel.Private)
        {
            Private.LoadOlder();
        }
        else if (!room.Loading && room.Lines.Count < ChatRoom.MostLines)
        {
            loadChatData(channel, fresh: false);
        }
    }

    private void LoadHistory(int channel, int offset)
    {
        ChatRoom room = RoomOf(channel);
        room.Await();
        this.Ask(
            History(channel, offset, PageLength),
            answer =>
            {
                List<ChatLine> page = answer.ReadList(row => ReadLine(row, channel));
                page.RemoveAll(static line => line.Sender.Length + line.Text.Length == 0);
                if (offset == 0)
                {
                    room.Replace(page);
                }
                else
                {
                    room.AddOlder(page);
                }
            },
            () => GiveUp(channel));
    }

    private static ChatLine ReadLine(IncomingMessage row, int channel)
    {
        ChatMessage said = ChatMessage.Read(row);
        return new(said.Sender, said.Text, channel == ChatChannel.Table ? said.Text : ""); // an emoticon's text is its code
    }

    internal static OutgoingRequest History(int channel, int offset, int count) =>
        new OutgoingRequest("CHAT.LOAD").WriteByte(channel).WriteByte(offset).WriteByte(count).WriteLong(0);

    internal static OutgoingRequest Words(int channel, string text) => new OutgoingRequest("CHAT.SEND").WriteString(text).WriteByte(channel).WriteLong(0);

    // The next look at the channel asks again.
    private void GiveUp(int channel)
    {
        chatChannel = chatChannel == channel ? -1 : chatChannel;
        RoomOf(channel).GiveUp(() => loadChatData(channel, fresh: true));
    }

    // ---- what the player says

    /// <param name="text">As typed.</param>
    /// <param name="lost">Called when it does not get there.</param>
    public void Say(int channel, string text, Action lost)
    {
        switch (channel)
        {
            case ChatChannel.Private:
                Private.Send(text, lost);
                break;
            case ChatChannel.Table:
                Broadcast(text, "", Kind.QuickMessage, lost);
                break;
            default:
                this.Send(Words(channel, text), lost: lost, waitMode: 0);
                break;
        }
    }

    public void SendEmoticon(string code) => Broadcast(code, code, Kind.Emoticon, null);

    private void Broadcast(string text, string emoticon, Kind kind, Action? lost) =>
        this.Send(new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString(emoticon).WriteByte((int)kind), lost: lost, waitMode: 0);
}
