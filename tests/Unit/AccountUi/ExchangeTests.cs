/*
 * Runs the exchange of Gold for phone cards through the client's screens against the practice
 * server. The tests open the exchange, switch between its pages with the tabs under "kinds", and
 * compare texts, colours, layout and the player's Gold. To get an unusual answer, a test replaces
 * the server's handler of a CASH_OUT command, which must happen before the client sends that
 * command.
 */
using Korval.Common;
using Korval.Look;

namespace Korval.Tests.AccountUi;

public sealed class ExchangeTests : AccountFixture
{
    [Fact]
    public void A_pending_exchange_stays_listed_if_its_cancellation_fails()
    {
        LogInPlayer();
        Open(Door.Exchange);
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Wait(0.5);
        Host.Click(Screen.Find("rewards/content")!.Children[1]);
        Assert.Equal("? Bạn có chắc chắn muốn dùng 25,000 Gold đổi thẻ VNP\nmệnh giá 20000Đ?", Messages.Single());
        Client.Panels.ConfirmLastQuestion!();
        // The second confirmation of the same question must have no effect: 1,000,000 - 25,000
        // leaves 975,000, while a second order would leave 950,000.
        Client.Panels.ConfirmLastQuestion!();
        Wait(0.5);
        Assert.Equal(975_000, Client.Account!.Gold);

        Host.Click("kinds/tab1");
        Wait(1);
        Assert.StartsWith("1 VNP 20,000 Đ Đang chờ duyệt", Assert.Single(GetRowTexts(Screen, "HIS/rows")));
        // Replaced only now, after the exchange has been ordered and listed, so that just the
        // cancellation fails.
        Server.OnPlayerCommand("CASH_OUT.CANCEL", static (session, _) => session.Reply("CASH_OUT.CANCEL", static reply => reply.WriteString("Không thể hủy.")));
        CancelExchange();
        Assert.Equal("Không thể hủy.", Messages[^1]);
        Assert.Contains("Đang chờ duyệt", GetRowTexts(Screen, "HIS/rows").Single()); // the server has not cancelled the exchange
    }

    /// <summary>
    /// Needs the history page to be open with an exchange that can be cancelled. It only asks for
    /// the cancellation and waits for the answer. Whether the exchange is really cancelled depends
    /// on the server's handler.
    /// </summary>
    private void CancelExchange()
    {
        Host.Click("HIS/rows/cancel");
        Client.Panels.ConfirmLastQuestion!();
        Wait(0.5);
    }

    [Fact]
    public void A_cancelled_exchange_refunds_the_Gold()
    {
        LogInPlayer();
        Open(Door.Exchange);
        Host.Click("rewards/reward");
        Client.Panels.ConfirmLastQuestion!();
        Wait(0.5);
        Host.Click("kinds/tab1");
        Wait(1);
        CancelExchange();
        // This is the amount set by LogInPlayer, so the whole price has come back.
        Assert.Equal(1_000_000, Client.Account!.Gold);
        Assert.Contains("Đã hủy", GetRowTexts(Screen, "HIS/rows").Single());
        // The cancelled exchange stays listed, but it cannot be cancelled a second time.
        Assert.False(Screen.Find("HIS/rows/cancel")!.Active);
    }

    [Fact]
    public void A_refused_exchange_is_shown_in_red()
    {
        LogInPlayer();
        Server.OnPlayerCommand("CASH_OUT.GET_HISTORY", static (session, _) => session.Reply("CASH_OUT.GET_HISTORY", static reply => reply
            .WriteList((string[])["Đã trả thẻ", "Bị từ chối"], static (row, status) => row.WriteString("VTT 10K").WriteString(status).WriteString("10:15").WriteString("Chi tiết").WriteInt(status.Length))));
        Open(Door.Exchange);
        Host.Click("kinds/tab1");
        Wait(1);
        Assert.Equal([Palette.Jade1, Palette.Red1], Screen.Find("HIS/rows/content")!.Children.Select(static row => row.Get<Label>("status").Colour));
    }

    [Theory]
    [InlineData("tab1", "HIS/rows")]
    [InlineData("tab2", "LIST/table")]
    public void A_list_of_exchanges_shows_the_latest_ones_when_its_page_opens_again(string tab, string list)
    {
        LogInPlayer();
        Server.OnPlayerCommand("CASH_OUT.GET_HISTORY", static (session, _) => session.Reply("CASH_OUT.GET_HISTORY", static reply => reply
            .WriteList<int>([.. Enumerable.Range(1, 20)], static (row, id) => row.WriteString("VTT 10K").WriteString("Đã trả thẻ").WriteString("10:15").WriteString("Chi tiết").WriteInt(id))));
        Open(Door.Exchange);
        Host.Click("kinds/" + tab);
        Wait(1);
        ScrollView view = Screen.Get<ScrollView>(list);
        view.Offset = view.MaxOffset;
        // Makes sure that the list is long enough to scroll. Otherwise the offset would be 0 all
        // along and the last check would prove nothing.
        Assert.True(view.Offset > 0);
        Host.Click("kinds/tab3");
        Wait(1);
        Host.Click("kinds/" + tab);
        Assert.Equal(0, view.Offset);
    }

    [Fact]
    public void A_long_exchange_rule_is_fully_visible()
    {
        LogInPlayer();
        const string Rule = "Đổi tối đa 500,000 Đ mỗi ngày, mỗi lần cách nhau ít nhất 30 phút, và chỉ sau khi xác thực số điện thoại";
        Server.OnPlayerCommand("CASH_OUT.GET_POLICY", static (session, _) => session.Reply("CASH_OUT.GET_POLICY", static reply => reply.WriteString("Luật")
            .WriteList((string[])["VIP 1", "VIP 2"], static (row, kind) => row.WriteString(kind).WriteString("10").WriteString(Rule).WriteString("Không thể đổi thưởng").WriteString("5"))));
        Open(Door.Exchange);
        Host.Click("kinds/tab3");
        Wait(1);
        Node[] rows = [.. Screen.Find("RULE/table/content")!.Children];
        Label rule = rows[0].Get<Label>("text2");
        // At least two font sizes high means that the text has wrapped, and the row must have
        // grown enough to hold it.
        Assert.InRange(rule.PreferredHeight, 2 * rule.FontSize, rows[0].Height);
        // The second row must start below the grown first row instead of overlapping it.
        Assert.True(rows[1].Box.Y >= rows[0].Box.Y + rows[0].Height);
        Assert.Equal((0, rows[0].Height), (rule.Node.Box.Y, rule.Node.Height)); // the text stays within its row
    }

    [Fact]
    public void Exchange_pages_with_empty_lists_open_without_errors()
    {
        LogInPlayer();
        foreach (string command in (string[])["CASH_OUT.GET_DATA", "CASH_OUT.GET_HISTORY", "CASH_OUT.GET_HISTORY_ALL"])
        {
            // Zero bytes take the place of the list data, so the pages have no rows to build.
            Server.OnPlayerCommand(command, (session, _) => session.Reply(command, static reply => reply.WriteByte(0).WriteByte(0)));
        }

        Server.OnPlayerCommand("CASH_OUT.GET_POLICY", static (session, _) => session.Reply("CASH_OUT.GET_POLICY", static reply => reply.WriteString("Luật").WriteByte(0)));
        Open(Door.Exchange);
        // Counts down so that the loop ends on the card page, which is checked below.
        for (int tab = 4; tab >= 0; tab--)
        {
            Host.Click("kinds/tab" + tab);
            Wait(1);
        }

        Assert.Empty(GetRowTexts(Screen, "CARD/rewards"));
        Assert.True(Screen.Find("CARD/rewards/empty")!.Active);
    }
}
