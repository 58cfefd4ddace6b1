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
    public (string Icon, Action Clicked)[] CornerButtons { get; init; } = [];

    /// <summary>Where the dots stand that invite to drag it, if the picture has none.</summary>
    public float? DragDotsX { get; init; }

    /// <summary>How far below the window's middle it says something, where that would hide a name or a bet.</summary>
    public float ToastOffset { get; init; }
}

/// <summary>
/// The frame of a small game: title and round buttons; by any place that is free it can be dragged. Several are open at
/// once; the one that is pressed comes to the front. Over a card table all are small and leave the match in sight.
/// </summary>
public sealed partial class GameWindow : Component
{
    private const float CornerRadius = 34, ButtonRadius = 27;

    /// <summary>The width of its frame, and the corners inside of it.</summary>
    internal const float FrameWidth = 5, InnerCornerRadius = CornerRadius - FrameWidth;

    private Popup popup = null!;
    private Popup[] panels = [];
    private Node titlePlaque = null!;
    private DragHandle handle = null!;
    private bool isFrameVisible = true;

    public required MiniGame Game { get; init; }
    public required Node Window { get; init; }

    /// <summary>Where it stands while it is alone, on the canvas, y upward.</summary>
    public required Vector2 BasePosition { get; init; }

    public bool IsOpen => popup.IsOpen;
    private float ToastOffset { get; init; }

    /// <summary>Something beside the window needs a point of the canvas, or the window, which has made room for it.</summary>
    internal bool IsReservedForSidePanel(Vector2 point, float margin) => sidePanel != null && (sidePanel.Contains(point, margin) || Window.Contains(point, margin));

    /// <summary>Its place in the order of the open windows, from 0.</summary>
    internal int PlaceIndex { get; set; }

    // ---- the look

    public static Node Make(MiniGame game, WindowParts parts)
    {
        float width = parts.Box.Width;
        Node window = new("window", parts.Box,
            new DrawingView(new Surface(Palette.Night, CornerRadius) { Shadow = (20, 22, 0.7f) }),
            new Picture(parts.Picture),
            new InputBlocker());
        window.Add(new Node("free place", FillParent, new DragHandle { MovedNode = window }.AssignTo(out DragHandle handle)));
        if (parts.DragDotsX is { } x)
        {
            window.Add(new Node("dots", InParent(x, 30, 36, 9), new DrawingView(new DragDots())));
        }

        window.Add(parts.Parts);
        window.Add(new Node("plaque", InParent(width / 2 - 130, -35, 260, 62), new DrawingView(new TitlePlaque()), new TitleAutoWidth(),
            new Node("title", FillParent, new Label(parts.Title, TextStyles.WindowTitle.WithSize(32)) { MaxWidth = width - 460 })).AssignTo(out Node plaque));
        Box small = AroundPointInParent(0, 0, ButtonRadius); // they get their places with the window's size
        Node[] left = [.. parts.Panels.Where(static panel => panel.Icon.Length > 0).Select(panel => Ui.RoundButton(panel.Name + " button", small, panel.Icon, clicked: panel.Open))];
        Node[] right = [Ui.RoundButton("close", small, "x", ButtonColour.Red, game.Close, Key.Escape), .. parts.CornerButtons.Select(button => Ui.RoundButton(button.Icon, small, button.Icon, clicked: button.Clicked))];
        window.Add(left);
        window.Add(right);
        window.Add([.. parts.Panels.Select(panel => panel.Make(width, parts.Box.Height))]);

        Vector2 middle = parts.Box.Centre;
        Node beside = new("beside", FillParent); // no scrim of its own: all windows share one
        return new(game.Key, FillParent,
            new Popup { Scrim = beside, Window = window },
            new GameWindow { Game = game, Window = window, BasePosition = new(middle.X, Host.CanvasHeight - middle.Y), titlePlaque = plaque, handle = handle, leftButtons = left, rightButtons = right, ToastOffset = parts.ToastOffset },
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
        popup.NodeToBringToFront = Node;
        handle.DragStarted = () => isDragged = true;
        panels = [.. Window.FindAll<Popup>(includeHidden: true)];
        ArrangeButtons();
    }

    /// <summary>The player has a game before him, in its window or on a screen of its own: what begins by itself waits for that.</summary>
    public static bool IsVisible(Component game) => game.Host.Panes.IsVisible(game.Node.TryGet<GameWindow>()?.Window ?? game.Node);

    /// <summary>Chosen once more, a window comes back from where it was dragged off the canvas.</summary>
    public void Open()
    {
        if (IsOpen && isDragged && !IsFullyOnCanvas)
        {
            Host.Get<GameWindows>().RestorePosition(this);
        }

        popup.Open();
    }

    /// <summary>Closes it whatever the game says; players close it with <see cref="MiniGame.Close"/>.</summary>
    public void Close() => popup.Close();

    protected override void OnEnable() => Host.Get<GameWindows>().Place(this);

    protected override void OnDisable()
    {
        HideSidePanel(immediately: true);
        leaving?.Active = false; // its way out has ended with the window
    }

    /// <summary>A short word over the play field.</summary>
    public void ShowToast(string text, ToastKind kind = ToastKind.Info)
    {
        Toasts.Show(Window, kind, text, Window.Height / 2 + ToastOffset - 29);
        Window.Find("toast")!.Scale = new(IsSmall ? 1.25f : 1); // it can be read in a small window as well
    }

    protected override void OnUpdate(double seconds)
    {
        rightButtons[0].Get<Button>().LooksDisabled = Game.CannotLeaveReason.Length > 0; // it still answers then, and says why
        ShowFrame(!Array.Exists(panels, static panel => panel.Node.Active));
    }

    public bool ShowsPanel => !isFrameVisible;

    // A panel brings its own title and its own way back; those of the window would peep out behind it.
    private void ShowFrame(bool visible)
    {
        if (isFrameVisible != visible)
        {
            isFrameVisible = visible;
            foreach (Node part in (Node[])[titlePlaque, .. leftButtons, .. rightButtons])
            {
                part.AcceptsPointer = visible;
                part.TransparencyTo(visible ? 0 : 1, AnimationSeconds.WindowCloses);
            }
        }
    }

    // ---- something beside it: a keypad, a chooser of lines

    private const float Margin = 12, HiddenDistance = 300;
    private const double SlideSeconds = 0.22;
    private Node? sidePanel, leaving;
    private Vector2 previousPosition, shiftedPosition;
    private Tween? returnTween;

    /// <summary>Slides in a hidden child. The window gives way only as far as that needs: the hand stays over what it has pressed.</summary>
    public void ShowSidePanel(Node panel)
    {
        if (sidePanel == panel)
        {
            return;
        }

        HideSidePanel(immediately: true);
        sidePanel = panel;
        leaving = null;
        panel.StopTweens("leaving");
        panel.Active = panel.InputLocked = false;
        panel.Active = true;
        previousPosition = returnTween is { Done: false } ? previousPosition : Window.CanvasPosition;
        shiftedPosition = ArrangeSidePanel(panel, previousPosition, Window.Scale.X);
        (panel.Transparency, panel.DrawOffset) = (1, GetHiddenOffset(panel));
        panel.TransparencyTo(0, SlideSeconds);
        panel.OffsetTo(default, SlideSeconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(shiftedPosition, SlideSeconds).With(Ease.CubicOut);
    }

    /// <summary>Where the window stands when all of a part is seen. One beside it comes at the side with more room.</summary>
    private Vector2 ArrangeSidePanel(Node panel, Vector2 centre, float windowScale)
    {
        bool isOver = panel.Box.Centre.X > 0 && panel.Box.Centre.X < Window.Width, atLeft = centre.X > Host.CanvasWidth / 2;
        if (!isOver && atLeft != panel.Box.X < 0)
        {
            panel.Box = panel.Box with { X = Window.Width - panel.Box.X - panel.Width };
        }

        float x = centre.X + (panel.Box.Centre.X - Window.Width / 2) * windowScale, half = panel.Width * panel.Scale.X * windowScale / 2 + Margin;
        return centre with { X = centre.X + Math.Clamp(0, half - x, Host.CanvasWidth - half - x) };
    }

    private static Vector2 GetHiddenOffset(Node panel) => new(panel.Box.Centre.X < 0 ? -HiddenDistance : HiddenDistance, 0);

    public void HideSidePanel(bool immediately = false)
    {
        if (sidePanel is not { } part)
        {
            return;
        }

        sidePanel = null;
        if (immediately)
        {
            part.Active = false;
        }
        else
        {
            leaving = part;
            part.InputLocked = true;
            part.TransparencyTo(1, SlideSeconds);
            part.OffsetTo(GetHiddenOffset(part), SlideSeconds).With(Ease.CubicIn);
            part.Animate("leaving", 0, 1, SlideSeconds, static _ => { }).Then(() => part.Active = false);
        }

        if (Vector2.Distance(Window.CanvasPosition, shiftedPosition) < 1) // else the player has dragged it
        {
            returnTween = Window.MoveOnCanvasTo(previousPosition, immediately ? 0 : SlideSeconds).With(Ease.CubicOut);
        }
    }

    /// <summary>Two rows of five.</summary>
    private sealed record DragDots : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            for (int i = 0; i < 10; i++)
            {
                canvas.FillRoundRect(SKRect.Create(i % 5 * 9 - 2.4f, i / 5 * 9 - 2.4f, 4.8f, 4.8f), 2.4f, Palette.Rose);
            }
        }

        public override float Margin => 3;
    }
}
