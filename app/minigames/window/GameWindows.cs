using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// Arranges the windows of mini games. A single window is centred over the dimmed screen. Two windows stand side by side, so that
/// the player can follow both games. Over a card table, windows are small and the table is not dimmed.
/// </summary>
internal sealed class GameWindows : Component
{
    // The right edges leave space for the floating buttons.
    private const float LeftEdge = 12, RightEdgeOverTable = 1509, RightEdgeOverOtherScreens = 1580;
    private const float TopEdge = Host.CanvasHeight - 112, ReadableScale = 0.5f;

    // A window on the right can cover a part of the last card in the centre of a table, but not its rank.
    private const float MaxCardOverlap = 84;
    private static readonly Vector2 CascadeOffset = new(24, -24);

    private readonly List<GameWindow> openWindows = [];

    /// <summary>
    /// Functions that create the windows that do not exist yet. While the wheel of games is open, one function is
    /// called per frame, because creating a window takes long.
    /// </summary>
    public Queue<Action> PendingWindowCreators { get; } = [];

    /// <summary>Whether the window of any mini game is open.</summary>
    public bool IsAnyOpen => openWindows.Exists(static window => window.IsOpen);

    private bool usesTableLayout, isDimmed;

    public required Node Scrim { get; init; }

    private bool IsTableVisible => Host.Get<GameRegistry>().Table != null && PageBehindWindows == null;

    // The topmost page of the portal that lies behind an open game window, or null. Such a page is dimmed, even at a card table.
    private Node? PageBehindWindows => Node.Parent!.Children.LastOrDefault(page =>
        page.Active
        && page.TryGet<Pane>() is { AutoClose: AutoClose.WhenPlayerChangesScreen }
        && openWindows.Exists(game => game.IsOpen && game.Node.SiblingIndex > page.SiblingIndex));

    /// <summary>Whether the point lies on a window with an open side panel, such as a keypad, or on the panel itself.</summary>
    public bool IsPointReservedForSidePanel(Vector2 point, float margin) =>
        openWindows.Exists(window => window.IsPointReservedForSidePanel(point, margin));

    protected override void OnUpdate(double seconds)
    {
        openWindows.RemoveAll(static window => !window.IsActive); // a closing window stays in the list, because it can be opened again
        MoveInFrontOf(PageBehindWindows);
        SetDimmed(!IsTableVisible && IsAnyOpen);
        if (usesTableLayout != IsTableVisible)
        {
            usesTableLayout = IsTableVisible;
            openWindows.ForEach(window => MoveToAssignedPosition(window, AnimationSeconds.ChangeScreen));
        }
    }

    private void MoveInFrontOf(Node? page)
    {
        int index = page == null ? 0 : page.SiblingIndex + 1;
        if (Node.SiblingIndex != index)
        {
            Node.SiblingIndex = Node.SiblingIndex < index ? index - 1 : index;
        }
    }

    private void SetDimmed(bool value)
    {
        if (isDimmed != value)
        {
            isDimmed = value;
            Scrim.Active = true;
            Scrim.AnimateTransparency(value ? 0 : 1, AnimationSeconds.FadeScrim).Then(() => Scrim.Active = isDimmed);
        }
    }

    public void PlaceWindow(GameWindow window)
    {
        usesTableLayout = IsTableVisible;
        openWindows.RemoveAll(other => other == window || !other.IsActive);
        List<GameWindow> others = openWindows.FindAll(static other => other.IsOpen); // windows that are closing do not count
        window.ScreenPositionIndex = Enumerable.Range(0, others.Count + 1)
            .First(index => others.TrueForAll(other => other.ScreenPositionIndex != index));
        GameWindow? leftWindow = others.Find(static other => other.ScreenPositionIndex == 0);
        if (window.ScreenPositionIndex == 1 && leftWindow != null && leftWindow.Window.Width < window.Window.Width)
        {
            // Over a table, there is less space on the right.
            leftWindow.ScreenPositionIndex = 1;
            window.ScreenPositionIndex = 0;
        }

        openWindows.Add(window);
        MoveToAssignedPosition(window, 0);
        foreach (GameWindow other in others)
        {
            if (other.IsAtAssignedPosition)
            {
                MoveToAssignedPosition(other, AnimationSeconds.ChangeScreen);
            }
        }
    }

    /// <summary>Moves a window back to its assigned position.</summary>
    public void RestorePosition(GameWindow window) => MoveToAssignedPosition(window, AnimationSeconds.ChangeScreen);

    private void MoveToAssignedPosition(GameWindow window, double seconds)
    {
        float scale = GetScale(window);
        window.MoveTo(GetAssignedPosition(window, window.Window.Size * scale / 2), scale, seconds);
    }

    // Over a table, windows are scaled so that they do not cover the cards in the centre.
    private float GetScale(GameWindow window)
    {
        if (!usesTableLayout)
        {
            return 1;
        }

        if (window.ScreenPositionIndex != 1)
        {
            return window.GetScaleOverTable(ICardTable.CentreAreaLeft - LeftEdge);
        }

        const float AvailableWidth = RightEdgeOverTable - ICardTable.CentreAreaRight;
        float minScale = Math.Min(ReadableScale, window.GetScaleOverTable(AvailableWidth + MaxCardOverlap));
        return Math.Max(minScale, window.GetScaleOverTable(AvailableWidth));
    }

    // The first window stands on the left, the second on the right. Further windows are slightly offset from the first or from the centre.
    private Vector2 GetAssignedPosition(GameWindow window, Vector2 halfSize)
    {
        Vector2 cascadeOffset = Math.Max(0, window.ScreenPositionIndex - 1) * CascadeOffset;
        if (usesTableLayout)
        {
            float bottomY = Host.CanvasHeight - (Host.Get<GameRegistry>().Table?.MaxWindowBottom ?? ICardTable.ButtonsTop);
            return cascadeOffset + (window.ScreenPositionIndex == 1
                ? new(RightEdgeOverTable - halfSize.X, bottomY + halfSize.Y)
                : new(LeftEdge + halfSize.X, Math.Min(bottomY + halfSize.Y, TopEdge - halfSize.Y)));
        }

        bool isAlone = openWindows.TrueForAll(other => other == window || !other.IsOpen);
        return isAlone ? window.BasePosition : window.ScreenPositionIndex switch
        {
            0 => window.BasePosition with { X = LeftEdge + halfSize.X },
            1 => window.BasePosition with { X = RightEdgeOverOtherScreens - halfSize.X },
            _ => window.BasePosition + cascadeOffset,
        };
    }
}
