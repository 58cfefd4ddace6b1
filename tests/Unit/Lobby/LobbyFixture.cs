using Korval.Common;
using Korval.Lobby;
using Korval.Practice;

namespace Korval.Tests.Lobby;

/// <summary>A lobby with a practice server behind it; what would be said to the player is written down.</summary>
public abstract class LobbyFixture : IDisposable
{
    private readonly int heldBefore;

    protected LobbyFixture()
    {
        BlankGames.Add(Host.Engine);
        PlayerEvents.Add(Host.Engine);
        LobbyScreens.Add(Host.Engine);
        Host.Engine.Scenes.Add("Elsewhere", () => new Node("elsewhere", Box.FillParent));
        Host.Engine.Scenes.Add("TableList", () => new Node("tables", Box.FillParent));
        GoTo("Elsewhere");
        heldBefore = Host.StillHeld;
        GoTo(SceneNames.Lobby);
    }

    protected TestClient Client { get; } = new(options: new() { DataFolder = Directory.CreateTempSubdirectory("korval").FullName });
    protected TestHost Host => Client.Host;
    protected List<string> Said => Client.Panels.Said;

    protected void GoTo(string scene)
    {
        Host.Engine.Scenes.Load(scene);
        Host.Until(() => Host.Engine.Scenes.CurrentName == scene);
        Host.Advance(0.1);
    }

    /// <summary>A player with so much Gold comes in.</summary>
    protected Account LogIn(long gold = 1_234_567)
    {
        Account account = Client.Server.Accounts.Create("maytrang", "matkhau1");
        account.Gold = gold;
        Client.LogIn();
        Host.Advance(0.5);
        return account;
    }

    protected string TextOf(string path) => Host.Find(path).FindAll<Label>().First().Text;

    /// <summary>The lobby leaves nothing behind; what listens for the player himself stays.</summary>
    protected void LeavesNothing(int forPlayer = 0)
    {
        GoTo("Elsewhere");
        Assert.Equal(heldBefore + forPlayer, Host.StillHeld);
    }

    public void Dispose()
    {
        string folder = Host.Engine.Preferences.DataFolder!;
        Client.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
