using System.Globalization;
using static Korval.Engine.Box;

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

    private const float Left = 24, Width = 660;

    /// <summary>At this scale the window covers no cards in the centre of a table.</summary>
    private const float ScaleAtTable = (ICardTable.CentreAreaLeft - Left) / Width;

    private Popup popup = null!;
    private Tabs tabs = null!;
    private Badge unreadBadge = null!;
    private ChatInput input = null!;

    /// <summary>The content between the tabs and the input field, one page for each tab.</summary>
    private Node[] pages = [];

    /// <summary>The table whose chat the third tab shows.</summary>
    private ICardTable? table;

    public static Node MakeNode(ChatRooms rooms, out ChatBox box)
    {
        box = new(rooms);
        Node window = Ui.Window("window", OnCanvas(Left, 100, Width, 604), "Trò chuyện", box.Close,
            Ui.Tabs("tabs", OnCanvas(54, 148, 600, 52), null, "Chung", "Riêng", "Bàn").AssignTo(out box.tabs),
            Ui.Badge("news", new(410, 62), "").AssignTo(out box.unreadBadge),
            ChatMessageList.MakeNode("general", OnCanvas(54, 212, 600, 392), "Chưa có ai nói gì. Bạn mở lời nhé!", rooms, ChatChannel.General)
                .AssignTo(out Node generalPage),
            PrivateChatPage.MakeNode(rooms).AssignTo(out Node privatePage),
            TableChatPage.MakeNode(rooms).AssignTo(out Node tablePage),
            Ui.Field("input", OnCanvas(54, 616, 532, 58), "Nhập tin nhắn", "chat", maxLength: MaxMessageLength).AssignTo(out TextField textField),
            Ui.RoundButton("send", AroundPointOnCanvas(627, 645, 27), "send", shortcut: Key.Enter).AssignTo(out Button sendButton));
        textField.GetsFocusWhenWindowPressed = true;
        window.ChangePivotInPlace(() => window.Pivot = new(0, 0.5f)); // the window keeps its distance from the left edge when its scale changes
        Node scrim = new("beside", FillParent); // the layer behind the window is transparent, so that the player still sees the game
        box.popup = new() { Scrim = scrim, Window = window };
        box.input = new(rooms, textField, sendButton);
        box.pages = [generalPage, privatePage, tablePage];
        return new Node("box", FillParent, box.popup, box.input, box, scrim, window).Hidden();
    }

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;
    private int Channel => channelByTab[tabs.SelectedIndex];

    public bool IsOpen => popup.IsOpen;

    /// <summary>Whether private messages are on the screen.</summary>
    public bool IsPrivateTabOpen => popup.IsOpen && Channel == ChatChannel.Private;

    protected override void OnCreated()
    {
        popup.NodeToBringToFront = Node.Parent;
        tabs.Changed = _ =>
        {
            ShowSelectedTab();
            input.Focus();
        };
        Host.Get<SessionData>().UnreadPrivateMessagesChanged.Listen(UntilDestroyed, ShowUnreadCount);
    }

    public void Open(int channel)
    {
        RefreshTableTab();
        int tab = channel == ChatChannel.Table && table == null ? GeneralTabIndex : Array.IndexOf(channelByTab, channel);
        if (tab == tabs.SelectedIndex)
        {
            ShowSelectedTab();
        }
        else
        {
            tabs.SelectedIndex = tab;
        }

        ShowUnreadCount(Host.Get<SessionData>().unreadPrivateMessages);
        popup.Open();
        input.Focus();
    }

    public void Close() => popup.Close();
    public void FocusInput() => input.Focus();

    protected override void OnUpdate(double seconds)
    {
        if (CardTable == table)
        {
            return;
        }

        bool isTableTabOpen = Channel == ChatChannel.Table;
        if (CardTable == null && isTableTabOpen && input.IsTyping)
        {
            input.MoveTextToGeneralChat();
            tabs.SelectedIndex = GeneralTabIndex;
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
        tabs.SetUsable(TableTabIndex, table != null);
        popup.Window.Scale = new(table != null ? ScaleAtTable : 1);
    }

    private void ShowUnreadCount(int count) => unreadBadge.Text = count.ToString(CultureInfo.InvariantCulture);

    private void ShowSelectedTab()
    {
        input.OpenChannel(Channel);
        rooms.Open(Channel);
        if (Channel == ChatChannel.Private)
        {
            Host.Get<SessionData>().SetUnreadPrivateMessages(0);
        }

        for (int i = 0; i < pages.Length; i++)
        {
            pages[i].Active = i == tabs.SelectedIndex;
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
