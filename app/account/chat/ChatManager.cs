namespace Korval.AccountUi.Chat;

/// <summary>The chats of the small games, one of which is open at most.</summary>
public sealed class ChatManager(Host host)
{
    private const string TaiXiu = "taixiu", Large = "chatBox";

    /// <summary>Opens a game's chat, or closes it when it is open. "chatBox" closes them all for the large one.</summary>
    public void OpenChat(string name)
    {
        string wanted = name == TaiXiu ? "chatTX" : "chatFeast";
        Node windows = host.Get<Layers>()[Layer.Windows];
        bool wasOpen = Close("chatTX") is var taiXiu && Close("chatFeast") is var feast && (wanted == "chatTX" ? taiXiu : feast);
        if (name != Large && !wasOpen)
        {
            windows.Add(ChatControl.Make(wanted));
        }

        bool Close(string chat)
        {
            Node? open = windows.Children.FirstOrDefault(node => node.Name == chat);
            open?.Destroy();
            return open != null;
        }
    }
}
