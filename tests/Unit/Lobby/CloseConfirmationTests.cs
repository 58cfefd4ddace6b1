/*
 * Checks when KorvalClient.ConfirmClose runs its callback: at once outside a match, but only after
 * a question during one. The test joins a table through the launcher and waits until IsInMatch is
 * true. It then calls ConfirmClose at set moments of simulated time, and closeCount shows which
 * calls got through.
 */
using Korval.Games;
using Korval.Lobby;

namespace Korval.Tests.Lobby;

/// <summary>Tests the question that appears when the player closes the program during a match.</summary>
public sealed class CloseConfirmationTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Fact]
    public void Closing_the_program_during_a_match_requires_a_confirmation()
    {
        KorvalClient program = (KorvalClient)Host.Engine.Get<Korval.Common.IAppReset>();
        client.LogIn();
        int closeCount = 0;
        program.ConfirmClose(() => closeCount++);
        Assert.Equal(1, closeCount);

        Host.Root.FindAll<GameLauncher>().First().Open(client.Games.Find(PlaceholderGames.GetCardGame("1").Id)!);
        Host.AdvanceUntil(() => Host.Root.Find("TableList/quick")?.Get<Button>() is { Usable: true }, conditionDescription: "the bets");
        Host.Click("TableList/quick");
        Host.AdvanceUntil(() => client.Games.Table is { IsInMatch: true }, conditionDescription: "a match");
        // The calls come 0, 0.5 and 1.4 seconds after the question opens, and none may close. The
        // second round shows that going back starts this reading time afresh.
        for (int attempt = 0; attempt < 2; attempt++)
        {
            program.ConfirmClose(() => closeCount++);
            Host.Advance(0.5);
            program.ConfirmClose(() => closeCount++); // a double click, or a held key
            Host.Advance(0.9);
            program.ConfirmClose(() => closeCount++);
            Assert.Equal((1, "Rời bàn"), (closeCount, Host.Find("confirm dialog/act").FindAll<Label>().First().Text));
            if (attempt == 0)
            {
                Host.Click("confirm dialog/back");
                Host.Advance(0.5);
            }
        }

        // Now 0.5 + 0.9 + 1 = 2.4 seconds have passed since the second question opened, so the
        // next call gets through.
        Host.Advance(1);
        program.ConfirmClose(() => closeCount++); // by now the player has had time to read the question
        Assert.Equal(2, closeCount);
        // The question is still open, and its button runs the callback again.
        Host.Click("confirm dialog/act");
        Assert.Equal(3, closeCount);
    }
}
