/*
 * Tests the recharge screen with its pages for phone cards, text messages and gift codes, the same
 * card and gift forms in the shop page of the exchange screen, and the opening and closing of
 * account screens in general. Handlers set on the server decide which tabs, networks and offers
 * the client receives, and they have to be in place before the screen opens because it asks for
 * them then. Where timing matters, requests are intercepted and answered, refused or left pending
 * by the test. The tests on double use leave the server's own logic in place and check the
 * account's balance.
 */
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class RechargeTests : AccountFixture
{
    /// <summary>
    /// Replaces the server's list of tabs for the rest of the test, so it has to be called before
    /// the screen opens. The titles are made up from the keys; the tests look at the keys.
    /// </summary>
    private void SetRechargeTabs(params string[] keys) => Server.OnPlayerCommand("PAYMENT.LIST_EX", (session, _) => session.Reply("PAYMENT.LIST_EX", reply => reply
        .WriteList(keys, static (row, key) => row.WriteAsciiString(key).WriteString("Mục " + key))));

    /// <summary>
    /// Pages that are not shown stay in the tree, so they are filtered by their own flag. The
    /// result can be empty if the server offers no usable tab.
    /// </summary>
    private string[] VisiblePages => [.. Screen.Find("pages")!.Children.Where(static page => page.Active).Select(static page => page.Name)];

    /// <summary>
    /// The client must skip a key it does not know (BITS), cope with a repeated one, and fall back
    /// to the first tab if the wanted gift page is not offered. Without any usable tab no page is
    /// shown, but the back button must still work.
    /// </summary>
    [Theory]
    [InlineData("SMS,GIFT", false, "SMS")]
    [InlineData("SMS,GIFT", true, "GIFT")]
    [InlineData("SMS,CARD", true, "SMS")]
    [InlineData("BITS,SMS,SMS", false, "SMS")]
    [InlineData("BITS", false, "")]
    [InlineData("", true, "")]
    public void The_recharge_screen_works_with_any_list_of_tabs_from_the_server(string keys, bool startWithGift, string expectedPage)
    {
        LogInPlayer();
        SetRechargeTabs(keys.Split(',', StringSplitOptions.RemoveEmptyEntries));
        Open(startWithGift ? Door.GiftCode : Door.Recharge);
        // Joining the names makes the test fail if two pages are visible at once, since the result
        // would then be "SMS GIFT".
        Assert.Equal(expectedPage, string.Join(' ', VisiblePages));
        Host.Click("recharge/top/back");
        Wait(1);
        Assert.Empty(GetScreens(Client));
    }

    [Fact]
    public void The_recharge_screen_shows_the_first_tab_when_it_is_reopened()
    {
        LogInPlayer();
        Open(Door.GiftCode);
        Open(Door.GiftCode); // the tab is already open
        Host.PressKey(Key.Escape);
        Wait(1);
        Open(Door.Recharge);
        // Recharge must open on the first tab of the list, although the screen was last left on
        // the gift page.
        Assert.Equal(["CARD"], VisiblePages);
    }

    [Fact]
    public void An_open_popup_does_not_cover_the_recharge_screen()
    {
        LogInPlayer();
        Host.Show(Ui.Dialog("create table", Ui.Window("window", Box.OnCanvas(500, 300, 600, 400), "", null), hasCloseButton: true)).Get<Popup>().Open();
        Open(Door.Recharge);
        // Reachability is checked instead of visibility, because a popup that is still open could
        // block the input of a screen that is otherwise shown.
        Assert.True(Host.Engine.Input.IsReachable(Screen));
    }

    [Fact]
    public void The_recharge_screen_can_be_closed_after_a_refused_request()
    {
        LogInPlayer();
        Server.Options.ShouldRefuseCommand = static command => command == "PAYMENT.LIST_EX";
        Open(Door.Recharge);
        Assert.False(Screen.Find("nothing")!.Active); // after a refusal it is unknown whether there are any tabs
        Host.PressKey(Key.Escape);
        Wait(1);
        Assert.Empty(GetScreens(Client));
    }

    /// <summary>
    /// The lengths lie just inside or just outside the limits sent below, 11 to 15 for the serial
    /// and 13 to 14 for the code. With 16 and 5 both are wrong, and the serial is reported first.
    /// </summary>
    [Theory]
    [InlineData(10, 13, 1, "Seri có độ dài trong khoảng 11 - 15", true)]
    [InlineData(16, 5, 1, "Seri có độ dài trong khoảng 11 - 15")]
    [InlineData(11, 12, 1, "Mã thẻ có độ dài trong khoảng 13 - 14")]
    [InlineData(15, 15, 1, "Mã thẻ có độ dài trong khoảng 13 - 14")]
    [InlineData(15, 14, 0, "Vui lòng chọn mệnh giá thẻ nạp")]
    [InlineData(11, 13, 1, "")]
    [InlineData(11, 13, 1, "", true)]
    [InlineData(11, 13, 2, "")]
    public void A_phone_card_is_sent_only_if_its_numbers_are_valid(int serialLength, int codeLength, int valueIndex, string expectedError, bool inShop = false)
    {
        LogInPlayer();
        SetRechargeTabs("CARD");
        // The reply starts with a count of two values, each a pair of numbers, followed by a count
        // of one network with its code, its name, and the limits of the code (13, 14) and of the
        // serial (11, 15). These limits must appear in the error texts.
        Server.OnPlayerCommand("GET_SC_RECHARGE_DATA", static (session, _) => session.Reply("GET_SC_RECHARGE_DATA", static reply => reply
            .WriteByte(2).WriteInt(1_500).WriteInt(1_500).WriteInt(2_500).WriteInt(2_600)
            .WriteByte(1).WriteAsciiString("XYZ").WriteString("Mạng mới").WriteByte(13).WriteByte(14).WriteByte(11).WriteByte(15).WriteByte(1)
            .WriteString("")));
        List<(Session Session, IncomingMessage Request)> sent = InterceptRequests("RECHARGE_BY_SC_EX");
        Open(inShop ? Door.Exchange : Door.Recharge);
        string form = "CARD/card form/";
        // The shop contains the same form under another path, so the remaining steps work for both
        // after the prefix has been changed.
        if (inShop)
        {
            Host.Click("kinds/tab4");
            Wait(1);
            form = "SHOP/card form/";
        }

        // Entry 0 stands for no choice. Entry 1 is 1,500 and entry 2 is 2,500.
        Screen.Get<Dropdown>(form + "value").Select(valueIndex);
        Host.EnterText(form + "serial", new('1', serialLength));
        Host.EnterText(form + "code", new('9', codeLength));
        Host.PressKey(Key.Enter);
        Assert.Equal(expectedError, GetText(Screen, form + "error"));
        // A second Enter must not send the card again: the valid rows expect exactly one request,
        // the invalid ones none.
        Host.PressKey(Key.Enter);
        Wait(0.2);
        if (expectedError.Length > 0)
        {
            Assert.Empty(sent);
            return;
        }

        IncomingMessage request = Assert.Single(sent).Request;
        // The request carries the network, the code, the serial and the value, so the code
        // precedes the serial although the form names them the other way round. The value is the
        // first number of its pair, 2500 and not 2600.
        Assert.Equal(["XYZ", new('9', codeLength), new('1', serialLength), valueIndex == 1 ? "1500" : "2500"], (string[])[request.ReadAsciiString(), request.ReadAsciiString(), request.ReadAsciiString(), request.ReadAsciiString()]);
    }

    [Fact]
    public void Phone_card_numbers_can_be_typed_in_groups_as_printed()
    {
        LogInPlayer();
        SetRechargeTabs("CARD");
        Open(Door.Recharge);
        Host.EnterText("CARD/serial", "1000 4783 120 ");
        Host.EnterText("CARD/code", "9132-0984-12345");
        // The separators are already gone from the fields before anything is sent, which leaves 11
        // and 13 characters, so grouping cannot make a number too long.
        Assert.Equal(("10004783120", "9132098412345"), (Screen.Get<TextField>("CARD/serial").Text, Screen.Get<TextField>("CARD/code").Text));
    }

    [Fact]
    public void The_numbers_of_a_refused_phone_card_return_to_the_form()
    {
        LogInPlayer();
        SetRechargeTabs("CARD");
        List<(Session Session, IncomingMessage)> sent = InterceptRequests("RECHARGE_BY_SC_EX");
        Open(Door.Recharge);
        // Joins serial and code, so one comparison shows whether both fields are empty or both
        // filled.
        string GetTypedNumbers() => Screen.Get<TextField>("CARD/serial").Text + Screen.Get<TextField>("CARD/code").Text;
        // Chosen once for the whole test: the value stays selected when the numbers are cleared,
        // and the later cards rely on that.
        Screen.Get<Dropdown>("CARD/card form/value").Select(1);
        SendCard();
        Assert.Equal(("Hệ thống đang xử lý. Thông tin sẽ được gửi vào hòm thư của bạn.", ""), (Messages.Single(), GetTypedNumbers()));
        sent.Single().Session.Refuse("RECHARGE_BY_SC_EX", "Thẻ không hợp lệ");
        Wait(0.1);
        Assert.Equal(("Thẻ không hợp lệ", "100047831209132098412345"), (Messages[^1], GetTypedNumbers()));

        // Sends the restored numbers without retyping them. This is the second request, and the
        // next card makes the third.
        Host.Click("CARD/send");
        SendCard(); // can be sent while the previous card is still being checked
        Assert.Equal(3, sent.Count);
        Wait(61); // the server may take longer than the usual timeout, so no error message appears
        // The four messages are the three notices that a card is being processed and the one
        // refusal.
        Assert.Equal((4, ""), (Messages.Count, GetTypedNumbers()));

        // If two cards are pending, it is unclear which of them has been refused. So the form stays empty.
        SendCard();
        SendCard();
        foreach (string refusal in (string[])["Thẻ không hợp lệ", "Thẻ đã được sử dụng"])
        {
            // Both refusals go through the session of the first card. The client cannot tell from
            // them which card is meant, so the form must stay empty after the second one as well.
            sent[0].Session.Refuse("RECHARGE_BY_SC_EX", refusal);
            Wait(0.1);
            Assert.Equal((refusal, ""), (Messages[^1], GetTypedNumbers()));
        }

        void SendCard()
        {
            Host.EnterText("CARD/serial", "10004783120");
            Host.EnterText("CARD/code", "9132098412345");
            Host.PressKey(Key.Enter);
            Wait(0.1);
        }
    }

    [Fact]
    public void Typed_phone_card_numbers_are_kept_until_another_mobile_network_is_selected()
    {
        LogInPlayer();
        // The second tab is there so that ReopenPage can leave the card page and come back.
        SetRechargeTabs("CARD", "SMS");
        List<(Session Session, IncomingMessage)> requests = InterceptRequests("GET_SC_RECHARGE_DATA");
        Open(Door.Recharge);
        Host.EnterText("CARD/serial", "10004783120");
        // The serial was typed before the networks were known. Their arrival must neither clear
        // the field nor take away its focus.
        SendReply(requests.Single());
        TextField serial = Screen.Get<TextField>("CARD/serial");
        Assert.Equal(("10004783120", true), (serial.Text, serial.IsFocused));
        // A click on the second network empties the field, because a number belongs to the network
        // whose card it was read from.
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Assert.Equal("", serial.Text);

        // The player returns to the page, where the first network is selected again.
        ReopenPage();
        Host.EnterText("CARD/serial", "10004783120");
        // Each return to the page sends a new request, so the first return is requests[1] and the
        // second requests[2].
        SendReply(requests[1]);
        Assert.Equal("10004783120", serial.Text);

        // The player selects another network and types the numbers of its card before the reply arrives.
        ReopenPage();
        Host.Click(Screen.Find("CARD/networks/content")!.Children[1]);
        Host.EnterText("CARD/serial", "10004783120");
        SendReply(requests[2]);
        // The opposite of the result above: these numbers were typed for the second network, so
        // the reply must not leave them in the form.
        Assert.Equal("", serial.Text);

        // Finds the tabs by position, CARD first and SMS second, as listed at the start of the
        // test. Both waits let the change of page finish.
        void ReopenPage()
        {
            Host.Click(Screen.Find("ways")!.FindAll<Button>().ElementAt(1).Node);
            Wait(1);
            Host.Click(Screen.Find("ways")!.FindAll<Button>().First().Node);
            Wait(1);
        }

        // Offers one value and two networks, so the second child of the network list is VNP.
        void SendReply((Session Session, IncomingMessage) interceptedRequest)
        {
            interceptedRequest.Session.Reply("GET_SC_RECHARGE_DATA", static reply => reply
                .WriteByte(1).WriteInt(10_000).WriteInt(10_000)
                .WriteByte(2)
                .WriteAsciiString("VTT").WriteString("Viettel").WriteByte(13).WriteByte(15).WriteByte(11).WriteByte(15).WriteByte(1)
                .WriteAsciiString("VNP").WriteString("Vinaphone").WriteByte(13).WriteByte(15).WriteByte(11).WriteByte(15).WriteByte(1)
                .WriteString(""));
            Wait(0.5);
        }
    }

    [Theory]
    [InlineData(Door.Recharge, "ways/tab0", "CARD/card form")]
    [InlineData(Door.Recharge, "ways/tab3", "GIFT/gift form")]
    [InlineData(Door.Exchange, "kinds/tab4", "SHOP/card form")]
    [InlineData(Door.Exchange, "kinds/tab4", "SHOP/gift form")]
    public void A_form_no_longer_shows_an_error_when_its_page_opens_again(Door door, string tab, string form)
    {
        LogInPlayer();
        Open(door);
        Screen.Get<Button>(tab).Click();
        Wait(1);
        Click(form + "/send"); // with empty fields
        Assert.NotEqual("", GetText(Screen, form + "/error"));
        // Replaces the last digit of the path to reach a neighbouring tab: "ways/tab3" becomes
        // "ways/tab1" and "kinds/tab4" becomes "kinds/tab1".
        Click(tab[..^1] + "1");
        Wait(1);
        Click(tab);
        // Just one frame, so the error has to be removed when the page opens and not at the end of
        // a transition.
        Host.RunFrame();
        Assert.Equal("", GetText(Screen, form + "/error"));
        // The text is not enough: the marks on the individual fields have to disappear too.
        Assert.DoesNotContain(Screen.Find(form)!.FindAll<FieldLook>(), static field => field.HasError);
    }

    [Fact]
    public void A_phone_card_is_credited_only_once()
    {
        LogInPlayer();
        foreach (string code in (string[])["9000000000001", "9000000000001", "8000000000001"])
        {
            // Goes around the form and sends the raw request, so it is the server that has to
            // recognise the repeated code. The fields are in the order of the form's request:
            // network, code, serial, value.
            Client.Connect().Send(new OutgoingRequest("RECHARGE_BY_SC_EX").WriteAsciiString("VTT").WriteAsciiString(code).WriteAsciiString("10000000001").WriteAsciiString("100000"));
            Wait(4);
        }

        Assert.Equal(1_102_000, Client.Account!.Gold);
        // Each of the three requests gets a message, including the repeated one, which makes 3 + 1
        // = 4.
        Assert.Equal(4, Server.SystemMessages.GetUnreadCount(Client.Account)); // includes the welcome message
    }

    [Fact]
    public void The_text_message_to_send_depends_on_the_mobile_network()
    {
        LogInPlayer();
        SetRechargeTabs("SMS+");
        // Each network gets a text of its own, "NAP " followed by its key, so the displayed text
        // shows which network is selected. VTT is first and is selected when the page opens.
        Server.OnPlayerCommand("PAYMENT.SMS_PLUS_EX", static (session, _) => session.Reply("PAYMENT.SMS_PLUS_EX", static reply => reply.WriteString("")
            .WriteList((string[])["VTT", "XYZ"], static (row, network) => row.WriteAsciiString(network).WriteString(network)
                .WriteByte(1).WriteAsciiString("NAP " + network).WriteAsciiString("8098").WriteInt(20_000).WriteInt(18_000))));
        Open(Door.Recharge);
        Assert.Equal("NAP VTT", GetText(Screen, "SMS+/chosen message/text/value"));
        Host.Click(Screen.Find("SMS+/networks/content")!.Children[1]);
        Wait(0.2);
        Assert.Equal("NAP XYZ", GetText(Screen, "SMS+/chosen message/text/value"));
    }

    [Fact]
    public void A_page_without_offers_shows_a_message()
    {
        LogInPlayer();
        Server.OnPlayerCommand("GET_SMS_RECHARGE_DATA", static (session, _) => session.Reply("GET_SMS_RECHARGE_DATA", static reply => reply.WriteByte(0)));
        Open(Door.Recharge);
        Host.Click(Screen.Find("ways")!.FindAll<Button>().ElementAt(1).Node);
        Wait(0.6);
        // ActiveInTree also requires the page around the node to be shown, so the test would fail
        // if the click had not opened the page.
        Assert.True(Screen.Find("SMS/empty")!.ActiveInTree);
        Assert.False(Screen.Find("SMS/chosen message")!.ActiveInTree);
    }

    [Fact]
    public void A_gift_code_can_be_used_only_once()
    {
        LogInPlayer();
        Open(Door.GiftCode);
        // Both passes type the same code. The first adds 100,000 to the balance of 1,000,000, and
        // the second must be refused without changing it.
        for (int i = 0; i < 2; i++)
        {
            Host.EnterText("GIFT/code", "korval2026");
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }

        Assert.Equal(["Mã quà tặng korval2026 được nạp thành công. Tài khoản của bạn được tặng 100,000 Gold", "Bạn đã dùng giftcode này rồi."], Messages);
        Assert.Equal(1_100_000, Client.Account!.Gold);
        Messages.Clear();
        // Replaces the server's own check of gift codes, so any code is accepted from here on. The
        // 50,000 in the expected message comes from this reply, and the shop words its message
        // slightly differently from the gift page.
        Server.OnPlayerCommand("RECHARGE_BY_GIFT_CODE", static (session, _) => session.Reply("RECHARGE_BY_GIFT_CODE", static reply => reply.WriteLong(50_000)));
        Open(Door.Exchange);
        Host.Click("kinds/tab4");
        Wait(1);
        Host.EnterText("SHOP/code", "korval2027");
        Host.PressKey(Key.Enter);
        Wait(0.3);
        Assert.Equal(["Mã quà tặng korval2027 đã nạp thành công. Tài khoản của bạn được tặng 50,000 Gold"], Messages);
    }

    // ---- opening and closing

    [Fact]
    public void Escape_closes_every_account_screen_completely()
    {
        LogInPlayer();
        Wait(1);
        // Counted after a second, when what the login has started should have finished, because
        // leftovers in this number would distort every comparison below.
        int activeItemCount = Host.OwnedObjectAndTweenCount;
        foreach (Door door in (Door[])[Door.Profile, Door.Recharge, Door.Inbox, Door.Exchange, Door.GiftCode, Door.FreeChips, Door.Transfer])
        {
            Open(door);
            Assert.Single(GetScreens(Client));
            Host.PressKey(Key.Escape);
            Wait(1);
            Assert.Empty(GetScreens(Client));
            // A higher count means that a closed screen has left objects or animations behind. The
            // door is part of the pair so that a failure names the screen.
            Assert.Equal((door, activeItemCount), (door, Host.OwnedObjectAndTweenCount));
        }
    }

    [Fact]
    public void The_lobby_returns_while_the_last_account_screen_closes()
    {
        LogInPlayer();
        Host.Engine.Scenes.Load("Lobby");
        Wait(1);
        Open(Door.Profile);
        Host.Click("profile page/recharge"); // replaces the profile with the recharge screen
        Wait(1);
        Assert.Equal("recharge", Assert.Single(GetScreens(Client)).Name);
        // The banners are absent while an account screen is open. They must be back 0.1 seconds
        // after the click, without waiting for the screen to finish closing.
        Assert.Null(Host.Engine.GetLobby()!.BannerContainer);
        Click("top/back");
        Wait(0.1);
        Assert.NotNull(Host.Engine.GetLobby()!.BannerContainer);
        Wait(0.5);
        // Uses the lobby itself to open a screen again, which shows that its entries react to
        // clicks once more and lead to the right page.
        Host.Click("entries/GiftCode");
        Wait(1);
        Assert.Equal("GIFT", Assert.Single(VisiblePages));
    }
}
