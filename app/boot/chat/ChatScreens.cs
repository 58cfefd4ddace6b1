namespace Korval.Boot.Chat;

public static class ChatScreens
{
    /// <summary>Adds the main chat window and the small chat windows of mini games.</summary>
    public static void Add(Host host)
    {
        ChatRooms rooms = new();
        Node window = ChatBox.MakeNode(rooms, out ChatBox chatBox);
        ChatService chat = new(rooms, chatBox);
        host.Add<IChat>(chat);
        host.Add(new ChatManager(host));
        host.Get<Layers>()[Layer.Windows].Add(new Node("chat", Box.FillParent, rooms, chat, window));
        host.Get<ScreenOpener>().Add(Door.Chat, () => chat.openChatBox(ChatChannel.General));
    }
}
