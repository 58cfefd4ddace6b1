using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

/// <summary>Ways to get Gold for money or for a code. The server says which there are.</summary>
internal sealed class ReChargeControl : Component
{
    public const string Screen = "recharge";
    private const string Gift = "GIFT";

    private readonly List<string> keys = [];
    private Pages pages = null!;
    private Tabs tabs = null!;
    private Waiting waiting = null!;
    private Node tabPlace = null!, nothing = null!;
    private string currentTab = "";
    private bool wantsGift;

    /// <param name="withGift">Begins with gift codes.</param>
    public static Node Make(bool withGift = false)
    {
        ReChargeControl recharge = new() { wantsGift = withGift };
        return FrameLook.Make(Screen, "Nạp Gold",
            FrameLook.Pages(CardPage.Make("CARD"), SmsPage.Make("SMS"), SmsPlusPage.Make("SMS+"), GiftPage.Make(Gift), IapPage.Make("IAP")).As(out recharge.pages),
            Ui.Group("tabs", On(177, 146, 1352, 52)).As(out recharge.tabPlace),
            Waiting.Make(OnDisc(853, 500, 30)).As(out recharge.waiting),
            Ui.Group("nothing", On(177, 146, 1352, 712), Ui.Empty(1352, 712, "Hiện chưa có cách nạp Gold nào.", "menu/recharge")).Hidden().As(out recharge.nothing))
            .With(recharge);
    }

    protected override void OnEnable() => this.Load(
        waiting,
        new OutgoingRequest("PAYMENT.LIST_EX")
            .WriteAsciiString(AppUtil.PlatformName)
            .WriteAsciiString(AppUtil.AppVersion)
            .WriteAsciiString(AppUtil.PlatformTag)
            .WriteString(Host.Get<SessionData>().countryCode),
        OnTabList);

    private void OnTabList(IncomingMessage reply)
    {
        List<(string Key, string Title)> read = reply.ReadList(static tab => (tab.ReadAsciiString(), tab.ReadString()));
        OnTabs([.. read.Where(tab => PageOf(tab.Key) != null).DistinctBy(static tab => tab.Key)]);
    }

    private void OnTabs((string Key, string Title)[] known)
    {
        nothing.Active = known.Length == 0;
        if (known.Length == 0)
        {
            return;
        }

        keys.AddRange(known.Select(static tab => tab.Key));
        tabPlace.Add(Ui.Tabs("ways", In(0, 0, 1352, 52), chosen => changeContent(keys[chosen]), [.. known.Select(static tab => tab.Title)]).As(out tabs));
        changeContent(wantsGift && keys.Contains(Gift) ? Gift : keys[0]);
    }

    private Node? PageOf(string key) => pages.Node.Children.FirstOrDefault(page => page.Name == key);

    /// <summary>Opens the tab of that key, if the server has named it.</summary>
    public void changeContent(string tab)
    {
        int place = keys.IndexOf(tab);
        if (tab == currentTab || place < 0)
        {
            return;
        }

        currentTab = tab;
        tabs.Chosen = place;
        Node page = PageOf(tab)!;
        TabPage content = page.Get<TabPage>();
        pages.Show(page, arrived: content.RequestTabData);
        content.Enter();
    }

    /// <summary>For a screen that is open already; one that still waits for its tabs begins with it.</summary>
    public void ShowGift()
    {
        wantsGift = true;
        changeContent(Gift);
    }
}
