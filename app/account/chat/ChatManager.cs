namespace Korval.AccountUi.Chat;

/// <summary>The chats of the small games, one of which is open at most.</summary>
public sealed class ChatManager(Host host)
{
    private const string TaiXiu = "taixiu", Large = "chatBox";

    /// <summary>Opens a game's chat, or closes it when it is open. "chatBox" closes them all for the large one.</summary>
    /// <param name="name">The game's key.</param>
    /// <param name="until">The game's window: its chat ends with it.</param>
    public void OpenChat(string name, Lifetime until)
    {
        string wanted = name == TaiXiu ? "chatTX" : "chatFeast";
        Node windows = host.Get<Layers>()[Layer.Windows];
        Node[] open = [.. windows.Children.Where(static node => node.Name is "chatTX" or "chatFeast")];
        foreach (Node chat in open)
        {
            chat.Destroy();
        }

        if (name != Large && !Array.Exists(open, chat => chat.Name == wanted))
        {
            Node chat = ChatControl.Make(wanted);
            windows.Add(chat);
            until.AtEnd(chat.Destroy);
        }
    }
}
