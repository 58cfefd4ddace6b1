using System.Numerics;

namespace Korval.MiniGames;

/// <summary>
/// The round button over every screen. A press opens the wheel of small games round it, another one closes that again. The
/// player can drag it, and it docks at the nearer edge: on each screen it stays where he has left it there.
/// </summary>
internal sealed class MiniGameControl : Component
{
    private const double Grows = 0.5, Shrinks = 0.2, Moves = 0.2, Lands = 0.18, DockSlides = 0.12;

    private readonly Dictionary<string, Vector2> docks = [];
    private DragHandle handle = null!;
    private string screen = "";
    private bool isOpen, isDragging;

    /// <summary>The button with all that moves with it.</summary>
    public required Node Floating { get; init; }
    public required Picture graphics { get; init; }
    public required Node gamesPanel { get; init; }
    public required Node Dock { get; init; }
    public required HousePulse Pulse { get; init; }
    public bool Compact { get; init; }

    private Node Games => gamesPanel.Find("games")!;
    private bool IsLoggedIn => Host.Get<SessionData>().loggedIn;

    protected override void OnCreated()
    {
        Floating.Get<Button>("button").Clicked = show;
        handle = Floating.Get<DragHandle>("button");
        (handle.Began, handle.Ended) = (BeginDrag, EndDrag);
        Pulse.WheelIsOpen = () => isOpen;
        gamesPanel.Get<Cover>("scrim").Clicked = gamesPanel.Get<Pane>().Closes = ClosePanel;
    }

    // By now all games have been added.
    protected override void OnStart()
    {
        GameInfo[] games = [.. Host.Get<GameRegistry>().Windows];
        for (int i = 0; i < games.Length; i++)
        {
            string id = games[i].Id;
            Node game = Compact ? CompactLook.Game(games[i], i) : LauncherLook.Game(games[i], i, games.Length);
            game.Get<Button>().Clicked = () =>
            {
                ClosePanel();
                Host.Get<GameRegistry>().Open(id);
            };
            Games.Find("places")!.Add(game);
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
        Dock.Active = Floating.Active = (IsLoggedIn || Host.Lobby() != null)
            && (isOpen || isDragging || !Host.Get<GameWindows>().Need(Floating.CanvasPosition, Floating.Width / 2));
        if (ScreenNow != screen)
        {
            screen = ScreenNow;
            GoToRest(Moves);
        }

        if (isDragging)
        {
            ShowDock(LauncherLook.DockNear(Floating.CanvasPosition), 0);
        }
    }

    private void GoToRest(double seconds, Action? landed = null)
    {
        if (isOpen || isDragging)
        {
            return;
        }

        bool docked = LauncherLook.IsDock(Rest);
        Floating.Find("name")!.Active = !docked;
        Floating.ScaleTo(docked ? LauncherLook.DockedScale : 1, seconds);
        Floating.MoveOnCanvasTo(Rest, seconds).With(Ease.CubicOut).Then(() => landed?.Invoke());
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
        if (Dock.Scale.X != side || MathF.Abs(Dock.CanvasPosition.Y - shown.Y) > 1)
        {
            (Dock.Scale, Dock.CanvasPosition) = (new(side, 1), hidden);
        }

        Dock.MoveOnCanvasTo(shown, seconds);
    }

    private void HideDock() => Dock.MoveOnCanvasTo(LauncherLook.PlateAt(Dock.CanvasPosition).Hidden, DockSlides);

    // ---- dragging

    private void BeginDrag()
    {
        isDragging = true; // it does not fly back from the middle of the wheel
        ClosePanel();
        Floating.ScaleTo(1.1f, Moves);
        Floating.Find("name")!.Active = false;
        Hold(true);
    }

    private void EndDrag()
    {
        isDragging = false;
        docks[screen] = Vector2.Distance(Floating.CanvasPosition, Home) < Floating.Width ? Home : LauncherLook.DockNear(Floating.CanvasPosition);
        Hold(false);
        GoToRest(Lands, () => Host.Get<SoundManager>().PlayUISound("button_click"));
    }

    /// <summary>A hand lifts it, and its next place shines.</summary>
    private void Hold(bool holds) => Floating.Find("shadow")!.Active = Floating.Find("hand")!.Active = Dock.Find("light")!.Active = holds;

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
        Floating.Find("name")!.Active = false;
        graphics.Name = "launcher/button-open";
        if (Compact)
        {
            CompactLook.PutBeside(Games, Floating.CanvasPosition);
            handle.Held = true; // the panel grows out of it
        }
        else
        {
            HideDock();
            Floating.MoveOnCanvasTo(LauncherLook.Centre, Moves);
            Floating.ScaleTo(LauncherLook.OpenScale, Moves);
        }

        (gamesPanel.Active, gamesPanel.Locked) = (true, false);
        gamesPanel.Find("scrim")!.FadeTo(1, Compact ? 0 : Moves);
        Games.Scale = new(0.01f);
        Games.ScaleTo(1, Grows).With(Ease.BackOut);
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
        gamesPanel.Find("scrim")!.FadeTo(0, Compact ? 0 : Shrinks);
        Games.ScaleTo(0.01f, Shrinks).With(Ease.QuadIn).Then(HidePanel);
    }

    private void HidePanel() => gamesPanel.Active = false;
}
