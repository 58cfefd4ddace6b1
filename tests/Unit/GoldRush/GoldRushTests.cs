using Korval.Games.GoldRush;
using Korval.Practice;

namespace Korval.Tests.GoldRush;

/// <summary>The gold rush; the server answers with what a test wants.</summary>
public sealed class GoldRushTests : IDisposable
{
    private const string Start = "XBOX.START 00000064" + "0004" + "00780062006F0078" + "00000002" + "00";

    private readonly TestClient client = new();
    private readonly BonusSlot slot;
    private readonly Queue<int> stones = new();

    public GoldRushTests()
    {
        slot = new(client, GoldRushGame.Key, GoldRushGame.Add);
        slot.Answer("XBOX.GET_INFO", static player => player.Reply("XBOX.GET_INFO"));
        slot.Answer("XBOX.START", player =>
        {
            int gold = stones.Count > 0 ? stones.Dequeue() : throw new RefusedException("Hệ thống đang bận.");
            player.Reply("XBOX.START", reply => reply.WriteInt(gold));
        });
        slot.Answer("XBOX.SHOWUP", static player => player.Reply("XBOX.SHOWUP", static reply => reply.WriteInt(25_000)));
    }

    private TestHost Host => client.Host;
    private string Total => Host.Find("end/board/gold").Get<Label>().Text;
    private int Picks => slot.Heard.Count(static request => request.StartsWith("XBOX.START", StringComparison.Ordinal));

    public void Dispose() => client.Dispose();

    private void Award(bool trial = false)
    {
        slot.Award(bet: 100, times: 2, trial);
        Host.Advance(0.5);
    }

    /// <summary>More than 100 times 2 goes on, exactly that ends it; a second game begins anew.</summary>
    [Fact]
    public void He_digs_on_as_long_as_he_finds_more_than_his_stake_times_what_he_has_won()
    {
        for (int round = 0; round < 2; round++)
        {
            stones.Enqueue(201);
            stones.Enqueue(200);
            Award();
            Host.Click("stone0/closed");
            Host.Find("stone1/closed").Get<Button>().Click(); // while the first one is on its way
            Host.Advance(20); // and nothing is chosen for him
            Assert.Equal((1 + 2 * round, "Mời bạn chọn tiếp"), (Picks, Host.Find("window/clock/text").Get<Label>().Text));
            Host.Click("stone1/closed");
            Host.Advance(3);
            Assert.Equal("401", Total);
            Assert.False(slot.HasControls);
            Host.Advance(5);
            Assert.True(slot.HasControls);
        }

        Assert.All(slot.Heard.Where(static request => request.StartsWith("XBOX.START", StringComparison.Ordinal)), static request => Assert.Equal(Start, request));
    }

    [Fact]
    public void Who_does_not_choose_has_all_stones_turned_for_him()
    {
        foreach (int _ in Enumerable.Range(0, 30))
        {
            stones.Enqueue(1_000);
        }

        Award();
        Host.Advance(17);
        Assert.Equal(0, Picks);
        Host.Advance(1);
        Assert.Equal(1, Picks);
        Host.Advance(6);
        Assert.Equal(2, Picks);
        Host.Advance(28 * 6 + 3);
        Assert.Equal("30,000", Total); // there is no thirty-first stone
        Host.Advance(8);
        Assert.True(slot.HasControls);
    }

    [Fact]
    public void All_at_once_pays_what_the_server_says()
    {
        Award(trial: true);
        Host.Click("window/all");
        Host.Advance(3);
        Assert.Equal("XBOX.SHOWUP 000000020000006401", slot.Heard[^1]);
        Assert.Equal("25,000", Total);
        Host.Advance(5);
        Assert.True(slot.HasControls);
    }

    [Fact]
    public void After_a_refusal_he_can_try_another_stone_and_after_two_he_is_let_go()
    {
        Award();
        Host.Click("stone0/closed");
        Assert.True(Host.Find("window/find").Active); // it lifts off before the answer
        Host.Advance(0.5);
        Assert.True(Host.Find("stone0/closed").Active);
        stones.Enqueue(500);
        Host.Click("stone1/closed");
        Host.Advance(1);
        Assert.Equal("500", Host.Find("stone1/open/gold").Get<Label>().Text);
        Host.Click("stone2/closed");
        Host.Advance(0.5);
        Assert.False(slot.HasControls);
        Host.Click("stone3/closed");
        Host.Advance(1);
        Assert.True(slot.HasControls);
    }
}
