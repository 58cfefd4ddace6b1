using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>The screen on which players get Gold for money or for a code. The server decides which of its tabs are shown.</summary>
internal sealed class ReChargeControl : Component
{
    public const string ScreenName = "recharge";
    private const string GiftTabKey = "GIFT";

    private readonly List<string> tabKeys = [];
    private PageSlider pages = null!;
    private Tabs tabs = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node tabsContainer = null!, emptyMessage = null!;
    private string currentTab = "";
    private bool shouldOpenGiftTab;

    /// <param name="startWithGift">Whether the tab for gift codes opens first.</param>
    public static Node MakeNode(bool startWithGift = false)
    {
        ReChargeControl recharge = new() { shouldOpenGiftTab = startWithGift };
        return FrameLook.MakeNode(ScreenName, "Nạp Gold",
            FrameLook.MakePages(CardPage.MakeNode("CARD"), SmsPage.MakeNode("SMS"), SmsPlusPage.MakeNode("SMS+"), GiftPage.MakeNode(GiftTabKey), IapPage.MakeNode("IAP")).AssignTo(out recharge.pages),
            Ui.Group("tabs", On(177, 146, 1352, 52)).AssignTo(out recharge.tabsContainer),
            LoadingIndicator.MakeNode(AroundPointOnCanvas(853, 500, 30)).AssignTo(out recharge.loadingIndicator),
            Ui.Group("nothing", On(177, 146, 1352, 712), Ui.EmptyListMessage(1352, 712, "Hiện chưa có cách nạp Gold nào.", "menu/recharge")).Hidden().AssignTo(out recharge.emptyMessage))
            .With(recharge);
    }

    protected override void OnEnable() => this.LoadList(
        loadingIndicator,
        new OutgoingRequest("PAYMENT.LIST_EX")
            .WriteAsciiString(AppUtil.PlatformName)
            .WriteAsciiString(AppUtil.AppVersion)
            .WriteAsciiString(AppUtil.PlatformTag)
            .WriteString(Host.Get<SessionData>().countryCode),
        OnTabList);

    private void OnTabList(IncomingMessage reply)
    {
        List<(string Key, string Title)> receivedTabs = reply.ReadList(static tab => (tab.ReadAsciiString(), tab.ReadString()));
        ShowTabs([.. receivedTabs.Where(tab => FindPage(tab.Key) != null).DistinctBy(static tab => tab.Key)]);
    }

    private void ShowTabs((string Key, string Title)[] newTabs)
    {
        emptyMessage.Active = newTabs.Length == 0;
        if (newTabs.Length == 0)
        {
            return;
        }

        tabKeys.AddRange(newTabs.Select(static tab => tab.Key));
        tabsContainer.Add(Ui.Tabs("ways", InParent(0, 0, 1352, 52), index => changeContent(tabKeys[index]), [.. newTabs.Select(static tab => tab.Title)]).AssignTo(out tabs));
        changeContent(shouldOpenGiftTab && tabKeys.Contains(GiftTabKey) ? GiftTabKey : tabKeys[0]);
    }

    private Node? FindPage(string key) => pages.Node.Children.FirstOrDefault(page => page.Name == key);

    /// <summary>Opens the tab with this key, if the server has listed it.</summary>
    public void changeContent(string tab)
    {
        int tabIndex = tabKeys.IndexOf(tab);
        if (tab == currentTab || tabIndex < 0)
        {
            return;
        }

        currentTab = tab;
        tabs.SelectedIndex = tabIndex;
        Node page = FindPage(tab)!;
        TabPage content = page.Get<TabPage>();
        pages.Show(page, onArrived: content.RequestTabData);
        content.OnSelected();
    }

    /// <summary>Opens the tab for gift codes. If the tabs are still loading, it opens as soon as they are shown.</summary>
    public void OpenGiftTab()
    {
        shouldOpenGiftTab = true;
        changeContent(GiftTabKey);
    }
}
