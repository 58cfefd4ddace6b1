using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// The floating button for mini games, which is shown over every screen. A click opens the wheel of games around the button, and
/// another click closes the wheel. The player can drag the button to either edge. Its position is stored separately for each
/// screen.
/// </summary>
internal sealed class MiniGameControl : Component
{
    private const double GrowSeconds = 0.5, ShrinkSeconds = 0.2, MoveSeconds = 0.2, SnapSeconds = 0.18, DockSlideSeconds = 0.12;

    // Set by LauncherLook.
    internal Node floatingButton = null!, name = null!, shadow = null!, handIcon = null!;
    internal Picture graphics = null!;
    internal DragHandle dragHandle = null!;
    internal DiceRoundBadge diceRoundBadge = null!;
    internal Node dockPlate = null!, dockLight = null!;
    internal Node gamesPanel = null!, scrim = null!, launcher = null!, gameButtons = null!;

    private readonly Dictionary<string, Vector2> savedPositions = [];
    private string screen = "";
    private bool isOpen, isDragging;

    public bool IsCompact { get; init; }

    private bool IsLoggedIn => Host.Get<SessionData>().loggedIn;

    protected override void OnCreated()
    {
        dragHandle.DragStarted = BeginDrag;
        dragHandle.DragEnded = EndDrag;
        diceRoundBadge.IsLauncherOpen = () => isOpen;
    }

    // All games have been added when this method runs.
    protected override void OnStart()
    {
        GameInfo[] windowGames = [.. Host.Get<GameRegistry>().WindowGames];
        for (int i = 0; i < windowGames.Length; i++)
        {
            string id = windowGames[i].Id;
            Node game = IsCompact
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
        // The button is hidden during the login, and where it would cover the side panel of a game window.
        bool isAvailable = IsLoggedIn || Host.GetLobby() != null;
        bool isInUse = isOpen || isDragging;
        bool isVisible = isAvailable
            && (isInUse || !Host.Get<GameWindows>().IsPointReservedForSidePanel(floatingButton.CanvasPosition, floatingButton.Width / 2));
        floatingButton.Active = isVisible;
        dockPlate.Active = isVisible;
        if (CurrentScreen != screen)
        {
            screen = CurrentScreen;
            MoveToSavedPosition(MoveSeconds);
        }

        if (isDragging)
        {
            ShowDockPlate(LauncherLook.GetNearestDockPosition(floatingButton.CanvasPosition), 0);
        }
    }

    private void MoveToSavedPosition(double seconds, Action? onArrived = null)
    {
        if (isOpen || isDragging)
        {
            return;
        }

        bool isDocked = LauncherLook.IsDockPosition(SavedPosition);
        name.Active = !isDocked;
        floatingButton.ScaleTo(isDocked ? LauncherLook.DockedScale : 1, seconds);
        floatingButton.MoveOnCanvasTo(SavedPosition, seconds).With(Ease.CubicOut).Then(() => onArrived?.Invoke());
        if (isDocked)
        {
            ShowDockPlate(SavedPosition, DockSlideSeconds);
        }
        else
        {
            HideDockPlate();
        }
    }

    /// <summary>Slides the plate behind the button into view, from the edge of the canvas.</summary>
    private void ShowDockPlate(Vector2 buttonPosition, double seconds)
    {
        (Vector2 shownPosition, Vector2 hiddenPosition, float scaleX) = LauncherLook.GetDockPlatePositions(buttonPosition);
        if (dockPlate.Scale.X != scaleX || MathF.Abs(dockPlate.CanvasPosition.Y - shownPosition.Y) > 1)
        {
            dockPlate.Scale = new(scaleX, 1);
            dockPlate.CanvasPosition = hiddenPosition;
        }

        dockPlate.MoveOnCanvasTo(shownPosition, seconds);
    }

    private void HideDockPlate() =>
        dockPlate.MoveOnCanvasTo(LauncherLook.GetDockPlatePositions(dockPlate.CanvasPosition).HiddenPosition, DockSlideSeconds);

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
        bool isNearBasePosition = !LauncherLook.IsDockPosition(BasePosition)
            && Vector2.Distance(floatingButton.CanvasPosition, BasePosition) < floatingButton.Width;
        savedPositions[screen] = isNearBasePosition ? BasePosition : LauncherLook.GetNearestDockPosition(floatingButton.CanvasPosition);
        ShowDragEffects(false);
        MoveToSavedPosition(SnapSeconds, () => Host.Get<SoundManager>().PlayUISound("button_click"));
    }

    /// <summary>Shows or hides a hand and a shadow at the button, and a light at the edge where it will dock.</summary>
    private void ShowDragEffects(bool visible) => shadow.Active = handIcon.Active = dockLight.Active = visible;

    // ---- wheel of games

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
        if (IsCompact)
        {
            CompactLauncherLook.PlaceNextToButton(launcher, floatingButton.CanvasPosition);
            dragHandle.IsLocked = true; // the panel is attached to the button
        }
        else
        {
            HideDockPlate();
            floatingButton.MoveOnCanvasTo(LauncherLook.WheelCentre, MoveSeconds);
            floatingButton.ScaleTo(LauncherLook.ScaleInWheel, MoveSeconds);
        }

        gamesPanel.Active = true;
        gamesPanel.InputLocked = false;
        scrim.FadeTo(1, IsCompact ? 0 : MoveSeconds);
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
        scrim.FadeTo(0, IsCompact ? 0 : ShrinkSeconds);
        launcher.ScaleTo(0.01f, ShrinkSeconds).With(Ease.QuadIn).Then(HidePanel);
    }

    private void HidePanel() => gamesPanel.Active = false;
}
