namespace Korval.Boot.Chat;

/// <summary>Somebody with whom the player has exchanged private messages.</summary>
internal sealed class Partner(long id, string name, long avatar, bool isOnline)
{
    public long Id { get; } = id;
    public string Name { get; } = name;
    public long Avatar { get; } = avatar;
    public bool IsOnline { get; } = isOnline;

    /// <summary>He has written something that the player has not seen.</summary>
    public bool HasNews { get; set; }
}

/// <summary>The private conversations: who is there, and what has been said with the one that is open.</summary>
internal sealed class PrivateChat(Component owner)
{
    private const int Conversations = 2;
    private const int PageLength = 15;

    /// <summary>With more lines than this no older ones are asked for.</summary>
    private const int EnoughLines = 90;

    public IReadOnlyList<Partner> Partners { get; private set; } = [];
    public Partner? Open { get; private set; }
    public ChatRoom Room { get; } = new();

    private readonly Echoes echoes = new();
    private string Self => owner.Host.Get<SessionData>().nickname;

    /// <summary>The list of partners, or who of them is open.</summary>
    public Signal<PrivateChat> Changed { get; } = new();

    /// <summary>The next time the latest conversation opens.</summary>
    public void Close() => Open = null;

    /// <summary>Loads the latest conversations, and opens the first if none is open.</summary>
    public void Load()
    {
        Room.Forget(); // or he would answer the lines of one friend, and another opens
        Room.Await();
        owner.Send(new("PM.SUBS"), waitMode: 0);
        ListConversations();
        if (Open != null)
        {
            LoadMessages(0);
        }
    }

    private void ListConversations() => owner.Ask(
        Letter.Latest(Conversations, PageLength),
        answer =>
        {
            List<Partner> listed = answer.ReadList(ReadPartner);
            if (Open != null)
            {
                listed.Add(Open); // he stays, though others have written since
            }

            Partners = [.. listed.DistinctBy(partner => partner.Id)];
            Open = Partners.FirstOrDefault(partner => partner.Id == Open?.Id);
            if (Open != null)
            {
                Open.HasNews = false;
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
        () => Room.GiveUp(Load));

    private static Partner ReadPartner(IncomingMessage row)
    {
        Letter latest = Letter.Read(row);
        return new(latest.Peer, latest.Nick, latest.Avatar, latest.IsOnline) { HasNews = !latest.IsRead };
    }

    public void Select(Partner partner)
    {
        if (partner != Open)
        {
            Open = partner;
            partner.HasNews = false;
            Room.Forget();
            LoadMessages(0);
            Changed.Raise(this);
        }
    }

    public void LoadOlder()
    {
        if (Open != null && !Room.Loading && Room.Lines.Count <= EnoughLines)
        {
            LoadMessages(Room.Lines.Count);
        }
    }

    private void LoadMessages(int offset)
    {
        long partner = Open!.Id;
        Room.Await();
        owner.Ask(
            Letter.Conversation(partner, offset, PageLength),
            answer =>
            {
                List<ChatLine> page = answer.ReadList(ReadMessage);
                if (partner != Open?.Id || offset > Room.Lines.Count)
                {
                    return; // another conversation has been opened meanwhile, or this one anew; it loads its own
                }

                if (offset == 0)
                {
                    Room.AddNewest(page); // what has come since then stays
                }
                else
                {
                    Room.AddOlder(page, known: Room.Lines.Count - offset); // what has been said since then has moved the page
                }
            },
            () =>
            {
                if (partner == Open?.Id)
                {
                    Room.GiveUp(() => LoadMessages(offset));
                }
            });
    }

    private static ChatLine ReadMessage(IncomingMessage row)
    {
        ChatMessage said = ChatMessage.Read(row);
        return new(said.Sender, Markup.Strip(said.Text));
    }

    /// <summary>Writes to the partner whose conversation is open.</summary>
    public void Send(string text, Action lost)
    {
        if (Open is not { } partner)
        {
            lost();
            return;
        }

        owner.Ask(
            Letter.To(partner.Name, text),
            _ =>
            {
                if (partner.Id == Open?.Id && echoes.First(text))
                {
                    Room.Add(new(Self, Markup.Strip(text)));
                }
            },
            lost);
    }

    /// <summary>Somebody has written while the conversations are on the screen.</summary>
    public void Receive(ChatMessage message)
    {
        if (message.Sender == Self && !echoes.Second(message.Text))
        {
            return;
        }

        if (message.Conversation == Open?.Id)
        {
            Room.Add(new(message.Sender, Markup.Strip(message.Text)));
            owner.Ask(Letter.Conversation(Open.Id, 0, PageLength), static _ => { }, quiet: true); // tells the server that it has been read
        }
        else if (Partners.FirstOrDefault(partner => partner.Id == message.Conversation) is { } partner)
        {
            partner.HasNews = true;
            Changed.Raise(this);
        }
        else
        {
            ListConversations();
        }
    }
}
