namespace Korval.Boot.Chat;

/// <summary>
/// Receives all chat messages, even if the chat window has never been opened. Stores the messages of the general chat and of the
/// player's table. Table messages are also passed to the card table, which shows them at the players' seats.
/// </summary>
internal sealed class ChatService : Component, IChat
{
    private const int MessagesPerPage = 80;
    private const int TickerMessageCount = 3;

    private enum BroadcastKind { GeneralMessage, TableEmoticon, TableMessage }

    private readonly ChatRoom generalRoom = new();
    private readonly DuplicateMessageFilter duplicateFilter = new();
    private ChatRoom tableRoom = new();
    // The card table to which tableRoom belongs.
    private ICardTable? tableOfChatRoom;

    /// <summary>The channel to which the client has subscribed last; -1 if its messages have to be loaded again.</summary>
    private int chatChannel = -1;

    public ChatService() => PrivateChat = new(this);

    public PrivateChat PrivateChat { get; }
    public Signal<ChatMessage> GeneralMessageReceived { get; } = new();
    public Signal<ChatMessage> PrivateMessageReceived { get; } = new();
    public IReadOnlyList<string> ChatTicker => [.. generalRoom.Messages.TakeLast(TickerMessageCount).Select(message => message.ToString())];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();

    /// <summary>Set by <see cref="ChatBoxLook"/>.</summary>
    internal ChatBox chatBox = null!;

    public bool IsOpen => chatBox.Popup.IsOpen;
    public void closeChatPanel() => chatBox.Close();

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;

    protected override void OnCreated()
    {
        generalRoom.Changed.Listen(UntilDestroyed, _ => ChatTickerChanged.Raise(ChatTicker));
        this.Listen("CHAT.MSG", chatMSGRecv);
        this.Listen("BROADCAST", OnBroadcast);
        this.Listen("PM.CREATE", OnPrivateMessage);
        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => SubscribeToPrivateMessages(retryDelaySeconds: 3));
    }

    // Without this subscription the server sends no private messages. After a failure it is requested again, with a growing delay.
    private void SubscribeToPrivateMessages(double retryDelaySeconds) => this.Send(
        new("PM.SUBS"),
        waitMode: 0,
        hidesErrors: true,
        onFailed: () =>
        {
            if (Host.Get<RequestSender>().Socket.IsConnected)
            {
                UntilDestroyed.After(retryDelaySeconds, () => SubscribeToPrivateMessages(2 * retryDelaySeconds));
            }
        });

    // ---- received messages

    private void chatMSGRecv(IncomingMessage message)
    {
        message.ReadByte();
        OnGeneralMessage(new(message.ReadAsciiString(), message.ReadString()), duplicateFilter.ShouldShowFromFirstSource);
    }

    // For each message of the general chat, the server sends two different events, or only one of them. isNew returns false for the
    // second event, so that the message is shown once.
    private void OnGeneralMessage(ChatMessage message, Predicate<string> isNew)
    {
        ChatRoomMessage roomMessage = new(message.Sender, message.Text);
        if (isNew(roomMessage.ToString()))
        {
            generalRoom.Add(roomMessage);
            GeneralMessageReceived.Raise(message);
        }
    }

    private void OnBroadcast(IncomingMessage message)
    {
        string sender = message.ReadAsciiString();
        string text = message.ReadString();
        string emoticon = message.ReadAsciiString();
        switch ((BroadcastKind)message.ReadByte())
        {
            case BroadcastKind.GeneralMessage:
                OnGeneralMessage(new(sender, text), duplicateFilter.ShouldShowFromSecondSource);
                break;
            case BroadcastKind.TableEmoticon:
                ChatRoomMessage roomMessage = new(sender, text, emoticon);
                PrepareRoom(ChatChannel.Table).Add(roomMessage);
                if (roomMessage.Emoticon.Length > 0)
                {
                    CardTable?.showChatPanels(sender, "", Emoticons.GetPictureName(emoticon));
                }

                break;
            case BroadcastKind.TableMessage:
                PrepareRoom(ChatChannel.Table).Add(new(sender, text));
                CardTable?.showChatPanels(sender, text, "");
                break;
        }
    }

    private void OnPrivateMessage(IncomingMessage incoming)
    {
        long conversation = incoming.ReadLong();
        ChatMessage message = new(incoming.ReadAsciiString(), incoming.ReadString(), conversation);
        SessionData session = Host.Get<SessionData>();
        if (!chatBox.IsPrivateTabOpen && message.Sender != session.nickname)
        {
            session.unreadPrivateMessages++;
            session.UnreadPrivateMessagesChanged.Raise(session.unreadPrivateMessages);
        }

        PrivateMessageReceived.Raise(message);
    }

    // ---- chat rooms

    public void openChatBox(int channel) => chatBox.Open(channel);

    /// <summary>
    /// Returns the room of a channel. At another table than before, the table chat gets its new room from <see cref="OpenChannel"/>.
    /// </summary>
    public ChatRoom GetRoom(int channel) => channel switch
    {
        ChatChannel.Table => tableRoom,
        ChatChannel.Private => PrivateChat.Room,
        _ => generalRoom,
    };

    // Returns the room in which messages of a channel are loaded or added. Every table has a room of its own: if the player is at another
    // table than before, the table chat first gets a new room, whose messages have to be loaded.
    private ChatRoom PrepareRoom(int channel)
    {
        if (channel == ChatChannel.Table && tableOfChatRoom != CardTable)
        {
            tableOfChatRoom = CardTable;
            tableRoom = new();
            if (chatChannel == ChatChannel.Table)
            {
                chatChannel = -1;
            }
        }

        return GetRoom(channel);
    }

    /// <summary>Loads the messages of a channel that the player opens. Those of the subscribed channel are already up to date.</summary>
    public ChatRoom OpenChannel(int channel)
    {
        ChatRoom room = PrepareRoom(channel);
        if (channel == ChatChannel.Private || channel != chatChannel)
        {
            loadChatData(channel, removesShownMessages: true);
        }

        return room;
    }

    public void loadChatData(int channel, bool removesShownMessages)
    {
        if (channel == ChatChannel.Private)
        {
            chatChannel = channel;
            PrivateChat.Load();
            return;
        }

        ChatRoom room = PrepareRoom(channel);
        if (channel == chatChannel)
        {
            LoadHistory(channel, removesShownMessages ? 0 : Math.Max(0, room.Messages.Count - 1));
            return;
        }

        chatChannel = channel;
        room.MarkAsLoading();
        this.SendAndWait(
            new OutgoingRequest("CHAT.SUBS").WriteByte(channel).WriteLong(0),
            _ => LoadHistory(channel, 0),
            () => OnLoadingFailed(channel));
    }

    /// <summary>Called when the player has scrolled up to the oldest message that is loaded.</summary>
    public void LoadOlderMessages(int channel)
    {
        ChatRoom room = PrepareRoom(channel);
        if (channel == ChatChannel.Private)
        {
            PrivateChat.LoadOlderMessages();
        }
        else if (!room.IsLoading && room.Messages.Count < ChatRoom.MaxMessages)
        {
            loadChatData(channel, removesShownMessages: false);
        }
    }

    private void LoadHistory(int channel, int offset)
    {
        ChatRoom room = PrepareRoom(channel);
        room.MarkAsLoading();
        this.SendAndWait(
            CreateHistoryRequest(channel, offset, MessagesPerPage),
            reply =>
            {
                List<ChatRoomMessage> page = reply.ReadList(row => ReadMessage(row, channel));
                page.RemoveAll(static message => message.Sender.Length + message.Text.Length == 0);
                if (offset == 0)
                {
                    room.Replace(page);
                }
                else
                {
                    room.AddOlderPage(page);
                }
            },
            () => OnLoadingFailed(channel));
    }

    private static ChatRoomMessage ReadMessage(IncomingMessage row, int channel)
    {
        ChatMessage message = ChatMessage.Read(row);
        string emoticon = channel == ChatChannel.Table ? message.Text : ""; // an emoticon arrives as a text that contains its code
        return new(message.Sender, message.Text, emoticon);
    }

    internal static OutgoingRequest CreateHistoryRequest(int channel, int offset, int count) =>
        new OutgoingRequest("CHAT.LOAD").WriteByte(channel).WriteByte(offset).WriteByte(count).WriteLong(0);

    internal static OutgoingRequest CreateSendRequest(int channel, string text) =>
        new OutgoingRequest("CHAT.SEND").WriteString(text).WriteByte(channel).WriteLong(0);

    // The channel is reset, so that its messages are requested again the next time it is opened.
    private void OnLoadingFailed(int channel)
    {
        if (chatChannel == channel)
        {
            chatChannel = -1;
        }

        PrepareRoom(channel).MarkLoadingFailed(() => loadChatData(channel, removesShownMessages: true));
    }

    // ---- sent messages

    /// <param name="onFailed">Called if the server does not accept the message or does not reply.</param>
    public void SendMessage(int channel, string text, Action onFailed)
    {
        switch (channel)
        {
            case ChatChannel.Private:
                PrivateChat.Send(text, onFailed);
                break;
            case ChatChannel.Table:
                Broadcast(text, "", BroadcastKind.TableMessage, onFailed);
                break;
            default:
                this.Send(CreateSendRequest(channel, text), onFailed: onFailed, waitMode: 0);
                break;
        }
    }

    public void SendEmoticon(string code) => Broadcast(code, code, BroadcastKind.TableEmoticon, null);

    private void Broadcast(string text, string emoticon, BroadcastKind kind, Action? onFailed) => this.Send(
        new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString(emoticon).WriteByte((int)kind),
        onFailed: onFailed,
        waitMode: 0);
}
