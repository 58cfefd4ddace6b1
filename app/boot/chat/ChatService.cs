namespace Korval.Boot.Chat;

/// <summary>
/// Hears all that players say, as long as there is a link: it keeps the lines of the general chat and of the own table and
/// hands table chat to the table, whether or not the chat box was ever opened.
/// </summary>
internal sealed class ChatService : Component, IChat
{
    private const int PageLength = 80;
    private const int TickerLineCount = 3;

    private enum BroadcastKind { Plain, Emoticon, QuickMessage }

    private readonly ChatRoom generalRoom = new();
    private readonly DuplicateFilter duplicateFilter = new();
    private ChatRoom table = new();
    private ICardTable? tableOfRoom;

    /// <summary>The channel that the server was last asked for.</summary>
    private int chatChannel = -1;

    public ChatService() => PrivateChat = new(this);

    public PrivateChat PrivateChat { get; }
    public Signal<ChatMessage> GeneralMessageReceived { get; } = new();
    public Signal<ChatMessage> PrivateMessageReceived { get; } = new();
    public IReadOnlyList<string> ChatTicker => [.. generalRoom.Lines.TakeLast(TickerLineCount).Select(line => line.ToString())];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();

    /// <summary>Filled in by the look.</summary>
    internal ChatBox box = null!;

    public bool IsOpen => box.Popup.IsOpen;
    public void closeChatPanel() => box.Close();

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;

    protected override void OnCreated()
    {
        generalRoom.Changed.Listen(UntilDestroyed, _ => ChatTickerChanged.Raise(ChatTicker));
        this.Listen("CHAT.MSG", chatMSGRecv);
        this.Listen("BROADCAST", OnBroadcast);
        this.Listen("PM.CREATE", OnPrivateMessage);
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => SubscribeToPrivateMessages(pause: 3));
    }

    // Else nobody hears of letters.
    private void SubscribeToPrivateMessages(double pause) => this.Send(new("PM.SUBS"), waitMode: 0, hidesErrors: true, onFailed: () =>
    {
        if (Host.Get<RequestSender>().Socket.IsConnected)
        {
            UntilDestroyed.After(pause, () => SubscribeToPrivateMessages(2 * pause));
        }
    });

    // ---- what is heard

    private void chatMSGRecv(IncomingMessage message)
    {
        message.ReadByte();
        OnGeneralMessage(new(message.ReadAsciiString(), message.ReadString()), duplicateFilter.AcceptFromFirstSource);
    }

    // What is said to all comes in two ways, and a server can leave out either.
    private void OnGeneralMessage(ChatMessage message, Predicate<string> isNew)
    {
        ChatLine line = new(message.Sender, message.Text);
        if (isNew(line.ToString()))
        {
            generalRoom.Add(line);
            GeneralMessageReceived.Raise(message);
        }
    }

    private void OnBroadcast(IncomingMessage message)
    {
        string sender = message.ReadAsciiString(), text = message.ReadString(), emoticon = message.ReadAsciiString();
        switch ((BroadcastKind)message.ReadByte())
        {
            case BroadcastKind.Plain:
                OnGeneralMessage(new(sender, text), duplicateFilter.AcceptFromSecondSource);
                break;
            case BroadcastKind.Emoticon:
                ChatLine line = new(sender, text, emoticon);
                TableRoom.Add(line);
                if (line.Emoticon.Length > 0)
                {
                    CardTable?.showChatPanels(sender, "", Emoticons.GetPictureName(emoticon));
                }

                break;
            case BroadcastKind.QuickMessage:
                TableRoom.Add(new(sender, text));
                CardTable?.showChatPanels(sender, text, "");
                break;
        }
    }

    private void OnPrivateMessage(IncomingMessage incoming)
    {
        long conversation = incoming.ReadLong();
        ChatMessage message = new(incoming.ReadAsciiString(), incoming.ReadString(), conversation);
        SessionData session = Host.Get<SessionData>();
        if (!box.IsPrivateTabOpen && message.Sender != session.nickname)
        {
            session.UnreadPrivateMessagesChanged.Raise(++session.unreadPrivateMessages);
        }

        PrivateMessageReceived.Raise(message);
    }

    // ---- rooms

    public void openChatBox(int channel) => box.Open(channel);

    public ChatRoom GetRoom(int channel) => channel switch
    {
        ChatChannel.Table => TableRoom,
        ChatChannel.Private => PrivateChat.Room,
        _ => generalRoom,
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
        ChatRoom room = GetRoom(channel);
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
            PrivateChat.Load();
            return;
        }

        ChatRoom room = GetRoom(channel);
        if (channel == chatChannel)
        {
            LoadHistory(channel, fresh ? 0 : Math.Max(0, room.Lines.Count - 1));
            return;
        }

        chatChannel = channel;
        room.MarkLoading();
        this.SendAndWait(new OutgoingRequest("CHAT.SUBS").WriteByte(channel).WriteLong(0), _ => LoadHistory(channel, 0), () => OnLoadingFailed(channel));
    }

    /// <summary>The player has gone up to the oldest line.</summary>
    public void LoadOlderLines(int channel)
    {
        ChatRoom room = GetRoom(channel);
        if (channel == ChatChannel.Private)
        {
            PrivateChat.LoadOlderLines();
        }
        else if (!room.IsLoading && room.Lines.Count < ChatRoom.MaxLines)
        {
            loadChatData(channel, fresh: false);
        }
    }

    private void LoadHistory(int channel, int offset)
    {
        ChatRoom room = GetRoom(channel);
        room.MarkLoading();
        this.SendAndWait(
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
            () => OnLoadingFailed(channel));
    }

    private static ChatLine ReadLine(IncomingMessage row, int channel)
    {
        ChatMessage said = ChatMessage.Read(row);
        return new(said.Sender, said.Text, channel == ChatChannel.Table ? said.Text : ""); // an emoticon's text is its code
    }

    internal static OutgoingRequest History(int channel, int offset, int count) =>
        new OutgoingRequest("CHAT.LOAD").WriteByte(channel).WriteByte(offset).WriteByte(count).WriteLong(0);

    internal static OutgoingRequest CreateSendRequest(int channel, string text) => new OutgoingRequest("CHAT.SEND").WriteString(text).WriteByte(channel).WriteLong(0);

    // The next look at the channel asks again.
    private void OnLoadingFailed(int channel)
    {
        chatChannel = chatChannel == channel ? -1 : chatChannel;
        GetRoom(channel).MarkLoadingFailed(() => loadChatData(channel, fresh: true));
    }

    // ---- what the player says

    /// <param name="text">As typed.</param>
    /// <param name="onFailed">Called when it does not get there.</param>
    public void SendMessage(int channel, string text, Action onFailed)
    {
        switch (channel)
        {
            case ChatChannel.Private:
                PrivateChat.Send(text, onFailed);
                break;
            case ChatChannel.Table:
                Broadcast(text, "", BroadcastKind.QuickMessage, onFailed);
                break;
            default:
                this.Send(CreateSendRequest(channel, text), onFailed: onFailed, waitMode: 0);
                break;
        }
    }

    public void SendEmoticon(string code) => Broadcast(code, code, BroadcastKind.Emoticon, null);

    private void Broadcast(string text, string emoticon, BroadcastKind kind, Action? onFailed) =>
        this.Send(new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString(emoticon).WriteByte((int)kind), onFailed: onFailed, waitMode: 0);
}
