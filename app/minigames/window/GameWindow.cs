using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>What a game puts into its window. Places inside count from the window's own corner.</summary>
public sealed record WindowParts
{
    public required string Title { get; init; }

    /// <summary>Where the window stands while it is alone, on the canvas.</summary>
    public required Box Box { get; init; }
    public required string Picture { get; init; }

    /// <summary>The play field, from back to front.</summary>
    public required Node[] Parts { get; init; }

    /// <summary>Guide, history, best wins: each that has an icon gets a round button at the upper left.</summary>
    public GamePanel[] Panels { get; init; } = [];

    /// <summary>Further round buttons at the upper right, beside the one that closes.</summary>
    public (string Icon, Action Clicked)[] Corner { get; init; } = [];

    /// <summary>Where the dots stand that invite to drag it, if the picture has none.</summary>
    public float? Dots { get; init; }

    /// <summary>How far below the window's middle it says something, where that would hide a name or a bet.</summary>
    public float SaysBelow { get; init; }
}

/// <summary>
/// The frame of a small game: title and round buttons; by any place that is free it can be dragged. Several are open at
/// once; the one that is pressed comes to the front. Over a card table all are small and leave the match in sight.
/// </summary>
public sealed partial class GameWindow : Component
{
    private const float Radius = 34, ButtonRadius = 27;

    /// <summary>The width of its frame, and the corners inside of it.</summary>
    internal const float Frame = 5, InnerRadius = Radius - Frame;

    private Popup popup = null!;
    private Popup[] panels = [];
    private Node plaque = null!;
    private DragHandle handle = null!;
    private bool framed = true;

    public required MiniGame Game { get; init; }
    public required Node Window { get; init; }

    /// <summary>Where it stands while it is alone, on the canvas, y upward.</summary>
    public required Vector2 Home { get; init; }

    public bool IsOpen => popup.IsOpen;
    private float SaysBelow { get; init; }

    /// <summary>Something beside the window needs a point of the canvas, or the window, which has made room for it.</summary>
    internal bool NeedsBeside(Vector2 at, float margin) => beside != null && (beside.Contains(at, margin) || Window.Contains(at, margin));

    /// <summary>Its place in the order of the open windows, from 0.</summary>
    internal int Number { get; set; }

    // ---- the look

    public static Node Make(MiniGame game, WindowParts parts)
    {
        float width = parts.Box.Width;
        Node window = new("window", parts.Box,
            new Skin(new Surface(Palette.Night, Radius) { Shadow = (20, 22, 0.7f) }),
            new Picture(parts.Picture),
            new Cover());
        window.Add(new Node("free place", All, new DragHandle { Moves = window }.Out(out DragHandle handle)));
        if (parts.Dots is { } x)
        {
            window.Add(new Node("dots", In(x, 30, 36, 9), new Skin(new HeadDots())));
        }

        window.Add(parts.Parts);
        window.Add(new Node("plaque", In(width / 2 - 130, -35, 260, 62), new Skin(new Plaque()), new PlaqueWidth(),
            new Node("title", All, new Label(parts.Title, Texts.WindowTitle.Sized(32)) { Maximum = width - 460 })).As(out Node plaque));
        Box small = InDisc(0, 0, ButtonRadius); // they get their places with the window's size
        Node[] left = [.. parts.Panels.Where(static panel => panel.Icon.Length > 0).Select(panel => Ui.RoundButton(panel.Name + " button", small, panel.Icon, clicked: panel.Open))];
        Node[] right = [Ui.RoundButton("close", small, "x", ButtonColour.Red, game.Close, Key.Escape), .. parts.Corner.Select(button => Ui.RoundButton(button.Icon, small, button.Icon, clicked: button.Clicked))];
        window.Add(left);
        window.Add(right);
        window.Add([.. parts.Panels.Select(panel => panel.Make(width, parts.Box.Height))]);

        Vector2 middle = parts.Box.Middle;
        Node beside = new("beside", All); // no scrim of its own: all windows share one
        return new(game.Key, All,
            new Popup { Scrim = beside, Window = window },
            new GameWindow { Game = game, Window = window, Home = new(middle.X, Host.CanvasHeight - middle.Y), plaque = plaque, handle = handle, left = left, right = right, SaysBelow = parts.SaysBelow },
            game,
            beside,
            window)
        {
            Active = false,
        };
    }

    // ---- opening and closing

    protected override void OnCreated()
    {
        popup = Node.Get<Popup>();
        popup.ComesToFront = Node;
        handle.Began = () => isDragged = true;
        panels = [.. Window.All<Popup>(hiddenToo: true)];
        PutButtons();
    }

    /// <summary>The player has a game before him, in its window or on a screen of its own: what begins by itself waits for that.</summary>
    public static bool IsSeen(Component game) => game.Host.Panes.IsSeen(game.Node.TryGet<GameWindow>()?.Window ?? game.Node);

    /// <summary>Chosen once more, a window comes back from where it was dragged off the canvas.</summary>
    public void Open()
    {
        if (IsOpen && isDragged && !IsWhole)
        {
            Host.Get<GameWindows>().PutBack(this);
        }

        popup.Open();
    }

    /// <summary>Closes it whatever the game says; players close it with <see cref="MiniGame.Close"/>.</summary>
    public void Close() => popup.Close();

    protected override void OnEnable() => Host.Get<GameWindows>().Place(this);

    protected override void OnDisable()
    {
        HideBeside(atOnce: true);
        leaving?.Active = false; // its way out has ended with the window
    }

    /// <summary>A short word over the play field.</summary>
    public void Say(string text, Toast kind = Toast.News)
    {
        Toasts.Show(Window, kind, text, Window.Height / 2 + SaysBelow - 29);
        Window.Find("toast")!.Scale = new(IsSmall ? 1.25f : 1); // it can be read in a small window as well
    }

    protected override void OnUpdate(double seconds)
    {
        right[0].Get<Button>().LooksOff = Game.StaysFor.Length > 0; // it still answers then, and says why
        ShowFrame(!Array.Exists(panels, static panel => panel.Node.Active));
    }

    public bool ShowsPanel => !framed;

    // A panel brings its own title and its own way back; those of the window would peep out behind it.
    private void ShowFrame(bool shows)
    {
        if (framed != shows)
        {
            framed = shows;
            foreach (Node part in (Node[])[plaque, .. left, .. right])
            {
                part.TakesHits = shows;
                part.VeilTo(shows ? 0 : 1, Motion.WindowCloses);
            }
        }
    }

    // ---- something beside it: a keypad, a chooser of lines

    private const float Margin = 12, ComesFrom = 300;
    private const double Slides = 0.22;
    private Node? beside, leaving;
    private Vector2 before, madeRoom;
    private Tween? wayBack;

    /// <summary>Slides in a hidden child. The window gives way only as far as that needs: the hand stays over what it has pressed.</summary>
    public void ShowBeside(Node part)
    {
        if (beside == part)
        {
            return;
        }

        HideBeside(atOnce: true);
        beside = part;
        leaving = null;
        part.StopTweens("leaving");
        part.Active = part.Locked = false;
        part.Active = true;
        before = wayBack is { Done: false } ? before : Window.CanvasPosition;
        madeRoom = RoomFor(part, before, Window.Scale.X);
        (part.Veil, part.Lift) = (1, Outwards(part));
        part.VeilTo(0, Slides);
        part.LiftTo(default, Slides).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(madeRoom, Slides).With(Ease.CubicOut);
    }

    /// <summary>Where the window stands when all of a part is seen. One beside it comes at the side with more room.</summary>
    private Vector2 RoomFor(Node part, Vector2 middle, float size)
    {
        bool isOver = part.Box.Middle.X > 0 && part.Box.Middle.X < Window.Width, atLeft = middle.X > Host.CanvasWidth / 2;
        if (!isOver && atLeft != part.Box.X < 0)
        {
            part.Box = part.Box with { X = Window.Width - part.Box.X - part.Width };
        }

        float x = middle.X + (part.Box.Middle.X - Window.Width / 2) * size, half = part.Width * part.Scale.X * size / 2 + Margin;
        return middle with { X = middle.X + Math.Clamp(0, half - x, Host.CanvasWidth - half - x) };
    }

    private static Vector2 Outwards(Node part) => new(part.Box.Middle.X < 0 ? -ComesFrom : ComesFrom, 0);

    public void HideBeside(bool atOnce = false)
    {
        if (beside is not { } part)
        {
            return;
        }

        beside = null;
        if (atOnce)
        {
            part.Active = false;
        }
        else
        {
            leaving = part;
            part.Locked = true;
            part.VeilTo(1, Slides);
            part.LiftTo(Outwards(part), Slides).With(Ease.CubicIn);
            part.Animate("leaving", 0, 1, Slides, static _ => { }).Then(() => part.Active = false);
        }

        if (Vector2.Distance(Window.CanvasPosition, madeRoom) < 1) // else the player has dragged it
        {
            wayBack = Window.MoveOnCanvasTo(before, atOnce ? 0 : Slides).With(Ease.CubicOut);
        }
    }

    /// <summary>Two rows of five.</summary>
    private sealed record HeadDots : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            for (int i = 0; i < 10; i++)
            {
                canvas.Round(SKRect.Create(i % 5 * 9 - 2.4f, i / 5 * 9 - 2.4f, 4.8f, 4.8f), 2.4f, Palette.Rose);
            }
        }

        public override float Margin => 3;
    }
}
