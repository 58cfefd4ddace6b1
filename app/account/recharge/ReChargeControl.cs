/*
 * Loads the list of ways to pay when the screen is enabled and builds tabs for those that have a
 * page here. OnTabList filters the reply, ShowTabs creates the tabs, and changeContent moves to
 * one of them. Page names double as the server's tab codes, which links a tab to its page. Until
 * the list arrives tabCodes is empty, and requests to change the tab do nothing.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>The screen on which players get Gold for money or for a code. The server decides which of its tabs are shown.</summary>
internal sealed class ReChargeControl : Component
{
    public const string ScreenName = "recharge";
    private const string GiftCodeTab = "GIFT";

    /// <summary>
    /// In the same order as the tabs on screen, so an index in one is valid in the other.
    /// </summary>
    private readonly List<string> tabCodes = [];
    private PageSlider pages = null!;
    private Tabs tabs = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Node tabsContainer = null!, emptyMessage = null!;
    private string currentTab = "";
    /// <summary>
    /// Remembers the wish until ShowTabs can act on it.
    /// </summary>
    private bool shouldOpenGiftCodeTab;

    /// <param name="startWithGiftCodeTab">Whether the tab for gift codes opens first.</param>
    public static Node MakeNode(bool startWithGiftCodeTab = false)
    {
        ReChargeControl recharge = new() { shouldOpenGiftCodeTab = startWithGiftCodeTab };
        return AccountFrameLook.MakeNode(ScreenName, "Nạp Gold",
            AccountFrameLook.MakePageSlider(
                PhoneCardPage.MakeNode("CARD"),
                SmsPage.MakeNode("SMS"),
                SmsPlusPage.MakeNode("SMS+"),
                GiftCodePage.MakeNode(GiftCodeTab),
                StorePurchasePage.MakeNode("IAP")).AssignTo(out recharge.pages),
            Ui.Group("tabs", OnCanvas(177, 146, 1352, 52)).AssignTo(out recharge.tabsContainer),
            LoadingIndicator.MakeNode(AroundPointOnCanvas(853, 500, 30)).AssignTo(out recharge.loadingIndicator),
            Ui.Group("nothing", OnCanvas(177, 146, 1352, 712),
                Ui.EmptyListMessage(1352, 712, "Hiện chưa có cách nạp Gold nào.", "menu/recharge"))
                .Hidden().AssignTo(out recharge.emptyMessage))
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
        List<(string Code, string Title)> receivedTabs = reply.ReadList(static tab => (tab.ReadAsciiString(), tab.ReadString()));
        // Drops codes without a page and repeated codes: CARD, XYZ, CARD, SMS becomes CARD, SMS.
        // changeContent relies on this when it takes the page as not null.
        ShowTabs([.. receivedTabs.Where(tab => FindPage(tab.Code) != null).DistinctBy(static tab => tab.Code)]);
    }

    private void ShowTabs((string Code, string Title)[] newTabs)
    {
        emptyMessage.Active = newTabs.Length == 0;
        // Returns before tabCodes[0] is read below, which needs at least one tab.
        if (newTabs.Length == 0)
        {
            return;
        }

        tabCodes.AddRange(newTabs.Select(static tab => tab.Code));
        string[] titles = [.. newTabs.Select(static tab => tab.Title)];
        tabsContainer.Add(Ui.Tabs("ways", InParent(0, 0, 1352, 52), index => changeContent(tabCodes[index]), titles).AssignTo(out tabs));
        // Falls back to the first tab if the server has not listed gift codes.
        changeContent(shouldOpenGiftCodeTab && tabCodes.Contains(GiftCodeTab) ? GiftCodeTab : tabCodes[0]);
    }

    private Node? FindPage(string code) => pages.Node.Children.FirstOrDefault(page => page.Name == code);

    /// <summary>Opens the tab with this code, if the server has listed it.</summary>
    public void changeContent(string tab)
    {
        int tabIndex = tabCodes.IndexOf(tab);
        // An index below 0 also covers the time before the tabs exist, so the tabs field is not
        // touched while null.
        if (tab == currentTab || tabIndex < 0)
        {
            return;
        }

        // Set before SelectedIndex, so that if the tabs report that selection back, the nested
        // call ends at the check above.
        currentTab = tab;
        tabs.SelectedIndex = tabIndex;
        Node page = FindPage(tab)!;
        TabPage content = page.Get<TabPage>();
        // The data request is handed over to run on arrival, while OnSelected runs directly after
        // this call.
        pages.Show(page, onArrived: content.RequestTabData);
        content.OnSelected();
    }

    /// <summary>Opens the tab for gift codes. If the tabs are still loading, it opens as soon as they are shown.</summary>
    public void OpenGiftCodeTab()
    {
        // Set first, because changeContent returns without effect while the list is loading.
        shouldOpenGiftCodeTab = true;
        changeContent(GiftCodeTab);
    }
}
