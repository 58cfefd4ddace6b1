/*
 * Puts a GiftCodeForm on a tab page that starts hidden, gives it the text for an accepted code,
 * and clears the form each time OnSelected is called.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

internal sealed class GiftCodePage : TabPage
{
    private GiftCodeForm form = null!;

    public static Node MakeNode(string name)
    {
        GiftCodePage page = new();
        page.form = new() { SuccessText = "Mã quà tặng {0} được nạp thành công. Tài khoản của bạn được tặng {1} Gold" };
        return Ui.Group(name, FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            GiftCodeForm.MakeNode(853, 360, page.form),
            page).Hidden();
    }

    public override void OnSelected() => form.Clear();
}
