using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class RechargeTests : AccountFixture
{
    private void OfferTabs(params string[] keys) => Server.OnPlayerCommand("PAYMENT.LIST_EX", (session, _) => session.Reply("PAYMENT.LIST_EX", reply => reply
        .WriteList(keys, static (row, key) => row.WriteAsciiString(key).WriteString("Mục " + key))));

    private string[] Shown => [.. Screen.Find("pages")!.Children.Where(static page => page.Active).Select(static page => page.Name)];

    [Theory]
    [InlineData("SMS,GIFT", false, "SMS")]
    [InlineData("SMS,GIFT", true, "GIFT")]
    [InlineData("SMS,CARD", true, "SMS")]
    [InlineData("BITS,SMS,SMS", false, "SMS")]
    [InlineData("BITS", false, "")]
    [InlineData("", true, "")]
    public void Whatever_tabs_the_server_names_the_screen_opens_and_closes(string keys, bool gift, string shown)
    {
        Join();
        OfferTabs(keys.Split(',', StringSplitOptions.RemoveEmptyEntries));
        Open(gift ? Door.GiftCode : Door.Recharge);
        Assert.Equal(shown, string.Join(' ', Shown));
        Host.Click("recharge/top/back");
        Wait(1);
        Assert.Empty(Screens(Client));
    }

    [Fact]
    public void The_way_to_the_gift_codes_is_taken_once()
    {
        Join();
        Open(Door.GiftCode);
        Open(Door.GiftCode); // it shows already
        Host.PressKey(Key.Escape);
        Wait(1);
        Open(Door.Recharge);
        Assert.Equal(["CARD"], Shown);
    }

    [Fact]
    public void A_refused_list_of_tabs_leaves_a_way_out()
    {
        Join();
        Server.Options.ShouldRefuse = static command => command == "PAYMENT.LIST_EX";
        Open(Door.Recharge);
        Assert.False(Screen.Find("nothing")!.Active); // there may well be ways
        Host.PressKey(Key.Escape);
        Wait(1);
        Assert.Empty(Screens(Client));
    }

    [Theory]
    [InlineData(10, 13, 1, "Seri có độ dài trong khoảng 11 - 15", true)]
    [InlineData(16, 5, 1, "Seri có độ dài trong khoảng 11 - 15")]
    [InlineData(11, 12, 1, "Mã thẻ có độ dài trong khoảng 13 - 14")]
    [InlineData(15, 15, 1, "Mã thẻ có độ dài trong khoảng 13 - 14")]
    [InlineData(15, 14, 0, "Vui lòng chọn mệnh giá thẻ nạp")]
    [InlineData(11, 13, 1, "")]
    [InlineData(11, 13, 1, "", true)]
    [InlineData(11, 13, 2, "")]
    public void A_card_is_sent_with_its_own_value_when_its_numbers_fit(int serial, int code, int value, string message, bool inShop = false)
    {
        Join();
        OfferTabs("CARD");
        Server.OnPlayerCommand("GET_SC_RECHARGE_DATA", static (session, _) => session.Reply("GET_SC_RECHARGE_DATA", static reply => reply
            .WriteByte(2).WriteInt(1_500).WriteInt(1_500).WriteInt(2_500).WriteInt(2_600)
            .WriteByte(1).WriteAsciiString("XYZ").WriteString("Mạng mới").WriteByte(13).WriteByte(14).WriteByte(11).WriteByte(15).WriteByte(1)
            .WriteString("")));
        List<(Session Session, IncomingMessage Request)> sent = Hold("RECHARGE_BY_SC_EX");
        Open(inShop ? Door.Exchange : Door.Recharge);
        string form = "CARD/card form/";
        if (inShop)
        {
            Host.Click("kinds/tab4");
            Wait(1);
            form = "SHOP/card form/";
        }

        Screen.Get<Dropdown>(form + "value").Select(value);
        Host.Type(form + "serial", new('1', serial));
        Host.Type(form + "code", new('9', code));
        Host.PressKey(Key.Enter);
        Assert.Equal(message, TextOf(Screen, form + "error"));
        Host.PressKey(Key.Enter);
        Wait(0.2);
        if (message.Length > 0)
        {
            Assert.Empty(sent);
            return;
        }

        IncomingMessage request = Assert.Single(sent).Request;
        Assert.Equal(["XYZ", new('9', code), new('1', serial), value == 1 ? "1500" : "2500"], (string[])[request.ReadAsciiString(), request.ReadAsciiString(), request.ReadAsciiString(), request.ReadAsciiString()]);
    }

    [Fact]
    public void A_card_is_under_way_at_once_and_a_refused_one_comes_back_to_be_corrected()
    {
        Join();
        OfferTabs("CARD");
        List<(Session Session, IncomingMessage)> sent = Hold("RECHARGE_BY_SC_EX");
        Open(Door.Recharge);
        string Typed() => Screen.Get<TextField>("CARD/serial").Text + Screen.Get<TextField>("CARD/code").Text;
        Screen.Get<Dropdown>("CARD/card form/value").Select(1);
        SendCard();
        Assert.Equal(("Hệ thống đang xử lý. Thông tin sẽ được gửi vào hòm thư của bạn.", ""), (Said.Single(), Typed()));
        sent.Single().Session.Refuse("RECHARGE_BY_SC_EX", "Thẻ không hợp lệ");
        Wait(0.1);
        Assert.Equal(("Thẻ không hợp lệ", "100047831209132098412345"), (Said[^1], Typed()));

        Host.Click("CARD/send");
        SendCard(); // the next one does not wait for it
        Assert.Equal(3, sent.Count);
        Wait(61); // checking it can take longer than any answer
        Assert.Equal((4, ""), (Said.Count, Typed()));

        // Of two nobody knows which one is meant.
        SendCard();
        SendCard();
        foreach (string refusal in (string[])["Thẻ không hợp lệ", "Thẻ đã được sử dụng"])
        {
            sent[0].Session.Refuse("RECHARGE_BY_SC_EX", refusal);
            Wait(0.1);
            Assert.Equal((refusal, ""), (Said[^1], Typed()));
        }

        void SendCard()
        {
            Host.Type("CARD/serial", "10004783120");
            Host.Type("CARD/code", "9132098412345");
            Host.PressKey(Key.Enter);
            Wait(0.1);
        }
    }

    [Fact]
    public void Whoever_types_before_the_networks_are_there_goes_on_typing_until_he_takes_another_one()
    {
        Join();
        OfferTabs("CARD", "SMS");
        List<(Session Session, IncomingMessage)> asked = Hold("GET_SC_RECHARGE_DATA");
        Open(Door.Recharge);
        Host.Type("CARD/serial", "10004783120");
        Answer(asked.Single());
        TextField serial = Screen.Get<TextField>("CARD/serial");
        Assert.Equal(("10004783120", true), (serial.Text, serial.IsFocused));
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Assert.Equal("", serial.Text);

        // He comes back to the page, where the first network is chosen again.
        ComeBack();
        Host.Type("CARD/serial", "10004783120");
        Answer(asked[1]);
        Assert.Equal("10004783120", serial.Text);

        // Meanwhile he has chosen another one, and typed the numbers of its card.
        ComeBack();
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Host.Type("CARD/serial", "10004783120");
        Answer(asked[2]);
        Assert.Equal("", serial.Text);

        void ComeBack()
        {
            Host.Click(Screen.Find("ways")!.FindAll<Button>().ElementAt(1).Node);
            Wait(1);
            Host.Click(Screen.Find("ways")!.FindAll<Button>().First().Node);
            Wait(1);
        }

        void Answer((Session Session, IncomingMessage) question)
        {
            question.Session.Reply("GET_SC_RECHARGE_DATA", static reply => reply
                .WriteByte(1).WriteInt(10_000).WriteInt(10_000)
                .WriteByte(2)
                .WriteAsciiString("VTT").WriteString("Viettel").WriteByte(13).WriteByte(15).WriteByte(11).WriteByte(15).WriteByte(1)
                .WriteAsciiString("VNP").WriteString("Vinaphone").WriteByte(13).WriteByte(15).WriteByte(11).WriteByte(15).WriteByte(1)
                .WriteString(""));
            Wait(0.5);
        }
    }

    [Fact]
    public void A_good_card_brings_its_Gold_once_and_each_result_a_letter()
    {
        Join();
        foreach (string code in (string[])["9000000000001", "9000000000001", "8000000000001"])
        {
            Client.Connect().Send(new OutgoingRequest("RECHARGE_BY_SC_EX").WriteAsciiString("VTT").WriteAsciiString(code).WriteAsciiString("10000000001").WriteAsciiString("100000"));
            Wait(4);
        }

        Assert.Equal(1_102_000, Client.Account!.Gold);
        Assert.Equal(4, Server.HouseMail.GetUnreadCount(Client.Account)); // with the welcome
    }

    [Fact]
    public void Every_network_shows_its_own_messages()
    {
        Join();
        OfferTabs("SMS+");
        Server.OnPlayerCommand("PAYMENT.SMS_PLUS_EX", static (session, _) => session.Reply("PAYMENT.SMS_PLUS_EX", static reply => reply.WriteString("")
            .WriteList((string[])["VTT", "XYZ"], static (row, network) => row.WriteAsciiString(network).WriteString(network)
                .WriteByte(1).WriteAsciiString("NAP " + network).WriteAsciiString("8098").WriteInt(20_000).WriteInt(18_000))));
        Open(Door.Recharge);
        Assert.Equal("NAP VTT", TextOf(Screen, "SMS+/chosen message/text/value"));
        Host.Click(Screen.Find("SMS+/networks/content")!.Children[1]);
        Wait(0.2);
        Assert.Equal("NAP XYZ", TextOf(Screen, "SMS+/chosen message/text/value"));
    }

    [Fact]
    public void Where_nothing_is_offered_the_page_says_so()
    {
        Join();
        Server.OnPlayerCommand("GET_SMS_RECHARGE_DATA", static (session, _) => session.Reply("GET_SMS_RECHARGE_DATA", static reply => reply.WriteByte(0)));
        Open(Door.Recharge);
        Host.Click(Screen.Find("ways")!.FindAll<Button>().ElementAt(1).Node);
        Wait(0.6);
        Assert.True(Screen.Find("SMS/nothing")!.ActiveInTree);
        Assert.False(Screen.Find("SMS/chosen message")!.ActiveInTree);
    }

    [Fact]
    public void A_gift_code_works_once()
    {
        Join();
        Open(Door.GiftCode);
        for (int i = 0; i < 2; i++)
        {
            Host.Type("GIFT/code", "korval2026");
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }

        Assert.Equal(["Mã quà tặng korval2026 được nạp thành công. Tài khoản của bạn được tặng 100,000 Gold", "Bạn đã dùng giftcode này rồi."], Said);
        Assert.Equal(1_100_000, Client.Account!.Gold);
        Said.Clear();
        Server.OnPlayerCommand("RECHARGE_BY_GIFT_CODE", static (session, _) => session.Reply("RECHARGE_BY_GIFT_CODE", static reply => reply.WriteLong(50_000)));
        Open(Door.Exchange);
        Host.Click("kinds/tab4");
        Wait(1);
        Host.Type("SHOP/code", "korval2027");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Assert.Equal(["Mã quà tặng korval2027 đã nạp thành công. Tài khoản của bạn được tặng 50,000 Gold"], Said);
    }

    // ---- what lies behind comes back

    [Fact]
    public void Every_screen_closes_with_Escape_and_leaves_nothing_running()
    {
        Join();
        Wait(1);
        int held = Host.StillHeld;
        foreach (Door door in (Door[])[Door.Profile, Door.Recharge, Door.Inbox, Door.Exchange, Door.GiftCode, Door.FreeChips, Door.Transfer])
        {
            Open(door);
            Assert.Single(Screens(Client));
            Host.PressKey(Key.Escape);
            Wait(1);
            Assert.Empty(Screens(Client));
            Assert.Equal((door, held), (door, Host.StillHeld));
        }
    }

    [Fact]
    public void The_lobby_comes_back_while_the_last_screen_closes()
    {
        Join();
        Host.Engine.Scenes.Load("Lobby");
        Wait(1);
        Open(Door.Profile);
        Host.Click("profile page/recharge"); // leads on
        Wait(1);
        Assert.Equal("recharge", Assert.Single(Screens(Client)).Name);
        Assert.Null(Host.Engine.GetLobby()!.BannerContainer);
        Press("top/back");
        Wait(0.1);
        Assert.NotNull(Host.Engine.GetLobby()!.BannerContainer);
        Wait(0.5);
        Host.Click("entries/GiftCode");
        Wait(1);
        Assert.Equal("GIFT", Assert.Single(Shown));
    }
}
