/*
 * Lists the pictures and short films of the account screens, from profile, inbox and transfer to
 * recharge and exchange, with one of the chat beside a game. An entry pairs a name with an action
 * on a TestClient, and building the list runs none of these actions. The action made by
 * CreateEntry prepares the practice server and an account, logs in, fills the history, opens a
 * door and then runs the entry's own steps. The one made by CreateFilm logs in without those
 * preparations and ends as soon as the movement has been started.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Games.TaiXiu;
using Korval.Kit;
using Korval.Net;
using Korval.Practice;

namespace Korval.Screens;

internal static class AccountGallery
{
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("account-profile", Door.Profile),
        CreateEntry("account-profile-guest", Door.Profile, phone: ""),
        CreateEntry("account-password", Door.Profile, host =>
        {
            // The form is filled in but not sent, so the password stays as it was and the picture
            // shows the two typed fields.
            host.Click("menu/password");
            host.EnterText("password form/old", "matkhau1");
            host.EnterText("password form/new", "matkhaumoi");
        }),
        CreateEntry("account-history", Door.Profile, host => host.Click("menu/history")),
        CreateEntry("account-history-empty", Door.Profile, host => host.Click("menu/history"), hasHistory: false),
        CreateEntry("account-history-date", Door.Profile, host =>
        {
            host.Click("menu/history");
            host.Advance(0.5);
            host.Click("history page/day");
        }),
        CreateEntry("account-info", Door.Profile, host => host.Click("profile page/avatar")),
        CreateEntry("account-info-avatars", Door.Profile, host =>
        {
            // The player info opens through the avatar on the profile page, so a second passes
            // before a node inside it is clicked. The entries for its password, date and games
            // begin with the same two steps.
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/avatar");
        }),
        CreateEntry("account-info-password", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/change password");
        }),
        CreateEntry("account-info-date", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/from");
        }),
        CreateEntry("account-info-games", Door.Profile, host =>
        {
            host.Click("profile page/avatar");
            host.Advance(1);
            host.Click("player info/game");
        }),
        CreateEntry("account-inbox-list", Door.Inbox, host => host.Click("menu/general")),
        CreateEntry("account-inbox-news", Door.Inbox),
        CreateEntry("account-inbox-empty", Door.Inbox, host => host.Click("menu/subscriptions")),
        CreateEntry("account-inbox", Door.Inbox, host =>
        {
            host.Click("menu/personal");
            host.Advance(0.5);
            host.Click("letters/letter");
        }),
        CreateEntry("account-inbox-search", Door.Inbox, host =>
        {
            host.Click("new message");
            // The search is started with Enter, so the text has to be in the field before the key
            // is pressed.
            host.EnterText("search/name", "a");
            host.PressKey(Key.Enter);
        }),
        CreateEntry("account-transfer", Door.Transfer, host =>
        {
            host.EnterText("form page/recipient", "giomua");
            host.EnterText("form page/amount", "500000");
        }),
        CreateEntry("account-transfer-search", Door.Transfer, host =>
        {
            host.Click("menu/search");
            host.EnterText("search page/name", "m");
            host.PressKey(Key.Enter);
        }),
        CreateEntry("account-transfer-nobody", Door.Transfer, host =>
        {
            host.Click("menu/search");
            // This must match no account name, or the picture shows a result list like the entry
            // before it.
            host.EnterText("search page/name", "zzz");
            host.PressKey(Key.Enter);
        }),
        CreateEntry("account-free-chips", Door.FreeChips, phone: ""),
        CreateEntry("account-free-chips-verified", Door.FreeChips),
        CreateEntry("account-recharge-card", Door.Recharge, host =>
        {
            host.Advance(1);
            // The amount is found by its visible text, and the click goes to the button above the
            // label. Changing the text "50K" in the client makes First throw here.
            host.Root.FindAll<Label>().First(label => label.Text == "50K").Node.FindUpwards<Button>()!.Click();
            host.EnterText("CARD/serial", "10004783120956");
            host.EnterText("CARD/code", "91320984");
        }),
        CreateFilm("film-recharge", static host => host.Engine.Get<ScreenOpener>().Open(Door.Recharge), 0.95),
        CreateFilm("film-account-closes", static host =>
        {
            // The inbox needs its second to open fully. The film then begins with the Escape key,
            // at the start of the closing.
            host.Engine.Get<ScreenOpener>().Open(Door.Inbox);
            host.Advance(1);
            host.PressKey(Key.Escape);
        }, 0.75),
        CreateEntry("account-recharge-sms", Door.Recharge, host => OpenTab(host, 1)),
        CreateEntry("account-recharge-sms-none", Door.Recharge, host => OpenTab(host, 1), emptyListCommand: "GET_SMS_RECHARGE_DATA"),
        CreateEntry("account-recharge-sms-plus", Door.Recharge, host => OpenTab(host, 2)),
        CreateEntry("account-recharge-gift", Door.GiftCode),
        CreateEntry("account-recharge-store", Door.Recharge, host => OpenTab(host, 4)),
        CreateEntry("account-exchange", Door.Exchange),
        CreateEntry("account-exchange-question", Door.Exchange, static host => host.Click("rewards/reward")),
        CreateEntry("account-exchange-waiting", Door.Exchange, ignoredCommand: "CASH_OUT.GET_DATA"),
        CreateEntry("account-exchange-history", Door.Exchange, host =>
        {
            // Sends four exchanges straight to the server, without the screen. The second one,
            // 50_000 from VMS, is followed by a cancellation, so the history shows both kinds of
            // rows.
            foreach ((string network, int value, bool isCancelled) in ((string, int, bool)[])[("VTT", 10_000, false), ("VMS", 50_000, true), ("VNP", 100_000, false), ("VNP", 200_000, false)])
            {
                host.Engine.Get<RequestSender>().Send(new OutgoingRequest("CASH_OUT.EXCHANGE_ITEM").WriteAsciiString(network).WriteInt(value));
                host.Advance(0.1);
                if (isCancelled)
                {
                    // The number 5_002 is fixed and not taken from a reply, so adding or moving
                    // rows above does not change which exchange is cancelled.
                    host.Engine.Get<RequestSender>().Send(new OutgoingRequest("CASH_OUT.CANCEL").WriteInt(5_002));
                }
            }

            // The tab is opened last, when the requests have been sent, so that its list can
            // contain them.
            OpenTab(host, 1);
        }),
        CreateEntry("account-exchange-empty", Door.Exchange, host => OpenTab(host, 1)),
        CreateEntry("account-exchange-list", Door.Exchange, host => OpenTab(host, 2)),
        CreateEntry("account-exchange-rules", Door.Exchange, host => OpenTab(host, 3)),
        CreateEntry("account-exchange-shop", Door.Exchange, host => OpenTab(host, 4)),
        CreateEntry("chat-beside-game", Door.Settings, host =>
        {
            host.Engine.Get<GameRegistry>().OpenWindow(TaiXiuGame.Info.Id);
            host.Advance(1);
            // The search starts at the game's own window in the Windows layer, so a "chat" node
            // elsewhere on the screen cannot be clicked by mistake.
            host.Click(host.Engine.Get<Layers>()[Layer.Windows].Find("taixiu")!.Find("chat")!);
        }),
    ];

    /// <summary>
    /// Nothing is advanced after startAnimation, because time spent here would be missing from the
    /// start of the film. filmSeconds is the length of the film, not a wait before it.
    /// </summary>
    private static GalleryEntry CreateFilm(string name, Action<TestHost> startAnimation, double filmSeconds) => new(name, client =>
    {
        client.LogIn();
        client.Host.Advance(3);
        startAnimation(client.Host);
    }, UsesFullClient: true, Film: new(filmSeconds));

    /// <summary>
    /// The optional arguments change what the server or the account has to offer, while
    /// afterOpening acts on the open screen. Handlers and account come before LogIn, so they are in
    /// place for whatever the client asks from then on.
    /// </summary>
    private static GalleryEntry CreateEntry(string name, Door door, Action<TestHost>? afterOpening = null, string phone = "0912345678", bool hasHistory = true, string? ignoredCommand = null, string? emptyListCommand = null) => new(name, client =>
    {
        if (ignoredCommand != null)
        {
            // Takes the command and sends no reply, which keeps the screen in its waiting state.
            client.Server.OnPlayerCommand(ignoredCommand, static (_, _) => { });
        }

        if (emptyListCommand != null)
        {
            // Replies with a single byte 0 under the same command name, so the screen gets an
            // answer with nothing to list.
            client.Server.OnPlayerCommand(emptyListCommand, (session, _) => session.Reply(emptyListCommand, static reply => reply.WriteByte(0)));
        }

        Account player = client.Server.Accounts.Create("maytrang", "matkhau1");
        (player.DisplayName, player.Gold, player.Phone) = ("Mây Trắng", 1_234_567, phone);
        client.LogIn();
        client.Host.Advance(1.5);
        if (hasHistory)
        {
            // The history is written after the login but before the door opens, so the screen
            // finds it when it loads. Without it the player has no bets, letters or system
            // message.
            AddHistory(client.Server, player);
        }

        // Settings stands for "open no door" here. The chat entry passes it because it opens a
        // game window instead.
        if (door != Door.Settings)
        {
            client.Host.Engine.Get<ScreenOpener>().Open(door);
            client.Host.Advance(1.5);
        }

        afterOpening?.Invoke(client.Host);
        client.Host.Advance(1.5);
    }, UsesFullClient: true);

    private static void OpenTab(TestHost host, int index)
    {
        host.Advance(0.5);
        // Two screens name their row of tabs differently: "kinds" is tried first and "ways" is
        // used when it is missing. The index becomes part of the node name, so 2 clicks "tab2".
        host.Click((host.Root.Find("kinds") ?? host.Find("ways")).Find("tab" + index)!);
    }

    private static void AddHistory(PracticeServer server, Account player)
    {
        // The rows mix gains and losses, a transfer and several games. The stake of 10_000 is the
        // same for all of them and is not related to the change.
        foreach ((string code, string title, long change) in ((string, string, long)[])
        [
            ("taixiu", "Tài Xỉu", 19_600), ("baucua", "Bầu Cua", -200_000), ("1", "Tiến Lên", 30_000), ("minipoker", "Mini Poker", -1_000),
            ("1", "Tiến Lên", -50_000), ("transfer", "Chuyển Gold", 125_000), ("taixiu", "Tài Xỉu", -10_000), ("1", "Tiến Lên", 98_000), ("taixiu", "Tài Xỉu", 9_800),
        ])
        {
            server.History.AddEntry(player, code, title, 10_000, change);
        }

        // A partner written as "> havy" marks a letter from the player to havy, and plain "havy"
        // one from havy to the player. The letters are sent in this order, so the talk with havy
        // reads as question and answer.
        foreach ((string partner, string text) in ((string, string)[])
        [
            ("banhbao", "Mai mình mới vào được."), ("haiau", "Chúc mừng bạn trúng hũ!"), ("baobinh", "Cảm ơn bạn đã tặng Gold, hôm nào rảnh mình chơi Phỏm vài ván nhé, mình đang rảnh cả buổi tối đây bạn ơi."),
            ("admin", "Bảo trì máy chủ từ 3 giờ đến 4 giờ sáng thứ Hai. Mời bạn quay lại sau."),
            ("havy", "Tối nay bạn có chơi Tiến Lên không?"), ("> havy", "Có chứ, 8 giờ mình vào bàn nhé."),
            ("havy", "Rủ thêm Gió Mùa với Bảo Bình cho đủ bốn người. Bàn 1,000 Gold thôi, hôm qua mình thua hơi nhiều rồi."),
            ("> havy", "Được, để mình nhắn hai bạn ấy."), ("havy", "<color=yellow>[Admin]: Chặt nhẹ tay nha!</color>"),
        ])
        {
            bool isOwn = partner.StartsWith("> ", StringComparison.Ordinal);
            // TrimStart removes the mark, so "> havy" and "havy" find the same account. Each name
            // used above must belong to a bot account, or the partner is null.
            Account partnerAccount = BotAccounts.Find(partner.TrimStart('>', ' '))!;
            server.PrivateMessages.Send(isOwn ? player : partnerAccount, isOwn ? partnerAccount : player, text);
        }

        server.SystemMessages.Send(player, "Sự kiện cuối tuần đã mở, xem thể lệ tại www.korval.example/su-kien. Chúc bạn chơi vui và gặp nhiều may mắn trong cả hai ngày, nhớ rủ thêm bạn bè cùng vào chơi nhé!");
    }
}
