using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// The round button over every screen. A press opens the wheel of small games round it, another one closes that again. The
/// player can drag it, and it docks at the nearer edge: on each screen it stays where he has left it there.
/// </summary>
internal sealed class MiniGameControl : Component
{
    private const double Grows = 0.5, Shrinks = 0.2, Moves = 0.2, Lands = 0.18, DockSlides = 0.12;

    // Its parts, filled in by the look: the button with all that moves with it, the dock, the panel with the games.
    internal Node floating = null!, name = null!, shadow = null!, hand = null!;
    internal Picture graphics = null!;
    internal DragHandle handle = null!;
    internal HousePulse pulse = null!;
    internal Node dock = null!, dockLight = null!;
    internal Node gamesPanel = null!, scrim = null!, games = null!, places = null!;

    private readonly Dictionary<string, Vector2> docks = [];
    private string screen = "";
    private bool isOpen, isDragging;

    public bool Compact { get; init; }

    private bool IsLoggedIn => Host.Get<SessionData>().loggedIn;

    protected override void OnCreated()
    {
        (handle.Began, handle.Ended) = (BeginDrag, EndDrag);
        pulse.WheelIsOpen = () => isOpen;
    }

    // By now all games have been added.
    protected override void OnStart()
    {
        GameInfo[] all = [.. Host.Get<GameRegistry>().Windows];
        for (int i = 0; i < all.Length; i++)
        {
            string id = all[i].Id;
            Node game = Compact ? CompactLook.Game(all[i], i) : LauncherLook.Game(all[i], i, all.Length);
            game.Get<Button>().Clicked = () =>
            {
                ClosePanel();
                Host.Get<GameRegistry>().Open(id);
            };
            places.Add(game);
        }
    }

    // ---- where it rests

    // The lobby keeps a place for it among its own buttons, unless it has made way for another screen.
    private string ScreenNow => Host.Lobby() is { BannerPlace: null } ? "over the lobby" : Host.Scenes.Name;

    private Vector2 Home => LauncherLook.RestOn(screen, Host.Get<GameRegistry>().IsTable(screen));
    private Vector2 Rest => docks.GetValueOrDefault(screen, Home);

    protected override void OnUpdate(double seconds)
    {
        // Nobody needs it at the gate, nor over the keys of a window.
        dock.Active = floating.Active = (IsLoggedIn || Host.Lobby() != null)
            && (isOpen || isDragging || !Host.Get<GameWindows>().Need(floating.CanvasPosition, floating.Width / 2));
        if (ScreenNow != screen)
        {
            screen = ScreenNow;
            GoToRest(Moves);
        }

        if (isDragging)
        {
            ShowDock(LauncherLook.DockNear(floating.CanvasPosition), 0);
        }
    }

    private void GoToRest(double seconds, Action? landed = null)
    {
        if (isOpen || isDragging)
        {
            return;
        }

        bool docked = LauncherLook.IsDock(Rest);
        name.Active = !docked;
        floating.ScaleTo(docked ? LauncherLook.DockedScale : 1, seconds);
        floating.MoveOnCanvasTo(Rest, seconds).With(Ease.CubicOut).Then(() => landed?.Invoke());
        if (docked)
        {
            ShowDock(Rest, DockSlides);
        }
        else
        {
            HideDock();
        }
    }

    /// <summary>The plate slides out of the edge behind the button.</summary>
    private void ShowDock(Vector2 button, double seconds)
    {
        (Vector2 shown, Vector2 hidden, float side) = LauncherLook.PlateAt(button);
        if (dock.Scale.X != side || MathF.Abs(dock.CanvasPosition.Y - shown.Y) > 1)
        {
            (dock.Scale, dock.CanvasPosition) = (new(side, 1), hidden);
        }

        dock.MoveOnCanvasTo(shown, seconds);
    }

    private void HideDock() => dock.MoveOnCanvasTo(LauncherLook.PlateAt(dock.CanvasPosition).Hidden, DockSlides);

    // ---- dragging

    private void BeginDrag()
    {
        isDragging = true; // it does not fly back from the middle of the wheel
        ClosePanel();
        floating.ScaleTo(1.1f, Moves);
        name.Active = false;
        Hold(true);
    }

    private void EndDrag()
    {
        isDragging = false;
        bool isBack = !LauncherLook.IsDock(Home) && Vector2.Distance(floating.CanvasPosition, Home) < floating.Width; // among the lobby's buttons
        docks[screen] = isBack ? Home : LauncherLook.DockNear(floating.CanvasPosition);
        Hold(false);
        GoToRest(Lands, () => Host.Get<SoundManager>().PlayUISound("button_click"));
    }

    /// <summary>A hand lifts it, and its next place shines.</summary>
    private void Hold(bool holds) => shadow.Active = hand.Active = dockLight.Active = holds;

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
        if (Compact)
        {
            CompactLook.PutBeside(games, floating.CanvasPosition);
            handle.Held = true; // the panel grows out of it
        }
        else
        {
            HideDock();
            floating.MoveOnCanvasTo(LauncherLook.Centre, Moves);
            floating.ScaleTo(LauncherLook.OpenScale, Moves);
        }

        (gamesPanel.Active, gamesPanel.Locked) = (true, false);
        scrim.FadeTo(1, Compact ? 0 : Moves);
        games.Scale = new(0.01f);
        games.ScaleTo(1, Grows).With(Ease.BackOut);
        UntilDisabled.Run(MakeWindows());
    }

    // While he chooses nothing moves.
    private IEnumerator<Wait> MakeWindows()
    {
        yield return Grows;
        while (isOpen && Host.Get<GameWindows>().ToMake.TryDequeue(out Action? make))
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

        isOpen = handle.Held = false;
        graphics.Name = "launcher/button";
        GoToRest(Moves);

        gamesPanel.Locked = true;
        scrim.FadeTo(0, Compact ? 0 : Shrinks);
        games.ScaleTo(0.01f, Shrinks).With(Ease.QuadIn).Then(HidePanel);
    }

    private void HidePanel() => gamesPanel.Active = false;
}
