/*
 * Plays the gold rush bonus game inside a fake slot machine, with the gold in each stone scripted
 * by the test. A test queues amounts, starts the bonus game, clicks stones or lets time pass, then
 * checks the recorded requests, the total and whether the game is over. An empty queue makes the
 * server refuse a pick, so amounts must be queued before the pick that should receive them. Times
 * build on one another, because each advance continues from the last.
 */
using Korval.Games.GoldRush;
using Korval.Practice;

namespace Korval.Tests.GoldRush;

/// <summary>Tests for the gold rush. Each test determines what the server replies.</summary>
public sealed class GoldRushTests : IDisposable
{
    /// <summary>
    /// Bet 100 (hex 64), a text with its length of 4 in front and two bytes per character, bonus
    /// size 2, and 00 for a game that is not a trial.
    /// </summary>
    private const string ExpectedStartRequest = "XBOX.START 00000064" + "0004" + "00780062006F0078" + "00000002" + "00";

    private readonly TestClient client = new();
    private readonly FakeSlotMachine slot;
    private readonly Queue<int> goldInStones = new();

    public GoldRushTests()
    {
        slot = new(client, GoldRushGame.Key, GoldRushGame.Add);
        slot.SetReply("XBOX.GET_INFO", static player => player.Reply("XBOX.GET_INFO"));
        slot.SetReply("XBOX.START", player =>
        {
            int gold = goldInStones.Count > 0 ? goldInStones.Dequeue() : throw new RefusedException("Hệ thống đang bận.");
            player.Reply("XBOX.START", reply => reply.WriteInt(gold));
        });
        slot.SetReply("XBOX.SHOWUP", static player => player.Reply("XBOX.SHOWUP", static reply => reply.WriteInt(25_000)));
    }

    private TestHost Host => client.Host;
    private string TotalText => Host.Find("end/board/gold").Get<Label>().Text;
    /// <summary>
    /// Counts the picks of all rounds in a test, since the requests are not cleared between bonus
    /// games.
    /// </summary>
    private int PickCount => slot.Requests.Count(static request => request.StartsWith("XBOX.START", StringComparison.Ordinal));

    public void Dispose() => client.Dispose();

    private void StartBonusGame(bool isTrial = false)
    {
        slot.StartBonusGame(bet: 100, bonusSize: 2, isTrial);
        Host.Advance(0.5);
    }

    /// <summary>The limit is the bet times the size of the bonus: 100 x 2. The second round tests that the game can be played again.</summary>
    [Fact]
    public void A_prize_above_the_limit_lets_the_player_open_another_stone()
    {
        for (int round = 0; round < 2; round++)
        {
            // 201 lies above the limit of 200 and allows another pick; 200 does not, so the second
            // stone ends the round with a total of 401.
            goldInStones.Enqueue(201);
            goldInStones.Enqueue(200);
            StartBonusGame();
            Host.Click("stone0/closed");
            Host.Find("stone1/closed").Get<Button>().Click(); // ignored, because the first stone is still being turned over
            Host.Advance(20); // no stone is picked automatically any more
            // The count includes earlier rounds: 1 pick in the first round, and 2 + 1 = 3 at this
            // point in the second.
            Assert.Equal((1 + 2 * round, "Mời bạn chọn tiếp"), (PickCount, Host.Find("window/clock/text").Get<Label>().Text));
            Host.Click("stone1/closed");
            Host.Advance(3);
            Assert.Equal("401", TotalText);
            Assert.False(slot.IsBonusGameOver);
            Host.Advance(5);
            Assert.True(slot.IsBonusGameOver);
        }

        Assert.All(slot.Requests.Where(static request => request.StartsWith("XBOX.START", StringComparison.Ordinal)), static request => Assert.Equal(ExpectedStartRequest, request));
    }

    [Fact]
    public void Stones_are_picked_automatically_if_the_player_does_nothing()
    {
        foreach (int _ in Enumerable.Range(0, 30))
        {
            // Each amount is above the limit of 200, so no stone ends the game early.
            goldInStones.Enqueue(1_000);
        }

        StartBonusGame();
        Host.Advance(17);
        Assert.Equal(0, PickCount);
        Host.Advance(1);
        Assert.Equal(1, PickCount);
        Host.Advance(6);
        Assert.Equal(2, PickCount);
        // The first pick comes between 17 and 18 seconds and later ones follow every 6, so this
        // covers the 28 stones still closed and leaves 3 seconds for the last.
        Host.Advance(28 * 6 + 3);
        Assert.Equal("30,000", TotalText); // there are only thirty stones
        Host.Advance(8);
        Assert.True(slot.IsBonusGameOver);
    }

    [Fact]
    public void Opening_all_stones_pays_the_amount_sent_by_the_server()
    {
        // No gold is queued, so the total can only come from the reply to XBOX.SHOWUP.
        StartBonusGame(isTrial: true);
        Host.Click("window/all");
        Host.Advance(3);
        // The bonus size comes before the bet here, unlike in XBOX.START, and the final 01 marks
        // the trial.
        Assert.Equal("XBOX.SHOWUP 000000020000006401", slot.Requests[^1]);
        Assert.Equal("25,000", TotalText);
        Host.Advance(5);
        Assert.True(slot.IsBonusGameOver);
    }

    [Fact]
    public void Two_refused_requests_in_a_row_close_the_gold_rush()
    {
        StartBonusGame();
        Host.Click("stone0/closed");
        Assert.True(Host.Find("window/find").Active); // the stone is lifted before the reply arrives
        Host.Advance(0.5);
        Assert.True(Host.Find("stone0/closed").Active);
        // This success separates the first refusal from the next two. There are three refusals in
        // all, but only the last two follow each other directly. 500 is also above the limit, so
        // picking can go on.
        goldInStones.Enqueue(500);
        Host.Click("stone1/closed");
        Host.Advance(1);
        Assert.Equal("500", Host.Find("stone1/open/gold").Get<Label>().Text);
        Host.Click("stone2/closed");
        Host.Advance(0.5);
        Assert.False(slot.IsBonusGameOver);
        Host.Click("stone3/closed");
        Host.Advance(1);
        Assert.True(slot.IsBonusGameOver);
    }
}
