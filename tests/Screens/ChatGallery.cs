/*
 * Prepares the chat box for gallery pictures: with general, table and private messages, with the
 * emoticons open, without messages, and while a list is still loading. Each entry starts with
 * EnterTable, which logs the player in, puts a table on the screen and adds the chat screens; the
 * later steps rely on the account and the screens from there. Messages are then sent straight
 * through the practice server, and OpenChat opens the box on one channel.
 */
using Korval.Boot.Chat;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

internal static class ChatGallery
{
    /// <summary>
    /// EnterTable sets the player's location to this path and table messages are sent to the same
    /// path. If the two differed, the messages would go to a table where the player isn't sitting.
    /// </summary>
    private const string TablePath = "Lobby.1.0.7";

    public static readonly GalleryEntry[] Entries =
    [
        new("chat-general", client =>
        {
            EnterTable(client);
            client.Server.Chat.Say(client.Account!, "cho mình hỏi, bàn nào đang thiếu người vậy mọi người ơi, mình vào chơi cùng với");
            OpenChat(client, ChatChannel.General);
        }),
        new("chat-table", client =>
        {
            EnterTable(client);
            ChatAtTable(client);
            client.Server.Chat.SayAtTable(TablePath, BotAccounts.Find("havy")!, ":in-love:", ":in-love:");
            OpenChat(client, ChatChannel.Table);
        }),
        new("chat-emoticons", client =>
        {
            EnterTable(client);
            ChatAtTable(client);
            OpenChat(client, ChatChannel.Table);
            client.Host.Click("open emoticons");
            client.Host.Advance(0.5);
        }),
        new("chat-empty", client =>
        {
            EnterTable(client);
            OpenChat(client, ChatChannel.Table);
        }),
        new("chat-loading", client =>
        {
            EnterTable(client);
            // The handler sends no reply, so the box is still loading when the picture is taken.
            // It has to be set before the box opens.
            client.Server.On("CHAT.LOAD", static (_, _) => { });
            OpenChat(client, ChatChannel.General);
        }),
        new("chat-private-nobody", client =>
        {
            EnterTable(client);
            OpenChat(client, ChatChannel.Private);
        }),
        new("chat-private", OpenPrivateChat),
        new("chat-private-loading", client =>
        {
            OpenPrivateChat(client);
            client.Host.Click("tabs/tab0");
            client.Host.Advance(0.1);
            // Set between leaving the private tab and returning to it, so that only the second
            // visit waits for a list. The first visit, in OpenPrivateChat, needs its list to find
            // the row of havy.
            client.Server.On("PM.LIST", static (_, _) => { });
            client.Host.Click("tabs/tab1");
            client.Host.EnterText("input", "ok nhé");
            client.Host.Advance(0.5);
        }),
    ];

    private static void OpenPrivateChat(TestClient client)
    {
        EnterTable(client);
        foreach ((string partner, string text) in ((string, string)[])
        [
            ("banhbao", "mai gặp nha"), ("trongchoai", "ok bạn"), ("havy", "tối nay chơi tiếp nhé?"), ("> havy", "8 giờ mình vào"),
            ("havy", "ok, mình giữ ghế cho"), ("> havy", "cảm ơn nha"), ("havy", "nhớ mang theo may mắn của bạn đó nha"),
            ("giomua", "chờ mình 2 phút"), ("haiau", "chào bạn"),
        ])
        {
            // A leading "> " marks a message from the player. "> havy" gives isOwn = true and the
            // partner "havy", so the player sends to havy; plain "havy" sends to the player.
            bool isOwn = partner.StartsWith("> ", StringComparison.Ordinal);
            Account partnerAccount = BotAccounts.Find(partner.TrimStart('>', ' '))!;
            client.Server.PrivateMessages.Send(isOwn ? client.Account! : partnerAccount, isOwn ? partnerAccount : client.Account!, text);
        }

        OpenChat(client, ChatChannel.Private);
        // Finds the conversation by its visible name and climbs from the label to the button
        // around it, which is what takes the click. First throws if no label reads exactly "havy".
        client.Host.Click(client.Host.Root.FindAll<Label>().First(label => label.Text == "havy").Node.FindUpwards<Button>()!.Node);
        client.Host.Advance(0.5);
    }

    private static void EnterTable(TestClient client)
    {
        client.LogIn();
        client.Session.table = new(PlaceholderGames.GetCardGame("1"));
        client.Connection!.Session!.LocationPath = TablePath;
        client.Host.Show(new("table", Box.FillParent, new Picture("places/table-jade"), new RecordingCardTable()));
        client.Host.Root.Find("table")!.SendToBack();
        ChatScreens.Add(client.Host.Engine);
    }

    private static void ChatAtTable(TestClient client)
    {
        client.Server.Chat.SayAtTable(TablePath, BotAccounts.Find("tuankiet")!, "ván này chắc mình về nhất");
        client.Server.Chat.SayAtTable(TablePath, client.Account!, "Cứ từ từ");
    }

    private static void OpenChat(TestClient client, int channel)
    {
        client.Host.Engine.Get<IChat>().openChatBox(channel);
        client.Host.Advance(0.6);
    }
}
