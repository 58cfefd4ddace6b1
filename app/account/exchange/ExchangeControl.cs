using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>Rewards for Gold: what there is, what the player has asked for, and the rules.</summary>
internal sealed class ExchangeControl : Component
{
    public const string Screen = "exchange";

    private Pages pages = null!;
    private Tabs tabs = null!;

    public static Node Make()
    {
        ExchangeControl exchange = new();
        return FrameLook.Make(Screen, "Đổi thưởng",
            FrameLook.Pages(CataloguePage.Make(), HistoryPage.Make(), ListPage.Make(), PolicyPage.Make(), ShopPage.Make()).As(out exchange.pages),
            Ui.Tabs("kinds", On(177, 146, 1352, 52), exchange.changeContent, "Đổi thẻ", "Lịch sử đổi", "Danh sách đổi", "Quy định", "Cửa hàng").As(out exchange.tabs))
            .With(exchange);
    }

    protected override void OnCreated() => tabs.Sizes = (21, 27);

    protected override void OnEnable() => changeContent(tabs.Chosen);

    private void changeContent(int tab)
    {
        TabPage content = pages.Node.Children[tab].Get<TabPage>();
        pages.Show(content.Node, arrived: content.RequestTabData);
        content.Enter();
    }
}
