using System.Globalization;

namespace Korval.Boot.Chat;

/// <summary>
/// The main chat window, which can open over any screen. It has tabs
/// for the general chat, for private chats and for the player's table.
/// </summary>
internal sealed class ChatBox(ChatRooms rooms) : Component
{
    /// <summary>The maximum length of a chat message, in characters.</summary>
    public const int MaxMessageLength = 255;

    // The chat channel that each tab shows.
    private static readonly int[] channelByTab = [ChatChannel.General, ChatChannel.Private, ChatChannel.Table];
    private const int GeneralTabIndex = 0, TableTabIndex = 2;

    /// <summary>At this scale the window covers no cards in the centre of a table.</summary>
    private const float ScaleAtTable = 0.81f;

    private ICardTable? table;

    public required Popup Popup { get; init; }
    public required Tabs Tabs { get; init; }
    public required Badge UnreadBadge { get; init; }

    /// <summary>The content between the tabs and the input field, one page for each tab.</summary>
    public required Node[] Pages { get; init; }
    public required ChatInput Input { get; init; }

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;
    private int Channel => channelByTab[Tabs.SelectedIndex];

    /// <summary>Whether private messages are on the screen.</summary>
    public bool IsPrivateTabOpen => Popup.IsOpen && Channel == ChatChannel.Private;

    protected override void OnCreated()
    {
        Popup.NodeToBringToFront = Node.Parent;
        Tabs.Changed = _ =>
        {
            ShowSelectedTab();
            Input.Focus();
        };
        Host.Get<SessionData>().UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
    }

    public void Open(int channel)
    {
        RefreshTableTab();
        int tab = channel == ChatChannel.Table && table == null ? GeneralTabIndex : Array.IndexOf(channelByTab, channel);
        if (tab == Tabs.SelectedIndex)
        {
            ShowSelectedTab();
        }
        else
        {
            Tabs.SelectedIndex = tab;
        }

        ShowUnreadCount(Host.Get<SessionData>().unreadPrivateMessages);
        Popup.Open();
        Input.Focus();
    }

    public void Close() => Popup.Close();

    protected override void OnUpdate(double seconds)
    {
        if (CardTable == table)
        {
            return;
        }

        bool isTableTabOpen = Channel == ChatChannel.Table;
        if (CardTable == null && isTableTabOpen && Input.IsTyping)
        {
            Input.MoveTextToGeneralChat();
            Tabs.SelectedIndex = GeneralTabIndex;
        }
        else if (CardTable != null || isTableTabOpen)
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

    private void ShowSelectedTab()
    {
        Input.OpenChannel(Channel);
        rooms.Open(Channel);
        if (Channel == ChatChannel.Private)
        {
            SessionData session = Host.Get<SessionData>();
            session.unreadPrivateMessages = 0;
            session.UnreadPrivateMessagesChanged.Raise(0);
        }

        for (int i = 0; i < Pages.Length; i++)
        {
            Pages[i].Active = i == Tabs.SelectedIndex;
        }
    }

    public void SendQuickMessage(string text)
    {
        Close();
        rooms.SendMessage(ChatChannel.Table, text, onFailed: static () => { });
    }

    public void SendEmoticon(string code)
    {
        Close();
        rooms.SendEmoticon(code);
    }
}
