using System.Globalization;

namespace Korval.Boot.Chat;

/// <summary>
/// The main chat window, which can open over any screen. It has tabs
/// for the general chat, for private chats and for the player's table.
/// </summary>
internal sealed class ChatBox(ChatService chat) : Component
{
    /// <summary>The maximum length of a chat message, in characters.</summary>
    public const int MaxMessageLength = 255;

    // The chat channel that each tab shows.
    private static readonly int[] channelByTab = [ChatChannel.General, ChatChannel.Private, ChatChannel.Table];
    private const int PrivateTabIndex = 1, TableTabIndex = 2;

    /// <summary>At this scale the window covers no cards in the centre of a table.</summary>
    private const float ScaleAtTable = 0.81f;

    private const long NoRecipientId = -1;

    /// <summary>Unsent texts, stored while another tab or another private conversation is open.</summary>
    private readonly Dictionary<(int Tab, long RecipientId), string> drafts = [];
    private int tab = -1;
    private ICardTable? table;
    private long recipientId = NoRecipientId;

    // Whether the player typed the text in the input field for a table from which they have been removed.
    private bool isInputFromTableChat;

    public required Popup Popup { get; init; }
    public required Tabs Tabs { get; init; }
    public required Badge UnreadBadge { get; init; }

    /// <summary>The content between the tabs and the input field, one page for each tab.</summary>
    public required Node[] Pages { get; init; }
    public required TextField Input { get; init; }
    public required Button SendButton { get; init; }

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;
    private int Channel => channelByTab[tab];
    private (int Tab, long RecipientId) DraftKey => (tab, tab == PrivateTabIndex ? recipientId : NoRecipientId);

    /// <summary>Whether private messages are on the screen.</summary>
    public bool IsPrivateTabOpen => Popup.IsOpen && tab == PrivateTabIndex;

    protected override void OnCreated()
    {
        Popup.NodeToBringToFront = Node.Parent;
        Tabs.Changed = newTab =>
        {
            ChangeTab(newTab);
            FocusInput();
        };
        Input.Changed = text =>
        {
            isInputFromTableChat &= text.Length > 0;
            RefreshSendButton();
        };
        Input.Submitted = _ => OnInputSubmitted();
        SendButton.Clicked = Send;
        chat.PrivateChat.Changed.Listen(UntilDestroyed, OnPrivateChatChanged);
        Host.Get<SessionData>().UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
    }

    public void Open(int channel)
    {
        RefreshTableTab();
        int newTab = Math.Max(0, Array.IndexOf(channelByTab, channel));
        newTab = newTab == TableTabIndex && table == null ? 0 : newTab;
        SaveDraft();
        tab = -1;
        Tabs.SelectedIndex = newTab;
        ChangeTab(newTab);
        ShowUnreadCount(Host.Get<SessionData>().unreadPrivateMessages);
        Popup.Open();
        FocusInput();
    }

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
            // The player has been removed from the table while typing. Their text moves to the general chat, where they can still send it.
            string unsentText = Input.Text;
            Input.Text = drafts.GetValueOrDefault((0, NoRecipientId), "");
            drafts[(0, NoRecipientId)] = unsentText;
            Tabs.SelectedIndex = 0;
            isInputFromTableChat = true;
        }
        else if (CardTable != null || tab == TableTabIndex)
        {
            Close(); // the player has entered another table, or has left the table whose chat was shown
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

    private void ChangeTab(int newTab)
    {
        if (newTab == tab)
        {
            return;
        }

        SaveDraft();
        tab = newTab;
        if (tab == PrivateTabIndex && !drafts.ContainsKey(DraftKey))
        {
            recipientId = NoRecipientId;
            chat.PrivateChat.Close();
        }

        RestoreDraft();
        chat.OpenChannel(Channel);
        if (tab == PrivateTabIndex)
        {
            SessionData session = Host.Get<SessionData>();
            session.unreadPrivateMessages = 0;
            session.UnreadPrivateMessagesChanged.Raise(0);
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
        drafts.Remove(DraftKey, out string? draft);
        Input.Text = draft ?? "";
    }

    // Every private conversation has its own draft, so that a text is never sent to the wrong player.
    private void OnPrivateChatChanged(PrivateChat privateChat)
    {
        if (privateChat.CurrentPartner is { } partner && partner.Id != recipientId)
        {
            if (recipientId == NoRecipientId && Input.Text.Length > 0)
            {
                // The player typed this text before the list of partners was loaded, so it belongs to the first partner.
                recipientId = partner.Id;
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
        // Without partners there is nobody to write to.
        Input.Node.Active = SendButton.Node.Active = tab != PrivateTabIndex || chat.PrivateChat.Partners.Count > 0;
        SendButton.Usable = !string.IsNullOrWhiteSpace(Input.Text) && (tab != PrivateTabIndex || chat.PrivateChat.CurrentPartner != null);
    }

    // ---- sending

    // Called on Enter. If the player is removed from a table while typing, the message moves from the table chat to the general chat.
    // The first Enter then only selects the text, so that the player notices that everybody would read it.
    private void OnInputSubmitted()
    {
        if (isInputFromTableChat && tab == 0)
        {
            Input.Select(0, Input.Text.Length);
        }
        else
        {
            Send();
        }

        isInputFromTableChat = false;
    }

    private void Send()
    {
        if (!SendButton.Usable)
        {
            return;
        }

        (int, long) draftKey = DraftKey;
        string text = Input.Text;
        Input.Text = "";
        Host.Input.SetFocus(Input);
        chat.SendMessage(Channel, text, onFailed: () => RestoreUnsentText(draftKey, text));
    }

    // Restores a text that could not be sent, unless the player has already typed another text.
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
