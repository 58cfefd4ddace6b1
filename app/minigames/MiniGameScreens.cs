using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The small games, which are played in windows over any screen.</summary>
public static class MiniGameScreens
{
    /// <param name="host">Whose screens they open over.</param>
    /// <param name="compact">The floating button opens a small panel in place of the wheel.</param>
    public static void Add(Host host, bool compact = false)
    {
        host.Add(new DiceRound());
        Node scrim = new Node("scrim", FillParent, new ColourFill(Palette.Scrim), new InputBlocker()).Hidden();
        Node windows = new("game windows", FillParent, host.Add(new GameWindows { Scrim = scrim }), scrim);
        host.Get<Layers>()[Layer.Windows].Add(windows);
        windows.SendToBack();
        host.Get<Layers>()[Layer.Floating].Add(LauncherLook.Make(compact));
    }

    /// <summary>A game in a window, which is made before it is opened for the first time and keeps what the game keeps.</summary>
    public static void AddGame(this Host host, GameInfo game, Func<Node> makeWindow)
    {
        Node? window = null;
        host.Get<GameRegistry>().AddWindow(game, () =>
        {
            if (!host.Get<SessionData>().loggedIn)
            {
                host.Get<ILogin>().showLogPanel("log");
                return;
            }

            GetWindow().Get<GameWindow>().Open();
        });
        host.Get<GameWindows>().PendingWindows.Enqueue(() => GetWindow());

        Node GetWindow()
        {
            if (window is not { Destroyed: false })
            {
                host.Get<Layers>()[Layer.Windows].Add(window = makeWindow());
            }

            return window;
        }
    }
}
