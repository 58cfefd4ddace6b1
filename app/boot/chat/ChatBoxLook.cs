/*
 * Builds the main chat window with its tabs, its three pages and the input row, and returns it
 * hidden. The parts are created first and then given to the Popup, the ChatInput and the ChatBox,
 * which all sit on the outer node beside the scrim and the window.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

internal static class ChatBoxLook
{
    public static Node MakeNode(ChatRooms rooms, out ChatBox chatBox)
    {
        // The close callback of the window needs the popup, and the popup needs the window. The
        // lambda reads this variable only when the player closes the window, by which time it is
        // set.
        Popup? popup = null;
        Node window = Ui.Window("window", OnCanvas(24, 100, 660, 604), "Trò chuyện", () => popup!.Close(),
            Ui.Tabs("tabs", OnCanvas(54, 148, 600, 52), null, "Chung", "Riêng", "Bàn").AssignTo(out Tabs tabs),
            Ui.Badge("news", new(410, 62), "").AssignTo(out Badge unreadBadge),
            ChatMessageList.MakeNode("general", OnCanvas(54, 212, 600, 392), "Chưa có ai nói gì. Bạn mở lời nhé!", rooms, ChatChannel.General)
                .AssignTo(out Node generalPage),
            PrivateChatPage.MakeNode(rooms).AssignTo(out Node privatePage),
            TableChatPage.MakeNode(rooms).AssignTo(out Node tablePage),
            Ui.Field("input", OnCanvas(54, 616, 532, 58), "Nhập tin nhắn", "chat", maxLength: ChatBox.MaxMessageLength)
                .AssignTo(out TextField input),
            Ui.RoundButton("send", AroundPointOnCanvas(627, 645, 27), "send", shortcut: Key.Enter).AssignTo(out Button sendButton));
        input.GetsFocusWhenWindowPressed = true;
        window.ChangePivotInPlace(() => window.Pivot = new(0, 0.5f)); // the window keeps its distance from the left edge when its scale changes
        Node scrim = new("beside", FillParent); // the layer behind the window is transparent, so that the player still sees the game
        popup = new() { Scrim = scrim, Window = window };
        ChatInput chatInput = new(rooms, input, sendButton);
        // The pages must stand in the order of the tabs, general, private, table, because ChatBox
        // shows the page whose index equals that of the selected tab.
        chatBox = new(rooms)
        {
            Popup = popup,
            Tabs = tabs,
            UnreadBadge = unreadBadge,
            Pages = [generalPage, privatePage, tablePage],
            Input = chatInput,
        };
        return new("box", FillParent, popup, chatInput, chatBox, scrim, window)
        {
            Active = false,
        };
    }
}
