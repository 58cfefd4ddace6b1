namespace Korval.Boot.Chat;

/// <summary>
/// Receives all chat messages, even if the chat window has never been opened, and passes them to the chat's rooms. Table messages are also
/// passed to the card table, which shows them at the players' seats.
/// </summary>
internal sealed class ChatService(ChatRooms rooms, ChatBox chatBox) : Component, IChat
{
    private const int TickerMessageCount = 3;

    private readonly DuplicateMessageFilter duplicateFilter = new();

    public Signal<ChatMessage> GeneralMessageReceived { get; } = new();
    public Signal<ChatMessage> PrivateMessageReceived { get; } = new();
    public IReadOnlyList<string> ChatTicker =>
        [.. rooms.GeneralRoom.Messages.TakeLast(TickerMessageCount).Select(message => message.ToString())];
    public Signal<IReadOnlyList<string>> ChatTickerChanged { get; } = new();

    public bool IsOpen => chatBox.IsOpen;
    public void openChatBox(int channel) => chatBox.Open(channel);
    public void closeChatPanel() => chatBox.Close();
    public void loadChatData(int channel, bool removesShownMessages) => rooms.Load(channel, removesShownMessages);

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;

    protected override void OnCreated()
    {
        rooms.GeneralRoom.Changed.Listen(UntilDestroyed, _ => ChatTickerChanged.Raise(ChatTicker));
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

    private void chatMSGRecv(IncomingMessage message)
    {
        message.ReadByte();
        OnGeneralMessage(new(message.ReadAsciiString(), message.ReadString()), duplicateFilter.TryAddFromFirstSource);
    }

    // For each message of the general chat, the server sends two different events, or only one of them. isNew returns false for the
    // second event, so that the message is shown once.
    private void OnGeneralMessage(ChatMessage message, Predicate<string> isNew)
    {
        ChatRoomMessage roomMessage = new(message.Sender, message.Text);
        if (isNew(roomMessage.ToString()))
        {
            rooms.GeneralRoom.Add(roomMessage);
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
                OnGeneralMessage(new(sender, text), duplicateFilter.TryAddFromSecondSource);
                break;
            case BroadcastKind.TableEmoticon:
                ChatRoomMessage roomMessage = new(sender, text, emoticon);
                rooms.GetRoom(ChatChannel.Table).Add(roomMessage);
                if (roomMessage.Emoticon.Length > 0)
                {
                    CardTable?.showChatPanels(sender, "", Emoticons.GetPictureName(emoticon));
                }

                break;
            case BroadcastKind.TableMessage:
                rooms.GetRoom(ChatChannel.Table).Add(new(sender, text));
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
            session.SetUnreadPrivateMessages(session.unreadPrivateMessages + 1);
        }

        PrivateMessageReceived.Raise(message);
    }
}
