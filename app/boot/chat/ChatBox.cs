using System.Globalization;

namespace Korval.Boot.Chat;

/// <summary>The chat over whatever is on the screen: with all, with one, with the own table.</summary>
internal sealed class ChatBox(ChatService chat) : Component
{
    /// <summary>As long as a line may get.</summary>
    public const int LongestLine = 255;

    // The channels in the order of the tabs.
    private static readonly int[] channels = [ChatChannel.General, ChatChannel.Private, ChatChannel.Table];
    private const int PrivateTab = 1, TableTab = 2;

    /// <summary>So small it leaves the cards in the middle of a table in sight.</summary>
    private const float AtTable = 0.81f;

    private const long Nobody = -1;

    /// <summary>What he has begun elsewhere: in another tab, or to another friend.</summary>
    private readonly Dictionary<(int Tab, long Friend), string> drafts = [];
    private int tab = -1;
    private ICardTable? table;
    private long addressee = Nobody;

    // It was begun for the table alone.
    private bool isNewToAll;

    public required Popup Popup { get; init; }
    public required Tabs Tabs { get; init; }
    public required Badge News { get; init; }

    /// <summary>What stands between tabs and input, for each tab.</summary>
    public required Node[] Pages { get; init; }
    public required TextField Input { get; init; }
    public required Button SendButton { get; init; }

    private ICardTable? CardTable => Host.Get<GameRegistry>().Table;
    private int Channel => channels[tab];
    private (int Tab, long Friend) Place => (tab, tab == PrivateTab ? addressee : Nobody);

    /// <summary>What others write to the player is on the screen.</summary>
    public bool ShowsPrivate => Popup.IsOpen && tab == PrivateTab;

    protected override void OnCreated()
    {
        Popup.ComesToFront = Node.Parent;
        Tabs.Changed = to =>
        {
            ChangeTab(to);
            AwaitText();
        };
        Input.Changed = text =>
        {
            isNewToAll &= text.Length > 0;
            RefreshSendButton();
        };
        Input.Submitted = _ => SendByKey();
        SendButton.Clicked = Send;
        chat.Private.Changed.Listen(UntilDestroyed, ChangeAddressee);
        Host.Get<SessionData>().PrivateNewsChanged.Listen(UntilDestroyed, ShowNews);
    }

    public void Open(int channel)
    {
        ShowTable();
        int wanted = Math.Max(0, Array.IndexOf(channels, channel));
        wanted = wanted == TableTab && table == null ? 0 : wanted;
        KeepDraft();
        tab = -1;
        Tabs.Chosen = wanted;
        ChangeTab(wanted);
        ShowNews(Host.Get<SessionData>().privateNews);
        Popup.Open();
        AwaitText();
    }

    /// <summary>What is typed now is meant for the chat.</summary>
    public void AwaitText() => Host.Input.SetFocus(Input);

    public void Close() => Popup.Close();

    protected override void OnUpdate(double seconds)
    {
        if (CardTable == table)
        {
            return;
        }

        if (CardTable == null && tab == TableTab && Input.IsFocused && Input.Text.Length > 0)
        {
            // Whoever is sent away in the midst of a line ends it where he can still be heard.
            string line = Input.Text;
            Input.Text = drafts.GetValueOrDefault((0, Nobody), "");
            drafts[(0, Nobody)] = line;
            Tabs.Chosen = 0;
            isNewToAll = true;
        }
        else if (CardTable != null || tab == TableTab)
        {
            Close(); // the player has gone to another place
        }

        ShowTable();
    }

    private void ShowTable()
    {
        table = CardTable;
        Tabs.SetUsable(TableTab, table != null);
        Popup.Window.Scale = new(table != null ? AtTable : 1);
    }

    private void ShowNews(int messages) => News.Text = messages.ToString(CultureInfo.InvariantCulture);

    private void ChangeTab(int to)
    {
        if (to == tab)
        {
            return;
        }

        KeepDraft();
        tab = to;
        if (tab == PrivateTab && !drafts.ContainsKey(Place))
        {
            addressee = Nobody;
            chat.Private.Close();
        }

        TakeDraft();
        chat.Enter(Channel);
        if (tab == PrivateTab)
        {
            SessionData session = Host.Get<SessionData>();
            session.PrivateNewsChanged.Raise(session.privateNews = 0);
        }

        RefreshSendButton();
        for (int i = 0; i < Pages.Length; i++)
        {
            Pages[i].Active = i == tab;
        }
    }

    private void KeepDraft()
    {
        if (tab >= 0 && Input.Text.Length > 0)
        {
            drafts[Place] = Input.Text;
        }
    }

    private void TakeDraft()
    {
        drafts.Remove(Place, out string? begun);
        Input.Text = begun ?? "";
    }

    // What is meant for one must not go to another.
    private void ChangeAddressee(PrivateChat conversations)
    {
        if (conversations.Open is { } partner && partner.Id != addressee)
        {
            if (addressee == Nobody && Input.Text.Length > 0)
            {
                addressee = partner.Id; // what he has typed while the list came is for him
            }
            else
            {
                KeepDraft();
                addressee = partner.Id;
                TakeDraft();
            }
        }

        RefreshSendButton();
    }

    private void RefreshSendButton()
    {
        Input.Node.Active = SendButton.Node.Active = tab != PrivateTab || chat.Private.Partners.Count > 0; // else it would write to nobody
        SendButton.Usable = !string.IsNullOrWhiteSpace(Input.Text) && (tab != PrivateTab || chat.Private.Open != null);
    }

    // ---- speaking

    // What was meant for the table goes to all only when he has seen that it does.
    private void SendByKey()
    {
        if (isNewToAll && tab == 0)
        {
            Input.Select(0, Input.Text.Length);
        }
        else
        {
            Send();
        }

        isNewToAll = false;
    }

    private void Send()
    {
        if (!SendButton.Usable)
        {
            return;
        }

        ((int, long) place, string text) = (Place, Input.Text);
        Input.Text = "";
        Host.Input.SetFocus(Input);
        chat.Say(Channel, text, lost: () => GiveBack(place, text));
    }

    // Unless the player has begun another line there.
    private void GiveBack((int Tab, long Friend) place, string text)
    {
        if (place != Place)
        {
            drafts.TryAdd(place, text);
        }
        else if (Input.Text.Length == 0)
        {
            Input.Text = text;
        }
    }

    public void SendQuickMessage(string text)
    {
        Close();
        chat.Say(ChatChannel.Table, text, lost: static () => { });
    }

    public void SendEmoticon(string code)
    {
        Close();
        chat.SendEmoticon(code);
    }
}
