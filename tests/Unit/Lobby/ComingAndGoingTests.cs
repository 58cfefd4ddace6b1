/*
 * Finds things that keep running after a visit by counting what the engine owns in the lobby. Each
 * theory passes its way of entering a game or screen to ComeAndGo, which repeats the visit six
 * times, closes what has opened, reloads the lobby and notes the count. A leak shows as a count
 * that is higher in the later visits than in the earlier ones.
 */
using Korval.Common;
using Korval.Lobby;
using Korval.Look;
using Korval.MiniGames;

namespace Korval.Tests.Lobby;

/// <summary>Every game and every screen, entered and left again and again: nothing of it may run on behind the lobby.</summary>
public sealed class ComingAndGoingTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    public static TheoryData<string> Games => [.. BlankGames.All.Select(static game => game.Id)];
    public static TheoryData<Door> Screens => [.. Enum.GetValues<Door>()];

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [MemberData(nameof(Games))]
    public void Nothing_of_a_game_runs_on_when_it_has_been_left(string key) => ComeAndGo(() =>
    {
        Host.Root.FindAll<GameLauncher>().First().Open(client.Games.Find(key)!);
        Host.Advance(1);
        // Only games that lead to a table list need this second step; the others have opened
        // already.
        if (Host.Engine.Scenes.CurrentName == "TableList")
        {
            Host.Until(() => Host.Find("TableList/quick").Get<Button>().Usable, what: "the bets");
            Host.Find("TableList/quick").Get<Button>().Click();
            Host.Until(() => client.Games.Table != null, what: "the table");
        }
    });

    [Theory]
    [MemberData(nameof(Screens))]
    public void Nothing_of_a_screen_runs_on_when_it_has_been_closed(Door door) => ComeAndGo(() => Host.Engine.Get<ScreenOpener>().Open(door));

    // An account screen is no window.
    private bool IsCovered => Host.Engine.Get<Layers>()[Layer.Windows].Children.Any(static screen => screen is { Active: true, Name: not "game windows" });

    private void ComeAndGo(Action come)
    {
        client.LogIn().Gold = 50_000_000;
        client.Session.chipBalance = 50_000_000;
        List<int> held = [];
        for (int i = 0; i < 6; i++)
        {
            come();
            Host.Advance(4);
            // Without this check, a visit that opens nothing would leave nothing behind and the
            // test would pass without testing anything.
            Assert.True(Host.Engine.Scenes.CurrentName != "Lobby" || Host.Root.FindAll<Popup>().Any(static popup => popup.IsOpen) || IsCovered, "Nothing has opened.");
            // ToArray takes a snapshot first, because closing a window can change the tree that is
            // being searched.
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
            // The lowest of 120 frames drops short-lived items. Counts of 40 40 40 41 40 41 pass
            // the final comparison, since both halves have the minimum 40, while 40 40 40 41 41 41
            // fail.
            held.Add(Enumerable.Range(0, 120).Min(_ =>
            {
                Host.Frame();
                return Host.Engine.OwnedItemCount; // jackpots count up at all times
            }));
        }

        // At first some things are made that stay for ever, and at times there is a banner.
        Assert.True(held[3..].Min() <= held[..3].Min(), string.Join(' ', held));
    }
}
