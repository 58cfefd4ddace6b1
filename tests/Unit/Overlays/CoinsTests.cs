/*
 * Starts the coin animation through ICoins and steps the test host by hand, counting the pictures
 * named "flying coin". One test lets the animation run out, the other cuts it short through
 * delCoins or by destroying the holder node.
 */
using System.Numerics;
using Korval.Common;

namespace Korval.Tests.Overlays;

public sealed class CoinsTests : OverlayTest
{
    private static readonly Vector2 from = new(200, 500), to = new(853, 480);

    private ICoins Coins => Host.Engine.Get<ICoins>();
    private int FlyingCoinCount => Host.Root.FindAll<Picture>().Count(static picture => picture.Node.Name == "flying coin");

    [Theory]
    [InlineData("line", 10)]
    [InlineData("volcano", 10)]
    [InlineData("fireWorks", 20)]
    [InlineData("Line", 0)]
    public void Flying_coins_disappear_after_the_animation(string kind, int maxCount)
    {
        // Taken before flyCoins, so that an object or tween left behind by the animation shows up
        // in the final comparison.
        int activeItemCountBefore = Host.OwnedObjectAndTweenCount, maxVisible = 0;
        Coins.flyCoins(kind, 10, from, to);
        for (int i = 0; i < 60 * 6; i++)
        {
            Host.RunFrame();
            maxVisible = Math.Max(maxVisible, FlyingCoinCount);
        }

        // The peak may be anywhere from half the maximum up, such as 5 to 10 for "line". "Line"
        // allows only 0 to 0, as kinds are case-sensitive.
        Assert.InRange(maxVisible, maxCount / 2, maxCount);
        Assert.Equal((0, activeItemCountBefore), (FlyingCoinCount, Host.OwnedObjectAndTweenCount));
    }

    [Fact]
    public void Coins_disappear_when_the_player_leaves_the_table()
    {
        Node pot = Host.Show(new("pot", Box.OnCanvas(800, 400, 100, 100)) { Active = false });
        Coins.flyCoins("line", 10, from, to, delay: 0.2, holder: pot);
        Host.Advance(0.4);
        Assert.True(pot.Active && FlyingCoinCount > 0);
        Coins.delCoins();
        Assert.Equal((0, false), (FlyingCoinCount, pot.Active));

        Coins.flyCoins("line", 10, from, to, holder: pot);
        Host.Advance(0.2);
        pot.Destroy();
        Assert.Equal(0, FlyingCoinCount);
        Host.Advance(1);
        Assert.Equal(0, FlyingCoinCount); // no more coins follow
    }
}
