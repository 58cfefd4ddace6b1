using Korval.AccountUi.Frame;
using Korval.AccountUi.Recharge;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>The shop page. It sells nothing yet, but accepts gift codes and prepaid phone cards.</summary>
internal sealed class ShopPage : TabPage
{
    private GiftCodeForm giftCodeForm = null!;
    private PhoneCardForm phoneCardForm = null!;

    public static Node MakeNode()
    {
        ShopPage page = new();
        page.giftCodeForm = new() { SuccessText = "Mã quà tặng {0} đã nạp thành công. Tài khoản của bạn được tặng {1} Gold" };
        page.phoneCardForm = new();
        return Ui.Group("SHOP", FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            GiftCodeForm.MakeNode(519, 450, page.giftCodeForm),
            Ui.Surface("line", OnCanvas(866, 246, 2, 582), new Surface("#33B9C4F2", 1)),
            PhoneCardForm.MakeNode(921, page.phoneCardForm, ButtonColour.Blue, hasNetworkList: true),
            page).Hidden();
    }

    protected override string LoadingAreaName => "card form/network";

    public override void OnSelected()
    {
        phoneCardForm.Reset();
        giftCodeForm.Clear();
    }

    public override void RequestTabData()
    {
        Load(AcceptedPhoneCards.ListRequest, reply => phoneCardForm.SetPhoneCards(AcceptedPhoneCards.Read(reply)));

        // Loads the page with all exchanges in advance, because most players open it next.
        this.SendAndWait(AllExchangesPage.ListRequest, Node.Parent!.Get<AllExchangesPage>("LIST").Show);
    }
}
