namespace Korval.Boot.Chat;

public static class ChatScreens
{
    /// <summary>Adds the chat over all screens.</summary>
    public static void Add(Host host)
    {
        ChatService chat = new();
        host.Add<IChat>(chat);
        host.Get<Layers>()[Layer.Windows].Add(new Node("chat", Box.All, chat, new InFront(), ChatBoxLook.Make(chat)));
    }
}
