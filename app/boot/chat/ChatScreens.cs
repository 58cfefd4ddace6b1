namespace Korval.Boot.Chat;

public static class ChatScreens
{
    /// <summary>Adds the main chat window and the small chat windows of mini games.</summary>
    public static void Add(Host host)
    {
        ChatService chat = new();
        host.Add<IChat>(chat);
        host.Add(new ChatManager(host));
        host.Get<Layers>()[Layer.Windows].Add(new Node("chat", Box.FillParent, chat, ChatBoxLook.MakeNode(chat)));
        host.Get<ScreenOpener>().Add(Door.Chat, () => chat.openChatBox(ChatChannel.General));
    }
}
