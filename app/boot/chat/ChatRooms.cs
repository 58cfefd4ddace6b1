namespace Korval.Boot.Chat;

/// <summary>The contents of the event and the request "BROADCAST".</summary>
internal enum BroadcastKind { GeneralMessage, TableEmoticon, TableMessage }

/// <summary>
/// The rooms of the main chat: one for all players, one for the player's table, and one for private conversations. Loads the messages of a
/// room when the player opens it, and sends the player's own messages.
/// </summary>
internal sealed class ChatRooms : Component
{
    private const int MessagesPerPage = 80;

    private (ICardTable? Table, ChatRoom Room) tableChat = (null, new());

    /// <summary>
    /// The room to whose channel the client has subscribed. Its messages are up to date. Every other room is loaded when the player opens it.
    /// </summary>
    private ChatRoom? chatChannel;

    public ChatRooms() => PrivateChat = new(this);

    public ChatRoom GeneralRoom { get; } = new();
    public PrivateChat PrivateChat { get; }

    public ChatRoom GetRoom(int channel) => channel switch
    {
        ChatChannel.Table => GetTableRoom(),
        ChatChannel.Private => PrivateChat.Room,
        _ => GeneralRoom,
    };

    // Every table has a room of its own, which is empty at first.
    private ChatRoom GetTableRoom()
    {
        ICardTable? table = Host.Get<GameRegistry>().Table;
        if (table != tableChat.Table)
        {
            tableChat = (table, new());
        }

        return tableChat.Room;
    }

    // ---- loading

    /// <summary>Called when the player opens a channel. Loads its messages unless they are up to date.</summary>
    public void Open(int channel)
    {
        if (GetRoom(channel) != chatChannel)
        {
            Load(channel, removesShownMessages: true);
        }
    }

    public void Load(int channel, bool removesShownMessages)
    {
        ChatRoom room = GetRoom(channel);
        if (channel == ChatChannel.Private)
        {
            chatChannel = null;
            PrivateChat.Load();
        }
        else if (room == chatChannel)
        {
            LoadHistory(channel, removesShownMessages ? 0 : Math.Max(0, room.Messages.Count - 1));
        }
        else
        {
            chatChannel = room;
            room.MarkAsLoading();
            this.SendAndWait(
                new OutgoingRequest("CHAT.SUBS").WriteByte(channel).WriteLong(0),
                _ => LoadHistory(channel, 0),
                () => OnLoadingFailed(channel));
        }
    }

    /// <summary>Called when the player has scrolled up to the oldest message that is loaded.</summary>
    public void LoadOlderMessages(int channel)
    {
        if (channel == ChatChannel.Private)
        {
            PrivateChat.LoadOlderMessages();
        }
        else if (GetRoom(channel) is { IsLoading: false, Messages.Count: < ChatRoom.MaxMessages })
        {
            Load(channel, removesShownMessages: false);
        }
    }

    private void LoadHistory(int channel, int offset)
    {
        ChatRoom room = GetRoom(channel);
        room.MarkAsLoading();
        this.SendAndWait(
            CreateHistoryRequest(channel, offset),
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

    private void OnLoadingFailed(int channel)
    {
        ChatRoom room = GetRoom(channel);
        if (room == chatChannel)
        {
            chatChannel = null; // the messages are requested again when the player opens the channel the next time
        }

        room.MarkLoadingFailed(() => Load(channel, removesShownMessages: true));
    }

    public static OutgoingRequest CreateHistoryRequest(int channel, int offset) =>
        new OutgoingRequest("CHAT.LOAD").WriteByte(channel).WriteByte(offset).WriteByte(MessagesPerPage).WriteLong(0);

    // ---- sending

    /// <param name="channel">The channel in which the message appears.</param>
    /// <param name="text">The text as typed.</param>
    /// <param name="onFailed">Called if the server does not accept the message or does not reply.</param>
    public void SendMessage(int channel, string text, Action onFailed)
    {
        switch (channel)
        {
            case ChatChannel.Private:
                PrivateChat.Send(text, onFailed);
                break;
            case ChatChannel.Table:
                SendToTable(text, "", BroadcastKind.TableMessage, onFailed);
                break;
            default:
                this.Send(CreateSendRequest(channel, text), onFailed: onFailed, waitMode: 0);
                break;
        }
    }

    public void SendEmoticon(string code) => SendToTable(code, code, BroadcastKind.TableEmoticon, null);

    private void SendToTable(string text, string emoticon, BroadcastKind kind, Action? onFailed) => this.Send(
        new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString(emoticon).WriteByte((int)kind),
        onFailed: onFailed,
        waitMode: 0);

    public static OutgoingRequest CreateSendRequest(int channel, string text) =>
        new OutgoingRequest("CHAT.SEND").WriteString(text).WriteByte(channel).WriteLong(0);
}
