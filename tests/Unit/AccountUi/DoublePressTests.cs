using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class DoublePressTests
{
    [Fact]
    public void Enter_pressed_twice_transfers_nothing_unread()
    {
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        Account player = client.LogIn();
        host.Engine.Get<Doors>().Open(Door.Transfer);
        host.Advance(1);
        host.Type("form page/recipient", "havy");
        host.Type("form page/amount", "50000");
        host.PressKey(Key.Enter);
        host.Advance(0.1);
        host.PressKey(Key.Enter);
        host.Advance(1);
        Assert.Equal(Accounts.FirstGold, player.Gold);
        host.PressKey(Key.Enter); // he has read it
        host.Advance(1);
        Assert.Equal(Accounts.FirstGold - 50_000, player.Gold);
    }
}
