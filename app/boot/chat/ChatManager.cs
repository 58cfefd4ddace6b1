using System.Numerics;

namespace Korval.Boot.Chat;

/// <summary>The chats of the small games, one of which is open at most.</summary>
public sealed class ChatManager(Host host)
{
    /// <summary>Opens a game's chat, or closes it when it is open and in sight. The large one makes way.</summary>
    /// <param name="name">What the chat is called.</param>
    /// <param name="until">The game's window: its chat ends with it.</param>
    /// <param name="gameWindow">The same window, to which it is put.</param>
    /// <param name="gameMoved">Told when that gets another place, and how long it takes: the chat follows it.</param>
    public void OpenChat(string name, Lifetime until, Node? gameWindow = null, Signal<double>? gameMoved = null)
    {
        host.Get<IChat>().closeChatPanel();
        Node windows = host.Get<Layers>()[Layer.Windows];
        Node[] open = [.. windows.Children.Where(static node => node.TryGet<ChatControl>() != null)];
        if (Array.Find(open, chat => chat.Name == name) is { } hidden && IsHidden(hidden, gameWindow))
        {
            hidden.BringToFront();
            host.Panes.Open(hidden.Get<Pane>());
            return;
        }

        foreach (Node chat in open)
        {
            chat.Destroy();
        }

        if (!Array.Exists(open, chat => chat.Name == name))
        {
            Node chat = ChatControl.Make(name);
            windows.Add(chat);
            until.AtEnd(chat.Destroy);
            if (gameWindow != null)
            {
                chat.Get<ChatControl>().FollowGame(seconds => MoveChatToGame(chat, gameWindow, seconds), gameMoved);
            }
        }
    }

    // By another window. The press has brought the game itself to the front, with all that it opens beside it.
    private bool IsHidden(Node chat, Node? game) => !host.Panes.IsVisible(chat)
        && !(PaneManager.GetPane(game) is { } own && host.Input.NodeAt(chat.ToCanvasPoint(chat.Size / 2))?.IsIn(own.Node) == true);

    private void MoveChatToGame(Node chat, Node game, double seconds)
    {
        const float Small = 0.84f;
        bool atTable = host.Get<GameRegistry>().Table != null;
        Vector2 place = atTable ? GetPositionOverTable(game, chat.Size * Small / 2) : MakeRoomNextToGame(chat, game);
        chat.ScaleTo(atTable ? Small : 1, seconds).With(Ease.CubicOut);
        chat.MoveOnCanvasTo(place with { Y = place.Y - chat.Get<ChatControl>().LoweredDistance }, seconds).With(Ease.CubicOut);
    }

    // Beyond the cards in the middle, and above the buttons.
    private static Vector2 GetPositionOverTable(Node game, Vector2 halfSize)
    {
        const float Gap = 12;
        bool isGameAtLeft = game.CanvasPosition.X < Host.CanvasWidth / 2;
        return new(isGameAtLeft ? ICardTable.CentreRight + Gap + halfSize.X : ICardTable.CentreLeft - Gap - halfSize.X, Host.CanvasHeight - ICardTable.ButtonsTop + halfSize.Y);
    }

    // At its left, where there is no room at its right, and else the game gives way: what is touched comes to the front, and
    // neither may hide the other's buttons.
    private static Vector2 MakeRoomNextToGame(Node chat, Node game)
    {
        const float Margin = 18, Between = 14, OverFoot = 4, BelowTitle = 96;
        const double GivesWay = 0.22;
        Vector2 from = game.ToCanvasPoint(default), to = game.ToCanvasPoint(game.Size);
        float left = from.X - Between - chat.Width, right = to.X + Between;
        if (left < Margin && right + chat.Width + Margin <= Host.CanvasWidth)
        {
            left = right;
        }
        else if (left < Margin)
        {
            game.MoveOnCanvasTo(game.CanvasPosition + new Vector2(Math.Clamp(Margin - left, 0, Math.Max(0, Host.CanvasWidth - right)), 0), GivesWay).With(Ease.CubicOut);
            left = Margin;
        }

        float highest = Host.CanvasHeight - BelowTitle - chat.Height / 2;
        return new(left + chat.Width / 2, Math.Min(to.Y + OverFoot + chat.Height / 2, highest));
    }
}
