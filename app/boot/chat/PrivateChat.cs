namespace Korval.Boot.Chat;

/// <summary>Somebody with whom the player has exchanged private messages.</summary>
internal sealed class ChatPartner(long id, string name, long avatar, bool isOnline)
{
    public long Id { get; } = id;
    public string Name { get; } = name;
    public long Avatar { get; } = avatar;
    public bool IsOnline { get; } = isOnline;

    /// <summary>He has written something that the player has not seen.</summary>
    public bool HasUnread { get; set; }
}

/// <summary>The private conversations: who is there, and what has been said with the one that is open.</summary>
internal sealed class PrivateChat(Component owner)
{
    private const int ConversationListKind = 2;
    private const int PageLength = 15;

    /// <summary>With more lines than this no older ones are asked for.</summary>
    private const int MaxLinesForLoadingOlder = 90;

    public IReadOnlyList<ChatPartner> Partners { get; private set; } = [];
    public ChatPartner? CurrentPartner { get; private set; }
    public ChatRoom Room { get; } = new();

    private readonly DuplicateFilter duplicateFilter = new();
    private string OwnName => owner.Host.Get<SessionData>().nickname;

    /// <summary>The list of partners, or who of them is open.</summary>
    public Signal<PrivateChat> Changed { get; } = new();

    /// <summary>The next time the latest conversation opens.</summary>
    public void Close() => CurrentPartner = null;

    /// <summary>Loads the latest conversations, and opens the first if none is open.</summary>
    public void Load()
    {
        Room.Clear(); // or he would answer the lines of one friend, and another opens
        Room.MarkLoading();
        owner.Send(new("PM.SUBS"), waitMode: 0);
        ListConversations();
        if (CurrentPartner != null)
        {
            LoadMessages(0);
        }
    }

    private void ListConversations() => owner.SendAndWait(
        ConversationPreview.CreateListRequest(ConversationListKind, PageLength),
        answer =>
        {
            List<ChatPartner> listed = answer.ReadList(ReadPartner);
            if (CurrentPartner != null)
            {
                listed.Add(CurrentPartner); // he stays, though others have written since
            }

            Partners = [.. listed.DistinctBy(partner => partner.Id)];
            CurrentPartner = Partners.FirstOrDefault(partner => partner.Id == CurrentPartner?.Id);
            if (CurrentPartner != null)
            {
                CurrentPartner.HasUnread = false;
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
        ConversationPreview latest = ConversationPreview.Read(row);
        return new(latest.PlayerId, latest.Nick, latest.Avatar, latest.IsOnline) { HasUnread = !latest.IsRead };
    }

    public void Select(ChatPartner partner)
    {
        if (partner != CurrentPartner)
        {
            CurrentPartner = partner;
            partner.HasUnread = false;
            Room.Clear();
            LoadMessages(0);
            Changed.Raise(this);
        }
    }

    public void LoadOlderLines()
    {
        if (CurrentPartner != null && !Room.IsLoading && Room.Lines.Count <= MaxLinesForLoadingOlder)
        {
            LoadMessages(Room.Lines.Count);
        }
    }

    private void LoadMessages(int offset)
    {
        long partner = CurrentPartner!.Id;
        Room.MarkLoading();
        owner.SendAndWait(
            ConversationPreview.CreateMessagesRequest(partner, offset, PageLength),
            answer =>
            {
                List<ChatLine> page = answer.ReadList(ReadMessage);
                if (partner != CurrentPartner?.Id || offset > Room.Lines.Count)
                {
                    return; // another conversation has been opened meanwhile, or this one anew; it loads its own
                }

                if (offset == 0)
                {
                    Room.AddNewest(page); // what has come since then stays
                }
                else
                {
                    Room.AddOlder(page, knownCount: Room.Lines.Count - offset); // what has been said since then has moved the page
                }
            },
            () =>
            {
                if (partner == CurrentPartner?.Id)
                {
                    Room.MarkLoadingFailed(() => LoadMessages(offset));
                }
            });
    }

    private static ChatLine ReadMessage(IncomingMessage row)
    {
        ChatMessage said = ChatMessage.Read(row);
        return new(said.Sender, Markup.Strip(said.Text));
    }

    /// <summary>Writes to the partner whose conversation is open.</summary>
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
                if (partner.Id == CurrentPartner?.Id && duplicateFilter.AcceptFromFirstSource(text))
                {
                    Room.Add(new(OwnName, Markup.Strip(text)));
                }
            },
            onFailed);
    }

    /// <summary>Somebody has written while the conversations are on the screen.</summary>
    public void Receive(ChatMessage message)
    {
        if (message.Sender == OwnName && !duplicateFilter.AcceptFromSecondSource(message.Text))
        {
            return;
        }

        if (message.ConversationId == CurrentPartner?.Id)
        {
            Room.Add(new(message.Sender, Markup.Strip(message.Text)));
            owner.SendAndWait(ConversationPreview.CreateMessagesRequest(CurrentPartner.Id, 0, PageLength), static _ => { }, hidesErrors: true); // tells the server that it has been read
        }
        else if (Partners.FirstOrDefault(partner => partner.Id == message.ConversationId) is { } partner)
        {
            partner.HasUnread = true;
            Changed.Raise(this);
        }
        else
        {
            ListConversations();
        }
    }
}
