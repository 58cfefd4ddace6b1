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
        host.Engine.Get<ScreenOpener>().Open(Door.Transfer);
        host.Advance(1);
        host.Type("form page/recipient", "havy");
        host.Type("form page/amount", "50000");
        host.PressKey(Key.Enter);
        host.Advance(0.1);
        host.PressKey(Key.Enter);
        host.Advance(1);
        Assert.Equal(Accounts.InitialGold, player.Gold);
        host.PressKey(Key.Enter); // he has read it
        host.Advance(1);
        Assert.Equal(Accounts.InitialGold - 50_000, player.Gold);
    }

    [Fact]
    public void Whoever_presses_on_in_one_place_orders_no_card_that_he_has_not_chosen()
    {
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        client.Server.Pay(client.LogIn(), 50_000_000);
        int orders = 0;
        client.Server.OnPlayerCommand("CASH_OUT.EXCHANGE_ITEM", (session, _) =>
        {
            orders++;
            session.Reply("CASH_OUT.EXCHANGE_ITEM", static reply => reply.WriteString("Yêu cầu đổi thẻ của bạn đã được ghi nhận."));
        });
        host.Engine.Get<ScreenOpener>().Open(Door.Exchange);
        host.Advance(1);
        foreach (Node tile in host.Find("rewards/content").Children.Where(tile => host.Engine.Input.CanReach(tile)).ToArray())
        {
            PressOn(TestHost.MiddleOf(tile));
            Assert.Equal(0, orders);
        }

        PressOn(TestHost.MiddleOf(host.Find("small confirm/act"))); // the question of the last one is still open
        Assert.Equal(1, orders);

        void PressOn(System.Numerics.Vector2 place)
        {
            for (int i = 0; i < 8; i++)
            {
                host.ClickAt(place);
                host.Advance(0.7);
            }
        }
    }
}
