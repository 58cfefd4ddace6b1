using System.Numerics;

namespace Korval.Boot.Chat;

/// <summary>Opens the chat windows of mini games. Only one of them is open at a time.</summary>
public sealed class ChatManager(Host host)
{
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
        if (Array.Find(openChats, chat => chat.Name == name) is { } existingChat && IsCoveredByOtherWindow(existingChat, gameWindow))
        {
            existingChat.BringToFront();
            host.Panes.Open(existingChat.Get<Pane>());
            return;
        }

        foreach (Node chat in openChats)
        {
            chat.Destroy();
        }

        if (!Array.Exists(openChats, chat => chat.Name == name))
        {
            Node chat = ChatControl.MakeNode(name);
            windows.Add(chat);
            until.AtEnd(chat.Destroy);
            if (gameWindow != null)
            {
                chat.Get<ChatControl>().FollowGame(seconds => MoveChatToGame(chat, gameWindow, seconds), gameMoved);
            }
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

    private void MoveChatToGame(Node chat, Node game, double seconds)
    {
        const float ScaleAtTable = 0.84f;
        bool atTable = host.Get<GameRegistry>().Table != null;
        Vector2 position = atTable ? GetPositionAtTable(game, chat.Size * ScaleAtTable / 2) : FindSpaceNextToGame(chat, game);
        chat.ScaleTo(atTable ? ScaleAtTable : 1, seconds).With(Ease.CubicOut);
        chat.MoveOnCanvasTo(position with { Y = position.Y - chat.Get<ChatControl>().DownwardShift }, seconds).With(Ease.CubicOut);
    }

    // Returns a position next to the cards in the centre and above the table's buttons, on the side that the game window leaves free.
    private static Vector2 GetPositionAtTable(Node game, Vector2 halfSize)
    {
        const float Gap = 12;
        bool isGameAtLeft = game.CanvasPosition.X < Host.CanvasWidth / 2;
        float x = isGameAtLeft ? ICardTable.CentreAreaRight + Gap + halfSize.X : ICardTable.CentreAreaLeft - Gap - halfSize.X;
        return new(x, Host.CanvasHeight - ICardTable.ButtonsTop + halfSize.Y);
    }

    // Returns a position to the left of the game or, if only the right side has enough space, to the right. If neither side has enough
    // space, this method moves the game to the right, because overlapping windows would hide each other's buttons.
    private static Vector2 FindSpaceNextToGame(Node chat, Node game)
    {
        const float Margin = 18, Gap = 14, BottomOffset = 4, MinTop = 96;
        const double MoveSeconds = 0.22;
        Vector2 gameTopLeft = game.ToCanvasPoint(default);
        Vector2 gameBottomRight = game.ToCanvasPoint(game.Size);
        float chatLeft = gameTopLeft.X - Gap - chat.Width;
        float rightOfGame = gameBottomRight.X + Gap;
        if (chatLeft < Margin && rightOfGame + chat.Width + Margin <= Host.CanvasWidth)
        {
            chatLeft = rightOfGame;
        }
        else if (chatLeft < Margin)
        {
            float distance = Math.Clamp(Margin - chatLeft, 0, Math.Max(0, Host.CanvasWidth - rightOfGame));
            game.MoveOnCanvasTo(game.CanvasPosition + new Vector2(distance, 0), MoveSeconds).With(Ease.CubicOut);
            chatLeft = Margin;
        }

        float maxY = Host.CanvasHeight - MinTop - chat.Height / 2;
        return new(chatLeft + chat.Width / 2, Math.Min(gameBottomRight.Y + BottomOffset + chat.Height / 2, maxY));
    }
}
