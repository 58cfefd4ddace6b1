using Korval.AccountUi.Frame;
using Korval.AccountUi.Recharge;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>The shop has no goods of its own yet: it takes gift codes and prepaid cards.</summary>
internal sealed class ShopPage : TabPage
{
    private GiftForm form = null!;
    private CardForm card = null!;

    public static Node Make()
    {
        ShopPage page = new();
        return Ui.Group("SHOP", All,
            FrameLook.Content(column: false, tabs: true),
            GiftForm.Make(519, 450, page.form = new() { Thanks = "Mã quà tặng {0} đã nạp thành công. Tài khoản của bạn được tặng {1} Gold" }),
            Ui.Surface("line", On(866, 246, 2, 582), new Surface("#33B9C4F2", 1)),
            CardForm.Make(921, page.card = new(), ButtonColour.Blue, picksNetwork: true),
            page).Hidden();
    }

    protected override string Awaited => "card form/network";

    public override void Enter()
    {
        card.Enter();
        form.Clear();
    }

    public override void RequestTabData()
    {
        Load(PhoneCards.Question, answer => card.Offer(PhoneCards.Read(answer)));
        this.Ask(ListPage.Question, Node.Parent!.Get<ListPage>("LIST").Show); // whoever comes here mostly goes on to see what others have got
    }
}
