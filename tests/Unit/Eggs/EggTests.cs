/*
 * Plays turns of the egg game in its window and checks what the player sees at given moments. The
 * constructor logs in, replaces the server's answer to EGGY.START and opens the window. The
 * handler reads possiblePrizes, refusesRequests and isJackpot at the time of the request, so a
 * test sets them before it clicks an egg. Most waits are chosen to fall between two steps of the
 * animation, so a change to its timing can break these tests.
 */
using Korval.Practice;

namespace Korval.Tests.Eggs;

/// <summary>Tests the window of the egg game with prepared replies of the server.</summary>
public sealed class EggTests : IDisposable
{
    private const string WindowPath = "Windows/daptrung/window/";

    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly List<int> requestedBets = [];
    private readonly Account player;
    /// <summary>
    /// These are the amounts for the eggs that were not chosen; the player's own prize is the 777
    /// in the reply. The last one is marked as a jackpot and must not appear on an egg.
    /// </summary>
    private (int Gold, bool Jackpot)[] possiblePrizes = [(100, false), (200, false), (300, false), (400, false), (500, false), (9_000_000, true)];
    private bool refusesRequests, isJackpot;

    public EggTests()
    {
        player = client.LogIn();
        client.Server.OnPlayerCommand("EGGY.START", (session, request) =>
        {
            // Recorded before a refusal, so refused requests count as well.
            requestedBets.Add(request.ReadInt());
            if (refusesRequests)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            // The account is paid before the reply leaves, so player.Gold is ahead of the balance
            // on the screen until the egg has opened.
            client.Server.Cashier.Pay(player, 777);
            session.Reply("EGGY.START", reply => reply.WriteInt(777).WriteBool(isJackpot).WriteList(possiblePrizes, static (row, prize) => row.WriteInt(prize.Gold).WriteBool(prize.Jackpot)).WriteLong(0).WriteByte(0));
        });
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    /// <summary>
    /// An egg whose plate is active is the chosen one and shows its text in "own"; the others use
    /// "sum". A closed egg reads "?".
    /// </summary>
    private string[] ShownPrizes => [.. Enumerable.Range(0, 5).Select(egg => Host.Find($"{WindowPath}egg{egg}")).Select(static egg => egg.Find("plate")!.Active ? egg.Get<Label>("own").Text : egg.Get<Label>("sum").Text)];
    private string ShownBalance => Host.Find(WindowPath + "balance/amount").Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Quick_clicks_on_several_eggs_break_only_the_first_egg()
    {
        // The clicks on eggs 2 and 3 come while egg 1 is being broken and must neither send a
        // request nor open anything.
        for (int egg = 1; egg < 4; egg++)
        {
            Host.Click($"{WindowPath}egg{egg}/shell");
        }

        Host.Advance(0.5);
        Assert.Equal("2,000,000", ShownBalance); // the balance must not reveal the prize before the egg does
        Assert.False(Host.Find(WindowPath + "history button").Get<Button>().Usable);
        Host.Advance(2.8);
        Assert.Equal([500], requestedBets);
        Assert.Equal("+777", ShownPrizes[1]);
        // The four other eggs show four different amounts.
        Assert.Equal(4, ShownPrizes.Where(static (_, egg) => egg != 1).Distinct().Count());
        Assert.Equal($"{player.Gold:N0}", ShownBalance);
        Host.Advance(1);
        Assert.Equal(["?", "?", "?", "?", "?"], ShownPrizes);
    }

    [Theory]
    [InlineData(0.08)]
    [InlineData(0.35)]
    public void A_double_click_on_an_opened_egg_does_not_break_a_new_egg(double secondsBetweenClicks)
    {
        System.Numerics.Vector2 egg = TestHost.GetCentre(Host.Find(WindowPath + "egg1/shell"));
        Host.ClickAt(egg);
        Host.Advance(2.5);
        // This click clears away the opened eggs. The next one, 0.08 or 0.35 seconds later,
        // belongs to the same double click and must be swallowed; a click a second later starts a
        // turn again.
        Host.ClickAt(egg);
        Host.Advance(secondsBetweenClicks);
        Host.ClickAt(egg);
        Host.Advance(1);
        Assert.Equal((1, "?"), (requestedBets.Count, ShownPrizes[1]));
        Host.ClickAt(egg);
        Host.Advance(0.5);
        Assert.Equal([500, 500], requestedBets);
    }

    [Fact]
    public void Opened_eggs_stay_until_the_player_has_seen_them()
    {
        Host.Click(WindowPath + "egg1/shell");
        Host.Advance(0.5);
        // The 20 seconds in the minimised window must not count towards the time for which the
        // prize is shown. It is still there 2 seconds after the return and gone a second later.
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(20);
        Host.Engine.IsWindowMinimised = false;
        Host.Advance(2);
        Assert.Equal("+777", ShownPrizes[1]);
        Host.Advance(1);
        Assert.Equal("?", ShownPrizes[1]);
    }

    [Fact]
    public void The_prize_stays_readable_after_a_long_frame()
    {
        Host.Click(WindowPath + "egg1/shell");
        Host.Advance(0.3);
        // One frame of 4 seconds is longer than the whole display of a prize. The prize must still
        // be seen afterwards, so that time may not be taken off its display.
        Host.Engine.RunFrame(4); // the hammer is still striking
        Host.Advance(2.5);
        Assert.Equal("+777", ShownPrizes[1]);
        Host.Advance(2);
        Assert.Equal("?", ShownPrizes[1]);
    }

    [Fact]
    public void A_late_list_of_bets_does_not_change_the_selected_bet()
    {
        Host.Click(WindowPath + "bets/tab3");
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        // From here on the list arrives 5 seconds after the window opens. The first egg is clicked
        // before that and bets 500, the second bet. Then tab2, counted from 0, selects 1,000 at
        // about 4.5 seconds, and the list must leave that choice alone.
        client.Server.OnPlayerCommand("EGGY.GET_INFO", (session, _) => client.Server.Clock.After(5, () => session.Reply("EGGY.GET_INFO", static reply => reply
            .WriteList([100, 500, 1000, 5000], static (row, stake) => row.WriteString($"{stake}").WriteInt(stake)).WriteInt(0).WriteByte(0))));
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
        Host.Click(WindowPath + "egg1/shell"); // the window always opens with the second bet selected
        Host.Advance(4);
        Host.Click(WindowPath + "bets/tab2");
        Host.Advance(3);
        Host.Click(WindowPath + "egg1/shell");
        Host.Advance(0.5);
        Assert.Equal([500, 1000], requestedBets);
    }

    /// <summary>
    /// Four eggs need an amount besides the chosen one. Four prizes are just enough; with one or
    /// none the window has to fill the gaps itself.
    /// </summary>
    [Theory]
    [InlineData(4)]
    [InlineData(1)]
    [InlineData(0)]
    public void Every_egg_shows_a_prize_even_if_the_server_sends_too_few(int prizeCount)
    {
        possiblePrizes = possiblePrizes[..prizeCount];
        Host.Click(WindowPath + "egg4/shell");
        Host.Advance(3.2);
        Assert.Equal("+777", ShownPrizes[4]);
        Assert.DoesNotContain("?", ShownPrizes);
    }

    [Fact]
    public void The_balance_increases_while_the_jackpot_banner_is_still_open()
    {
        isJackpot = true;
        Host.Click(WindowPath + "egg0/shell");
        Host.Advance(3.3);
        Assert.True(Host.Find(WindowPath + "win").Active);
        Assert.DoesNotContain("9,000,000", ShownPrizes);
        // Minimising holds the banner open, yet the balance must have reached the new amount by
        // then.
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(10);
        Assert.Equal((true, $"{player.Gold:N0}"), (Host.Find(WindowPath + "win").Active, ShownBalance));
    }

    /// <summary>
    /// A turn is broken off in two ways: the server refuses it, or the window is hidden 1.4 seconds
    /// after the click and opened again.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_eggs_are_whole_again_after_an_interrupted_turn(bool isRefused)
    {
        refusesRequests = isRefused;
        Host.Click(WindowPath + "egg2/shell");
        Host.Advance(1.4);
        if (!isRefused)
        {
            Host.Find("Windows/daptrung").Active = false;
            Host.Advance(0.5);
            client.Games.OpenWindow("daptrung");
            Host.Advance(0.5);
        }

        Assert.Equal(["?", "?", "?", "?", "?"], ShownPrizes);
        // Closed eggs could still wear a cracked shell, so the pictures are checked as well as the
        // texts.
        Assert.All(Enumerable.Range(0, 5), egg => Assert.DoesNotContain("crack", Host.Find($"{WindowPath}egg{egg}/shell").Get<Picture>("picture").Name));
        refusesRequests = false;
        Host.PressKey(Key.Escape); // closes the message box, if there is one
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
        Host.Click(WindowPath + "egg2/shell");
        Host.Advance(0.5);
        // One request comes from the broken turn and one from the new turn, which shows that the
        // window accepts clicks again.
        Assert.Equal(2, requestedBets.Count);
    }
}
