using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// Where the windows of small games stand: one in the middle over the dimmed screen, two at its sides, so that none lies
/// hidden while it plays for money; and small beside what is played at a card table, which stays as it is.
/// </summary>
internal sealed class GameWindows : Component
{
    private const float LeftEdge = 12, MaxRightXOverTable = 1509, MaxRightXOverScreen = 1580; // left of what floats there
    private const float MaxTopY = Host.CanvasHeight - 112, MinRightWindowScale = 0.5f;
    private static readonly Vector2 CascadeOffset = new(24, -24);

    private readonly List<GameWindow> open = [];

    /// <summary>Windows that have not been made: the first of them take longer than a frame.</summary>
    public Queue<Action> PendingWindows { get; } = [];

    /// <summary>The player has a small game before him.</summary>
    public bool IsAnyOpen => open.Exists(static window => window.IsOpen);

    private bool usesTableLayout, isDimmed;

    public required Node Scrim { get; init; }

    private bool IsTableVisible => Host.Get<GameRegistry>().Table != null && PageBehind == null;

    // A page of the portal over which a game has been opened; it is dimmed like a screen.
    private Node? PageBehind => Node.Parent!.Children.LastOrDefault(page =>
        page.Active && page.TryGet<Pane>() is { AutoClose: AutoClose.WhenPlayerLeaves } && open.Exists(game => game.IsOpen && game.Node.Index > page.Index));

    /// <summary>A keypad or the like lies there, and nothing may float over it.</summary>
    public bool IsReservedForSidePanel(Vector2 point, float margin)
    {
        foreach (GameWindow window in open)
        {
            if (window.IsReservedForSidePanel(point, margin))
            {
                return true;
            }
        }

        return false;
    }

    protected override void OnUpdate(double seconds)
    {
        open.RemoveAll(static window => !window.IsActive); // one that is closing can be opened again
        MoveInFrontOf(PageBehind);
        SetDimmed(!IsTableVisible && IsAnyOpen);
        if (usesTableLayout != IsTableVisible)
        {
            usesTableLayout = IsTableVisible;
            open.ForEach(window => MoveWindow(window, AnimationSeconds.ScreenChange));
        }
    }

    private void MoveInFrontOf(Node? page)
    {
        int place = page == null ? 0 : page.Index + 1;
        if (Node.Index != place)
        {
            Node.Index = Node.Index < place ? place - 1 : place;
        }
    }

    private void SetDimmed(bool value)
    {
        if (isDimmed != value)
        {
            isDimmed = value;
            Scrim.Active = true;
            Scrim.TransparencyTo(value ? 0 : 1, AnimationSeconds.Scrim).Then(() => Scrim.Active = isDimmed);
        }
    }

    public void Place(GameWindow window)
    {
        usesTableLayout = IsTableVisible;
        open.RemoveAll(other => other == window || !other.IsActive);
        List<GameWindow> others = open.FindAll(static other => other.IsOpen); // not those on their way out
        window.PlaceIndex = Enumerable.Range(0, others.Count + 1).First(number => others.TrueForAll(other => other.PlaceIndex != number));
        if (window.PlaceIndex == 1 && others.Find(static other => other.PlaceIndex == 0) is { } first && first.Window.Width < window.Window.Width)
        {
            (first.PlaceIndex, window.PlaceIndex) = (1, 0); // at the right a wide one would hide the cards in the middle of a table
        }

        open.Add(window);
        MoveWindow(window, 0);
        foreach (GameWindow other in others)
        {
            if (other.IsAtAssignedPosition)
            {
                MoveWindow(other, AnimationSeconds.ScreenChange);
            }
        }
    }

    /// <summary>To the place that it was given.</summary>
    public void RestorePosition(GameWindow window) => MoveWindow(window, AnimationSeconds.ScreenChange);

    private void MoveWindow(GameWindow window, double seconds)
    {
        float size = GetScale(window);
        window.MoveTo(GetCentre(window, window.Window.Size * size / 2), size, seconds);
    }

    // The cards in the middle of a table stay in sight.
    private float GetScale(GameWindow window) =>
        !usesTableLayout ? 1 : window.PlaceIndex == 1 ? Math.Max(MinRightWindowScale, window.GetSmallScale(MaxRightXOverTable - ICardTable.CentreRight)) : window.GetSmallScale(ICardTable.CentreLeft - LeftEdge);

    // The wider one of two at the left, the other at the right, further ones a little beside the first or the middle.
    private Vector2 GetCentre(GameWindow window, Vector2 halfSize)
    {
        Vector2 aside = Math.Max(0, window.PlaceIndex - 1) * CascadeOffset;
        if (usesTableLayout)
        {
            float line = Host.CanvasHeight - (Host.Get<GameRegistry>().Table?.WindowsBottom ?? ICardTable.ButtonsTop);
            return aside + (window.PlaceIndex == 1
                ? new(MaxRightXOverTable - halfSize.X, line + halfSize.Y)
                : new(LeftEdge + halfSize.X, Math.Min(line + halfSize.Y, MaxTopY - halfSize.Y)));
        }

        bool isAlone = open.TrueForAll(other => other == window || !other.IsOpen);
        return isAlone ? window.BasePosition : window.PlaceIndex switch
        {
            0 => window.BasePosition with { X = LeftEdge + halfSize.X },
            1 => window.BasePosition with { X = MaxRightXOverScreen - halfSize.X },
            _ => window.BasePosition + aside,
        };
    }
}
