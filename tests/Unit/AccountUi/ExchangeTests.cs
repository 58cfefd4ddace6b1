using Korval.Common;
using Korval.Look;

namespace Korval.Tests.AccountUi;

public sealed class ExchangeTests : AccountFixture
{
    [Fact]
    public void A_card_of_the_chosen_network_is_asked_for_and_called_off()
    {
        Join();
        Open(Door.Exchange);
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Wait(0.5);
        Host.Click(Screen.Find("rewards/content")!.Children[1]);
        Assert.Equal("? Bạn có chắc chắn muốn dùng 25,000 Gold đổi thẻ VNP\nmệnh giá 20000Đ?", Said.Single());
        Client.Panels.Act!();
        Client.Panels.Act!();
        Wait(0.5);
        Assert.Equal(975_000, Client.Account!.Gold);

        Host.Click("kinds/tab1");
        Wait(1);
        Assert.StartsWith("1 VNP 20,000 Đ Đang chờ duyệt", Assert.Single(Rows(Screen, "HIS/rows")));
        Server.OnPlayerCommand("CASH_OUT.CANCEL", static (session, _) => session.Reply("CASH_OUT.CANCEL", static reply => reply.WriteString("Không thể hủy.")));
        Cancel();
        Assert.Equal("Không thể hủy.", Said[^1]);
        Assert.Contains("Đang chờ duyệt", Rows(Screen, "HIS/rows").Single()); // as the server has it
    }

    private void Cancel()
    {
        Host.Click("HIS/rows/cancel");
        Client.Panels.Act!();
        Wait(0.5);
    }

    [Fact]
    public void What_is_called_off_comes_back_and_what_is_done_does_not()
    {
        Join();
        Open(Door.Exchange);
        Host.Click("rewards/reward");
        Client.Panels.Act!();
        Wait(0.5);
        Host.Click("kinds/tab1");
        Wait(1);
        Cancel();
        Assert.Equal(1_000_000, Client.Account!.Gold);
        Assert.Contains("Đã hủy", Rows(Screen, "HIS/rows").Single());
        Assert.False(Screen.Find("HIS/rows/cancel")!.Active);
    }

    [Fact]
    public void What_the_server_rejects_does_not_look_done()
    {
        Join();
        Server.OnPlayerCommand("CASH_OUT.GET_HISTORY", static (session, _) => session.Reply("CASH_OUT.GET_HISTORY", static reply => reply
            .WriteList((string[])["Đã trả thẻ", "Bị từ chối"], static (row, status) => row.WriteString("VTT 10K").WriteString(status).WriteString("10:15").WriteString("Chi tiết").WriteInt(status.Length))));
        Open(Door.Exchange);
        Host.Click("kinds/tab1");
        Wait(1);
        Assert.Equal([Palette.Jade1, Palette.Red1], Screen.Find("HIS/rows/content")!.Children.Select(static row => row.Get<Label>("status").Colour));
    }

    [Fact]
    public void A_long_rule_can_be_read_whole()
    {
        Join();
        const string Rule = "Đổi tối đa 500,000 Đ mỗi ngày, mỗi lần cách nhau ít nhất 30 phút, và chỉ sau khi xác thực số điện thoại";
        Server.OnPlayerCommand("CASH_OUT.GET_POLICY", static (session, _) => session.Reply("CASH_OUT.GET_POLICY", static reply => reply.WriteString("Luật")
            .WriteList((string[])["VIP 1", "VIP 2"], static (row, kind) => row.WriteString(kind).WriteString("10").WriteString(Rule).WriteString("Không thể đổi thưởng").WriteString("5"))));
        Open(Door.Exchange);
        Host.Click("kinds/tab3");
        Wait(1);
        Node[] rows = [.. Screen.Find("RULE/table/content")!.Children];
        Label rule = rows[0].Get<Label>("text2");
        Assert.InRange(rule.PreferredHeight, 2 * rule.FontSize, rows[0].Height);
        Assert.True(rows[1].Box.Y >= rows[0].Box.Y + rows[0].Height);
        Assert.Equal((0, rows[0].Height), (rule.Node.Box.Y, rule.Node.Height)); // in its own row
    }

    [Fact]
    public void Lists_without_entries_leave_empty_pages()
    {
        Join();
        foreach (string command in (string[])["CASH_OUT.GET_DATA", "CASH_OUT.GET_HISTORY", "CASH_OUT.GET_HISTORY_ALL"])
        {
            Server.OnPlayerCommand(command, (session, _) => session.Reply(command, static reply => reply.WriteByte(0).WriteByte(0)));
        }

        Server.OnPlayerCommand("CASH_OUT.GET_POLICY", static (session, _) => session.Reply("CASH_OUT.GET_POLICY", static reply => reply.WriteString("Luật").WriteByte(0)));
        Open(Door.Exchange);
        for (int tab = 4; tab >= 0; tab--)
        {
            Host.Click("kinds/tab" + tab);
            Wait(1);
        }

        Assert.Empty(Rows(Screen, "CARD/rewards"));
        Assert.True(Screen.Find("CARD/rewards/empty")!.Active);
    }
}
