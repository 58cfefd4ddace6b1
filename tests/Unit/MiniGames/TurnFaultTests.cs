using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.MiniGames;

/// <summary>Tests all game windows in which one click plays for Gold, with refused requests, double clicks and a lost connection.</summary>
public sealed class TurnFaultTests
{
    [Theory]
    [InlineData("minipoker", "spin", "MINIPOKER.START")]
    [InlineData("daptrung", "egg1/shell", "EGGY.START")]
    [InlineData("hoaqua", "spin", "KEOHOLO.START")]
    [InlineData("war", "spin", "GUMMY.START")]
    [InlineData("autochess", "spin", "PIGS.START")]
    [InlineData("caothap", "start", "CAOTHAP.START")]
    [InlineData("vongquay", "spin", "SPIN_LUCKY_WHEEL")]
    public void One_click_starts_exactly_one_turn_even_after_errors(string key, string button, string command)
    {
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        Account player = client.LogIn();
        int requestCount = 0;
        bool shouldRefuse = true;

        // At first the server refuses everything, so the client knows nothing about the game.
        client.Server.Options.ShouldRefuseCommand = static _ => true;
        client.Games.OpenWindow(key);
        host.Advance(1);
        client.Server.Options.ShouldRefuseCommand = name =>
        {
            requestCount += name == command ? 1 : 0;
            return name == command && shouldRefuse;
        };
        host.Advance(4);

        // After a refusal, the player still has their Gold and can click again.
        Press();
        host.Advance(6);
        Assert.Equal((1, Accounts.InitialGold), (requestCount, player.Gold));

        // Many clicks and keys start only one turn.
        shouldRefuse = false;
        Press(clickCount: 2);
        for (int i = 0; i < 10; i++)
        {
            host.PressKey(i % 2 == 0 ? Key.Enter : Key.Space);
        }

        host.Advance(1);
        Assert.Equal(2, requestCount);

        // After a disconnection during the turn, the player sees their current balance.
        client.BreakConnection();
        host.Advance(1);
        host.Click("disconnected/window/act");
        client.LogIn();
        host.Advance(6);
        Assert.Equal(player.Gold, host.Engine.Get<MoneyManager>().ShownBalance);

        void Press(int clickCount = 1)
        {
            while (host.Root.Find("Panels/message") is { Active: true })
            {
                host.PressKey(Key.Escape);
                host.Advance(0.5);
            }

            Node pressed = host.Find($"Windows/{key}/window/{button}");
            Assert.True(host.Engine.Input.IsReachable(pressed));
            for (int i = 0; i < clickCount; i++)
            {
                host.Engine.Input.Press(TestHost.GetCentre(pressed));
                host.Engine.Input.Release(TestHost.GetCentre(pressed));
            }

            host.RunFrame();
        }
    }
}
