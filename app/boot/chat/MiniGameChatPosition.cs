using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>
/// Keeps the chat of a mini game next to the game's window until the player drags the chat away. A button moves the chat down to uncover the
/// game behind it.
/// </summary>
internal sealed class MiniGameChatPosition : Component
{
    /// <summary>How far the player can move the chat down, at most.</summary>
    private const float MaxDownwardShift = 300;

    private readonly Picture arrow;
    private readonly Node newMessageIndicator;
    private Node? followedGame;
    private bool isMovedDown, wasDragged, wasAtTable;
    private float downwardShift;

    public MiniGameChatPosition()
    {
        MoveDownButton = Ui.RoundButton("handle", AroundPointInParent(18, 18, 27), "down", clicked: () => MoveDownOrBackUp(!isMovedDown))
            .AssignTo(out arrow);
        newMessageIndicator = new Node("coin", AroundPointInParent(27, 27, 21), new Picture("effects/coin-1"), new SpinAnimation()).Hidden();
        MoveDownButton.Add(newMessageIndicator);
    }

    public Node MoveDownButton { get; }

    private bool IsAtTable => Host.Get<GameRegistry>().Table != null;

    // ---- next to the game

    /// <summary>Moves the chat next to its game, now and whenever the game moves.</summary>
    /// <param name="game">The window of the game.</param>
    /// <param name="gameMoved">Raised when the game starts to move, with the duration in seconds.</param>
    public void FollowGame(Node game, Signal<double>? gameMoved)
    {
        followedGame = game;
        MoveNextToGame(game, 0);
        gameMoved?.Listen(UntilDestroyed, seconds => UntilDestroyed.Run(FollowGameAfterMove(game, seconds)));
    }

    private IEnumerator<Wait> FollowGameAfterMove(Node game, double gameMoveSeconds)
    {
        yield return gameMoveSeconds + 0.05;
        if (!wasDragged || wasAtTable != IsAtTable)
        {
            MoveNextToGame(game, AnimationSeconds.ChangeScreen);
        }
    }

    private void MoveNextToGame(Node game, double seconds)
    {
        const float ScaleAtTable = 0.84f;
        wasDragged = false;
        wasAtTable = IsAtTable;
        Vector2 position = wasAtTable ? GetPositionAtTable(game, Node.Size * ScaleAtTable / 2) : MakeSpaceNextToGame(game);
        Node.ScaleTo(wasAtTable ? ScaleAtTable : 1, seconds).With(Ease.CubicOut);
        Node.MoveOnCanvasTo(position with { Y = position.Y - downwardShift }, seconds).With(Ease.CubicOut);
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
    private Vector2 MakeSpaceNextToGame(Node game)
    {
        const float Margin = 18, Gap = 14, BottomOffset = 4, MinTop = 96;
        const double MoveSeconds = 0.22;
        Vector2 gameTopLeft = game.ToCanvasPoint(default);
        Vector2 gameBottomRight = game.ToCanvasPoint(game.Size);
        float left = gameTopLeft.X - Gap - Node.Width;
        float rightOfGame = gameBottomRight.X + Gap;
        if (left < Margin && rightOfGame + Node.Width + Margin <= Host.CanvasWidth)
        {
            left = rightOfGame;
        }
        else if (left < Margin)
        {
            float distance = Math.Clamp(Margin - left, 0, Math.Max(0, Host.CanvasWidth - rightOfGame));
            game.MoveOnCanvasTo(game.CanvasPosition + new Vector2(distance, 0), MoveSeconds).With(Ease.CubicOut);
            left = Margin;
        }

        float maxY = Host.CanvasHeight - MinTop - Node.Height / 2;
        return new(left + Node.Width / 2, Math.Min(gameBottomRight.Y + BottomOffset + Node.Height / 2, maxY));
    }

    // ---- down and back up

    protected override void OnUpdate(double seconds)
    {
        MoveDownButton.Active = !IsAtTable; // at a table, the chat would cover the player's cards if it was moved down
        if (isMovedDown && !MoveDownButton.Active)
        {
            MoveDownOrBackUp(false);
        }

        Node.Transparency = followedGame?.Transparency ?? 0; // fades out with the game
    }

    // The title of the chat always stays visible.
    private void MoveDownOrBackUp(bool moveDown)
    {
        UpdateMoveDownButton(moveDown);
        float availableDistance = Node.ToCanvasPoint(default).Y - DragHandle.MinVisibleSize;
        float newShift = moveDown ? Math.Clamp(downwardShift + availableDistance, 0, MaxDownwardShift) : 0;
        Node.Animate("put down", () => downwardShift, newShift, 0.2, distance =>
        {
            Node.Y += downwardShift - distance;
            downwardShift = distance;
        });
    }

    /// <summary>Called when the player drags the chat. After that, the button moves the chat down from its new position.</summary>
    public void OnDragStarted()
    {
        Node.StopTweens("put down");
        downwardShift = 0;
        wasDragged = true;
        UpdateMoveDownButton(false);
    }

    private void UpdateMoveDownButton(bool movedDown)
    {
        isMovedDown = movedDown;
        ShowNewMessageIndicator(false);
        arrow.Name = movedDown ? "icons/up" : "icons/down";
    }

    /// <summary>If the chat is moved down, the button announces the new message.</summary>
    public void OnMessageReceived() => ShowNewMessageIndicator(isMovedDown);

    // A spinning coin replaces the button's arrow when there are new messages. The arrow would otherwise show behind the edge of the coin.
    private void ShowNewMessageIndicator(bool show)
    {
        newMessageIndicator.Active = show;
        arrow.Node.Active = !show;
    }
}
