using System.Numerics;
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class CoinsTests : OverlayTest
{
    private static readonly Vector2 from = new(200, 500), to = new(853, 480);

    private ICoins Coins => Host.Engine.Get<ICoins>();
    private int Flying => Host.Root.FindAll<Picture>().Count(static picture => picture.Node.Name == "flying coin");

    [Theory]
    [InlineData("line", 10)]
    [InlineData("volcano", 10)]
    [InlineData("fireWorks", 20)]
    [InlineData("Line", 0)]
    public void Coins_fly_and_are_gone_in_the_end(string kind, int most)
    {
        int before = Host.StillHeld, seen = 0;
        Coins.flyCoins(kind, 10, from, to);
        for (int i = 0; i < 60 * 6; i++)
        {
            Host.Frame();
            seen = Math.Max(seen, Flying);
        }

        Assert.InRange(seen, most / 2, most);
        Assert.Equal((0, before), (Flying, Host.StillHeld));
    }

    [Fact]
    public void A_table_that_is_left_takes_its_coins_along()
    {
        Node pot = Host.Show(new("pot", Box.On(800, 400, 100, 100)) { Active = false });
        Coins.flyCoins("line", 10, from, to, delay: 0.2, holder: pot);
        Host.Advance(0.4);
        Assert.True(pot.Active && Flying > 0);
        Coins.delCoins();
        Assert.Equal((0, false), (Flying, pot.Active));

        Coins.flyCoins("line", 10, from, to, holder: pot);
        Host.Advance(0.2);
        pot.Destroy();
        Host.Advance(1);
        Assert.Equal(0, Flying);
    }
}
