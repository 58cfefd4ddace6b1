using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

internal static class ChatBoxLook
{
    public static Node Make(ChatService chat)
    {
        Node window = Ui.Window("window", On(24, 100, 660, 604), "Trò chuyện", chat.closeChatPanel,
            Ui.Tabs("tabs", On(54, 148, 600, 52), null, "Chung", "Riêng", "Bàn").As(out Tabs tabs),
            Ui.Badge("news", new(410, 62), "").As(out Badge news),
            LineList.Make("general", On(54, 212, 600, 392), "Chưa có ai nói gì. Bạn mở lời nhé!", chat, ChatChannel.General).As(out Node general),
            PrivatePage.Make(chat).As(out Node others),
            TablePage.Make(chat).As(out Node table),
            Ui.Field("input", On(54, 616, 532, 58), "Nhập tin nhắn", "chat", limit: ChatBox.LongestLine).As(out TextField input),
            Ui.RoundButton("send", OnDisc(627, 645, 27), "send", shortcut: Key.Enter).As(out Button send));
        input.KeepsKeys = true;
        window.KeepPlace(() => window.Pivot = new(0, 0.5f)); // it stays at its edge in any size
        Node beside = new("beside", All); // no scrim: the game goes on
        return new("box", All,
            new Popup { Scrim = beside, Window = window }.Out(out Popup popup),
            new ChatBox(chat) { Popup = popup, Tabs = tabs, News = news, Pages = [general, others, table], Input = input, SendButton = send }.Out(out chat.box),
            beside,
            window)
        {
            Active = false,
        };
    }
}
