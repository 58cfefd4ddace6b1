/*
 * Checks that a rapid second key press or click cannot answer a confirmation question that has
 * only just appeared. Both tests drive a full client with simulated input and let time pass
 * between the presses. They judge the outcome by the player's Gold or by the number of orders that
 * reach the server.
 */
using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class DoublePressTests
{
    [Fact]
    public void Pressing_Enter_twice_does_not_confirm_a_transfer()
    {
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        Account player = client.LogIn();
        host.Engine.Get<ScreenOpener>().Open(Door.Transfer);
        host.Advance(1);
        host.EnterText("form page/recipient", "havy");
        host.EnterText("form page/amount", "50000");
        host.PressKey(Key.Enter);
        host.Advance(0.1);
        // Only 0.1 seconds after the first Enter, the question is too new to accept the key, so
        // the Gold must still be untouched.
        host.PressKey(Key.Enter);
        host.Advance(1);
        Assert.Equal(Accounts.InitialGold, player.Gold);
        host.PressKey(Key.Enter); // the question now accepts the key, because the player has had time to read it
        host.Advance(1);
        Assert.Equal(Accounts.InitialGold - 50_000, player.Gold);
    }

    [Fact]
    public void Repeated_clicks_on_a_phone_card_do_not_confirm_the_order()
    {
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        client.Server.Cashier.Pay(client.LogIn(), 50_000_000);
        int orderCount = 0;
        client.Server.OnPlayerCommand("CASH_OUT.EXCHANGE_ITEM", (session, _) =>
        {
            orderCount++;
            session.Reply("CASH_OUT.EXCHANGE_ITEM", static reply => reply.WriteString("Yêu cầu đổi thẻ của bạn đã được ghi nhận."));
        });
        host.Engine.Get<ScreenOpener>().Open(Door.Exchange);
        host.Advance(1);
        // The array fixes the set of tiles before the first click. A lazy filter would run again
        // between clicks, when an open question can change what is reachable.
        foreach (Node tile in host.Find("rewards/content").Children.Where(tile => host.Engine.Input.IsReachable(tile)).ToArray())
        {
            ClickRepeatedly(TestHost.GetCentre(tile));
            Assert.Equal(0, orderCount);
        }

        // Eight clicks on the confirming button must produce exactly one order.
        ClickRepeatedly(TestHost.GetCentre(host.Find("small confirm/act"))); // the question about the last card is still open
        Assert.Equal(1, orderCount);

        void ClickRepeatedly(System.Numerics.Vector2 position)
        {
            for (int i = 0; i < 8; i++)
            {
                host.ClickAt(position);
                host.Advance(0.7);
            }
        }
    }
}
