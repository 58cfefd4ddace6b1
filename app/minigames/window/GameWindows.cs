using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// Where the windows of small games stand: alone in the middle over the dimmed screen, or several and small beside what is
/// played at a card table, which stays as it is.
/// </summary>
internal sealed class GameWindows : Component
{
    private const float TableLine = Host.CanvasHeight - 557, Left = 12, Right = 1509, BelowBack = Host.CanvasHeight - 112;
    private static readonly Vector2 Next = new(24, -24);

    private readonly List<GameWindow> open = [];
    private bool atTable, dimmed;

    public required Node Scrim { get; init; }

    private bool IsTableThere => Host.Get<GameRegistry>().Table != null;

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
        open.RemoveAll(static window => !window.IsOn || !window.IsOpen);
        Dim(open.Count > 0 && !IsTableThere);
        if (atTable != IsTableThere)
        {
            atTable = IsTableThere;
            open.ForEach(window => window.Put(PlaceOf(window), atTable, Motion.ScreenChange));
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
        open.RemoveAll(other => other == window || !other.IsOn || !other.IsOpen);
        window.Number = Enumerable.Range(0, open.Count + 1).First(number => open.TrueForAll(other => other.Number != number));
        open.Add(window);
        window.Put(PlaceOf(window), atTable, 0);
    }

    // The first at the left, the second at the right, further ones a little beside the first.
    private Vector2 PlaceOf(GameWindow window)
    {
        if (!atTable)
        {
            return window.Home + window.Number * Next;
        }

        Vector2 half = window.SizeAt(small: true) / 2;
        Vector2 place = window.Number == 1 ? new(Right - half.X, TableLine + half.Y) : new(Left + half.X, Math.Min(TableLine + half.Y, BelowBack - half.Y));
        return place + Math.Max(0, window.Number - 1) * Next;
    }
}
