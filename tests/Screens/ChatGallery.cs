using Korval.Boot.Chat;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

internal static class ChatGallery
{
    private const string TablePath = "Lobby.1.0.7";

    public static readonly Entry[] Entries =
    [
        new("chat-general", client =>
        {
            EnterTable(client);
            client.Server.Chat.Say(client.Account!, "cho mình hỏi, bàn nào đang thiếu người vậy mọi người ơi, mình vào chơi cùng với");
            Open(client, ChatChannel.General);
        }),
        new("chat-table", client =>
        {
            EnterTable(client);
            Talk(client);
            client.Server.Chat.SayAtTable(TablePath, BotAccounts.Find("havy")!, ":in-love:", ":in-love:");
            Open(client, ChatChannel.Table);
        }),
        new("chat-emoticons", client =>
        {
            EnterTable(client);
            Talk(client);
            Open(client, ChatChannel.Table);
            client.Host.Click("open emoticons");
            client.Host.Advance(0.5);
        }),
        new("chat-empty", client =>
        {
            EnterTable(client);
            Open(client, ChatChannel.Table);
        }),
        new("chat-loading", client =>
        {
            EnterTable(client);
            client.Server.On("CHAT.LOAD", static (_, _) => { });
            Open(client, ChatChannel.General);
        }),
        new("chat-private-nobody", client =>
        {
            EnterTable(client);
            Open(client, ChatChannel.Private);
        }),
        new("chat-private", OpenFriend),
        new("chat-private-loading", client =>
        {
            OpenFriend(client);
            client.Host.Click("tabs/tab0");
            client.Host.Advance(0.1);
            client.Server.On("PM.LIST", static (_, _) => { });
            client.Host.Click("tabs/tab1");
            client.Host.Type("input", "ok nhé");
            client.Host.Advance(0.5);
        }),
    ];

    private static void OpenFriend(TestClient client)
    {
        EnterTable(client);
        foreach ((string partner, string text) in ((string, string)[])
        [
            ("banhbao", "mai gặp nha"), ("trongchoai", "ok bạn"), ("havy", "tối nay chơi tiếp nhé?"), ("> havy", "8 giờ mình vào"),
            ("havy", "ok, mình giữ ghế cho"), ("> havy", "cảm ơn nha"), ("havy", "nhớ mang theo may mắn của bạn đó nha"),
            ("giomua", "chờ mình 2 phút"), ("haiau", "chào bạn"),
        ])
        {
            bool own = partner.StartsWith("> ", StringComparison.Ordinal);
            Account other = BotAccounts.Find(partner.TrimStart('>', ' '))!;
            client.Server.PrivateMessages.Write(own ? client.Account! : other, own ? other : client.Account!, text);
        }

        Open(client, ChatChannel.Private);
        client.Host.Click(client.Host.Root.FindAll<Label>().First(label => label.Text == "havy").Node.FindUpwards<Button>()!.Node);
        client.Host.Advance(0.5);
    }

    private static void EnterTable(TestClient client)
    {
        client.LogIn();
        client.Session.table = new(BlankGames.Of("1"));
        client.Link!.Session!.Path = TablePath;
        client.Host.Show(new("table", Box.FillParent, new Picture("places/table-jade"), new SpokenTable()));
        client.Host.Root.Find("table")!.SendToBack();
        ChatScreens.Add(client.Host.Engine);
    }

    private static void Talk(TestClient client)
    {
        client.Server.Chat.SayAtTable(TablePath, BotAccounts.Find("tuankiet")!, "ván này chắc mình về nhất");
        client.Server.Chat.SayAtTable(TablePath, client.Account!, "Cứ từ từ");
    }

    private static void Open(TestClient client, int channel)
    {
        client.Host.Engine.Get<IChat>().openChatBox(channel);
        client.Host.Advance(0.6);
    }
}
