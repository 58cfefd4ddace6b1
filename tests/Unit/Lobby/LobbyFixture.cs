using Korval.Common;
using Korval.Lobby;
using Korval.Practice;

namespace Korval.Tests.Lobby;

/// <summary>A lobby with a practice server. All messages to the player are recorded.</summary>
public abstract class LobbyFixture : IDisposable
{
    private readonly int initialItemCount;

    protected LobbyFixture()
    {
        PlaceholderGames.AddAll(Host.Engine);
        PlayerEventHandler.AddComponents(Host.Engine);
        LobbyScreens.Add(Host.Engine);
        Host.Engine.Scenes.Add("Elsewhere", () => new Node("elsewhere", Box.FillParent));
        Host.Engine.Scenes.Add("TableList", () => new Node("tables", Box.FillParent));
        GoTo("Elsewhere");
        initialItemCount = Host.OwnedObjectAndTweenCount;
        GoTo(SceneNames.Lobby);
    }

    protected TestClient Client { get; } = new(options: new() { DataFolder = Directory.CreateTempSubdirectory("korval").FullName });
    protected TestHost Host => Client.Host;
    protected List<string> ShownMessages => Client.Panels.ShownTexts;

    protected void GoTo(string scene)
    {
        Host.Engine.Scenes.Load(scene);
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == scene);
        Host.Advance(0.1);
    }

    /// <summary>Logs in a new player with the given balance.</summary>
    protected Account LogIn(long gold = 1_234_567)
    {
        Account account = Client.Server.Accounts.Create("maytrang", "matkhau1");
        account.Gold = gold;
        Client.LogIn();
        Host.Advance(0.5);
        return account;
    }

    protected string GetText(string path) => Host.Find(path).FindAll<Label>().First().Text;

    /// <summary>Leaves the lobby and checks that nothing from it is still running.</summary>
    /// <param name="playerItemCount">The number of routines and subscriptions that remain because they belong to the player.</param>
    protected void AssertNothingKeepsRunning(int playerItemCount = 0)
    {
        GoTo("Elsewhere");
        Assert.Equal(initialItemCount + playerItemCount, Host.OwnedObjectAndTweenCount);
    }

    public void Dispose()
    {
        string folder = Host.Engine.Preferences.DataFolder!;
        Client.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
