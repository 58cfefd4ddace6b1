using System.Numerics;
using SkiaSharp;

namespace Korval.MiniGames;

/// <summary>
/// The floating button for mini games, which is shown over every screen. A click opens the wheel of games around the button, and
/// another click closes the wheel. The player can drag the button to either edge. Its position is stored separately for each
/// screen.
/// </summary>
internal sealed class MiniGameControl : Component
{
    private const double GrowSeconds = 0.5, ShrinkSeconds = 0.2, MoveSeconds = 0.2, SnapSeconds = 0.18;

    private readonly bool isCompact;
    private readonly DockPlate dockPlate = new();
    private readonly Node floatingButton, gamesPanel, launcher, gameButtons;
    private Node name = null!, shadow = null!, handIcon = null!, scrim = null!;
    private Picture graphics = null!;
    private DragHandle dragHandle = null!;

    private readonly Dictionary<string, Vector2> savedPositions = [];
    private string screen = "";
    private bool isOpen, isDragging;

    // ---- creation

    private MiniGameControl(bool isCompact)
    {
        this.isCompact = isCompact;
        DiceRoundTimer? wheelTimer = null;
        launcher = isCompact
            ? CompactLauncherLook.MakeNode(out gameButtons)
            : LauncherLook.MakeWheel(out gameButtons, out wheelTimer);
        floatingButton = MakeFloatingButton(wheelTimer);
        gamesPanel = MakeGamesPanel();
    }

    /// <param name="isCompact">If true, the button opens a small panel with the games instead of the wheel of games.</param>
    public static Node MakeNode(bool isCompact)
    {
        MiniGameControl control = new(isCompact);
        return Ui.Group("mini games", Box.FillParent, control.dockPlate.Node, control.gamesPanel, control.floatingButton.Hidden())
            .With(control);
    }

    private Node MakeFloatingButton(DiceRoundTimer? wheelTimer)
    {
        Node button = Ui.Pressable("button", Box.FillParent, show, new PressableLook { Radius = 49, HoverRise = 3 },
            Ui.Picture("light", Box.AroundPointInParent(49, 49, 62), "launcher/ring").Hidden().AssignTo(out Node light),
            Ui.Picture("picture", Box.FillParent, "launcher/button").AssignTo(out graphics),
            new Node("focus", Box.FillParent, new FocusRingOverlay(49)));
        DiceRoundBadge badge = new() { WheelTimer = wheelTimer, Light = light, IsLauncherOpen = () => isOpen };
        button.Add(badge.MakeNodes());
        button.Add(badge);
        Surface shadowSurface = new(SKColors.Transparent, 99) { Glow = (Palette.Ink.Fade(0.6f), 10) };
        Node floating = Ui.Group("floating", Box.AroundPointOnCanvas(1639, 438, 49),
            Ui.Surface("shadow", Box.AroundPointInParent(49, 61, 42), shadowSurface).Hidden().AssignTo(out shadow),
            button.With(Ui.NamePlate("name", 49, 86, "Mini game").AssignTo(out name)),
            Ui.Picture("hand", Box.AroundPointInParent(82, 84, 38), "taixiu/hand-hold").Hidden().AssignTo(out handIcon));
        handIcon.Rotation = 34;
        dragHandle = new() { OtherNodeToMove = floating, StaysFullyVisible = true, DragStarted = BeginDrag, DragEnded = EndDrag };
        button.Add(dragHandle);
        return floating;
    }

    private Node MakeGamesPanel()
    {
        ColourFill scrimFill = new(isCompact ? Palette.Ink.Fade(0.58f) : Palette.Scrim);
        return Ui.Group("panel", Box.FillParent,
            new Node("scrim", Box.FillParent, scrimFill, new InputBlocker { Clicked = ClosePanel }).WithAlpha(0).AssignTo(out scrim),
            launcher,
            new Pane { AutoClose = AutoClose.WhenPlayerChangesScreen, CloseRequested = ClosePanel }).Hidden();
    }

    // All games have been added when this method runs.
    protected override void OnStart()
    {
        GameInfo[] windowGames = [.. Host.Get<GameRegistry>().WindowGames];
        for (int i = 0; i < windowGames.Length; i++)
        {
            string id = windowGames[i].Id;
            Node game = isCompact
                ? CompactLauncherLook.MakeGameButton(windowGames[i], i)
                : LauncherLook.MakeGameButton(windowGames[i], i, windowGames.Length);
            game.Get<Button>().Clicked = () =>
            {
                ClosePanel();
                Host.Get<GameRegistry>().OpenWindow(id);
            };
            gameButtons.Add(game);
        }
    }

    // ---- position

    // The lobby reserves a position for the button. While the lobby has slid away for another screen, the button has a different
    // position.
    private string CurrentScreen => Host.GetLobby() is { BannerContainer: null } ? "over the lobby" : Host.Scenes.CurrentName;

    private Vector2 BasePosition => LauncherLook.GetBasePosition(screen, Host.Get<GameRegistry>().IsTableScreen(screen));
    private Vector2 SavedPosition => savedPositions.GetValueOrDefault(screen, BasePosition);

    protected override void OnUpdate(double seconds)
    {
        // The button is hidden during the login, and if it would cover the side panel of a game window. A button that moves is visible.
        bool isAvailable = IsLoggedIn || Host.GetLobby() != null;
        bool isInUse = isOpen || isDragging;
        bool isVisible = isAvailable
            && (isInUse || !Host.Get<GameWindows>().IsPointReservedForSidePanel(SavedPosition, floatingButton.Width / 2));
        floatingButton.SetVisible(isVisible);
        dockPlate.Node.SetVisible(isVisible);
        if (CurrentScreen != screen)
        {
            screen = CurrentScreen;
            MoveToSavedPosition(MoveSeconds);
        }

        if (isDragging)
        {
            dockPlate.Show(DockPlate.GetNearestDockPosition(floatingButton.CanvasPosition), 0);
        }
    }

    private void MoveToSavedPosition(double seconds, Action? onArrived = null)
    {
        if (isOpen || isDragging)
        {
            return;
        }

        bool isDocked = DockPlate.IsDockPosition(SavedPosition);
        name.Active = !isDocked;
        floatingButton.ScaleTo(isDocked ? LauncherLook.DockedScale : 1, seconds);
        floatingButton.MoveOnCanvasTo(SavedPosition, seconds).With(Ease.CubicOut).Then(() => onArrived?.Invoke());
        if (isDocked)
        {
            dockPlate.Show(SavedPosition);
        }
        else
        {
            dockPlate.Hide();
        }
    }

    // ---- dragging

    private void BeginDrag()
    {
        isDragging = true; // set first, so that ClosePanel does not move the button back
        ClosePanel();
        floatingButton.ScaleTo(1.1f, MoveSeconds);
        name.Active = false;
        ShowDragEffects(true);
    }

    private void EndDrag()
    {
        isDragging = false;
        // Near its initial position in the lobby, the button returns there instead of docking.
        bool isNearBasePosition = !DockPlate.IsDockPosition(BasePosition)
            && Vector2.Distance(floatingButton.CanvasPosition, BasePosition) < floatingButton.Width;
        savedPositions[screen] = isNearBasePosition ? BasePosition : DockPlate.GetNearestDockPosition(floatingButton.CanvasPosition);
        ShowDragEffects(false);
        MoveToSavedPosition(SnapSeconds, () => Host.Get<SoundManager>().PlayUISound("button_click"));
    }

    /// <summary>Shows or hides a hand and a shadow at the button, and a light at the edge where it will dock.</summary>
    private void ShowDragEffects(bool visible)
    {
        shadow.Active = visible;
        handIcon.Active = visible;
        dockPlate.IsLit = visible;
    }

    // ---- wheel of games

    private bool IsLoggedIn => Host.Get<SessionData>().loggedIn;

    /// <summary>Called when the player clicks the button. Opens or closes the wheel.</summary>
    public void show()
    {
        if (isOpen)
        {
            ClosePanel();
        }
        else if (IsLoggedIn)
        {
            OpenPanel();
        }
        else
        {
            Host.Get<ILogin>().OpenLogin();
        }
    }

    private void OpenPanel()
    {
        isOpen = true;
        name.Active = false;
        graphics.Name = "launcher/button-open";
        if (isCompact)
        {
            CompactLauncherLook.PlaceNextToButton(launcher, floatingButton.CanvasPosition);
            dragHandle.IsLocked = true; // the panel is attached to the button
            Host.Input.BlockPresses(floatingButton, looksDisabled: false); // the second click of a double click would close the panel
        }
        else
        {
            dockPlate.Hide();
            floatingButton.MoveOnCanvasTo(LauncherLook.WheelCentre, MoveSeconds);
            floatingButton.ScaleTo(LauncherLook.ScaleInWheel, MoveSeconds);
        }

        gamesPanel.Active = true;
        gamesPanel.InputLocked = false;
        scrim.FadeTo(1, isCompact ? 0 : MoveSeconds);
        launcher.Scale = new(0.01f);
        launcher.ScaleTo(1, GrowSeconds).With(Ease.BackOut);
        UntilDisabled.Run(CreatePendingWindows());
    }

    // Creating a window can take longer than a frame. After the wheel has opened, nothing moves, so the player does not notice the
    // delay.
    private IEnumerator<Wait> CreatePendingWindows()
    {
        yield return GrowSeconds;
        while (isOpen && Host.Get<GameWindows>().PendingWindowCreators.TryDequeue(out Action? makeWindow))
        {
            makeWindow();
            yield return Wait.NextFrame;
        }
    }

    public void ClosePanel()
    {
        if (!isOpen)
        {
            return;
        }

        isOpen = dragHandle.IsLocked = false;
        graphics.Name = "launcher/button";
        MoveToSavedPosition(MoveSeconds);

        gamesPanel.InputLocked = true;
        scrim.FadeTo(0, isCompact ? 0 : ShrinkSeconds);
        launcher.ScaleTo(0.01f, ShrinkSeconds).With(Ease.QuadIn).Then(HidePanel);
    }

    private void HidePanel() => gamesPanel.Active = false;
}
