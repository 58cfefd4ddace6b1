using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// Where the windows of small games stand: one in the middle over the dimmed screen, two at its sides, so that none lies
/// hidden while it plays for money; and small beside what is played at a card table, which stays as it is.
/// </summary>
internal sealed class GameWindows : Component
{
    private const float Left = 12, TableRight = 1509, ScreenRight = 1580; // left of what floats there
    private const float BelowBack = Host.CanvasHeight - 112, LeastAtRight = 0.5f;
    private static readonly Vector2 Next = new(24, -24);

    private readonly List<GameWindow> open = [];

    /// <summary>Windows that have not been made: the first of them take longer than a frame.</summary>
    public Queue<Action> ToMake { get; } = [];

    /// <summary>The player has a small game before him.</summary>
    public bool AnyOpen => open.Exists(static window => window.IsOpen);

    private bool atTable, dimmed;

    public required Node Scrim { get; init; }

    private bool IsTableThere => Host.Get<GameRegistry>().Table != null && PageBehind == null;

    // A page of the portal over which a game has been opened; it is dimmed like a screen.
    private Node? PageBehind => Node.Parent!.Children.LastOrDefault(page =>
        page.Active && page.TryGet<Pane>() is { Stays: Stays.WithPlayer } && open.Exists(game => game.IsOpen && game.Node.Index > page.Index));

    /// <summary>A keypad or the like lies there, and nothing may float over it.</summary>
    public bool Need(Vector2 at, float margin)
    {
        foreach (GameWindow window in open)
        {
            if (window.NeedsBeside(at, margin))
            {
                return true;
            }
        }

        return false;
    }

    protected override void OnUpdate(double seconds)
    {
        open.RemoveAll(static window => !window.IsOn); // one that is closing can be opened again
        PutOver(PageBehind);
        Dim(!IsTableThere && AnyOpen);
        if (atTable != IsTableThere)
        {
            atTable = IsTableThere;
            open.ForEach(window => Put(window, Motion.ScreenChange));
        }
    }

    private void PutOver(Node? page)
    {
        int place = page == null ? 0 : page.Index + 1;
        if (Node.Index != place)
        {
            Node.Index = Node.Index < place ? place - 1 : place;
        }
    }

    private void Dim(bool dims)
    {
        if (dimmed != dims)
        {
            dimmed = dims;
            Scrim.Active = true;
            Scrim.VeilTo(dims ? 0 : 1, Motion.Scrim).Then(() => Scrim.Active = dimmed);
        }
    }

    public void Place(GameWindow window)
    {
        atTable = IsTableThere;
        open.RemoveAll(other => other == window || !other.IsOn);
        List<GameWindow> others = open.FindAll(static other => other.IsOpen); // not those on their way out
        window.Number = Enumerable.Range(0, others.Count + 1).First(number => others.TrueForAll(other => other.Number != number));
        if (window.Number == 1 && others.Find(static other => other.Number == 0) is { } first && first.Window.Width < window.Window.Width)
        {
            (first.Number, window.Number) = (1, 0); // at the right a wide one would hide the cards in the middle of a table
        }

        open.Add(window);
        Put(window, 0);
        foreach (GameWindow other in others)
        {
            if (other.IsWherePut)
            {
                Put(other, Motion.ScreenChange);
            }
        }
    }

    /// <summary>To the place that it was given.</summary>
    public void PutBack(GameWindow window) => Put(window, Motion.ScreenChange);

    private void Put(GameWindow window, double seconds)
    {
        float size = SizeOf(window);
        window.Put(PlaceOf(window, window.Window.Size * size / 2), size, seconds);
    }

    // The cards in the middle of a table stay in sight.
    private float SizeOf(GameWindow window) =>
        !atTable ? 1 : window.Number == 1 ? Math.Max(LeastAtRight, window.ScaleIn(TableRight - ICardTable.MiddleTo)) : window.ScaleIn(ICardTable.MiddleFrom - Left);

    // The wider one of two at the left, the other at the right, further ones a little beside the first or the middle.
    private Vector2 PlaceOf(GameWindow window, Vector2 half)
    {
        Vector2 aside = Math.Max(0, window.Number - 1) * Next;
        if (atTable)
        {
            float line = Host.CanvasHeight - (Host.Get<GameRegistry>().Table?.WindowsEnd ?? ICardTable.ButtonsFrom);
            return aside + (window.Number == 1
                ? new(TableRight - half.X, line + half.Y)
                : new(Left + half.X, Math.Min(line + half.Y, BelowBack - half.Y)));
        }

        bool isAlone = open.TrueForAll(other => other == window || !other.IsOpen);
        return isAlone ? window.Home : window.Number switch
        {
            0 => window.Home with { X = Left + half.X },
            1 => window.Home with { X = ScreenRight - half.X },
            _ => window.Home + aside,
        };
    }
}
