using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.MiniGames;

/// <summary>Every window that plays for Gold with one press, through one bad evening at the real server's rules.</summary>
public sealed class StormTests
{
    [Theory]
    [InlineData("minipoker", "spin", "MINIPOKER.START")]
    [InlineData("daptrung", "egg1/shell", "EGGY.START")]
    [InlineData("hoaqua", "spin", "KEOHOLO.START")]
    [InlineData("war", "spin", "GUMMY.START")]
    [InlineData("autochess", "spin", "PIGS.START")]
    [InlineData("caothap", "start", "CAOTHAP.START")]
    [InlineData("vongquay", "spin", "SPIN_LUCKY_WHEEL")]
    public void One_press_is_one_turn_whatever_the_server_and_the_link_do(string key, string button, string command)
    {
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        Account player = client.LogIn();
        int asked = 0;
        bool refuses = true;

        // Nothing is known of the game at first.
        client.Server.Options.ShouldRefuse = static _ => true;
        client.Games.OpenWindow(key);
        host.Advance(1);
        client.Server.Options.ShouldRefuse = name =>
        {
            asked += name == command ? 1 : 0;
            return name == command && refuses;
        };
        host.Advance(4);

        // Refused: he keeps his Gold and can press again.
        Press();
        host.Advance(6);
        Assert.Equal((1, Accounts.InitialGold), (asked, player.Gold));

        // Twice at once, and then like mad.
        refuses = false;
        Press(times: 2);
        for (int i = 0; i < 10; i++)
        {
            host.PressKey(i % 2 == 0 ? Key.Enter : Key.Space);
        }

        host.Advance(1);
        Assert.Equal(2, asked);

        // Cut in the middle: whoever comes back sees what he has.
        client.Cut();
        host.Advance(1);
        host.Click("disconnected/window/act");
        client.LogIn();
        host.Advance(6);
        Assert.Equal(player.Gold, host.Engine.Get<MoneyManager>().ShownBalance);

        void Press(int times = 1)
        {
            while (host.Root.Find("Panels/message") is { Active: true })
            {
                host.PressKey(Key.Escape);
                host.Advance(0.5);
            }

            Node pressed = host.Find($"Windows/{key}/window/{button}");
            Assert.True(host.Engine.Input.CanReach(pressed));
            for (int i = 0; i < times; i++)
            {
                host.Engine.Input.Press(TestHost.MiddleOf(pressed));
                host.Engine.Input.Release(TestHost.MiddleOf(pressed));
            }

            host.Frame();
        }
    }
}
