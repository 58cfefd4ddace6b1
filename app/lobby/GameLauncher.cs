namespace Korval.Lobby;

/// <summary>Opens a game when the player selects it in the lobby. For a card game, it opens the table list.</summary>
internal sealed class GameLauncher : Component
{
    private readonly HashSet<string> downloadingGames = [];

    private SessionData Session => Host.Get<SessionData>();

    /// <summary>Called with the download progress of a game's data, and with null at the end.</summary>
    public Action<GameInfo, float?>? DownloadProgressChanged { get; set; }

    public void Open(GameInfo game)
    {
        if (!Session.loggedIn)
        {
            Host.Get<ILogin>().OpenLogin();
        }
        else if (game is CardGameInfo cardGame)
        {
            Session.table = new(cardGame);
            Host.Scenes.Load(SceneNames.TableList);
        }
        else if (game.HasDownloadableData)
        {
            DownloadAndOpen(game);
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

    private void DownloadAndOpen(GameInfo game)
    {
        if (downloadingGames.Add(game.Id)) // ignores further clicks during the download
        {
            Action openGame = () => UntilDestroyed.Run(LoadSceneAfterPanesClose(game.Scene));
            UntilDestroyed.Run(Host.Get<GameDataStore>().DownloadIfMissing(game, ReportProgress, openGame));
        }

        void ReportProgress(float? fraction)
        {
            DownloadProgressChanged?.Invoke(game, fraction);
            if (fraction == null)
            {
                downloadingGames.Remove(game.Id);
            }
        }
    }

    // The player can have opened a page during the download. The game opens after the player has closed this page.
    private IEnumerator<Wait> LoadSceneAfterPanesClose(string scene)
    {
        yield return Wait.Until(() => !Host.Panes.HasPanesClosingWithScreen);
        Host.Scenes.Load(scene);
    }
}
