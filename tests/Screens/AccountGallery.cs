using Korval.Common;
using Korval.Engine;
using Korval.Games.TaiXiu;
using Korval.Kit;
using Korval.Net;
using Korval.Practice;

namespace Korval.Screens;

internal static class AccountGallery
{
    public static readonly Entry[] Entries =
    [
        Of("account-profile", Door.Profile),
        Of("account-profile-guest", Door.Profile, phone: ""),
        Of("account-password", Door.Profile, host =>
        {
            host.Click("menu/password");
            host.Type("password form/old", "matkhau1");
            host.Type("password form/new", "matkhaumoi");
        }),
        Of("account-history", Door.Profile, host => host.Click("menu/history")),
        Of("account-history-empty", Door.Profile, host => host.Click("menu/history"), played: false),
        Of("account-history-date", Door.Profile, host =>
        {
            host.Click("menu/history");
            host.Advance(0.5);
            host.Click("history page/day");
        }),
        Of("account-info", Door.Profile, host => host.Click("profile page/avatar")),
        Of("account-info-avatars", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/avatar");
        }),
        Of("account-info-password", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/change password");
        }),
        Of("account-info-date", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/from");
        }),
        Of("account-info-games", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/game");
        }),
        Of("account-inbox-list", Door.Inbox, host => host.Click("menu/general")),
        Of("account-inbox-news", Door.Inbox),
        Of("account-inbox-empty", Door.Inbox, host => host.Click("menu/subscriptions")),
        Of("account-inbox", Door.Inbox, host =>
        {
            host.Click("menu/personal");
            host.Advance(0.5);
            host.Click("letters/letter");
        }),
        Of("account-inbox-search", Door.Inbox, host =>
        {
            host.Click("new message");
            host.Type("search/name", "a");
            host.PressKey(Key.Enter);
        }),
        Of("account-transfer", Door.Transfer, host =>
        {
            host.Type("form page/recipient", "giomua");
            host.Type("form page/amount", "500000");
        }),
        Of("account-transfer-search", Door.Transfer, host =>
        {
            host.Click("menu/search");
            host.Type("search page/name", "m");
            host.PressKey(Key.Enter);
        }),
        Of("account-transfer-nobody", Door.Transfer, host =>
        {
            host.Click("menu/search");
            host.Type("search page/name", "zzz");
            host.PressKey(Key.Enter);
        }),
        Of("account-free-chips", Door.FreeChips, phone: ""),
        Of("account-free-chips-verified", Door.FreeChips),
        Of("account-recharge-card", Door.Recharge, host =>
        {
            host.Advance(1);
            host.Root.FindAll<Label>().First(label => label.Text == "50K").Node.FindUpwards<Button>()!.Click();
            host.Type("CARD/serial", "10004783120956");
            host.Type("CARD/code", "91320984");
        }),
        Film("film-recharge", static host => host.Engine.Get<ScreenOpener>().Open(Door.Recharge), 0.95),
        Film("film-account-closes", static host =>
        {
            host.Engine.Get<ScreenOpener>().Open(Door.Inbox);
            host.Advance(1);
            host.PressKey(Key.Escape);
        }, 0.75),
        Of("account-recharge-sms", Door.Recharge, host => Tab(host, 1)),
        Of("account-recharge-sms-none", Door.Recharge, host => Tab(host, 1), empty: "GET_SMS_RECHARGE_DATA"),
        Of("account-recharge-sms-plus", Door.Recharge, host => Tab(host, 2)),
        Of("account-recharge-gift", Door.GiftCode),
        Of("account-recharge-store", Door.Recharge, host => Tab(host, 4)),
        Of("account-exchange", Door.Exchange),
        Of("account-exchange-question", Door.Exchange, static host => host.Click("rewards/reward")),
        Of("account-exchange-waiting", Door.Exchange, unanswered: "CASH_OUT.GET_DATA"),
        Of("account-exchange-history", Door.Exchange, host =>
        {
            foreach ((string network, int value, bool cancelled) in ((string, int, bool)[])[("VTT", 10_000, false), ("VMS", 50_000, true), ("VNP", 100_000, false), ("VNP", 200_000, false)])
            {
                host.Engine.Get<RequestSender>().Send(new OutgoingRequest("CASH_OUT.EXCHANGE_ITEM").WriteAsciiString(network).WriteInt(value));
                host.Advance(0.1);
                if (cancelled)
                {
                    host.Engine.Get<RequestSender>().Send(new OutgoingRequest("CASH_OUT.CANCEL").WriteInt(5_002));
                }
            }

            Tab(host, 1);
        }),
        Of("account-exchange-empty", Door.Exchange, host => Tab(host, 1)),
        Of("account-exchange-list", Door.Exchange, host => Tab(host, 2)),
        Of("account-exchange-rules", Door.Exchange, host => Tab(host, 3)),
        Of("account-exchange-shop", Door.Exchange, host => Tab(host, 4)),
        Of("chat-beside-game", Door.Settings, host =>
        {
            host.Engine.Get<GameRegistry>().OpenWindow(TaiXiuGame.Info.Id);
            host.Advance(1);
            host.Click(host.Engine.Get<Layers>()[Layer.Windows].Find("taixiu")!.Find("chat")!);
        }),
    ];

    private static Entry Film(string name, Action<TestHost> begin, double seconds) => new(name, client =>
    {
        client.LogIn();
        client.Host.Advance(3);
        begin(client.Host);
    }, Whole: true, Film: new(seconds));

    private static Entry Of(string name, Door door, Action<TestHost>? then = null, string phone = "0912345678", bool played = true, string? unanswered = null, string? empty = null) => new(name, client =>
    {
        if (unanswered != null)
        {
            client.Server.OnPlayerCommand(unanswered, static (_, _) => { });
        }

        if (empty != null)
        {
            client.Server.OnPlayerCommand(empty, (session, _) => session.Reply(empty, static reply => reply.WriteByte(0)));
        }

        Account player = client.Server.Accounts.Create("maytrang", "matkhau1");
        (player.DisplayName, player.Gold, player.Phone) = ("Mây Trắng", 1_234_567, phone);
        client.LogIn();
        client.Host.Advance(1.5);
        if (played)
        {
            Remember(client.Server, player);
        }

        if (door != Door.Settings)
        {
            client.Host.Engine.Get<ScreenOpener>().Open(door);
            client.Host.Advance(1.5);
        }

        then?.Invoke(client.Host);
        client.Host.Advance(1.5);
    }, Whole: true);

    private static void Tab(TestHost host, int tab)
    {
        host.Advance(0.5);
        host.Click((host.Root.Find("kinds") ?? host.Find("ways")).Find("tab" + tab)!);
    }

    private static void Remember(PracticeServer server, Account player)
    {
        foreach ((string code, string title, long change) in ((string, string, long)[])
        [
            ("taixiu", "Tài Xỉu", 19_600), ("baucua", "Bầu Cua", -200_000), ("1", "Tiến Lên", 30_000), ("minipoker", "Mini Poker", -1_000),
            ("1", "Tiến Lên", -50_000), ("transfer", "Chuyển Gold", 125_000), ("taixiu", "Tài Xỉu", -10_000), ("1", "Tiến Lên", 98_000), ("taixiu", "Tài Xỉu", 9_800),
        ])
        {
            server.History.AddPlay(player, code, title, 10_000, change);
        }

        foreach ((string partner, string text) in ((string, string)[])
        [
            ("banhbao", "Mai mình mới vào được."), ("haiau", "Chúc mừng bạn trúng hũ!"), ("baobinh", "Cảm ơn bạn đã tặng Gold, hôm nào rảnh mình chơi Phỏm vài ván nhé, mình đang rảnh cả buổi tối đây bạn ơi."),
            ("admin", "Bảo trì máy chủ từ 3 giờ đến 4 giờ sáng thứ Hai. Mời bạn quay lại sau."),
            ("havy", "Tối nay bạn có chơi Tiến Lên không?"), ("> havy", "Có chứ, 8 giờ mình vào bàn nhé."),
            ("havy", "Rủ thêm Gió Mùa với Bảo Bình cho đủ bốn người. Bàn 1,000 Gold thôi, hôm qua mình thua hơi nhiều rồi."),
            ("> havy", "Được, để mình nhắn hai bạn ấy."), ("havy", "<color=yellow>[Admin]: Chặt nhẹ tay nha!</color>"),
        ])
        {
            bool own = partner.StartsWith("> ", StringComparison.Ordinal);
            Account other = BotAccounts.Find(partner.TrimStart('>', ' '))!;
            server.PrivateMessages.Write(own ? player : other, own ? other : player, text);
        }

        server.HouseMail.Write(player, "Sự kiện cuối tuần đã mở, xem thể lệ tại www.korval.example/su-kien. Chúc bạn chơi vui và gặp nhiều may mắn trong cả hai ngày, nhớ rủ thêm bạn bè cùng vào chơi nhé!");
    }
}
