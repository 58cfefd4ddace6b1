/*
 * Lists the latest exchanges in a text table. RequestTabData loads them when the tab is shown, and
 * ShopPage sends the same ListRequest and passes the reply to Show, so the table can be filled
 * before this page is visited.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;

namespace Korval.AccountUi.Exchange;

/// <summary>The page with the latest exchanges of Gold for rewards, made by all players.</summary>
internal sealed class AllExchangesPage : TabPage
{
    private TextTable table = null!;

    public static Node MakeNode()
    {
        AllExchangesPage page = new();
        return Ui.Group("LIST", FillParent,
            AccountFrameLook.MakeContentArea(hasLeftColumn: false, hasTabs: true),
            TextTable.MakeNode(246, [34, 90, 420, 750, 1080], "Chưa có ai đổi thưởng.", out page.table),
            page).Hidden();
    }

    public override void RequestTabData() => Load(ListRequest, Show);

    public static OutgoingRequest ListRequest => new OutgoingRequest("CASH_OUT.GET_HISTORY_ALL").WriteByte(1);

    public void Show(IncomingMessage reply)
    {
        int number = 0;
        // The reply has four texts per row but the table has five columns, so the first cell is
        // counted here, starting at 1.
        table.Show(reply.ReadList(row =>
        {
            number++;
            return new[]
            {
                number.ToString(CultureInfo.InvariantCulture), row.ReadString(), row.ReadString(), row.ReadString(), row.ReadString(),
            };
        }));
    }
}
