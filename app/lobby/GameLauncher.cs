namespace Korval.Lobby;

/// <summary>Leads from a tile or a row of jackpots into its game. It asks the registry which games are there.</summary>
internal sealed class GameLauncher : Component
{
    private readonly HashSet<string> fetching = [];

    private SessionData Session => Host.Get<SessionData>();
    private GameRegistry Games => Host.Get<GameRegistry>();

    /// <summary>Told how far the data of a game has come.</summary>
    public Action<LobbyGame, float?>? Progress { get; set; }

    public void Open(LobbyGame game)
    {
        if (!Session.loggedIn)
        {
            Host.Get<ILogin>().showLogPanel("log");
        }
        else if (game.ZoneCode.Length > 0)
        {
            enterZone(game);
        }
        else if (game.HasData && Host.Scenes.Has(game.Scene))
        {
            FetchAndOpen(game);
        }
        else
        {
            Games.Open(game.Key);
        }
    }

    /// <summary>Card games go by way of the list of their tables.</summary>
    private void enterZone(LobbyGame game)
    {
        string scene = game.Scene.Length > 0 ? game.Scene : "TableList";
        if (!Host.Scenes.Has(scene) || (game.Scene.Length == 0 && Games.TableScene(game.Key) == null))
        {
            Host.Get<AppUtil>().ShowMessage("Sắp ra mắt");
            return;
        }

        (Session.zoneCode, Session.zoneTitle) = (game.ZoneCode, game.ZoneTitle);
        Leave(scene);
    }

    private void FetchAndOpen(LobbyGame game)
    {
        if (fetching.Add(game.Key)) // a second press changes nothing
        {
            UntilDestroyed.Run(Host.Get<GameData>().Fetch(game.Key, Report, () => UntilDestroyed.Run(LeaveWhenFree(game.Scene))));
        }

        void Report(float? share)
        {
            Progress?.Invoke(game, share);
            if (share == null)
            {
                fetching.Remove(game.Key);
            }
        }
    }

    // Who has opened a page meanwhile closes it first.
    private IEnumerator<Wait> LeaveWhenFree(string scene)
    {
        yield return Wait.Until(() => !Host.Windows.HoldScreen);
        Leave(scene);
    }

    private void Leave(string scene)
    {
        Session.previousScene = "Lobby";
        Host.Scenes.Load(scene);
    }
}
