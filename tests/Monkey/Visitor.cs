using Korval.Boot.Login;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Lobby;
using Korval.Look;
using Korval.MiniGames;

namespace Korval.Monkey;

/// <summary>A random player who is led from one game and screen to the next, and back when he strays too far.</summary>
internal sealed class Visitor
{
    private const double SecondsBetweenLooks = 8;
    private readonly RandomPlayer player;
    private readonly Random random;
    private double nextLook;

    public Visitor(TestClient client, int seed)
    {
        Client = client;
        random = new(seed);
        player = new(client.Host, seed)
        {
            // Else he would hardly ever see a match to its end.
            Avoids = control => control.Node.Name is "close" or "back" or "leave" && random.Next(12) > 0,
            Hasty = true,
            Patience = 90, // a request that is never answered is given up after a minute
        };
    }

    public TestClient Client { get; }
    public IEnumerable<string> Steps => player.Steps;

    /// <summary>Where he is to be.</summary>
    public Place Place { get; set; } = Place.All[0];

    /// <summary>By which name he logs in.</summary>
    public string Name { get; set; } = "";

    private Host Host => Client.Host.Engine;

    /// <summary>How many steps he took where he was to be.</summary>
    public int StepsThere { get; private set; }

    public void Act()
    {
        if (Client.Host.Now >= nextLook)
        {
            nextLook = Client.Host.Now + SecondsBetweenLooks;
            Lead();
        }

        player.Act();
        StepsThere += Client.Session.loggedIn && Place.IsThere(Host) ? 1 : 0;
    }

    private void Lead()
    {
        if (!Client.Session.loggedIn)
        {
            if (Host.Scenes.CurrentName == "Lobby" || Host.Root.Find("Panels/login") is { Active: true })
            {
                Host.Get<PlayerLogin>().DoLogin(Name, "matkhau1", remember: false);
            }
        }
        else if (!Place.IsThere(Host))
        {
            Place.Enter(Host);
        }
    }
}

/// <summary>A game or a screen of the client.</summary>
internal sealed record Place(string Name, Func<Host, bool> IsThere, Action<Host> Enter)
{
    /// <summary>All there are; what is added to the client is found by itself.</summary>
    public static IReadOnlyList<Place> All { get; } = [.. BlankGames.All.Select(Of), .. Enum.GetValues<Door>().Select(Behind)];

    private static Place Of(GameInfo game) => new(game.Id,
        host => game.Scene.Length > 0 ? host.Scenes.CurrentName == game.Scene : host.Root.FindAll<GameWindow>().Any(window => window.Game.Key == game.ServerKey),
        host =>
        {
            foreach (GameWindow window in host.Root.FindAll<GameWindow>().ToArray())
            {
                window.Close(); // he opens so many of them that nothing else is to be seen
            }

            if (host.Scenes.CurrentName == "TableList")
            {
                host.Root.Find("TableList/waiting/again")?.Get<Button>().Click();
                host.Root.Find("TableList/quick")?.Get<Button>().Click();
            }
            else if (host.Root.FindAll<GameLauncher>().FirstOrDefault() is { } lobby)
            {
                lobby.Open(game);
            }
            else if (host.Get<GameRegistry>().Table == null)
            {
                host.Scenes.Load("Lobby");
            }
        });

    private static Place Behind(Door door) => new(door.ToString(), static host => IsCovered(host), host =>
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

    // Something other than a game has been opened.
    private static bool IsCovered(Host host) =>
        host.Get<Layers>()[Layer.Windows].Children.Any(static screen => screen is { Active: true, Name: not "game windows" } && screen.TryGet<GameWindow>() == null)
        || host.Get<Layers>()[Layer.Panels].FindAll<Popup>().Any(static popup => popup.IsOpen);
}
