namespace Korval.Boot.Chat;

/// <summary>Opens the chat windows of mini games. Only one of them is open at a time.</summary>
public sealed class ChatManager(Host host)
{
    /// <summary>The text that the player has typed and not sent. The next chat window continues with it.</summary>
    private string unsentText = "";

    /// <summary>Opens the chat of a mini game, or closes it if it is already open and visible. Also closes the main chat.</summary>
    /// <param name="name">The name of the chat's node.</param>
    /// <param name="until">The lifetime of the game window. The chat closes when the game window does.</param>
    /// <param name="gameWindow">The window next to which the chat opens.</param>
    /// <param name="gameMoved">Raised when the game window starts to move, with the duration in seconds. The chat then moves, too.</param>
    public void OpenChat(string name, Lifetime until, Node? gameWindow = null, Signal<double>? gameMoved = null)
    {
        host.Get<IChat>().closeChatPanel();
        Node windows = host.Get<Layers>()[Layer.Windows];
        Node[] openChats = [.. windows.Children.Where(static node => node.TryGet<ChatControl>() != null)];
        Node? existingChat = Array.Find(openChats, chat => chat.Name == name);
        if (existingChat != null && IsCoveredByOtherWindow(existingChat, gameWindow))
        {
            existingChat.BringToFront();
            host.Panes.OnOpened(existingChat.Get<Pane>());
            return;
        }

        foreach (Node chat in openChats)
        {
            chat.Destroy();
        }

        if (existingChat == null)
        {
            Node chat = ChatControl.MakeNode(name, unsentText, text => unsentText = text);
            windows.Add(chat);
            until.AtEnd(chat.Destroy);
            if (gameWindow != null)
            {
                chat.Get<MiniGameChatPosition>().FollowGame(gameWindow, gameMoved);
            }

            chat.Zoom = 0.9f;
            chat.ZoomTo(1, AnimationSeconds.OpenWindow).With(Ease.PopOut);
        }
    }

    // Whether a window other than the game covers the chat. The game window does not count, because the click on its chat button has just
    // moved the game window to the front.
    private bool IsCoveredByOtherWindow(Node chat, Node? game)
    {
        if (host.Panes.IsVisible(chat))
        {
            return false;
        }

        bool isCoveredByGame = PaneManager.GetPane(game) is { } gamePane
            && host.Input.FindNodeAt(chat.ToCanvasPoint(chat.Size / 2))?.IsInSubtreeOf(gamePane.Node) == true;
        return !isCoveredByGame;
    }
}
