namespace Korval.Boot.Chat;

/// <summary>The private conversations: all partners, and the messages exchanged with the selected one.</summary>
internal sealed class PrivateChat(Component owner)
{
    private const int ConversationListId = 2;
    private const int EntriesPerPage = 15;

    /// <summary>If the room has more messages than this, no older ones are loaded.</summary>
    private const int MaxMessagesForLoadingOlder = 90;

    private readonly DuplicateMessageFilter duplicateFilter = new();

    public IReadOnlyList<ChatPartner> Partners { get; private set; } = [];

    /// <summary>The partner whose conversation is shown; null until the conversations have been loaded.</summary>
    public ChatPartner? CurrentPartner { get; private set; }
    public ChatRoom Room { get; } = new();

    private string OwnName => owner.Host.Get<SessionData>().nickname;

    /// <summary>Raised when the list of partners or the selected partner has changed.</summary>
    public Signal<PrivateChat> Changed { get; } = new();

    /// <summary>Deselects the current partner. The next call of <see cref="Load"/> selects the partner with the latest message.</summary>
    public void Close() => CurrentPartner = null;

    /// <summary>Loads the latest conversations, and selects the first one if none is selected.</summary>
    public void Load()
    {
        Room.Clear(); // otherwise the player could read one conversation and reply to another
        Room.MarkAsLoading();
        owner.Send(new("PM.SUBS"), waitMode: 0);
        ListConversations();
        if (CurrentPartner != null)
        {
            LoadMessages(0);
        }
    }

    private void ListConversations() => owner.SendAndWait(
        ConversationPreview.CreateListRequest(ConversationListId, EntriesPerPage),
        reply =>
        {
            List<ChatPartner> partners = reply.ReadList(ReadPartner);
            if (CurrentPartner != null)
            {
                // The server lists only the latest conversations, but the selected partner must stay in the list.
                partners.Add(CurrentPartner);
            }

            Partners = [.. partners.DistinctBy(partner => partner.Id)];
            CurrentPartner = Partners.FirstOrDefault(partner => partner.Id == CurrentPartner?.Id);
            if (CurrentPartner != null)
            {
                CurrentPartner.MarkAsRead();
            }
            else if (Partners.Count > 0)
            {
                Select(Partners[0]);
            }
            else
            {
                Room.Replace([]);
            }

            Changed.Raise(this);
        },
        () => Room.MarkLoadingFailed(Load));

    private static ChatPartner ReadPartner(IncomingMessage row)
    {
        ConversationPreview preview = ConversationPreview.Read(row);
        return new(preview.PlayerId, preview.Nick, preview.Avatar, preview.IsOnline, hasUnreadMessages: !preview.IsRead);
    }

    public void Select(ChatPartner partner)
    {
        if (partner != CurrentPartner)
        {
            CurrentPartner = partner;
            partner.MarkAsRead();
            Room.Clear();
            LoadMessages(0);
            Changed.Raise(this);
        }
    }

    public void LoadOlderMessages()
    {
        if (CurrentPartner != null && !Room.IsLoading && Room.Messages.Count <= MaxMessagesForLoadingOlder)
        {
            LoadMessages(Room.Messages.Count);
        }
    }

    private void LoadMessages(int offset)
    {
        long partnerId = CurrentPartner!.Id;
        Room.MarkAsLoading();
        owner.SendAndWait(
            ConversationPreview.CreateMessagesRequest(partnerId, offset, EntriesPerPage),
            reply =>
            {
                List<ChatRoomMessage> page = reply.ReadList(ReadMessage);
                if (partnerId != CurrentPartner?.Id || offset > Room.Messages.Count)
                {
                    return; // the player has selected another partner meanwhile, or this conversation is being loaded again
                }

                if (offset == 0)
                {
                    Room.AddNewestPage(page); // keeps the messages that have arrived since the request
                }
                else
                {
                    // New messages have shifted the page since the request, so its first messages are already in the list.
                    Room.AddOlderPage(page, overlapCount: Room.Messages.Count - offset);
                }
            },
            () =>
            {
                if (partnerId == CurrentPartner?.Id)
                {
                    Room.MarkLoadingFailed(() => LoadMessages(offset));
                }
            });
    }

    private static ChatRoomMessage ReadMessage(IncomingMessage row)
    {
        ChatMessage message = ChatMessage.Read(row);
        return new(message.Sender, Markup.RemoveTags(message.Text));
    }

    /// <summary>Sends a message to the selected partner.</summary>
    public void Send(string text, Action onFailed)
    {
        if (CurrentPartner is not { } partner)
        {
            onFailed();
            return;
        }

        owner.SendAndWait(
            ConversationPreview.CreateSendRequest(partner.Name, text),
            _ =>
            {
                if (partner.Id == CurrentPartner?.Id && duplicateFilter.TryAddFromFirstSource(text))
                {
                    Room.Add(new(OwnName, Markup.RemoveTags(text)));
                }
            },
            onFailed);
    }

    /// <summary>Called when a private message arrives while the conversations are on the screen.</summary>
    public void Receive(ChatMessage message)
    {
        if (message.Sender == OwnName && !duplicateFilter.TryAddFromSecondSource(message.Text))
        {
            return;
        }

        if (message.ConversationId == CurrentPartner?.Id)
        {
            Room.Add(new(message.Sender, Markup.RemoveTags(message.Text)));

            // This request marks the message as read on the server.
            owner.SendAndWait(
                ConversationPreview.CreateMessagesRequest(CurrentPartner.Id, 0, EntriesPerPage), static _ => { }, hidesErrors: true);
        }
        else if (Partners.FirstOrDefault(partner => partner.Id == message.ConversationId) is { } partner)
        {
            partner.MarkAsUnread();
            Changed.Raise(this);
        }
        else
        {
            ListConversations();
        }
    }
}
