/*
 * Plays the bonus game in a test client whose slot machine answers with prepared replies: single
 * eggs come from a queue, and opening all eggs gives 25,000 unless a test replaces that reply.
 * Host.Click acts as the player and Host.Advance moves time, after which the tests compare the
 * sent requests, the shown total and whether the game is over. With an empty queue the request for
 * an egg is refused, so a test must enqueue an egg for each one that should open.
 */
using Korval.Games.RedBlack;
using Korval.Practice;

namespace Korval.Tests.RedBlack;

/// <summary>Tests the bonus game Đỏ Đen with prepared replies of the server.</summary>
public sealed class RedBlackTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly FakeSlotMachine slot;
    private readonly Queue<(int Gold, string Colour)> eggs = new();
    /// <summary>
    /// Read when a request arrives, so a test can set it after the constructor has prepared the
    /// replies.
    /// </summary>
    private double replyDelaySeconds;

    public RedBlackTests()
    {
        slot = new(client, RedBlackGame.Key, RedBlackGame.Add);
        slot.SetReply("REDBLACK.START", player =>
        {
            (int gold, string colour) = eggs.Count > 0 ? eggs.Dequeue() : throw new RefusedException("Hệ thống đang bận.");
            client.Server.Clock.After(replyDelaySeconds, () => player.Reply("REDBLACK.START", reply => reply.WriteInt(gold).WriteString(colour).WriteBool(false)));
        });
        slot.SetReply("REDBLACK.SHOWUP", player => client.Server.Clock.After(replyDelaySeconds, () =>
            player.Reply("REDBLACK.SHOWUP", static reply => reply.WriteInt(25_000))));
    }

    private TestHost Host => client.Host;
    private string ShownTotal => Host.Find("total/gold").Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Prizes_of_red_eggs_add_up_until_a_black_egg_ends_the_game()
    {
        eggs.Enqueue((1_234, "RED"));
        eggs.Enqueue((5_678, "RED"));
        eggs.Enqueue((88, "BLACK"));
        slot.StartBonusGame(bet: 100, bonusSize: 2);
        Host.Advance(0.5);
        // Egg 2 is clicked twice, and both clicks send a request: after 3.2 seconds the same place
        // can be opened again.
        foreach (int egg in (ReadOnlySpan<int>)[2, 2, 0])
        {
            Host.Click($"egg{egg}/egg");
            Host.Advance(3.2);
        }

        // 00000064 is the bet of 100 in hexadecimal and 00000002 is the bonus size. The byte added
        // below is 01 only for the first egg of a game.
        const string StartRequest = "REDBLACK.START 00000064" + "0008" + "0072006500640062006C00610063006B" + "00000002" + "00";
        Assert.Equal([StartRequest + "01", StartRequest + "00", StartRequest + "00"], slot.Requests);
        // The black egg's prize counts too: 1,234 + 5,678 + 88 = 7,000.
        Assert.Equal("7,000", ShownTotal);
        // The total stays visible for a while before the game closes.
        Assert.False(slot.IsBonusGameOver);
        Host.Advance(5);
        Assert.True(slot.IsBonusGameOver);

        eggs.Enqueue((0, "BLACK"));
        slot.StartBonusGame(bet: 100, bonusSize: 2); // the second bonus game starts from the beginning
        Host.Advance(0.5);
        Host.Click("egg1/egg");
        Host.Advance(3.2);
        Assert.Equal(StartRequest + "01", slot.Requests[^1]);
        Assert.Equal("0", ShownTotal);
    }

    /// <summary>All eggs are opened automatically if the player does not select the first egg in time.</summary>
    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 1)]
    [InlineData(true, 1, 2)] // the countdown would end before the reply arrives
    public void Eggs_open_automatically_only_if_the_player_selects_none(bool selectsEgg, int expectedRequests, double replySeconds = 0)
    {
        replyDelaySeconds = replySeconds;
        eggs.Enqueue((10, "RED"));
        eggs.Enqueue((20, "RED"));
        eggs.Enqueue((0, "BLACK"));
        slot.StartBonusGame();
        Host.Advance(14);
        if (selectsEgg)
        {
            Host.Click("egg3/egg");
        }

        // At 14.9 seconds the countdown is not over yet, so only a click can have sent a request.
        Host.Advance(0.9);
        Assert.Equal(selectsEgg ? 1 : 0, slot.Requests.Count);
        // Without a click, the eggs open one after another until the black one, which makes three
        // requests. After a click none may follow, even if its reply arrives only at 16 seconds.
        Host.Advance(8);
        Assert.Equal(expectedRequests, slot.Requests.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_bonus_game_pauses_while_the_program_is_minimised(bool opensAll)
    {
        eggs.Enqueue((10, "RED"));
        eggs.Enqueue((0, "BLACK"));
        slot.StartBonusGame();
        // At 15.1 seconds the countdown has just ended and the first egg opens by itself.
        Host.Advance(opensAll ? 0.5 : 15.1);
        if (opensAll)
        {
            Host.Click("first/all");
        }

        Assert.Single(slot.Requests);
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(20);
        // During 20 minimised seconds no further request is sent, and neither the total nor the
        // opened egg appears.
        Assert.Equal((1, false, false), (slot.Requests.Count, Host.Find("total").Active, Host.Find("open").Active));
        Host.Engine.IsWindowMinimised = false;
        // The game must go on from where it paused once the window is back.
        Host.AdvanceUntil(() => Host.Find("total").Active, maxSeconds: 6);
        Host.Advance(4);
        Assert.False(slot.IsBonusGameOver);
    }

    [Fact]
    public void Opening_all_eggs_at_once_shows_the_total_from_the_server()
    {
        replyDelaySeconds = 1;
        slot.StartBonusGame(bet: 100, bonusSize: 2, isTrial: true);
        Host.Advance(13.5);
        Host.Click("first/all");
        Host.Advance(0.5);
        // The reply takes one second, so after half a second the button must still be waiting.
        Assert.True(Host.Find("first/all").Get<Button>().Waiting);
        Host.Advance(3.5);
        // The request holds the bonus size 2, the bet 100 and 01 for the trial game. It stays the
        // only one although the countdown would have ended by now.
        Assert.Equal(["REDBLACK.SHOWUP 000000020000006401"], slot.Requests);
        Assert.Equal("25,000", ShownTotal);
        Host.Advance(3);
        Assert.True(slot.IsBonusGameOver);
    }

    /// <summary>
    /// After one refusal the player can continue, because the server may only have been busy. After a second refusal the game closes.
    /// </summary>
    [Theory]
    [InlineData("egg1/egg")]
    [InlineData("first/all")]
    [InlineData(null)]
    public void The_game_closes_after_two_refused_requests_in_a_row(string? clickedButton)
    {
        // Refuses opening all eggs. Single eggs are refused as well, because the queue is still
        // empty.
        slot.SetReply("REDBLACK.SHOWUP", static _ => throw new RefusedException("Hệ thống đang bận."));
        slot.StartBonusGame();
        // Without a button to click, the end of the countdown sends the request that is refused.
        Host.Advance(clickedButton == null ? 15.2 : 0.5);
        if (clickedButton != null)
        {
            Host.Click(clickedButton);
        }

        Host.Advance(1);
        Assert.Equal((1, 1, false), (slot.Requests.Count, client.Panels.ShownTexts.Count, slot.IsBonusGameOver));

        // A successful egg between the refusals starts the count again, so the next refusal must
        // leave the game open and only the one after it closes the game.
        eggs.Enqueue((10, "RED"));
        Host.Click("egg2/egg");
        Host.Advance(4);
        Assert.Equal((2, false), (slot.Requests.Count, slot.IsBonusGameOver));

        foreach (bool isClosed in (ReadOnlySpan<bool>)[false, true])
        {
            Host.Click("egg3/egg");
            Host.Advance(1);
            Assert.Equal(isClosed, slot.IsBonusGameOver);
        }
    }
}
