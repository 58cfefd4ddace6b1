using Korval.Common;
using Korval.Engine;

namespace Korval.Boot.Chat;

public static class ChatScreens
{
    /// <summary>Adds the chat over all screens, with its button over the lobby.</summary>
    public static void Add(Host host)
    {
        ChatService chat = new();
        host.Add<IChat>(chat);
        host.Get<Doors>().Add(Door.Chat, () => chat.openChatBox(ChatChannel.General));
        Layers layers = host.Get<Layers>();
        layers[Layer.Floating].Add(ChatButton.Make(chat));
        layers[Layer.Windows].Add(new Node("chat", Box.All, chat, ChatBoxLook.Make(chat)));
    }
}
