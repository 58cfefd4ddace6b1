namespace Korval.Boot.Chat;

public static class ChatScreens
{
    /// <summary>Adds the chat over all screens, and the small ones beside the dice games.</summary>
    public static void Add(Host host)
    {
        ChatService chat = new();
        host.Add<IChat>(chat);
        host.Add(new ChatManager(host));
        host.Get<Layers>()[Layer.Windows].Add(new Node("chat", Box.FillParent, chat, ChatBoxLook.Make(chat)));
        host.Get<ScreenOpener>().Add(Door.Chat, () => chat.openChatBox(ChatChannel.General));
    }
}
