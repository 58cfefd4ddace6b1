namespace Korval.Lobby;

/// <summary>Leads from a tile or a row of jackpots into its game. Card games go by way of the list of their tables.</summary>
internal sealed class GameLauncher : Component
{
    private readonly HashSet<string> fetchingGames = [];

    private SessionData Session => Host.Get<SessionData>();

    /// <summary>Told how far the data of a game has come.</summary>
    public Action<GameInfo, float?>? ProgressChanged { get; set; }

    public void Open(GameInfo game)
    {
        if (!Session.loggedIn)
        {
            Host.Get<ILogin>().showLogPanel("log");
        }
        else if (game is CardGameInfo cardGame)
        {
            Session.table = new(cardGame);
            Host.Scenes.Load(SceneNames.TableList);
        }
        else if (game.HasDownloadableData)
        {
            FetchAndOpen(game);
        }
        else if (game.Scene.Length > 0)
        {
            Host.Scenes.Load(game.Scene);
        }
        else
        {
            Host.Get<GameRegistry>().OpenWindow(game.Id);
        }
    }

    private void FetchAndOpen(GameInfo game)
    {
        if (fetchingGames.Add(game.Id)) // a second press changes nothing
        {
            UntilDestroyed.Run(Host.Get<GameDataStore>().Fetch(game, ReportProgress, () => UntilDestroyed.Run(LoadAfterPanesClose(game.Scene))));
        }

        void ReportProgress(float? fraction)
        {
            ProgressChanged?.Invoke(game, fraction);
            if (fraction == null)
            {
                fetchingGames.Remove(game.Id);
            }
        }
    }

    // Who has opened a page meanwhile closes it first.
    private IEnumerator<Wait> LoadAfterPanesClose(string scene)
    {
        yield return Wait.Until(() => !Host.Panes.HasScreenPanes);
        Host.Scenes.Load(scene);
    }
}
