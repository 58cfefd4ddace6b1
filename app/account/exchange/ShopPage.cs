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
        return Ui.Group("SHOP", FillParent,
            FrameLook.Content(hasColumn: false, hasTabs: true),
            GiftForm.Make(519, 450, page.form = new() { SuccessText = "Mã quà tặng {0} đã nạp thành công. Tài khoản của bạn được tặng {1} Gold" }),
            Ui.Surface("line", On(866, 246, 2, 582), new Surface("#33B9C4F2", 1)),
            CardForm.Make(921, page.card = new(), ButtonColour.Blue, hasNetworkList: true),
            page).Hidden();
    }

    protected override string LoadingPartName => "card form/network";

    public override void OnSelected()
    {
        card.Reset();
        form.Clear();
    }

    public override void RequestTabData()
    {
        Load(PhoneCards.Request, answer => card.SetCards(PhoneCards.Read(answer)));
        this.SendAndWait(AllExchangesPage.Request, Node.Parent!.Get<AllExchangesPage>("LIST").Show); // whoever comes here mostly goes on to see what others have got
    }
}
