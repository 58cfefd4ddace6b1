/*
 * Follows one player who closes the window first in the lobby and then at a running table.
 * ConfirmClose gets a callback that counts in closed, so a call that only shows or keeps the
 * question leaves the number unchanged. The order matters: the player must be logged in and
 * IsInMatch must be true before the question can be tested.
 */
using Korval.Games;
using Korval.Lobby;

namespace Korval.Tests.Lobby;

/// <summary>The player closes the program's window by hand.</summary>
public sealed class LeavingTests : IDisposable
{
    private readonly TestClient client = TestClient.Whole();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Fact]
    public void Only_a_match_that_runs_keeps_the_window_open_until_the_player_has_read_what_it_costs()
    {
        KorvalClient program = (KorvalClient)Host.Engine.Get<Korval.Common.IAppReset>();
        client.LogIn();
        int closed = 0;
        program.ConfirmClose(() => closed++);
        Assert.Equal(1, closed);

        Host.Root.FindAll<GameLauncher>().First().Open(client.Games.Find(BlankGames.Of("1").Id)!);
        Host.Until(() => Host.Root.Find("TableList/quick")?.Get<Button>() is { Usable: true }, what: "the bets");
        Host.Click("TableList/quick");
        Host.Until(() => client.Games.Table is { IsInMatch: true }, what: "a match");
        // Both rounds try at 0, 0.5 and 1.4 seconds. The first ends with going back, so the second
        // shows that earlier reading time does not count.
        for (int time = 0; time < 2; time++)
        {
            program.ConfirmClose(() => closed++);
            Host.Advance(0.5);
            program.ConfirmClose(() => closed++); // a double click, or the keys are held down
            Host.Advance(0.9);
            program.ConfirmClose(() => closed++);
            Assert.Equal((1, "Rời bàn"), (closed, Host.Find("confirm dialog/act").FindAll<Label>().First().Text));
            if (time == 0)
            {
                Host.Click("confirm dialog/back");
                Host.Advance(0.5);
            }
        }

        // This brings the second question to 2.4 seconds, and the same call that was held back at
        // 1.4 now closes.
        Host.Advance(1);
        program.ConfirmClose(() => closed++); // he has read it
        Assert.Equal(2, closed);
        // The button needs no further wait and brings the count from 2 to 3.
        Host.Click("confirm dialog/act");
        Assert.Equal(3, closed);
    }
}
