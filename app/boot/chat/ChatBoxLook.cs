using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

internal static class ChatBoxLook
{
    public static Node Make(ChatService chat)
    {
        Node window = Ui.Window("window", On(24, 100, 660, 604), "Trò chuyện", chat.closeChatPanel,
            Ui.Tabs("tabs", On(54, 148, 600, 52), null, "Chung", "Riêng", "Bàn").AssignTo(out Tabs tabs),
            Ui.Badge("news", new(410, 62), "").AssignTo(out Badge news),
            ChatLineList.Make("general", On(54, 212, 600, 392), "Chưa có ai nói gì. Bạn mở lời nhé!", chat, ChatChannel.General).AssignTo(out Node general),
            PrivateChatPage.Make(chat).AssignTo(out Node others),
            TableChatPage.Make(chat).AssignTo(out Node table),
            Ui.Field("input", On(54, 616, 532, 58), "Nhập tin nhắn", "chat", maxLength: ChatBox.MaxLineLength).AssignTo(out TextField input),
            Ui.RoundButton("send", AroundPointOnCanvas(627, 645, 27), "send", shortcut: Key.Enter).AssignTo(out Button send));
        input.CapturesTyping = true;
        window.ChangePivotInPlace(() => window.Pivot = new(0, 0.5f)); // it stays at its edge in any size
        Node beside = new("beside", FillParent); // no scrim: the game goes on
        return new("box", FillParent,
            new Popup { Scrim = beside, Window = window }.AssignTo(out Popup popup),
            new ChatBox(chat) { Popup = popup, Tabs = tabs, UnreadBadge = news, Pages = [general, others, table], Input = input, SendButton = send }.AssignTo(out chat.box),
            beside,
            window)
        {
            Active = false,
        };
    }
}
