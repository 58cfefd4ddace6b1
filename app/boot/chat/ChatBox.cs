using System.Globalization;

namespace Korval.Boot.Chat;

/// <summary>The chat over whatever is on the screen: with all, with one, with the own table.</summary>
internal sealed class ChatBox(ChatService chat) : Component
{
    /// <summary>As long as a line may get.</summary>
    public const int MaxLineLength = 255;

    // The channels in the order of the tabs.
    private static readonly int[] channels = [ChatChannel.General, ChatChannel.Private, ChatChannel.Table];
    private const int PrivateTabIndex = 1, TableTabIndex = 2;

    /// <summary>So small it leaves the cards in the middle of a table in sight.</summary>
    private const float ScaleAtTable = 0.81f;

    private const long NoRecipientId = -1;

    /// <summary>What he has begun elsewhere: in another tab, or to another friend.</summary>
    private readonly Dictionary<(int Tab, long RecipientId), string> drafts = [];
    private int tab = -1;
    private ICardTable? table;
    private long recipientId = NoRecipientId;

    // It was begun for the table alone.
    private bool isDraftFromTable;

    public required Popup Popup { get; init; }
    public required Tabs Tabs { get; init; }
    public required Badge UnreadBadge { get; init; }

    /// <summary>What stands between tabs and input, for each tab.</summary>
    public required Node[] Pages { get; init; }
    public required TextField Input { get; init; }
    public required Button SendButton { get; init; }

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;
    private int Channel => channels[tab];
    private (int Tab, long RecipientId) DraftKey => (tab, tab == PrivateTabIndex ? recipientId : NoRecipientId);

    /// <summary>What others write to the player is on the screen.</summary>
    public bool IsPrivateTabOpen => Popup.IsOpen && tab == PrivateTabIndex;

    protected override void OnCreated()
    {
        Popup.NodeToBringToFront = Node.Parent;
        Tabs.Changed = to =>
        {
            ChangeTab(to);
            FocusInput();
        };
        Input.Changed = text =>
        {
            isDraftFromTable &= text.Length > 0;
            RefreshSendButton();
        };
        Input.Submitted = _ => OnInputSubmitted();
        SendButton.Clicked = Send;
        chat.PrivateChat.Changed.Listen(UntilDestroyed, ChangeRecipient);
        Host.Get<SessionData>().UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
    }

    public void Open(int channel)
    {
        RefreshTableTab();
        int wanted = Math.Max(0, Array.IndexOf(channels, channel));
        wanted = wanted == TableTabIndex && table == null ? 0 : wanted;
        SaveDraft();
        tab = -1;
        Tabs.SelectedIndex = wanted;
        ChangeTab(wanted);
        ShowUnreadCount(Host.Get<SessionData>().unreadPrivateMessages);
        Popup.Open();
        FocusInput();
    }

    /// <summary>What is typed now is meant for the chat.</summary>
    public void FocusInput() => Host.Input.SetFocus(Input);

    public void Close() => Popup.Close();

    protected override void OnUpdate(double seconds)
    {
        if (CardTable == table)
        {
            return;
        }

        if (CardTable == null && tab == TableTabIndex && Input.IsFocused && Input.Text.Length > 0)
        {
            // Whoever is sent away in the midst of a line ends it where he can still be heard.
            string line = Input.Text;
            Input.Text = drafts.GetValueOrDefault((0, NoRecipientId), "");
            drafts[(0, NoRecipientId)] = line;
            Tabs.SelectedIndex = 0;
            isDraftFromTable = true;
        }
        else if (CardTable != null || tab == TableTabIndex)
        {
            Close(); // the player has gone to another place
        }

        RefreshTableTab();
    }

    private void RefreshTableTab()
    {
        table = CardTable;
        Tabs.SetUsable(TableTabIndex, table != null);
        Popup.Window.Scale = new(table != null ? ScaleAtTable : 1);
    }

    private void ShowUnreadCount(int count) => UnreadBadge.Text = count.ToString(CultureInfo.InvariantCulture);

    private void ChangeTab(int to)
    {
        if (to == tab)
        {
            return;
        }

        SaveDraft();
        tab = to;
        if (tab == PrivateTabIndex && !drafts.ContainsKey(DraftKey))
        {
            recipientId = NoRecipientId;
            chat.PrivateChat.Close();
        }

        RestoreDraft();
        chat.Enter(Channel);
        if (tab == PrivateTabIndex)
        {
            SessionData session = Host.Get<SessionData>();
            session.UnreadPrivateMessagesChanged.Raise(session.unreadPrivateMessages = 0);
        }

        RefreshSendButton();
        for (int i = 0; i < Pages.Length; i++)
        {
            Pages[i].Active = i == tab;
        }
    }

    private void SaveDraft()
    {
        if (tab >= 0 && Input.Text.Length > 0)
        {
            drafts[DraftKey] = Input.Text;
        }
    }

    private void RestoreDraft()
    {
        drafts.Remove(DraftKey, out string? begun);
        Input.Text = begun ?? "";
    }

    // What is meant for one must not go to another.
    private void ChangeRecipient(PrivateChat privateChat)
    {
        if (privateChat.CurrentPartner is { } partner && partner.Id != recipientId)
        {
            if (recipientId == NoRecipientId && Input.Text.Length > 0)
            {
                recipientId = partner.Id; // what he has typed while the list came is for him
            }
            else
            {
                SaveDraft();
                recipientId = partner.Id;
                RestoreDraft();
            }
        }

        RefreshSendButton();
    }

    private void RefreshSendButton()
    {
        Input.Node.Active = SendButton.Node.Active = tab != PrivateTabIndex || chat.PrivateChat.Partners.Count > 0; // else it would write to nobody
        SendButton.Usable = !string.IsNullOrWhiteSpace(Input.Text) && (tab != PrivateTabIndex || chat.PrivateChat.CurrentPartner != null);
    }

    // ---- speaking

    // What was meant for the table goes to all only when he has seen that it does.
    private void OnInputSubmitted()
    {
        if (isDraftFromTable && tab == 0)
        {
            Input.Select(0, Input.Text.Length);
        }
        else
        {
            Send();
        }

        isDraftFromTable = false;
    }

    private void Send()
    {
        if (!SendButton.Usable)
        {
            return;
        }

        ((int, long) place, string text) = (DraftKey, Input.Text);
        Input.Text = "";
        Host.Input.SetFocus(Input);
        chat.SendMessage(Channel, text, onFailed: () => RestoreUnsentText(place, text));
    }

    // Unless the player has begun another line there.
    private void RestoreUnsentText((int Tab, long RecipientId) draftKey, string text)
    {
        if (draftKey != DraftKey)
        {
            drafts.TryAdd(draftKey, text);
        }
        else if (Input.Text.Length == 0)
        {
            Input.Text = text;
        }
    }

    public void SendQuickMessage(string text)
    {
        Close();
        chat.SendMessage(ChatChannel.Table, text, onFailed: static () => { });
    }

    public void SendEmoticon(string code)
    {
        Close();
        chat.SendEmoticon(code);
    }
}
