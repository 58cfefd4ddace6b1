using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Adds the button that opens the mini games, and the scrim behind their windows.</summary>
public static class MiniGameScreens
{
    /// <param name="compactLauncher">If true, the floating button opens a small panel instead of the wheel of games.</param>
    public static void Add(Host host, bool compactLauncher = false)
    {
        host.Add(new DiceRound());
        Node scrim = new Node("scrim", FillParent, new ColourFill(Palette.Scrim), new InputBlocker()).Hidden();
        Node windows = new("game windows", FillParent, host.Add(new GameWindows { Scrim = scrim }), scrim);
        host.Get<Layers>()[Layer.Windows].Add(windows);
        windows.SendToBack();
        host.Get<Layers>()[Layer.Floating].Add(MiniGameControl.MakeNode(compactLauncher));
    }

    /// <summary>
    /// Adds a game that is played in a window. The window is created before it opens for the first time, and is reused afterwards.
    /// </summary>
    public static void AddGame(this Host host, GameInfo game, Func<Node> makeWindow)
    {
        Node? window = null;
        host.Get<GameRegistry>().AddWindowGame(game, () =>
        {
            if (!host.Get<SessionData>().loggedIn)
            {
                host.Get<ILogin>().OpenLogin();
                return;
            }

            GetWindow().Get<GameWindow>().Open();
        });
        host.Get<GameWindows>().PendingWindowCreators.Enqueue(() => GetWindow());

        Node GetWindow()
        {
            if (window is not { Destroyed: false })
            {
                window = makeWindow();
                host.Get<Layers>()[Layer.Windows].Add(window);
            }

            return window;
        }
    }
}
