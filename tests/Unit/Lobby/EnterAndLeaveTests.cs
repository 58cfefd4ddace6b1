using Korval.Common;
using Korval.Lobby;
using Korval.Look;
using Korval.MiniGames;

namespace Korval.Tests.Lobby;

/// <summary>Opens and leaves every game and screen several times. The number of active listeners and routines in the lobby must not grow.</summary>
public sealed class EnterAndLeaveTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();

    public static TheoryData<string> Games => [.. PlaceholderGames.AllGames.Select(static game => game.Id)];
    public static TheoryData<Door> Screens => [.. Enum.GetValues<Door>()];

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [MemberData(nameof(Games))]
    public void Nothing_keeps_running_after_leaving_a_game(string key) => EnterAndLeaveRepeatedly(() =>
    {
        Host.Root.FindAll<GameLauncher>().First().Open(client.Games.Find(key)!);
        Host.Advance(1);
        if (Host.Engine.Scenes.CurrentName == "TableList")
        {
            Host.AdvanceUntil(() => Host.Find("TableList/quick").Get<Button>().Usable, conditionDescription: "the bets");
            Host.Find("TableList/quick").Get<Button>().Click();
            Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "the table");
        }
    });

    [Theory]
    [MemberData(nameof(Screens))]
    public void Nothing_keeps_running_after_closing_a_screen(Door door) => EnterAndLeaveRepeatedly(() => Host.Engine.Get<ScreenOpener>().Open(door));

    // The account screens are not popups, so they are recognised by their layer.
    private bool IsCovered => Host.Engine.Get<Layers>()[Layer.Windows].Children.Any(static screen => screen is { Active: true, Name: not "game windows" });

    private void EnterAndLeaveRepeatedly(Action enter)
    {
        client.LogIn().Gold = 50_000_000;
        client.Session.chipBalance = 50_000_000;
        List<int> lifetimeItemCounts = [];
        for (int i = 0; i < 6; i++)
        {
            enter();
            Host.Advance(4);
            Assert.True(Host.Engine.Scenes.CurrentName != "Lobby" || Host.Root.FindAll<Popup>().Any(static popup => popup.IsOpen) || IsCovered, "Nothing has opened.");
            foreach (GameWindow window in Host.Root.FindAll<GameWindow>().ToArray())
            {
                window.Close();
            }

            foreach (Popup popup in Host.Root.FindAll<Popup>().ToArray())
            {
                popup.Close();
            }

            Host.Engine.Scenes.Load("Lobby");
            Host.Advance(4);
            lifetimeItemCounts.Add(Enumerable.Range(0, 120).Min(_ =>
            {
                Host.RunFrame();
                return Host.Engine.OwnedObjectCount; // the jackpots always count up, so the minimum of many frames is used
            }));
        }

        // Some objects are created at the first visit and kept, and a banner can appear at any time.
        Assert.True(lifetimeItemCounts[3..].Min() <= lifetimeItemCounts[..3].Min(), string.Join(' ', lifetimeItemCounts));
    }
}
