using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The parts of a game window that differ from game to game. Positions are relative to the top left corner of the window.</summary>
public sealed record WindowParts
{
    public required string Title { get; init; }

    /// <summary>The window's position on the canvas while no other window is open, and its size.</summary>
    public required Box Box { get; init; }
    public required string Picture { get; init; }

    /// <summary>The content of the window, from back to front.</summary>
    public required Node[] Content { get; init; }

    /// <summary>Panels such as guide and history. Each panel with an icon gets a round button at the top left.</summary>
    public GamePanel[] Panels { get; init; } = [];

    /// <summary>Additional round buttons at the top right, next to the close button.</summary>
    public (string Icon, Action Clicked)[] CornerButtons { get; init; } = [];

    /// <summary>The x coordinate of the dots that show where to drag the window. Null if the picture already contains them.</summary>
    public float? DragHandleDotsX { get; init; }

    /// <summary>
    /// The distance from the centre of the window down to the short messages that appear over it. Set a distance if the messages
    /// would otherwise cover a name or a bet.
    /// </summary>
    public float ToastOffset { get; init; }
}

/// <summary>
/// The window of a mini game, with a title and round buttons. The player can drag it by any free area. Several windows can be
/// open, and a click brings a window to the front. Over a card table all windows are small, so that the match stays visible.
/// </summary>
public sealed partial class GameWindow : Component
{
    private const float CornerRadius = 34, ButtonRadius = 27;

    /// <summary>The width of the frame, and the radius of the corners inside it.</summary>
    internal const float FrameWidth = 5, InnerCornerRadius = CornerRadius - FrameWidth;

    private Popup popup = null!;
    private Popup[] panels = [];
    private Node titlePlaque = null!;
    private DragHandle dragHandle = null!;
    private bool areTitleAndButtonsVisible = true;

    public required MiniGame Game { get; init; }
    public required Node Window { get; init; }

    /// <summary>The window's centre on the canvas while no other window is open. The y coordinate counts upwards.</summary>
    public required Vector2 BasePosition { get; init; }

    public bool IsOpen => popup.IsOpen;
    private float ToastOffset { get; init; }

    /// <summary>
    /// Whether a side panel is open and the given point lies on the panel or on the window. The floating button is
    /// hidden if it would cover them.
    /// </summary>
    internal bool IsPointReservedForSidePanel(Vector2 point, float margin) =>
        sidePanel != null && (sidePanel.Contains(point, margin) || Window.Contains(point, margin));

    /// <summary>
    /// Determines where the window is placed: 0 is on the left, 1 on the right, and higher numbers are slightly
    /// offset. Each open window has its own number.
    /// </summary>
    internal int ScreenPositionIndex { get; set; }

    // ---- creation

    public static Node MakeNode(MiniGame game, WindowParts parts)
    {
        float width = parts.Box.Width;
        Node window = new("window", parts.Box,
            new DrawingView(new Surface(Palette.Night, CornerRadius) { Shadow = (20, 22, 0.7f) }),
            new Picture(parts.Picture),
            new InputBlocker());
        window.Add(new Node("free place", FillParent, new DragHandle { OtherNodeToMove = window }.AssignTo(out DragHandle handle)));
        if (parts.DragHandleDotsX is { } x)
        {
            window.Add(new Node("dots", InParent(x, 30, 36, 9), new DrawingView(new DragHandleDots())));
        }

        window.Add(parts.Content);
        Label title = new(parts.Title, TextStyles.WindowTitle.WithSize(32)) { MaxWidth = width - 460 };
        Node plaque = new("plaque", InParent(width / 2 - 130, -35, 260, 62),
            new DrawingView(new TitlePlaque()),
            new TitleAutoWidth(),
            new Node("title", FillParent, title));
        window.Add(plaque);
        Box buttonBox = AroundPointInParent(0, 0, ButtonRadius); // ArrangeButtons sets the positions
        Node[] leftButtons = [.. parts.Panels
            .Where(static panel => panel.Icon.Length > 0)
            .Select(panel => Ui.RoundButton(panel.Name + " button", buttonBox, panel.Icon, clicked: panel.Open))];
        Node[] rightButtons =
        [
            Ui.RoundButton("close", buttonBox, "x", ButtonColour.Red, game.Close, Key.Escape),
            .. parts.CornerButtons.Select(button => Ui.RoundButton(button.Icon, buttonBox, button.Icon, clicked: button.Clicked)),
        ];
        window.Add(leftButtons);
        window.Add(rightButtons);
        window.Add([.. parts.Panels.Select(panel => panel.MakeNode(width, parts.Box.Height))]);

        Vector2 centre = parts.Box.Centre;
        Node emptyScrim = new("beside", FillParent); // no scrim of its own, because all windows share one
        GameWindow gameWindow = new()
        {
            Game = game,
            Window = window,
            BasePosition = new(centre.X, Host.CanvasHeight - centre.Y),
            ToastOffset = parts.ToastOffset,
            titlePlaque = plaque,
            dragHandle = handle,
            leftButtons = leftButtons,
            rightButtons = rightButtons,
        };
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

    // ---- opening and closing

    protected override void OnCreated()
    {
        popup = Node.Get<Popup>();
        popup.NodeToBringToFront = Node;
        dragHandle.DragStarted = () => hasBeenDragged = true;
        panels = [.. Window.FindAll<Popup>(includeHidden: true)];
        ArrangeButtons();
    }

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

    protected override void OnDisable()
    {
        HideSidePanel(immediately: true);
        closingSidePanel?.Active = false; // the tween that would hide the panel has stopped
    }

    /// <summary>Shows a short message over the game.</summary>
    public void ShowToast(string text, ToastKind kind = ToastKind.Info)
    {
        Toasts.Show(Window, kind, text, Window.Height / 2 + ToastOffset - 29);
        Window.Find("toast")!.Scale = new(IsSmall ? 1.25f : 1); // larger, to be readable in a small window
    }

    protected override void OnUpdate(double seconds)
    {
        // A click on the greyed out button still works and shows the reason.
        rightButtons[0].Get<Button>().LooksDisabled = Game.CannotLeaveReason.Length > 0;
        ShowTitleAndButtons(!Array.Exists(panels, static panel => panel.Node.Active));
    }

    public bool IsPanelOpen => !areTitleAndButtonsVisible;

    // An open panel has its own title and close button, so those of the window are hidden.
    private void ShowTitleAndButtons(bool visible)
    {
        if (areTitleAndButtonsVisible != visible)
        {
            areTitleAndButtonsVisible = visible;
            foreach (Node part in (Node[])[titlePlaque, .. leftButtons, .. rightButtons])
            {
                part.AcceptsPointer = visible;
                part.AnimateTransparency(visible ? 0 : 1, AnimationSeconds.CloseWindow);
            }
        }
    }

    // ---- side panel

    private const float Margin = 12, SidePanelSlideDistance = 300;
    private const double SlideSeconds = 0.22;
    private Node? sidePanel, closingSidePanel;
    private Vector2 positionBeforeSidePanel, positionNextToSidePanel;
    private Tween? returnTween;

    /// <summary>
    /// Opens a panel next to the window, such as a keypad. If the panel does not fit on the screen, the window moves just far enough.
    /// </summary>
    public void ShowSidePanel(Node panel)
    {
        if (sidePanel == panel)
        {
            return;
        }

        HideSidePanel(immediately: true);
        sidePanel = panel;
        closingSidePanel = null;
        panel.StopTweens("leaving");
        panel.Active = panel.InputLocked = false;
        panel.Active = true;
        positionBeforeSidePanel = returnTween is { Done: false } ? positionBeforeSidePanel : Window.CanvasPosition;
        positionNextToSidePanel = ArrangeSidePanel(panel, positionBeforeSidePanel, Window.Scale.X);
        panel.Transparency = 1;
        panel.DrawOffset = GetHiddenOffset(panel);
        panel.AnimateTransparency(0, SlideSeconds);
        panel.AnimateDrawOffset(default, SlideSeconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(positionNextToSidePanel, SlideSeconds).With(Ease.CubicOut);
    }

    /// <summary>Returns the window position at which the whole panel is on the canvas. Places the panel on the side with more space.</summary>
    private Vector2 ArrangeSidePanel(Node panel, Vector2 centre, float windowScale)
    {
        bool isOverWindow = panel.Box.Centre.X > 0 && panel.Box.Centre.X < Window.Width;
        bool opensAtLeft = centre.X > Host.CanvasWidth / 2;
        if (!isOverWindow && opensAtLeft != panel.Box.X < 0)
        {
            panel.Box = panel.Box with { X = Window.Width - panel.Box.X - panel.Width };
        }

        float x = centre.X + (panel.Box.Centre.X - Window.Width / 2) * windowScale;
        float halfWidth = panel.Width * panel.Scale.X * windowScale / 2 + Margin;
        return centre with { X = centre.X + Math.Clamp(0, halfWidth - x, Host.CanvasWidth - halfWidth - x) };
    }

    private static Vector2 GetHiddenOffset(Node panel) => new(panel.Box.Centre.X < 0 ? -SidePanelSlideDistance : SidePanelSlideDistance, 0);

    public void HideSidePanel(bool immediately = false)
    {
        if (sidePanel is not { } panel)
        {
            return;
        }

        sidePanel = null;
        if (immediately)
        {
            panel.Active = false;
        }
        else
        {
            closingSidePanel = panel;
            panel.InputLocked = true;
            panel.AnimateTransparency(1, SlideSeconds);
            panel.AnimateDrawOffset(GetHiddenOffset(panel), SlideSeconds).With(Ease.CubicIn);
            panel.Animate("leaving", 0, 1, SlideSeconds, static _ => { }).Then(() => panel.Active = false);
        }

        if (Vector2.Distance(Window.CanvasPosition, positionNextToSidePanel) < 1) // otherwise the player has dragged the window
        {
            returnTween = Window.MoveOnCanvasTo(positionBeforeSidePanel, immediately ? 0 : SlideSeconds).With(Ease.CubicOut);
        }
    }

    /// <summary>Two rows of five dots, where the player can drag the window.</summary>
    private sealed record DragHandleDots : Drawing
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
