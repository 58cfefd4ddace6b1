using Korval.AccountUi.Frame;
using Korval.AccountUi.Recharge;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>The shop has no goods of its own yet: it takes gift codes.</summary>
internal sealed class ShopPage : TabPage
{
    private GiftForm form = null!;

    public static Node Make()
    {
        ShopPage page = new();
        return Ui.Group("SHOP", All,
            FrameLook.Content(column: false, tabs: true),
            GiftForm.Make(853, page.form = new() { Thanks = "Mã quà tặng {0} đã nạp thành công. Tài khoản của bạn được tặng {1} Gold" }),
            page).Hidden();
    }

    public override void Enter() => form.Clear();

    // Whoever comes here mostly goes on to see what others have got.
    public override void RequestTabData() => this.Ask(ListPage.Question, Node.Parent!.Get<ListPage>("LIST").Show);
}
