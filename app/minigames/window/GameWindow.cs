using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// The window of a mini game, with a title and round buttons. The player can drag it by any free area. Several windows can be
/// open, and a click brings a window to the front. Over a card table all windows are small, so that the match stays visible: at most
/// five eighths of their size. Their buttons and texts shrink less, so that they stay readable.
/// </summary>
public sealed class GameWindow : Component
{
    private const float CornerRadius = 34, MaxScaleOverTable = 0.625f, MinTextSize = 15;

    /// <summary>The width of the frame, and the radius of the corners inside it.</summary>
    internal const float FrameWidth = 5, InnerCornerRadius = CornerRadius - FrameWidth;

    private readonly WindowHeader header;
    private readonly SidePanelDock sidePanel;
    private readonly float toastOffset;
    private readonly Dictionary<Label, float> originalFontSizes = [];
    private Popup popup = null!;
    private Popup[] panels = [];
    private Vector2 assignedPosition;
    private float scale = 1;
    private bool hasBeenDragged;

    private GameWindow(MiniGame game, WindowParts parts, Node window, WindowHeader header)
    {
        Game = game;
        Window = window;
        Vector2 centre = parts.Box.Centre;
        BasePosition = new(centre.X, Host.CanvasHeight - centre.Y);
        toastOffset = parts.ToastOffset;
        this.header = header;
        sidePanel = new(window);
    }

    public MiniGame Game { get; }
    public Node Window { get; }

    /// <summary>The window's centre on the canvas while no other window is open. The y coordinate counts upwards.</summary>
    public Vector2 BasePosition { get; }

    public bool IsOpen => popup.IsOpen;

    // ---- creation

    public static Node MakeNode(MiniGame game, WindowParts parts)
    {
        Node window = new("window", parts.Box,
            new DrawingView(new Surface(Palette.Night, CornerRadius) { Shadow = (20, 22, 0.7f) }),
            new Picture(parts.Picture),
            new InputBlocker());
        WindowHeader header = new(parts, game.Close);
        GameWindow gameWindow = new(game, parts, window, header);
        DragHandle dragHandle = new() { OtherNodeToMove = window, DragStarted = () => gameWindow.hasBeenDragged = true };
        window.Add(new Node("free place", FillParent, dragHandle));
        if (parts.DragHandleDotsX is { } x)
        {
            window.Add(new Node("dots", InParent(x, 30, 36, 9), new DrawingView(new DragHandleDots())));
        }

        window.Add(parts.Content);
        window.Add(header.Nodes);
        window.Add([.. parts.Panels.Select(panel => panel.MakeNode(parts.Box.Width, parts.Box.Height))]);

        Node emptyScrim = new("beside", FillParent); // no scrim of its own, because all windows share one
        return new(game.Key, FillParent,
            new Popup { Scrim = emptyScrim, Window = window },
            gameWindow,
            game,
            emptyScrim,
            window)
        {
            Active = false,
        };
    }

    protected override void OnCreated()
    {
        popup = Node.Get<Popup>();
        popup.NodeToBringToFront = Node;
        panels = [.. Window.FindAll<Popup>(includeHidden: true)];
        header.Arrange(scale);
    }

    // ---- opening and closing

    /// <summary>
    /// Whether the player can see a game, in its window or on its own screen. Games start nothing by themselves while they are not visible.
    /// </summary>
    public static bool IsVisible(Component game) => game.Host.Panes.IsVisible(game.Node.TryGet<GameWindow>()?.Window ?? game.Node);

    /// <summary>Opens the window. If it is already open but was dragged partly off the canvas, it moves back.</summary>
    public void Open()
    {
        if (IsOpen && hasBeenDragged && !IsFullyOnCanvas)
        {
            Host.Get<GameWindows>().RestorePosition(this);
        }

        popup.Open();
    }

    /// <summary>Closes the window even if the game is busy. The close button calls <see cref="MiniGame.Close"/> instead.</summary>
    public void Close() => popup.Close();

    protected override void OnEnable() => Host.Get<GameWindows>().PlaceWindow(this);

    protected override void OnDisable() => sidePanel.OnWindowClosed();

    protected override void OnUpdate(double seconds)
    {
        // A click on the greyed out button still works and shows the reason.
        header.CloseButton.LooksDisabled = Game.CannotLeaveReason.Length > 0;

        // An open panel has its own title and close button.
        header.IsVisible = !Array.Exists(panels, static panel => panel.Node.Active);
    }

    // ---- panels and messages

    public bool IsPanelOpen => !header.IsVisible;

    /// <summary>Opens a panel next to the window, such as a keypad.</summary>
    public void ShowSidePanel(Node panel) => sidePanel.Open(panel);

    public void HideSidePanel() => sidePanel.Close();

    /// <summary>Whether a side panel is open and the floating button would cover the panel or the window.</summary>
    internal bool IsPointReservedForSidePanel(Vector2 point, float margin) => sidePanel.Covers(point, margin);

    /// <summary>Shows a short message over the game.</summary>
    public void ShowToast(string text, ToastKind kind)
    {
        Toasts.Show(Window, kind, text, Window.Height / 2 + toastOffset - 29);
        Node toast = Window.Find("toast")!;
        float minScale = MinTextSize / (toast.Get<Label>("text").FontSize * scale);
        toast.Scale = new(IsSmall ? Math.Max(1.25f, minScale) : 1); // larger, to be readable in a small window
    }

    // ---- position and scale

    /// <summary>
    /// Determines where the window is placed: 0 is on the left, 1 on the right, and higher numbers are slightly
    /// offset. Each open window has its own number.
    /// </summary>
    internal int ScreenPositionIndex { get; set; }

    /// <summary>
    /// Whether the window is at its assigned position. False if the player has dragged the window, or if it has moved
    /// to make room for a side panel.
    /// </summary>
    internal bool IsAtAssignedPosition =>
        !hasBeenDragged && (!sidePanel.IsOpen || Vector2.Distance(Window.CanvasPosition, assignedPosition) < 1);

    private bool IsFullyOnCanvas =>
        Window.ToCanvasPoint(default) is { X: >= 0, Y: <= Host.CanvasHeight }
        && Window.ToCanvasPoint(Window.Size) is { X: <= Host.CanvasWidth, Y: >= 0 };

    /// <summary>Raised when the window moves to a new assigned position, with the duration of the movement in seconds.</summary>
    public Signal<double> AssignedPositionChanged { get; } = new();

    public bool IsSmall => scale < 1;

    /// <summary>Returns the scale for a window over a card table, given the available width.</summary>
    internal float GetScaleOverTable(float availableWidth) => Math.Min(MaxScaleOverTable, availableWidth / Window.Width);

    /// <summary>Moves the window to an assigned position and gives it a new scale.</summary>
    internal void MoveTo(Vector2 centre, float newScale, double seconds)
    {
        assignedPosition = centre;
        hasBeenDragged = false;
        if (scale != newScale)
        {
            scale = newScale;
            AdaptContentToScale();
        }

        Window.ScaleTo(scale, seconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(sidePanel.AdaptWindowPosition(centre, scale), seconds).With(Ease.CubicOut);
        AssignedPositionChanged.Raise(seconds);
    }

    private void AdaptContentToScale()
    {
        header.Arrange(scale);
        foreach (Popup panel in panels)
        {
            panel.Node.Find("close")!.Scale = new(WindowHeader.GetButtonScale(scale));
        }

        AdjustFontSizes(Window);
        foreach (SmallWindowChange change in Window.FindAll<SmallWindowChange>(includeHidden: true))
        {
            change.Apply(IsSmall);
        }
    }

    /// <summary>Enlarges texts that would be too small to read in a small window. Must also be called for nodes that are added later.</summary>
    internal void AdjustFontSizes(Node parent)
    {
        IEnumerable<Label> labels = parent.FindAll<Label>(includeHidden: true)
            .Where(label => label.Node.FindUpwards<SmallWindowZoom>() == null && !header.IsTitle(label));
        foreach (Label label in labels)
        {
            float originalSize = originalFontSizes.Remove(label, out float storedSize) ? storedSize : label.FontSize;
            float size = IsSmall ? Math.Max(originalSize, MinTextSize / scale) : originalSize;
            if (size != originalSize)
            {
                originalFontSizes[label] = originalSize;
            }

            if (label.FontSize != size)
            {
                label.FontSize = size;
            }
        }
    }

    /// <summary>Two rows of five dots, where the player can drag the window.</summary>
    private sealed record DragHandleDots : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            for (int i = 0; i < 10; i++)
            {
                canvas.FillRoundRect(SKRect.Create(i % 5 * 9 - 2.4f, i / 5 * 9 - 2.4f, 4.8f, 4.8f), 2.4f, Palette.Rose);
            }
        }

        public override float Margin => 3;
    }
}
