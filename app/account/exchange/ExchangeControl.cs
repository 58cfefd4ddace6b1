/*
 * Builds the exchange screen from a row of tabs and a slider with one page per tab. Selecting a
 * tab, or enabling the screen, runs changeContent, which slides to the page and lets it request
 * its data on arrival.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>The screen on which players exchange Gold for rewards.</summary>
internal sealed class ExchangeControl : Component
{
    public const string ScreenName = "exchange";

    private PageSlider pages = null!;
    private Tabs tabs = null!;

    public static Node MakeNode()
    {
        ExchangeControl exchange = new();
        return AccountFrameLook.MakeNode(ScreenName, "Đổi thưởng",
            AccountFrameLook.MakePageSlider(
                RewardCataloguePage.MakeNode(),
                ExchangeHistoryPage.MakeNode(),
                AllExchangesPage.MakeNode(),
                ExchangeRulesPage.MakeNode(),
                ShopPage.MakeNode()).AssignTo(out exchange.pages),
            Ui.Tabs("kinds", OnCanvas(177, 146, 1352, 52), exchange.changeContent,
                "Đổi thẻ", "Lịch sử đổi", "Danh sách đổi", "Quy định", "Cửa hàng").AssignTo(out exchange.tabs))
            .With(exchange);
    }

    protected override void OnCreated() => tabs.FontSizes = (21, 27);

    protected override void OnEnable() => changeContent(tabs.SelectedIndex);

    private void changeContent(int tab)
    {
        // The tab index is used directly as the child index, so the pages and the tab titles in
        // MakeNode must stay in the same order: tab 1, "Lịch sử đổi", is ExchangeHistoryPage.
        TabPage content = pages.Node.Children[tab].Get<TabPage>();
        pages.Show(content.Node, onArrived: content.RequestTabData);
        content.OnSelected();
    }
}
