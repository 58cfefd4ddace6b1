using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// The round button over every screen. A press opens the wheel of small games round it, another one closes that again. The
/// player can drag it, and it docks at the nearer edge: on each screen it stays where he has left it there.
/// </summary>
internal sealed class MiniGameControl : Component
{
    private const double GrowSeconds = 0.5, ShrinkSeconds = 0.2, MoveSeconds = 0.2, LandSeconds = 0.18, DockSlideSeconds = 0.12;

    // Its parts, filled in by the look: the button with all that moves with it, the dock, the panel with the games.
    internal Node floatingButton = null!, name = null!, shadow = null!, handIcon = null!;
    internal Picture graphics = null!;
    internal DragHandle handle = null!;
    internal DiceRoundBadge diceRoundBadge = null!;
    internal Node dock = null!, dockLight = null!;
    internal Node gamesPanel = null!, scrim = null!, games = null!, gameButtons = null!;

    private readonly Dictionary<string, Vector2> savedPositions = [];
    private string screen = "";
    private bool isOpen, isDragging;

    public bool IsCompact { get; init; }

    private bool IsLoggedIn => Host.Get<SessionData>().loggedIn;

    protected override void OnCreated()
    {
        (handle.DragStarted, handle.DragEnded) = (BeginDrag, EndDrag);
        diceRoundBadge.IsLauncherOpen = () => isOpen;
    }

    // By now all games have been added.
    protected override void OnStart()
    {
        GameInfo[] all = [.. Host.Get<GameRegistry>().WindowGames];
        for (int i = 0; i < all.Length; i++)
        {
            string id = all[i].Id;
            Node game = IsCompact ? CompactLauncherLook.Game(all[i], i) : LauncherLook.Game(all[i], i, all.Length);
            game.Get<Button>().Clicked = () =>
            {
                ClosePanel();
                Host.Get<GameRegistry>().OpenWindow(id);
            };
            gameButtons.Add(game);
        }
    }

    // ---- where it rests

    // The lobby keeps a place for it among its own buttons, unless it has made way for another screen.
    private string CurrentScreen => Host.GetLobby() is { BannerContainer: null } ? "over the lobby" : Host.Scenes.CurrentName;

    private Vector2 BasePosition => LauncherLook.GetBasePosition(screen, Host.Get<GameRegistry>().IsTable(screen));
    private Vector2 SavedPosition => savedPositions.GetValueOrDefault(screen, BasePosition);

    protected override void OnUpdate(double seconds)
    {
        // Nobody needs it at the gate, nor over the keys of a window.
        dock.Active = floatingButton.Active = (IsLoggedIn || Host.GetLobby() != null)
            && (isOpen || isDragging || !Host.Get<GameWindows>().IsReservedForSidePanel(floatingButton.CanvasPosition, floatingButton.Width / 2));
        if (CurrentScreen != screen)
        {
            screen = CurrentScreen;
            MoveToSavedPosition(MoveSeconds);
        }

        if (isDragging)
        {
            ShowDock(LauncherLook.FindNearestDock(floatingButton.CanvasPosition), 0);
        }
    }

    private void MoveToSavedPosition(double seconds, Action? onLanded = null)
    {
        if (isOpen || isDragging)
        {
            return;
        }

        bool docked = LauncherLook.IsDockPosition(SavedPosition);
        name.Active = !docked;
        floatingButton.ScaleTo(docked ? LauncherLook.DockedScale : 1, seconds);
        floatingButton.MoveOnCanvasTo(SavedPosition, seconds).With(Ease.CubicOut).Then(() => onLanded?.Invoke());
        if (docked)
        {
            ShowDock(SavedPosition, DockSlideSeconds);
        }
        else
        {
            HideDock();
        }
    }

    /// <summary>The plate slides out of the edge behind the button.</summary>
    private void ShowDock(Vector2 button, double seconds)
    {
        (Vector2 shown, Vector2 hidden, float side) = LauncherLook.GetDockPlatePositions(button);
        if (dock.Scale.X != side || MathF.Abs(dock.CanvasPosition.Y - shown.Y) > 1)
        {
            (dock.Scale, dock.CanvasPosition) = (new(side, 1), hidden);
        }

        dock.MoveOnCanvasTo(shown, seconds);
    }

    private void HideDock() => dock.MoveOnCanvasTo(LauncherLook.GetDockPlatePositions(dock.CanvasPosition).HiddenPosition, DockSlideSeconds);

    // ---- dragging

    private void BeginDrag()
    {
        isDragging = true; // it does not fly back from the middle of the wheel
        ClosePanel();
        floatingButton.ScaleTo(1.1f, MoveSeconds);
        name.Active = false;
        ShowDragEffects(true);
    }

    private void EndDrag()
    {
        isDragging = false;
        bool isBack = !LauncherLook.IsDockPosition(BasePosition) && Vector2.Distance(floatingButton.CanvasPosition, BasePosition) < floatingButton.Width; // among the lobby's buttons
        savedPositions[screen] = isBack ? BasePosition : LauncherLook.FindNearestDock(floatingButton.CanvasPosition);
        ShowDragEffects(false);
        MoveToSavedPosition(LandSeconds, () => Host.Get<SoundManager>().PlayUISound("button_click"));
    }

    /// <summary>A hand lifts it, and its next place shines.</summary>
    private void ShowDragEffects(bool visible) => shadow.Active = handIcon.Active = dockLight.Active = visible;

    // ---- the wheel of games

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
            Host.Get<ILogin>().showLogPanel("log");
        }
    }

    private void OpenPanel()
    {
        isOpen = true;
        name.Active = false;
        graphics.Name = "launcher/button-open";
        if (IsCompact)
        {
            CompactLauncherLook.PlaceNextTo(games, floatingButton.CanvasPosition);
            handle.IsLocked = true; // the panel grows out of it
        }
        else
        {
            HideDock();
            floatingButton.MoveOnCanvasTo(LauncherLook.OpenPosition, MoveSeconds);
            floatingButton.ScaleTo(LauncherLook.OpenScale, MoveSeconds);
        }

        (gamesPanel.Active, gamesPanel.InputLocked) = (true, false);
        scrim.FadeTo(1, IsCompact ? 0 : MoveSeconds);
        games.Scale = new(0.01f);
        games.ScaleTo(1, GrowSeconds).With(Ease.BackOut);
        UntilDisabled.Run(MakeWindows());
    }

    // While he chooses nothing moves.
    private IEnumerator<Wait> MakeWindows()
    {
        yield return GrowSeconds;
        while (isOpen && Host.Get<GameWindows>().PendingWindows.TryDequeue(out Action? make))
        {
            make();
            yield return Wait.NextFrame;
        }
    }

    public void ClosePanel()
    {
        if (!isOpen)
        {
            return;
        }

        isOpen = handle.IsLocked = false;
        graphics.Name = "launcher/button";
        MoveToSavedPosition(MoveSeconds);

        gamesPanel.InputLocked = true;
        scrim.FadeTo(0, IsCompact ? 0 : ShrinkSeconds);
        games.ScaleTo(0.01f, ShrinkSeconds).With(Ease.QuadIn).Then(HidePanel);
    }

    private void HidePanel() => gamesPanel.Active = false;
}
