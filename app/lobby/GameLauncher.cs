namespace Korval.Lobby;

/// <summary>Opens a game when the player selects it in the lobby. For a card game, it opens the table list.</summary>
internal sealed class GameLauncher : Component
{
    private readonly HashSet<string> downloadingGames = [];

    private SessionData Session => Host.Get<SessionData>();

    /// <summary>Returns the tile of a game, which shows the progress of a download.</summary>
    public required Func<GameInfo, GameTile> GetTile { get; init; }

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
            UntilDestroyed.Run(Host.Get<GameDataStore>().DownloadIfMissing(game, GetTile(game).ShowDownload, OnDownloadEnded));
        }

        void OnDownloadEnded(bool canOpen)
        {
            GetTile(game).HideDownload();
            downloadingGames.Remove(game.Id);
            if (canOpen)
            {
                UntilDestroyed.Run(LoadSceneAfterPanesClose(game.Scene));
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
