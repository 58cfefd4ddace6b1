using Korval.Boot.Login;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Lobby;
using Korval.Look;
using Korval.MiniGames;

namespace Korval.Monkey;

/// <summary>A random player who is sent to one game or screen after another. A player who leaves a destination too early is sent back.</summary>
internal sealed class TourPlayer
{
    private const double SecondsBetweenChecks = 8;
    private readonly RandomPlayer randomPlayer;
    private readonly Random random;
    private readonly TestClient client;
    private double nextCheckTime;

    public TourPlayer(TestClient client, int seed)
    {
        this.client = client;
        random = new(seed);
        randomPlayer = new(client.Host, seed)
        {
            // Rarely clicks buttons that leave a game. Otherwise the player would leave most matches before they end.
            ShouldAvoid = control => control.Node.Name is "close" or "back" or "leave" && random.Next(12) > 0,
            PressesRepeatedly = true,
            MaxIdleSeconds = 90, // longer than the minute after which the client abandons a request without a reply
        };
    }

    public IEnumerable<string> Steps => randomPlayer.Steps;

    /// <summary>The game or screen where the player should be.</summary>
    public Destination Destination { get; set; } = Destination.All[0];

    /// <summary>The account that the player logs in with.</summary>
    public string AccountName { get; set; } = "";

    private Host Host => client.Host.Engine;

    /// <summary>Number of steps that the player has taken while at a destination.</summary>
    public int StepsAtDestination { get; private set; }

    public void TakeStep()
    {
        if (client.Host.Now >= nextCheckTime)
        {
            nextCheckTime = client.Host.Now + SecondsBetweenChecks;
            MoveTowardsDestination();
        }

        randomPlayer.TakeStep();
        StepsAtDestination += client.Session.loggedIn && Destination.IsReached(Host) ? 1 : 0;
    }

    private void MoveTowardsDestination()
    {
        if (!client.Session.loggedIn)
        {
            if (Host.Scenes.CurrentName == "Lobby" || Host.Root.Find("Panels/login") is { Active: true })
            {
                Host.Get<PlayerLogin>().DoLogin(AccountName, "matkhau1", remember: false);
            }
        }
        else if (!Destination.IsReached(Host))
        {
            Destination.OpenNextScreen(Host);
        }
    }
}

/// <summary>A game or screen, and how to open it. <see cref="OpenNextScreen"/> must be called until <see cref="IsReached"/> returns true.</summary>
internal sealed record Destination(string Name, Func<Host, bool> IsReached, Action<Host> OpenNextScreen)
{
    /// <summary>All games and screens. The list is generated, so it also contains new ones.</summary>
    public static IReadOnlyList<Destination> All { get; } = [.. PlaceholderGames.AllGames.Select(CreateForGame), .. Enum.GetValues<Door>().Select(CreateForDoor)];

    private static Destination CreateForGame(GameInfo game) => new(game.Id,
        host => game.Scene.Length > 0 ? host.Scenes.CurrentName == game.Scene : host.Root.FindAll<GameWindow>().Any(window => window.Game.Key == game.ServerKey),
        host =>
        {
            foreach (GameWindow window in host.Root.FindAll<GameWindow>().ToArray())
            {
                window.Close(); // otherwise the windows that the random player has opened would hide everything else
            }

            if (host.Scenes.CurrentName == "TableList")
            {
                host.Root.Find("TableList/waiting/again")?.Get<Button>().Click();
                host.Root.Find("TableList/quick")?.Get<Button>().Click();
            }
            else if (host.Root.FindAll<GameLauncher>().FirstOrDefault() is { } launcher)
            {
                launcher.Open(game);
            }
            else if (host.Get<GameRegistry>().Table == null)
            {
                host.Scenes.Load("Lobby");
            }
        });

    private static Destination CreateForDoor(Door door) => new(door.ToString(), static host => IsPanelOpen(host), host =>
    {
        if (host.Scenes.CurrentName == "Lobby")
        {
            host.Get<ScreenOpener>().Open(door);
        }
        else
        {
            host.Scenes.Load("Lobby");
        }
    });

    // Whether a panel or a screen other than a game covers the lobby.
    private static bool IsPanelOpen(Host host) =>
        host.Get<Layers>()[Layer.Windows].Children.Any(static screen => screen is { Active: true, Name: not "game windows" } && screen.TryGet<GameWindow>() == null)
        || host.Get<Layers>()[Layer.Panels].FindAll<Popup>().Any(static popup => popup.IsOpen);
}
