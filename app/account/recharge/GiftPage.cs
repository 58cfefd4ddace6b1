/*
 * Wraps a GiftForm in a tab page that starts hidden, supplies the message for an accepted code,
 * and has the form emptied and focused whenever OnSelected is called.
 */
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Recharge;

internal sealed class GiftPage : TabPage
{
    private GiftForm form = null!;

    public static Node MakeNode(string name)
    {
        GiftPage page = new();
        return Ui.Group(name, FillParent,
            FrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            GiftForm.MakeNode(853, 360, page.form = new() { SuccessText = "Mã quà tặng {0} được nạp thành công. Tài khoản của bạn được tặng {1} Gold" }),
            page).Hidden();
    }

    public override void OnSelected() => form.Clear();
}
